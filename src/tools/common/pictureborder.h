#pragma once

#include <QPointF>
#include <QRectF>

// How the tools keep points on the picture.

/// Whether a point lies in the rectangle or less than 6 units beside it, as no hand is steadier.
bool isPointInsideRectPolygon(const QRectF &rect, QPointF point);
/// The nearest point of the rectangle's border, from inside or outside.
QPointF closestPointOnRectBorder(const QRectF &rect, QPointF point);
