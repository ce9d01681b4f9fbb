#pragma once

#include "corrections.h"
#include "linefinder.h"

#include <vector>

namespace Juv {

/// The result of an automatic correction.
enum class AutoStatus {
    Ok,
    NotEnoughLines,
    NotEnoughVerticalLines,   ///< only level lines were found
    NotEnoughHorizontalLines, ///< only plumb lines were found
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

/// Sideways means that the picture is shown with a quarter turn.
AutoPerspective FindPerspective(const std::vector<LineSegment> &lines, AutoLines wanted,
                                Size picture, bool sideways = false);
/// For pictures in which `FindPerspective` finds nothing: small and distant buildings have only
/// short lines, which can make them upright, but not level.
AutoPerspective FindDistantPerspective(const std::vector<LineSegment> &allLines, AutoLines wanted,
                                       Size picture, bool sideways = false);
AutoHorizon FindHorizon(const std::vector<LineSegment> &lines, Size picture, bool sideways = false);

} // namespace Juv
