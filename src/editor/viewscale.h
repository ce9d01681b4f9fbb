#pragma once

class QGraphicsScene;

/// Pixels of the screen for one unit of a scene, which all its views share; 1 without any.
double viewScale(const QGraphicsScene *scene);
