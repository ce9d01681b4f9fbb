#pragma once

#include "linefinder.h"

#include <array>
#include <optional>
#include <vector>

namespace Juv {

/// Which way lines are meant to run; also the place of that direction in a vector.
enum Axis { kLevel = 0, kPlumb = 1 };

/// What many lines of one axis point at: they were parallel before the camera saw them. Measured
/// from the middle of the canvas in its long sides.
struct Trend
{
    /// One of the lines, turned by the little that it misses the target.
    struct Line
    {
        cv::Vec2d middle;
        double length = 0;
    };

    Axis axis = kPlumb;
    cv::Vec3d target;          ///< a place, or a direction when the third coordinate is 0
    cv::Vec3d direction;       ///< how the lines run where most of them are
    double strength = 1;       ///< the part of the convergence that other lines agree to
    double spread = 0;         ///< how far apart the lines are, as a standard deviation
    std::array<Line, 2> shown; ///< two that show the user what the trend is, in the tools' order

    /// The ends of the two lines, in pixels and in the order of the tools. With less than 1 they
    /// converge by that part.
    std::vector<PointD> points(double part, Size canvas) const;
};

/// The least that must speak for a trend.
struct Caution
{
    double share = 0;    ///< of the lines, that agrees
    double growth = 0;   ///< what the share grows by, the more the picture would change
    double length = 0.8; ///< of all that agree, in long sides of the canvas
    double corners = 0;  ///< share of these that ends where a line of the other axis does
};

/// None when too few lines agree, or when they lean so much that they aren't meant to be plumb or
/// level.
std::optional<Trend> FindTrend(const std::vector<LineSegment> &lines, Size canvas, Axis axis,
                               const Caution &caution);

} // namespace Juv
