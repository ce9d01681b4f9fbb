#pragma once

#include "pointmaps.h"

#include <vector>

namespace Juv {

struct RectD
{
    double x = 0.0;
    double y = 0.0;
    double width = 0.0;
    double height = 0.0;
};

/// The upright rectangle that shows most of the photograph, within both a frame and an outline that
/// runs clockwise, its sides straight or slightly bent. The ratio is width to height; 0 or less
/// allows any.
///
/// Counted by what it was before, the sky that a correction has stretched isn't worth more than the
/// ground. The map leads from the photograph, measured from its middle in its own widths and
/// heights. The rectangle moves smoothly with the outline. Of several that show about as much, it
/// is the one nearest to the focus, a place of the photograph.
RectD LargestRectangle(const std::vector<PointD> &outline, double ratio, const PlaneMap &photograph,
                       PointD focus = {}, const RectD &frame = {-1e9, -1e9, 2e9, 2e9});

/// The part of the photograph that a rectangle shows.
double PartShown(const RectD &rect, const PlaneMap &photograph);

} // namespace Juv
