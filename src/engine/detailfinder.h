#pragma once

#include "framework/pixeldata.h"
#include "points.h"

namespace Juv {

/// Where things stand out in a picture, clouds in a bright sky aside: from its middle, in its
/// widths and heights.
struct PictureDetails
{
    PointD middle; ///< their mean place; the picture's own middle where hardly anything stands out
    // How far things reach before the sky, for whichever side is up; without one, the side across.
    PointD left;
    PointD top;
    PointD right;
    PointD bottom;
};

/// Copies with fewer pixels or bits give nearly the same.
PictureDetails FindDetails(const PixelData &picture);

} // namespace Juv
