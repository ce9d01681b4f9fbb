#pragma once

#include "corrections.h"
#include "linefinder.h"

#include <vector>

namespace Juv {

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

/// Sideways means that the picture is shown turned by a quarter.
AutoPerspective FindPerspective(const std::vector<LineSegment> &lines, AutoLines wanted,
                                Size canvas, bool sideways = false);
/// For pictures in which `FindPerspective` finds nothing: small and distant buildings have only
/// short lines, which can make them upright, but not level.
AutoPerspective FindDistantPerspective(const std::vector<LineSegment> &allLines, AutoLines wanted,
                                       Size canvas, bool sideways = false);
AutoHorizon FindHorizon(const std::vector<LineSegment> &lines, Size canvas, bool sideways = false);

} // namespace Juv
