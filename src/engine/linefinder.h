#pragma once

#include "points.h"

#include <opencv2/core.hpp>

#include <string>
#include <string_view>
#include <vector>

namespace Juv {

struct LineSegment
{
    PointD from;
    PointD to;
};

/// What the automatic perspective found: a status and, unless that is "NotEnoughLines", the ends of
/// four lines which mode "FourLines" straightens. Those that are shown upright come first.
struct AutoPerspective
{
    std::string status;
    std::vector<PointD> points;
};

struct AutoHorizon
{
    std::string status;
    double angle = 0.0; ///< degrees that level the picture, positive clockwise
};

/// The straight edges of an 8-bit grey picture of about 1000 pixels, in pixels of the canvas that
/// it shows. The slow step: keep its result. Where the mask is 0 there is no picture.
std::vector<LineSegment> FindLines(const cv::Mat &grey, Size canvas, const cv::Mat &mask = {});

/// The mode is "Full", "Vertical" or "Horizontal": which lines of the canvas are to be
/// straightened. Sideways means that the picture is shown turned by a quarter.
AutoPerspective FindPerspective(const std::vector<LineSegment> &lines, std::string_view mode,
                                Size canvas, bool sideways = false);
AutoHorizon FindHorizon(const std::vector<LineSegment> &lines, Size canvas, bool sideways = false);

} // namespace Juv
