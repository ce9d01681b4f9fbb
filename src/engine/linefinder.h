#pragma once

#include "points.h"

#include <opencv2/core.hpp>

#include <vector>

namespace Juv {

struct LineSegment
{
    PointD from;
    PointD to;
};

struct FoundLines
{
    std::vector<LineSegment> lines;    ///< long enough to stand out
    std::vector<LineSegment> allLines; ///< with the short ones, which run everywhere
};

/// The straight edges of an 8-bit grey picture of about 1000 pixels, in pixels of the canvas that
/// it shows. The slow step: keep its result.
FoundLines FindLines(const cv::Mat &grey, Size canvas);

} // namespace Juv
