#pragma once

#include "engine/points.h"

#include <numbers>

/// A camera before a wall, turned by known angles in degrees: pitch looks up, yaw to the right,
/// roll leans to the right.
struct TestCamera
{
    Juv::Size canvas{1200, 800};
    double focalLength = 1300;
    double pitch = 0;
    double yaw = 0;
    double roll = 0;

    /// Where a place on the wall shows. The wall is one unit away; its x runs right, its y down.
    Juv::PointD see(double x, double y) const { return see(x, y, 1); }
    Juv::PointD see(double x, double y, double z) const
    {
        turn(x, z, -yaw);
        turn(y, z, pitch);
        turn(x, y, -roll);
        return {canvas.width / 2.0 + focalLength * x / z,
                canvas.height / 2.0 + focalLength * y / z};
    }

private:
    static void turn(double &a, double &b, double degrees)
    {
        const double angle = degrees * std::numbers::pi / 180;
        const double turned = a * std::cos(angle) + b * std::sin(angle);
        b = b * std::cos(angle) - a * std::sin(angle);
        a = turned;
    }
};

inline Juv::PointD apply(const Juv::Matrix3 &m, Juv::PointD p)
{
    const double w = m[6] * p.x + m[7] * p.y + m[8];
    return {(m[0] * p.x + m[1] * p.y + m[2]) / w, (m[3] * p.x + m[4] * p.y + m[5]) / w};
}

/// Degrees from plumb, positive clockwise.
inline double lean(Juv::PointD upper, Juv::PointD lower)
{
    return std::atan2(upper.x - lower.x, lower.y - upper.y) * 180 / std::numbers::pi;
}

/// Degrees from level, positive clockwise.
inline double slope(Juv::PointD left, Juv::PointD right)
{
    return std::atan2(right.y - left.y, right.x - left.x) * 180 / std::numbers::pi;
}
