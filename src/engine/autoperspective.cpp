#include "autoperspective.h"

#include "perspectivesolver.h"
#include "pointmaps.h"

#include <opencv2/core.hpp>

#include <algorithm>
#include <array>
#include <numbers>
#include <optional>

namespace Juv {

namespace {

// Lengths are in long sides of the canvas, misses are sines of angles.
constexpr size_t kVoters = 50;
constexpr double kRoughMiss = 0.026;
constexpr double kFineMiss = 0.009;
constexpr double kMostTurned = 0.85; // cosine
constexpr double kNearestMeeting = 0.8;
constexpr double kLeastSupport = 0.8;

// The share of the lines that must agree, and how much larger it gets the more they would change
// the picture.
struct Caution
{
    double share = 0;
    double growth = 0;
};

// Cameras often look up or down, but seldom straight at a wall: there only clear cases count,
// unless the user asked for just that.
constexpr Caution kPlumbCaution{0.25, 0.4};
constexpr Caution kLevelCaution{0.45, 0.7};
constexpr Caution kWantedCaution{0.25, 0.2};

// Users who mark lines themselves mean what they get. An answer of ours that would leave less of
// the picture, or leave it more aslant, comes of lines that only look as if they belonged together.
constexpr double kLeastFilled = 0.5; // of the frame around the corrected picture
constexpr double kMostSkewed = 0.28; // sine, in the middle of the picture

enum Axis { kLevel = 0, kPlumb = 1 };

// A line segment, measured from the middle of the canvas.
struct Edge
{
    cv::Vec3d line;
    cv::Vec2d middle;
    cv::Vec2d direction;
    double length = 0;
};

// What many edges point at: a place, or a direction when the third coordinate is 0.
struct Trend
{
    cv::Vec3d target;
    std::vector<Edge> edges;
};

double cross(const cv::Vec2d &a, const cv::Vec2d &b)
{
    return a[0] * b[1] - a[1] * b[0];
}

cv::Vec2d wayTo(const cv::Vec3d &target, const cv::Vec2d &from)
{
    return {target[0] - target[2] * from[0], target[1] - target[2] * from[1]};
}

double missOf(const Edge &edge, const cv::Vec3d &target)
{
    const cv::Vec2d way = wayTo(target, edge.middle);
    return std::abs(cross(edge.direction, way)) / std::max(cv::norm(way), 1e-9);
}

// Those within 45 degrees of the axis, the longest first.
std::vector<Edge> edgesNear(Axis axis, const std::vector<LineSegment> &lines, Size canvas)
{
    const double unit = std::max(canvas.width, canvas.height);
    const auto local = [&](PointD point) {
        return cv::Vec3d((point.x - canvas.width / 2.0) / unit,
                         (point.y - canvas.height / 2.0) / unit, 1);
    };
    std::vector<Edge> edges;
    for (const LineSegment &line : lines) {
        const cv::Vec3d from = local(line.from);
        const cv::Vec3d to = local(line.to);
        const cv::Vec2d run(to[0] - from[0], to[1] - from[1]);
        const double length = cv::norm(run);
        if (std::abs(run[axis]) > std::abs(run[1 - axis]))
            edges.push_back({from.cross(to) / length,
                             {(from[0] + to[0]) / 2, (from[1] + to[1]) / 2},
                             run / length,
                             length});
    }
    std::stable_sort(edges.begin(), edges.end(),
                     [](const Edge &a, const Edge &b) { return a.length > b.length; });
    return edges;
}

double supportFor(const cv::Vec3d &target, const std::vector<Edge> &edges)
{
    double sum = 0;
    for (const Edge &edge : edges) {
        const double miss = missOf(edge, target) / kRoughMiss;
        sum += edge.length * std::max(0.0, 1 - miss * miss);
    }
    return sum;
}

// Every two of the longest edges propose where they meet, and each its own direction.
cv::Vec3d vote(const std::vector<Edge> &edges, Axis axis)
{
    cv::Vec3d best(axis == kLevel, axis == kPlumb, 0);
    double bestSupport = supportFor(best, edges);
    const size_t voters = std::min(edges.size(), kVoters);
    for (size_t i = 0; i < voters; ++i) {
        for (size_t j = 0; j <= i; ++j) {
            const cv::Vec3d meeting =
                i == j ? cv::Vec3d(edges[i].direction[0], edges[i].direction[1], 0)
                       : edges[i].line.cross(edges[j].line);
            const double distance = std::hypot(meeting[0], meeting[1]);
            const double upright = std::abs(meeting[axis]) / std::max(distance, 1e-9);
            if (upright < kMostTurned || distance < kNearestMeeting * std::abs(meeting[2]))
                continue;
            const cv::Vec3d target = meeting / distance;
            const double support = supportFor(target, edges) * upright * upright;
            if (support > bestSupport) {
                bestSupport = support;
                best = target;
            }
        }
    }
    return best;
}

// Weighted least squares over the edges that agree, which get fewer and better in each round.
cv::Vec3d refine(cv::Vec3d target, const std::vector<Edge> &edges)
{
    constexpr double kParallel = 1e-4; // lines on one spot can't tell where they meet
    for (double tolerance = kRoughMiss; tolerance > kFineMiss; tolerance *= 0.9) {
        cv::Matx33d sum = cv::Matx33d::zeros();
        for (const Edge &edge : edges) {
            const double miss = missOf(edge, target) / tolerance;
            if (miss >= 1)
                continue;
            const cv::Vec2d way = wayTo(target, edge.middle);
            const double weight =
                std::pow(edge.length * (1 - miss * miss), 2) / std::max(way.dot(way), 1e-9);
            sum += weight * edge.line * edge.line.t();
            sum(2, 2) += weight * kParallel;
        }
        cv::Vec3d values;
        cv::Matx33d vectors;
        cv::eigen(sum, values, vectors);
        const double distance = std::hypot(vectors(2, 0), vectors(2, 1));
        if (distance < 1e-3)
            break;
        target = cv::Vec3d(vectors(2, 0), vectors(2, 1), vectors(2, 2)) / distance;
    }
    return target;
}

// None when too few edges agree.
std::optional<Trend> findTrend(const std::vector<LineSegment> &lines, Size canvas, Axis axis,
                               const Caution &caution)
{
    const std::vector<Edge> edges = edgesNear(axis, lines, canvas);
    Trend trend{refine(vote(edges, axis), edges), {}};
    if (trend.target[axis] < 0)
        trend.target = -trend.target;

    double all = 0;
    double agreeing = 0;
    for (const Edge &edge : edges) {
        all += edge.length;
        if (missOf(edge, trend.target) < kRoughMiss) {
            agreeing += edge.length;
            trend.edges.push_back(edge);
        }
    }
    const double change = std::abs(trend.target[2]) + std::abs(trend.target[1 - axis]);
    if (agreeing < kLeastSupport || agreeing < (caution.share + caution.growth * change) * all)
        return {};
    return trend;
}

// Two long edges far from each other, each turned by the little that it misses the target: they
// show the user what the correction goes by. In the order of the tools, left before right and
// bottom before top.
std::vector<PointD> linesThatTell(const Trend &trend, Axis axis, Size canvas)
{
    const auto worth = [&](const Edge &edge) {
        return edge.length * (1 - missOf(edge, trend.target) / kRoughMiss);
    };
    const Edge *first = &trend.edges.front();
    const Edge *second = first;
    double best = 0;
    for (const Edge &a : trend.edges) {
        for (const Edge &b : trend.edges) {
            // Positive when a comes before b.
            const double apart = cross(a.direction * (a.direction[axis] < 0 ? -1 : 1), //
                                       a.middle - b.middle);
            if (const double both = apart * worth(a) * worth(b); both > best) {
                best = both;
                first = &a;
                second = &b;
            }
        }
    }

    const double unit = std::max(canvas.width, canvas.height);
    const auto end = [&](const Edge *edge, double side) {
        const cv::Vec2d way = wayTo(trend.target, edge->middle);
        const cv::Vec2d place = edge->middle + side * edge->length / 2 / cv::norm(way) * way;
        return PointD{canvas.width / 2.0 + unit * place[0], canvas.height / 2.0 + unit * place[1]};
    };
    if (axis == kPlumb)
        return {end(first, -1), end(first, 1), end(second, 1), end(second, -1)};
    return {end(first, 1), end(first, -1), end(second, 1), end(second, -1)};
}

// Turned by a quarter, so that plumb is plumb.
std::vector<LineSegment> asShown(std::vector<LineSegment> lines, Size canvas)
{
    for (LineSegment &line : lines)
        line = {{canvas.height - line.from.y, line.from.x}, {canvas.height - line.to.y, line.to.x}};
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

std::vector<PointD> joined(std::vector<PointD> points, const std::vector<PointD> &more)
{
    points.insert(points.end(), more.begin(), more.end());
    return points;
}

double crossOf(PointD origin, PointD a, PointD b)
{
    return (a.x - origin.x) * (b.y - origin.y) - (a.y - origin.y) * (b.x - origin.x);
}

bool isPlausible(const PerspectiveSolution &solution, Size canvas)
{
    if (!solution.valid)
        return false;
    const PlaneMap map(solution.matrix);
    const double width = canvas.width;
    const double height = canvas.height;
    const std::array<PointD, 4> corners{map.forward({0, 0}), map.forward({width, 0}),
                                        map.forward({width, height}), map.forward({0, height})};
    const auto [left, right] =
        std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    const auto [top, bottom] =
        std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    const double filled = (crossOf(corners[0], corners[1], corners[2]) +
                           crossOf(corners[0], corners[2], corners[3])) /
                          2 / ((right - left) * (bottom - top));

    const PointD middle = map.forward({width / 2, height / 2});
    const PointD across = map.forward({width / 2 + 1, height / 2});
    const PointD down = map.forward({width / 2, height / 2 + 1});
    const double dot =
        (across.x - middle.x) * (down.x - middle.x) + (across.y - middle.y) * (down.y - middle.y);
    const double skew = dot / std::hypot(dot, crossOf(middle, across, down));
    return filled >= kLeastFilled && std::abs(skew) <= kMostSkewed;
}

} // namespace

AutoPerspective FindPerspective(const std::vector<LineSegment> &lines, AutoLines wanted,
                                Size canvas, bool sideways)
{
    if (sideways) {
        AutoPerspective found = FindPerspective(asShown(lines, canvas), otherDirection(wanted),
                                                {canvas.height, canvas.width});
        for (PointD &point : found.points)
            point = {point.y, canvas.height - point.x};
        found.status = otherDirection(found.status);
        return found;
    }

    const bool full = wanted == AutoLines::Full;
    const auto find = [&](Axis axis, const Caution &caution) {
        const auto trend = findTrend(lines, canvas, axis, caution);
        std::vector<PointD> pair;
        if (trend)
            pair = linesThatTell(*trend, axis, canvas);
        if (!SolvePerspective(KeystoningTool::Parallel, pair, canvas).valid)
            pair.clear();
        return pair;
    };
    std::vector<PointD> plumb;
    std::vector<PointD> level;
    if (wanted != AutoLines::Horizontal)
        plumb = find(kPlumb, kPlumbCaution);
    if (wanted != AutoLines::Vertical)
        level = find(kLevel, full ? kLevelCaution : kWantedCaution);

    const auto areUsable = [&] {
        return isPlausible(
            SolvePerspective(KeystoningTool::FourLines, joined(plumb, level), canvas), canvas);
    };
    if (!plumb.empty() && !level.empty() && !areUsable())
        level.clear();
    if (plumb.empty() && level.empty())
        return {};

    AutoStatus status = AutoStatus::Ok;
    if (plumb.empty()) {
        status = full ? AutoStatus::NotEnoughVerticalLines : AutoStatus::Ok;
        plumb = NeutralLines(level, canvas);
    } else if (level.empty()) {
        status = full ? AutoStatus::NotEnoughHorizontalLines : AutoStatus::Ok;
        level = NeutralLines(plumb, canvas);
    }
    if (!areUsable())
        return {};
    return {status, joined(plumb, level)};
}

AutoHorizon FindHorizon(const std::vector<LineSegment> &lines, Size canvas, bool sideways)
{
    if (sideways)
        return FindHorizon(asShown(lines, canvas), {canvas.height, canvas.width});

    double radians = 0;
    // In the middle of the picture walls stand upright, however far the camera looks up.
    if (const auto plumb = findTrend(lines, canvas, kPlumb, kPlumbCaution))
        radians = std::atan2(plumb->target[0], plumb->target[1]);
    else if (const auto level = findTrend(lines, canvas, kLevel, kLevelCaution))
        radians = -std::atan2(level->target[1], level->target[0]);
    else
        return {};
    return {AutoStatus::Ok, radians * 180 / std::numbers::pi};
}

} // namespace Juv
