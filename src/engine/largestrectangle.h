#pragma once

#include "points.h"

#include <vector>

namespace Juv {

struct RectD
{
    double x = 0.0;
    double y = 0.0;
    double width = 0.0;
    double height = 0.0;
};

/// The largest upright rectangle within both a frame and an outline that runs clockwise, its sides
/// straight or slightly bent. The ratio is width to height; 0 or less allows any.
///
/// Moves smoothly with the outline. Where several rectangles are as large, it is the one nearest to
/// the middle.
RectD LargestRectangle(const std::vector<PointD> &outline, double ratio, PointD middle,
                       const RectD &frame = {-1e9, -1e9, 2e9, 2e9});

} // namespace Juv
