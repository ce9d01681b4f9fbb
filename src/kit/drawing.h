#pragma once

#include <QIcon>
#include <QLineF>
#include <QList>
#include <QPointF>
#include <QRectF>

#include <optional>

class QImage;
class QPainter;

enum ToolCursorType {
    ArrowDiagonalLeft,
    ArrowDiagonalRight,
    ArrowHorizontal,
    ArrowSquare,
    ArrowVertical,
    Rotation000,
    Rotation045,
    Rotation090,
    Rotation135,
    Rotation180,
    Rotation225,
    Rotation270,
    Rotation315
};

/// The picture of a cursor; its hot spot is the centre.
QPixmap toolCursorPixmap(ToolCursorType type);

/// Draws a line between two device points with a pixmap, stretched over it or repeated along it.
/// A clip rectangle that isn't empty cuts the line.
void drawToolLine(const QPointF &from, const QPointF &to, const QPixmap &pixmap, bool stretch,
                  QPainter *painter, const QRectF &clip);

/// The part of a line inside a rectangle.
std::optional<QLineF> clippedLine(const QLineF &line, const QRectF &clip);

/// Paints an icon centred in a rectangle.
void paintIcon(QPainter *painter, const QIcon &icon, const QRect &target,
               Qt::AspectRatioMode aspect, QIcon::Mode mode, QIcon::State state);
QSize sizeOfIcon(const QIcon &icon, QIcon::Mode mode, QIcon::State state);

namespace JUV_NAMESPACE {

enum imgCmpResult { NullImage, DifferentSizes, WithinTolerance, OverTolerance };

/// Compares the colours of two images; tolerance and difference are in percent.
imgCmpResult compareImages(const QImage &first, const QImage &second, double tolerance,
                           double *difference = nullptr);

/// Where the endless line through two points meets a circle, in the direction of the line.
QList<QPointF> lineAndCircleIntersectionPoints(double x1, double y1, double x2, double y2,
                                               double centerX, double centerY, double radius);

} // namespace JUV_NAMESPACE
