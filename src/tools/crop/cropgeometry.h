#pragma once

#include <QPolygonF>
#include <QRectF>

/// How a crop may be dragged. All lengths are in pixels of the whole corrected picture.
namespace Crop {

constexpr double kFree = -1; ///< the ratio of a crop that may have any

/// A corner or the middle of a side, seen from the centre: -1 is left or up, 1 right or down.
struct Handle
{
    int x = 0;
    int y = 0;
    bool isCorner() const { return x != 0 && y != 0; }
    QPointF pointOf(const QRectF &rect) const;
    bool operator==(const Handle &) const = default;
};

struct Rules
{
    QSizeF frame{};      ///< of the corrected picture, with its empty corners
    QPolygonF picture{}; ///< where the crop must stay; empty: anywhere in the frame
    double ratio = kFree;
    double minimum = 32; ///< of width and height
};

/// From fractions of a frame to its pixels, and back.
QRectF toPixels(const QRectF &rect, QSizeF frame);
QRectF toFractions(const QRectF &rect, QSizeF frame);

/// Points at even distances along each side, clockwise from the top left corner.
QList<QPointF> borderOf(const QRectF &rect, int pointsPerSide);

/// The smallest side that a crop of such a picture may have.
double minimumSide(QSize picture);

bool fits(const QRectF &rect, const Rules &rules);

/// The crop after a handle was dragged to a point. The side or corner opposite stays in place; a
/// side under a fixed ratio also keeps its middle.
QRectF resized(const QRectF &rect, Handle handle, QPointF point, const Rules &rules);

/// Whether a corner was dragged so far that the crop should change between portrait and landscape.
bool isTurnedBy(const QRectF &rect, Handle corner, QPointF point, double ratio);

/// The crop moved towards a position of its top left corner, as far as it can go.
QRectF moved(const QRectF &rect, QPointF position, const Rules &rules);

/// The crop in the ratio of the rules, about the same centre and as long as before if there is
/// room.
QRectF refitted(const QRectF &rect, const Rules &rules);

/// The crop made smaller about its centre until it fits. Unchanged when no size does.
QRectF shrunk(const QRectF &rect, const Rules &rules);

/// The crop made smaller until it fits, mostly where it leaves the picture. It follows a changing
/// picture smoothly. Empty when no size fits.
QRectF fittingPart(const QRectF &rect, const Rules &rules);

/// The crop after the picture turned or changed under it, which keeps its centre in place.
QRectF keptInPlace(const QRectF &rect, QSizeF oldFrame, const Rules &rules);

} // namespace Crop
