#pragma once

class QGraphicsScene;

/// Pixels of a view for one unit of a scene, the same in all its views; 1 without any. Each is
/// several pixels of the screen where the desktop scales everything up.
double viewScale(const QGraphicsScene *scene);
