#pragma once

#include <QPoint>

/// A step of one in the direction of an arrow key; none for any other key.
QPoint arrowStep(int key);
