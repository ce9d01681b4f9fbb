#include "linefinder.h"

#include "framework/parallel.h"
#include "perspectivesolver.h"
#include "pointmaps.h"
#include "tiles.h"

#include <opencv2/imgproc.hpp>

#include <algorithm>
#include <array>
#include <iterator>
#include <numbers>
#include <optional>

namespace Juv {

namespace {

// Lengths are in long sides of the canvas, misses are sines of angles.
constexpr double kShortestEdge = 0.03;
constexpr double kBorder = 0.006;
constexpr int kTile = 250;           // pixels
constexpr float kSameLine = 1.5f;    // pixels
constexpr int kSmallestPicture = 16; // pixels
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

// A line that was found in two tiles, or none when the two are different ones.
std::optional<cv::Vec4f> joinedLine(const cv::Vec4f &a, const cv::Vec4f &b)
{
    const cv::Point2f start(a[0], a[1]);
    const cv::Point2f way = cv::Point2f(a[2], a[3]) - start;
    const float length = std::hypot(way.x, way.y);
    std::array<float, 2> along;
    for (int end = 0; end < 2; ++end) {
        const cv::Point2f place = cv::Point2f(b[2 * end], b[2 * end + 1]) - start;
        along[end] = place.dot(way) / length;
        if (std::abs(float(place.cross(way))) > kSameLine * length)
            return {};
    }
    // Both run with the darker side on the same hand.
    if (along[1] <= along[0] || along[0] > length + kSameLine || along[1] < -kSameLine)
        return {};
    const bool isFirst = along[0] > 0;
    const bool isLast = along[1] < length;
    return cv::Vec4f(isFirst ? a[0] : b[0], isFirst ? a[1] : b[1], //
                     isLast ? a[2] : b[2], isLast ? a[3] : b[3]);
}

std::vector<cv::Vec4f> joined(std::vector<cv::Vec4f> lines)
{
    for (size_t i = 0; i < lines.size(); ++i) {
        for (size_t j = i + 1; j < lines.size();) {
            const auto whole = joinedLine(lines[i], lines[j]);
            if (whole) {
                lines[i] = *whole;
                lines.erase(lines.begin() + j);
                j = i + 1;
            } else {
                ++j;
            }
        }
    }
    return lines;
}

// The detector uses one core, so it gets the picture in tiles. They overlap, so that no line is
// too short in all of them.
std::vector<cv::Vec4f> detectLines(const cv::Mat &grey, int shortest)
{
    const Rect tiles = TilesOf({0, 0, grey.cols, grey.rows}, kTile);
    std::vector<std::vector<cv::Vec4f>> found(tiles.width * tiles.height);
    RunInParallel(int(found.size()), [&](int tile) {
        const cv::Rect core(tile % tiles.width * kTile, tile / tiles.width * kTile, kTile, kTile);
        const cv::Rect part = cv::Rect(core.x - shortest, core.y - shortest, kTile + 2 * shortest,
                                       kTile + 2 * shortest) &
                              cv::Rect({}, grey.size());
        cv::createLineSegmentDetector()->detect(grey(part), found[tile]);
        const cv::Vec4f corner(part.x, part.y, part.x, part.y);
        for (cv::Vec4f &line : found[tile])
            line += corner;
    });
    std::vector<cv::Vec4f> lines;
    for (const std::vector<cv::Vec4f> &part : found) {
        std::copy_if(part.begin(), part.end(), std::back_inserter(lines), [&](const auto &line) {
            return std::hypot(line[2] - line[0], line[3] - line[1]) >= shortest / 2.0;
        });
    }
    return joined(std::move(lines));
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

std::vector<LineSegment> FindLines(const cv::Mat &grey, Size canvas, const cv::Mat &mask)
{
    const int longSide = std::max(grey.cols, grey.rows);
    if (std::min(grey.cols, grey.rows) < kSmallestPicture)
        return {};
    // Frames of scans and the rims of corrected pictures are straight, but tell nothing.
    const int border = 1 + cvRound(kBorder * longSide);
    cv::Mat inside;
    cv::erode(mask.empty() ? cv::Mat(grey.size(), CV_8U, cv::Scalar(255)) : mask, inside,
              cv::Mat::ones(2 * border + 1, 2 * border + 1, CV_8U), {-1, -1}, 1,
              cv::BORDER_CONSTANT, cv::Scalar(0));

    const int shortest = cvCeil(kShortestEdge * longSide);
    const double scaleX = static_cast<double>(canvas.width) / grey.cols;
    const double scaleY = static_cast<double>(canvas.height) / grey.rows;
    std::vector<LineSegment> lines;
    for (const cv::Vec4f &line : detectLines(grey, shortest)) {
        const cv::Point middle((line[0] + line[2]) / 2, (line[1] + line[3]) / 2);
        if (std::hypot(line[2] - line[0], line[3] - line[1]) >= kShortestEdge * longSide &&
            cv::Rect({}, inside.size()).contains(middle) && inside.at<uchar>(middle) != 0)
            lines.push_back(
                {{line[0] * scaleX, line[1] * scaleY}, {line[2] * scaleX, line[3] * scaleY}});
    }
    return lines;
}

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
