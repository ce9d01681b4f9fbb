#include "keystoning.h"

#include "perspectivesolver.h"
#include "pointmaps.h"

#include <algorithm>

namespace Juv {

namespace {

constexpr double kOutside = 0.01; // pixels by which a point may leave the picture

template <size_t N>
std::vector<PointD> toPixels(const std::array<double, N> &values, Size picture)
{
    std::vector<PointD> points;
    for (size_t i = 0; i < N; i += 2)
        points.push_back({values[i] * picture.width, values[i + 1] * picture.height});
    return points;
}

template <size_t N>
bool toFractions(const std::vector<PointD> &points, Size picture, std::array<double, N> &values)
{
    if (points.size() != N / 2)
        return false;
    for (size_t i = 0; i < points.size(); ++i) {
        values[2 * i] = points[i].x / picture.width;
        values[2 * i + 1] = points[i].y / picture.height;
    }
    return std::all_of(values.begin(), values.end(),
                       [](double value) { return std::isfinite(value); });
}

PointD between(PointD from, PointD to, double share)
{
    return {from.x + share * (to.x - from.x), from.y + share * (to.y - from.y)};
}

void append(std::vector<PointD> &points, const std::vector<PointD> &more)
{
    points.insert(points.end(), more.begin(), more.end());
}

// Lines of the eight-point tool are half as long as the sides that they lie on.
std::vector<PointD> middleHalf(PointD from, PointD to)
{
    return {between(from, to, 0.25), between(from, to, 0.75)};
}

// The largest of the shapes, which shrink with their argument, that the picture holds.
template <typename Shape>
std::vector<PointD> largestInside(Size picture, Shape shape)
{
    const auto isInside = [&](PointD point) {
        return point.x >= -kOutside && point.x <= picture.width + kOutside &&
               point.y >= -kOutside && point.y <= picture.height + kOutside;
    };
    std::vector<PointD> points;
    for (double share = 1; share > 0; share -= 0.02) {
        points = shape(share);
        if (std::all_of(points.begin(), points.end(), isInside))
            break;
    }
    return points;
}

using Line = std::array<PointD, 2>;

// Two plumb lines, left and right, then two level ones, top and bottom. The plumb ones run down,
// the level ones to the right.
std::array<Line, 4> sorted(const std::vector<PointD> &points)
{
    std::array<Line, 4> lines;
    for (size_t i = 0; i < lines.size(); ++i)
        lines[i] = {points[2 * i], points[2 * i + 1]};
    std::stable_sort(lines.begin(), lines.end(), [&](const Line &a, const Line &b) {
        return Steepness(a[0], a[1]) > Steepness(b[0], b[1]);
    });

    const auto isAbove = [](PointD a, PointD b) { return a.y < b.y; };
    const auto isLeft = [](PointD a, PointD b) { return a.x < b.x; };
    std::sort(lines[0].begin(), lines[0].end(), isAbove);
    std::sort(lines[1].begin(), lines[1].end(), isAbove);
    std::sort(lines[2].begin(), lines[2].end(), isLeft);
    std::sort(lines[3].begin(), lines[3].end(), isLeft);
    if (isLeft(between(lines[1][0], lines[1][1], 0.5), between(lines[0][0], lines[0][1], 0.5)))
        std::swap(lines[0], lines[1]);
    if (isAbove(between(lines[3][0], lines[3][1], 0.5), between(lines[2][0], lines[2][1], 0.5)))
        std::swap(lines[2], lines[3]);
    return lines;
}

// As long as the sides of the shape whose middle halves they are, where the picture has room.
Line wholeSide(const Line &line, Size picture)
{
    const std::vector<PointD> ends = largestInside(picture, [&](double share) {
        return std::vector<PointD>{between(line[0], line[1], -0.5 * share),
                                   between(line[0], line[1], 1 + 0.5 * share)};
    });
    return {ends[0], ends[1]};
}

// Top right, top left, bottom left, bottom right. Where the lines meet outside the picture, a
// smaller rectangle of the same perspective.
std::vector<PointD> cornersOf(const std::vector<PointD> &points, Size picture)
{
    const PerspectiveSolution solution =
        SolvePerspective(KeystoningTool::FourLines, points, picture);
    if (!solution.valid)
        return {};
    const PlaneMap map(solution.matrix);
    const auto [left, right, top, bottom] = sorted(points);
    const double x0 = map.forward(left[0]).x;
    const double x1 = map.forward(right[0]).x;
    const double y0 = map.forward(top[0]).y;
    const double y1 = map.forward(bottom[0]).y;
    const PointD middle{std::clamp(picture.width / 2.0, std::min(x0, x1), std::max(x0, x1)),
                        std::clamp(picture.height / 2.0, std::min(y0, y1), std::max(y0, y1))};
    return largestInside(picture, [&](double share) {
        std::vector<PointD> corners{{x1, y0}, {x0, y0}, {x0, y1}, {x1, y1}};
        for (PointD &corner : corners)
            corner = map.back(between(middle, corner, share));
        return corners;
    });
}

} // namespace

bool Convert4To8Points(const std::array<double, 8> &points, int width, int height,
                       KeystoningMode mode, std::array<double, 16> &result)
{
    const Size picture{width, height};
    if (picture.IsEmpty() || mode == KeystoningMode::FourLines)
        return false;
    const std::vector<PointD> corners = toPixels(points, picture);
    std::vector<PointD> lines;
    append(lines, middleHalf(corners[0], corners[1]));
    append(lines, middleHalf(corners[2], corners[3]));
    if (mode == KeystoningMode::Rectangle) {
        append(lines, middleHalf(corners[2], corners[1]));
        append(lines, middleHalf(corners[3], corners[0]));
    } else {
        append(lines, NeutralLines(corners, picture));
    }
    return toFractions(lines, picture, result);
}

bool Convert8To4Points(const std::array<double, 16> &points, int width, int height,
                       KeystoningMode mode, std::array<double, 8> &result)
{
    const Size picture{width, height};
    if (picture.IsEmpty() || mode == KeystoningMode::FourLines)
        return false;
    const std::vector<PointD> ends = toPixels(points, picture);
    if (!std::all_of(ends.begin(), ends.end(), IsFinite))
        return false;
    if (mode == KeystoningMode::Rectangle)
        return toFractions(cornersOf(ends, picture), picture, result);

    const auto lines = sorted(ends);
    if (mode == KeystoningMode::VerticalLines) {
        const Line left = wholeSide(lines[0], picture);
        const Line right = wholeSide(lines[1], picture);
        return toFractions({left[1], left[0], right[0], right[1]}, picture, result);
    }
    const Line top = wholeSide(lines[2], picture);
    const Line bottom = wholeSide(lines[3], picture);
    return toFractions({top[0], top[1], bottom[0], bottom[1]}, picture, result);
}

bool IsPointsConfigurationValid(KeystoningTool tool, const std::vector<double> &points, int width,
                                int height)
{
    if (points.size() % 2 != 0)
        return false;
    std::vector<PointD> places;
    for (size_t i = 0; i < points.size(); i += 2)
        places.push_back({points[i], points[i + 1]});
    return SolvePerspective(tool, places, {width, height}).valid;
}

} // namespace Juv
