#pragma once

#include "corrections.h"

#include <opencv2/core.hpp>

#include <vector>

namespace Juv {

struct LineSegment
{
    PointD from;
    PointD to;
};

/// What became of an automatic correction.
enum class AutoStatus {
    Ok,
    NotEnoughLines,
    NotEnoughVerticalLines,   ///< level lines alone were found
    NotEnoughHorizontalLines, ///< plumb lines alone were found
    Disabled,                 ///< the automatic perspective levels the picture already
};

/// What the automatic perspective found: a status and, unless there are not enough lines, the ends
/// of four lines which the tool `FourLines` straightens. Those that are shown upright come first.
struct AutoPerspective
{
    AutoStatus status = AutoStatus::NotEnoughLines;
    std::vector<PointD> points;
};

struct AutoHorizon
{
    AutoStatus status = AutoStatus::NotEnoughLines;
    double angle = 0.0; ///< degrees that level the picture, positive clockwise
};

/// The straight edges of an 8-bit grey picture of about 1000 pixels, in pixels of the canvas that
/// it shows. The slow step: keep its result. Where the mask is 0 there is no picture.
std::vector<LineSegment> FindLines(const cv::Mat &grey, Size canvas, const cv::Mat &mask = {});

/// Sideways means that the picture is shown turned by a quarter.
AutoPerspective FindPerspective(const std::vector<LineSegment> &lines, AutoLines wanted,
                                Size canvas, bool sideways = false);
AutoHorizon FindHorizon(const std::vector<LineSegment> &lines, Size canvas, bool sideways = false);

} // namespace Juv
