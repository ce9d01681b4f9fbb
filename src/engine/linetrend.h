#pragma once

#include "linefinder.h"

#include <array>
#include <optional>
#include <vector>

namespace Juv {

/// How lines should run; also the index of that direction in a vector.
enum Axis { kLevel = 0, kPlumb = 1 };

/// The common target of many lines of one axis, which are parallel in reality. Places are measured
/// from the middle of the picture, in units of its longer side.
struct Trend
{
    /// One of the lines. It is shown turned slightly, to point exactly at the target.
    struct Line
    {
        cv::Vec2d middle;
        double length = 0;
    };

    Axis axis = kPlumb;
    cv::Vec3d target;          ///< a place, or a direction when the third coordinate is 0
    cv::Vec3d direction;       ///< how the lines run where most of them are
    double strength = 1;       ///< the part of the convergence that other lines agree with
    double spread = 0;         ///< how far apart the lines are, as a standard deviation
    std::array<Line, 2> shown; ///< two that show the trend to the user, in the tools' order

    /// The ends of the two lines, in pixels and in the order of the tools. With a part below 1 they
    /// converge less.
    std::vector<PointD> points(double part, Size picture) const;
};

/// What a trend needs to be accepted.
struct Caution
{
    double share = 0;    ///< the part of all lines that must agree
    double growth = 0;   ///< added to the share, in proportion to the change of the picture
    double length = 0.8; ///< of all that agree, in longer sides of the picture
    double corners = 0;  ///< the part of these that form corners with lines of the other axis
};

/// None when too few lines agree, or when they lean so much that they aren't meant to be plumb or
/// level.
std::optional<Trend> FindTrend(const std::vector<LineSegment> &lines, Size picture, Axis axis,
                               const Caution &caution);

} // namespace Juv
