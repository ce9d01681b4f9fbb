#pragma once

#include "framework/geometry.h"
#include "framework/metadata.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <vector>

namespace Juv {

/// A place in double precision, in which all geometry is worked out.
using PointD = VecBase2D_T<double, Details::PointTag>;

/// Nine numbers, row by row, that map places of one plane to another.
using Matrix3 = std::array<double, 9>;

inline constexpr Matrix3 kIdentity3{1, 0, 0, 0, 1, 0, 0, 0, 1};

inline bool IsFinite(PointD point)
{
    return std::isfinite(point.x) && std::isfinite(point.y);
}

/// The upright rectangle around some places.
struct Bounds
{
    double left = HUGE_VAL;
    double top = HUGE_VAL;
    double right = -HUGE_VAL;
    double bottom = -HUGE_VAL;

    explicit Bounds(const std::vector<PointD> &points)
    {
        for (const PointD point : points) {
            left = std::min(left, point.x);
            top = std::min(top, point.y);
            right = std::max(right, point.x);
            bottom = std::max(bottom, point.y);
        }
    }
    double width() const { return right - left; }
    double height() const { return bottom - top; }
    PointD middle() const { return {(left + right) / 2, (top + bottom) / 2}; }
};

/// A place counted from the middle of a picture instead of its top left corner.
inline PointD Centred(PointD point, Size picture)
{
    return {point.x - picture.width / 2.0, point.y - picture.height / 2.0};
}

inline PointD Uncentred(PointD point, Size picture)
{
    return {point.x + picture.width / 2.0, point.y + picture.height / 2.0};
}

/// From 0 for a level line to a right angle for a plumb one.
inline double Steepness(PointD from, PointD to)
{
    return std::atan2(std::abs(to.y - from.y), std::abs(to.x - from.x));
}

/// In pixels of the picture, from millimetres on 24 by 36 mm film. Unknown, it counts as that of
/// the wide angles that need correcting.
inline double FocalLengthInPixels(Size picture, std::optional<double> focalLength35)
{
    return std::hypot(picture.width, picture.height) * focalLength35.value_or(24) / kFilmDiagonal;
}

} // namespace Juv
