#include "pictureborder.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double kTolerance = 6;

} // namespace

bool isPointInsideRectPolygon(const QRectF &rect, QPointF point)
{
    return point.x() > rect.left() - kTolerance && point.x() < rect.right() + kTolerance &&
           point.y() > rect.top() - kTolerance && point.y() < rect.bottom() + kTolerance;
}

QPointF closestPointOnRectBorder(const QRectF &rect, QPointF point)
{
    const QPointF inside(std::clamp(point.x(), rect.left(), rect.right()),
                         std::clamp(point.y(), rect.top(), rect.bottom()));
    if (inside != point)
        return inside;
    const double x =
        point.x() - rect.left() < rect.right() - point.x() ? rect.left() : rect.right();
    const double y =
        point.y() - rect.top() < rect.bottom() - point.y() ? rect.top() : rect.bottom();
    return std::abs(x - point.x()) <= std::abs(y - point.y()) ? QPointF(x, point.y())
                                                              : QPointF(point.x(), y);
}
