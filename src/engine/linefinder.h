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

/// Finds the straight edges in an 8-bit grey preview of about 1000 pixels. Returns them in pixels
/// of the whole picture, which has the given size. This is slow: keep the result.
FoundLines FindLines(const cv::Mat &grey, Size picture);

} // namespace Juv
