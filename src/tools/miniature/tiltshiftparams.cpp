#include "tiltshiftparams.h"

#include "bridge/enginekeys.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace TiltShift {

namespace {

constexpr double kDegree = std::numbers::pi / 180;
constexpr double kNarrowest = 0.05; // of a half band, and of a blurring strip
constexpr double kWidestBand = 0.5;
constexpr double kFarthest = 1.0;

Side opposite(Side side)
{
    return side == Side::Top ? Side::Bottom : Side::Top;
}

double angleOf(Side side, QPointF direction)
{
    const QPointF up = side == Side::Top ? direction : -direction;
    return std::atan2(up.x(), -up.y()) / kDegree;
}

void copyLines(const Gradient &from, Gradient &to)
{
    to.angle = from.angle;
    to.start = from.start;
    to.end = from.end;
}

Params keptSymmetric(Params params, Side leading)
{
    if (params.posSymmetric)
        copyLines(params.gradient(leading), params.gradient(opposite(leading)));
    return params;
}

} // namespace

QPointF outward(Side side, double angle)
{
    const QPointF up(std::sin(angle * kDegree), -std::cos(angle * kDegree));
    return side == Side::Top ? up : -up;
}

QPointF pointAt(const Params &params, Side side, double distance, QSizeF picture)
{
    if (picture.isEmpty())
        return params.center;
    const QPointF way = distance * picture.height() * outward(side, params.gradient(side).angle);
    return params.center + QPointF(way.x() / picture.width(), way.y() / picture.height());
}

double distanceOf(const Params &params, Side side, QPointF point, QSizeF picture)
{
    const QPointF way((point.x() - params.center.x()) * picture.width(),
                      (point.y() - params.center.y()) * picture.height());
    return picture.isEmpty()
               ? 0
               : QPointF::dotProduct(way, outward(side, params.gradient(side).angle)) /
                     picture.height();
}

Params withStart(Params params, Side side, double distance)
{
    Gradient &gradient = params.gradient(side);
    const double strip = gradient.end - gradient.start;
    gradient.start = std::clamp(distance, kNarrowest, kWidestBand);
    gradient.end = std::min(gradient.start + strip, kFarthest);
    return keptSymmetric(params, side);
}

Params withEnd(Params params, Side side, double distance)
{
    Gradient &gradient = params.gradient(side);
    gradient.end = std::clamp(distance, gradient.start + kNarrowest, kFarthest);
    return keptSymmetric(params, side);
}

Params turnedTowards(Params params, Side side, QPointF point, QSizeF picture)
{
    const QPointF way((point.x() - params.center.x()) * picture.width(),
                      (point.y() - params.center.y()) * picture.height());
    if (way.isNull())
        return params;
    params.gradient(side).angle = angleOf(side, way);
    return keptSymmetric(params, side);
}

Params withBlurRadius(Params params, Side side, int radius)
{
    params.gradient(side).blurRadius = std::clamp(radius, 0, 100);
    if (params.blurSymmetric)
        params.gradient(opposite(side)).blurRadius = params.gradient(side).blurRadius;
    return params;
}

Params withResetLines(Params params, Side side)
{
    copyLines(Gradient(), params.gradient(side));
    return keptSymmetric(params, side);
}

Params withPosSymmetric(Params params, bool symmetric)
{
    params.posSymmetric = symmetric;
    if (!symmetric)
        return params;
    Gradient &top = params.top;
    const Gradient &bottom = params.bottom;
    const double strip = std::min(top.end - top.start, bottom.end - bottom.start);
    top.start = std::min(top.start, bottom.start);
    top.end = top.start + strip;
    if (std::abs(bottom.angle) <= std::abs(top.angle))
        top.angle = bottom.angle;
    return keptSymmetric(params, Side::Top);
}

Params withBlurSymmetric(Params params, bool symmetric)
{
    params.blurSymmetric = symmetric;
    return symmetric ? withBlurRadius(params, Side::Top,
                                      std::max(params.top.blurRadius, params.bottom.blurRadius))
                     : params;
}

Params reoriented(Params params, ImageOrientation from, ImageOrientation to, QSizeF picture)
{
    const auto turned = [&](QPointF point) {
        return to.mapToTarget(from.mapNormalizedPoint(point));
    };
    params.center = turned(params.center);
    for (const Side side : {Side::Top, Side::Bottom}) {
        Gradient &gradient = params.gradient(side);
        const QPointF middle(0.5, 0.5);
        gradient.angle =
            angleOf(side, turned(middle + outward(side, gradient.angle) / 2) - turned(middle));
        if (from.isTransposed() != to.isTransposed() && !picture.isEmpty()) {
            const double oldHeight = picture.width();
            gradient.start *= oldHeight / picture.height();
            gradient.end *= oldHeight / picture.height();
        }
    }
    return params;
}

const QList<CCEDualString> &blurShapes()
{
    static const QList<CCEDualString> s_shapes{CeKeys::Circular_medium, CeKeys::Circular_soft,
                                               CeKeys::Circular_sharp,  CeKeys::SixBlades,
                                               CeKeys::EightBlades,     CeKeys::NineBlades};
    return s_shapes;
}

CCEDualString blurShapeFromName(const QString &name)
{
    const auto found = std::find_if(blurShapes().begin(), blurShapes().end(),
                                    [&](CCEDualString shape) { return shape.toString() == name; });
    return found == blurShapes().end() ? blurShapes().first() : *found;
}

QString angleToText(double angle)
{
    const double turned = std::remainder(angle, 360.0);
    const bool isMinusNothing = turned > -1 && turned < 0;
    return QString::number(isMinusNothing ? 0 : std::lround(turned)) + QChar(0xb0);
}

} // namespace TiltShift
