#pragma once

#include <QLineF>
#include <QPainterPath>
#include <QRectF>

#include <optional>

class QGraphicsScene;

// Lines that the tools draw across the picture.

/// The endless line through two points, as far as it lies on the picture.
std::optional<QLineF> lineAcross(const QRectF &picture, const QLineF &line);
/// Where the mouse can grab a line: a strip that is equally wide at every zoom.
QPainterPath grabStrip(const std::optional<QLineF> &line, const QGraphicsScene *scene);
