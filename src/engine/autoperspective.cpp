#include "autoperspective.h"

#include "largestrectangle.h"
#include "linetrend.h"
#include "matrices.h"
#include "perspectivesolver.h"
#include "pointmaps.h"

#include <algorithm>
#include <numbers>
#include <optional>

namespace Juv {

namespace {

// Cameras often look up or down, but seldom straight at a wall: there only clear cases count,
// unless the user asked for just that.
constexpr Caution kPlumbCaution{0.25, 0.4};
constexpr Caution kLevelCaution{0.45, 0.7};
constexpr Caution kWantedCaution{0.25, 0.2};

// Short lines are everywhere. But trunks and reeds have no corners, unlike windows and doors, and
// things that lie about lean more than a house in a photograph.
constexpr Caution kDistantCaution{0.2, 0.2, 0.6, 0.25};
constexpr double kMostAskew = 0.1; // sine

// A rail or a shore shows how the camera was held, but not how to straighten all the rest. Even
// less so where nothing is plumb.
constexpr double kLeastSpread = 0.05;

// Users who mark lines themselves want what they get. But when a result of ours would leave less of
// the picture, or skew it more, its lines only seem to belong together.
constexpr double kLeastFilled = 0.5; // of the frame around the corrected picture
constexpr double kMostSkewed = 0.28; // sine, in the middle of the picture

// A correction that would leave less of the photograph is made weaker, until it leaves that much.
constexpr double kLeastKept = 0.5;
constexpr double kLeastOfTurned = 0.95; // of what is left when the picture is only turned

// Turned by a quarter, as the picture is shown, so that upright lines are plumb.
std::vector<LineSegment> asShown(std::vector<LineSegment> lines, Size picture)
{
    for (LineSegment &line : lines)
        line = {{picture.height - line.from.y, line.from.x},
                {picture.height - line.to.y, line.to.x}};
    return lines;
}

// Turned by a quarter, too.
AutoLines otherDirection(AutoLines lines)
{
    return lines == AutoLines::Vertical     ? AutoLines::Horizontal
           : lines == AutoLines::Horizontal ? AutoLines::Vertical
                                            : lines;
}

AutoStatus otherDirection(AutoStatus status)
{
    return status == AutoStatus::NotEnoughVerticalLines     ? AutoStatus::NotEnoughHorizontalLines
           : status == AutoStatus::NotEnoughHorizontalLines ? AutoStatus::NotEnoughVerticalLines
                                                            : status;
}

// Turned back.
AutoPerspective asStored(AutoPerspective found, Size picture)
{
    for (PointD &point : found.points)
        point = {point.y, picture.height - point.x};
    found.status = otherDirection(found.status);
    return found;
}

double crossOf(PointD origin, PointD a, PointD b)
{
    return (a.x - origin.x) * (b.y - origin.y) - (a.y - origin.y) * (b.x - origin.x);
}

bool isPlausible(const PerspectiveSolution &solution, Size picture)
{
    if (!solution.valid)
        return false;
    const PlaneMap map(solution.matrix);
    const double width = picture.width;
    const double height = picture.height;
    const std::vector<PointD> corners{map.forward({0, 0}), map.forward({width, 0}),
                                      map.forward({width, height}), map.forward({0, height})};
    const Bounds bounds(corners);
    const double filled = (crossOf(corners[0], corners[1], corners[2]) +
                           crossOf(corners[0], corners[2], corners[3])) /
                          2 / (bounds.width() * bounds.height());

    const PointD middle = map.forward({width / 2, height / 2});
    const PointD across = map.forward({width / 2 + 1, height / 2});
    const PointD down = map.forward({width / 2, height / 2 + 1});
    const double dot =
        (across.x - middle.x) * (down.x - middle.x) + (across.y - middle.y) * (down.y - middle.y);
    const double skew = dot / std::hypot(dot, crossOf(middle, across, down));
    return filled >= kLeastFilled && std::abs(skew) <= kMostSkewed;
}

// Of the photograph, once the empty corners are cropped.
double partKept(const PerspectiveSolution &solution, Size picture)
{
    if (!solution.valid)
        return 0;
    const double width = picture.width;
    const double height = picture.height;
    const cv::Matx33d photograph(width, 0, width / 2, 0, height, height / 2, 0, 0, 1);
    const PlaneMap map(Plain(cv::Matx33d(solution.matrix.data()) * photograph));
    const std::vector<PointD> outline{map.forward({-0.5, -0.5}), map.forward({0.5, -0.5}),
                                      map.forward({0.5, 0.5}), map.forward({-0.5, 0.5})};
    return PartShown(LargestRectangle(outline, width / height, map), map);
}

// What there is to straighten, and how far.
struct Plan
{
    std::optional<Trend> plumb;
    std::optional<Trend> level;
    Size picture;

    bool isEmpty() const { return !plumb && !level; }
    std::vector<PointD> points(double part) const;
    PerspectiveSolution solve(double part = 1) const;
    double partToCorrect() const;
};

// The ends of four lines; fewer when they would yield no picture.
std::vector<PointD> Plan::points(double part) const
{
    std::vector<PointD> upright;
    std::vector<PointD> across;
    if (plumb)
        upright = plumb->points(part, picture);
    if (level)
        across = level->points(part, picture);
    if (!plumb)
        upright = NeutralLines(across, picture);
    if (!level)
        across = NeutralLines(upright, picture);
    upright.insert(upright.end(), across.begin(), across.end());
    return upright;
}

PerspectiveSolution Plan::solve(double part) const
{
    return SolvePerspective(KeystoningTool::FourLines, points(part), picture);
}

// The largest part that leaves enough of the photograph. What is lost by turning alone is accepted.
double Plan::partToCorrect() const
{
    const auto kept = [&](double part) { return partKept(solve(part), picture); };
    if (kept(1) >= kLeastKept)
        return 1;
    const double enough = std::min(kLeastKept, kLeastOfTurned * kept(0));
    if (kept(1) >= enough)
        return 1;
    double part = 0;
    for (double step = 0.5; step > 0.01; step /= 2)
        part += kept(part + step) >= enough ? step : 0;
    return part;
}

} // namespace

AutoPerspective FindPerspective(const std::vector<LineSegment> &lines, AutoLines wanted,
                                Size picture, bool sideways)
{
    if (sideways)
        return asStored(FindPerspective(asShown(lines, picture), otherDirection(wanted),
                                        {picture.height, picture.width}),
                        picture);

    const bool full = wanted == AutoLines::Full;
    const auto find = [&](Axis axis, const Caution &caution) {
        auto trend = FindTrend(lines, picture, axis, caution);
        if (trend &&
            !SolvePerspective(KeystoningTool::Parallel, trend->points(1, picture), picture).valid)
            trend.reset();
        return trend;
    };
    Plan plan{{}, {}, picture};
    if (wanted != AutoLines::Horizontal)
        plan.plumb = find(kPlumb, kPlumbCaution);
    if (wanted != AutoLines::Vertical)
        plan.level = find(kLevel, full ? kLevelCaution : kWantedCaution);
    if (full && plan.level && plan.level->spread < (plan.plumb ? kLeastSpread : 1.5 * kLeastSpread))
        plan.level.reset();
    // Without a wall there is nothing to square: shores and fields only show how far to turn.
    if (full && plan.level && !plan.plumb)
        plan.level->target = plan.level->direction;
    if (plan.plumb && plan.level &&
        !(isPlausible(plan.solve(), picture) && plan.partToCorrect() == 1))
        plan.level.reset();
    if (plan.isEmpty() || !isPlausible(plan.solve(), picture))
        return {};

    const AutoStatus status = !full || (plan.plumb && plan.level) ? AutoStatus::Ok
                              : plan.plumb ? AutoStatus::NotEnoughHorizontalLines
                                           : AutoStatus::NotEnoughVerticalLines;
    return {status, plan.points(plan.partToCorrect())};
}

AutoPerspective FindDistantPerspective(const std::vector<LineSegment> &allLines, AutoLines wanted,
                                       Size picture, bool sideways)
{
    if (sideways)
        return asStored(FindDistantPerspective(asShown(allLines, picture), otherDirection(wanted),
                                               {picture.height, picture.width}),
                        picture);
    if (wanted == AutoLines::Horizontal)
        return {};
    const Plan plan{FindTrend(allLines, picture, kPlumb, kDistantCaution), {}, picture};
    if (!plan.plumb || std::abs(plan.plumb->target[kLevel]) > kMostAskew ||
        !isPlausible(plan.solve(), picture))
        return {};
    return {wanted == AutoLines::Full ? AutoStatus::NotEnoughHorizontalLines : AutoStatus::Ok,
            plan.points(plan.partToCorrect())};
}

AutoHorizon FindHorizon(const std::vector<LineSegment> &lines, Size picture, bool sideways)
{
    if (sideways)
        return FindHorizon(asShown(lines, picture), {picture.height, picture.width});

    double radians = 0;
    // In the middle of the picture walls stand upright, however far the camera looks up.
    if (const auto plumb = FindTrend(lines, picture, kPlumb, kPlumbCaution))
        radians = std::atan2(plumb->target[0], plumb->target[1]);
    // Shores lie anywhere, and mostly converge only by chance.
    else if (const auto level = FindTrend(lines, picture, kLevel, kLevelCaution))
        radians = -std::atan2(level->direction[1], level->direction[0]);
    else
        return {};
    return {AutoStatus::Ok, radians * 180 / std::numbers::pi};
}

} // namespace Juv
