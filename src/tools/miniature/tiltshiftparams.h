#pragma once

#include "bridge/cedualstring.h"
#include "bridge/imageorientation.h"

#include <QList>
#include <QPointF>
#include <QSizeF>
#include <QString>

/// The sharp band of the miniature effect, and how the picture blurs away from it on both sides.
///
/// All places are those of the whole corrected picture as it is displayed. Distances are fractions
/// of its height, angles degrees clockwise.
namespace TiltShift {

enum class Side { Top, Bottom };

struct Gradient
{
    int blurRadius = 40; ///< 0 to 100
    double angle = 0.0;
    double start = 0.1; ///< where the blur begins, from the centre
    double end = 0.25;  ///< where it is full

    bool operator==(const Gradient &) const = default;
};

struct Params
{
    QPointF center{0.5, 0.5}; ///< 0 to 1 across the picture
    Gradient top;
    Gradient bottom;
    bool posSymmetric = true;  ///< the gradients mirror each other
    bool blurSymmetric = true; ///< and are equally strong

    Gradient &gradient(Side side) { return side == Side::Top ? top : bottom; }
    const Gradient &gradient(Side side) const { return side == Side::Top ? top : bottom; }
    bool operator==(const Params &) const = default;
};

/// The direction in which the picture blurs away.
QPointF outward(Side side, double angle);
/// The point at that distance from the centre, 0 to 1 across the picture.
QPointF pointAt(const Params &params, Side side, double distance, QSizeF picture);
/// The opposite: how far out a point lies.
double distanceOf(const Params &params, Side side, QPointF point, QSizeF picture);

// What the user can do. Symmetric parameters stay so.

/// Moves the line where the blur begins. That where it is full comes along.
Params withStart(Params params, Side side, double distance);
Params withEnd(Params params, Side side, double distance);
/// Turns a gradient so that it blurs away in the direction of the point. In the centre itself there
/// is no direction.
Params turnedTowards(Params params, Side side, QPointF point, QSizeF picture);
Params withBlurRadius(Params params, Side side, int radius);
/// The gradient's lines as they were at first.
Params withResetLines(Params params, Side side);
Params withPosSymmetric(Params params, bool symmetric);
Params withBlurSymmetric(Params params, bool symmetric);

/// The same band once the picture is displayed in another orientation. The size is the new one.
Params reoriented(Params params, ImageOrientation from, ImageOrientation to, QSizeF picture);

/// What a point of light can blur to. The first is the usual one.
const QList<CCEDualString> &blurShapes();
/// The usual one for an unknown name.
CCEDualString blurShapeFromName(const QString &name);

/// For example "-30°".
QString angleToText(double angle);

} // namespace TiltShift
