#pragma once

#include "framework/pixeldata.h"
#include "points.h"

namespace Juv {

/// Where things stand out in a picture, clouds in a bright sky aside: from its middle, in its
/// widths and heights.
struct PictureDetails
{
    PointD middle; ///< their mean place; the picture's own middle where hardly anything stands out
    // Where things end to each side, for whichever is up; at the far side unless a sky is behind
    // them.
    PointD left;
    PointD top;
    PointD right;
    PointD bottom;
};

/// Copies with fewer pixels or bits give nearly the same.
PictureDetails FindDetails(const PixelData &picture);

} // namespace Juv
