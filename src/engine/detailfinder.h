#pragma once

#include "points.h"

#include <opencv2/core.hpp>

namespace Juv {

/// The mean place of all that stands out in a picture in colour: from its middle, in its widths and
/// heights. In the middle where hardly anything does. Copies with fewer pixels or bits give nearly
/// the same.
PointD MiddleOfDetails(const cv::Mat &picture);

} // namespace Juv
