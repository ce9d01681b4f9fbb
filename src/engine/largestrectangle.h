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

/// What a photograph is about, in places from its middle, in its widths and heights.
struct Subject
{
    PointD middle;
    PointD top{0, 0.5}; ///< what is above it can go; by default the whole photograph
    PointD up{0, -1};   ///< in photographs that are shown upright
};

/// The upright rectangle that shows most of the photograph, within both a frame and an outline that
/// runs clockwise, its sides straight or slightly bent. The ratio is width to height; 0 or less
/// allows any.
///
/// Counted by what it was before, the sky that a correction has stretched isn't worth more than the
/// ground. The map leads from the photograph, measured from its middle in its own widths and
/// heights. The rectangle moves smoothly with the outline. Of several that show about as much, it
/// is the one nearest to the subject's middle, and it rather shows less than to cut off its top,
/// unless that costs too much.
RectD LargestRectangle(const std::vector<PointD> &outline, double ratio,
                       const PlaneMap &fromPhotograph, const Subject &subject = {},
                       const RectD &frame = {-1e9, -1e9, 2e9, 2e9});

/// The part of the photograph that a rectangle shows.
double PartShown(const RectD &rect, const PlaneMap &fromPhotograph);

} // namespace Juv
