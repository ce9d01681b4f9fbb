#include "perspectivesolver.h"

#include "matrices.h"

#include <algorithm>
#include <numbers>
#include <utility>

namespace Juv {

namespace {

constexpr double kUsualFocalLength = 1.2; // in long sides, about that of a phone or a 43 mm lens
constexpr double kShortestLine = 1.0;     // pixels
constexpr double kDistinctLines = 1e-3;   // long sides
constexpr double kSteepestLean = 0.5;     // cosine of the turn that a picture takes at most
constexpr double kFlattestCrossing = 0.4; // sine of the angle between plumb and level lines
constexpr double kFarthestPart = 0.1;     // size of the farthest part of the picture, middle 1
constexpr double kLongestStretch = 4.0;

using Line = std::pair<PointD, PointD>;

// Where parallel lines meet: a place when z is not 0, else a direction. Places are measured from
// the middle of the picture, in long sides.
using VanishingPoint = cv::Vec3d;

double steepness(const Line &line)
{
    return Steepness(line.first, line.second);
}

cv::Vec3d through(const Line &line, Size picture)
{
    const double unit = std::max(picture.width, picture.height);
    const auto local = [&](PointD point) {
        const PointD centred = Centred(point, picture);
        return cv::Vec3d(centred.x / unit, centred.y / unit, 1);
    };
    const cv::Vec3d result = local(line.first).cross(local(line.second));
    return result / std::hypot(result[0], result[1]);
}

// None when both are the same line or meet in the middle of the picture.
std::optional<VanishingPoint> meeting(const Line &a, const Line &b, Size picture)
{
    const VanishingPoint point = through(a, picture).cross(through(b, picture));
    const double distance = std::hypot(point[0], point[1]);
    if (cv::norm(point) < kDistinctLines || distance < kDistinctLines)
        return {};
    return point / distance;
}

double smoothStep(double from, double to, double value)
{
    const double t = std::clamp((value - from) / (to - from), 0.0, 1.0);
    return t * t * (3 - 2 * t);
}

// The focal length at which both directions are square to each other. The flatter the lines lie in
// the picture, the less they tell and the more the usual one counts.
double focalLengthFrom(const VanishingPoint &level, const VanishingPoint &plumb)
{
    const double depth = level[2] * plumb[2];
    const double squared = -(level[0] * plumb[0] + level[1] * plumb[1]) / depth;
    if (!std::isfinite(squared) || squared <= 0)
        return kUsualFocalLength;
    const double estimate = std::sqrt(squared);
    const double trust = smoothStep(0.002, 0.01, std::abs(depth)) *
                         smoothStep(0.25, 0.35, estimate) * (1 - smoothStep(5, 10, estimate));
    return std::pow(estimate, trust) * std::pow(kUsualFocalLength, 1 - trust);
}

// How much longer things that run to the vanishing point are than they look in the middle.
double stretch(const VanishingPoint &point, double focalLength)
{
    return std::min(std::hypot(1.0, focalLength * point[2]), kLongestStretch);
}

// The same in pixels, for places counted from the corner.
Matrix3 inPixels(const cv::Matx33d &local, Size picture)
{
    const double unit = std::max(picture.width, picture.height);
    const double x = picture.width / 2.0;
    const double y = picture.height / 2.0;
    const cv::Matx33d centred(local(0, 0), local(0, 1), 0, local(1, 0), local(1, 1), 0,
                              local(2, 0) / unit, local(2, 1) / unit, 1);
    return Plain(Moving(x, y) * centred * Moving(-x, -y));
}

// Two lines alone, when there is nothing to compare with.
bool arePlumb(const Line &a, const Line &b)
{
    return steepness(a) + steepness(b) > std::numbers::pi / 2;
}

// Where lines square to the given ones are taken to meet. Plumb lines let the camera keep its
// heading. Level ones don't tell how far it looks up or leans: what was upright in the picture
// stays as plumb as it can, by least squares over its width.
VanishingPoint squareTo(const VanishingPoint &point, bool isPlumb, bool sideways)
{
    if (isPlumb != sideways)
        return {point[1], -point[0], 0};
    constexpr double kSquare = kUsualFocalLength * kUsualFocalLength;
    constexpr double kLean = 9; // shows everywhere, while lines that converge show at the sides
    const int given = isPlumb ? 1 : 0;
    VanishingPoint result;
    result[given] = -point[0] * point[1];
    result[1 - given] =
        point[given] * point[given] + kLean * kSquare * kSquare * point[2] * point[2];
    result[2] = -kLean * kSquare * point[2] * point[1 - given];
    return result / std::hypot(result[0], result[1]);
}

// Sends both vanishing points to infinity, along the axes. That fixes the matrix but for the
// proportions, which follow from the focal length.
PerspectiveSolution straighten(VanishingPoint level, VanishingPoint plumb,
                               const std::vector<PointD> &points, Size picture,
                               std::optional<double> focalLength)
{
    constexpr PerspectiveSolution kInvalid{false};
    if (level[0] < 0)
        level = -level;
    if (plumb[1] < 0)
        plumb = -plumb;
    const cv::Vec3d horizon = level.cross(plumb);
    if (level[0] < kSteepestLean || plumb[1] < kSteepestLean || horizon[2] < kFlattestCrossing)
        return kInvalid;

    const double unit = std::max(picture.width, picture.height);
    const cv::Vec3d size = horizon / horizon[2];
    const auto isNearEnough = [&](PointD point) {
        const PointD centred = Centred(point, picture);
        return size[0] * centred.x / unit + size[1] * centred.y / unit + 1 >= kFarthestPart;
    };
    const double width = picture.width;
    const double height = picture.height;
    const PointD corners[] = {{0, 0}, {width, 0}, {0, height}, {width, height}};
    if (!std::all_of(std::begin(corners), std::end(corners), isNearEnough) ||
        !std::all_of(points.begin(), points.end(), isNearEnough))
        return kInvalid;

    const bool known = focalLength && std::isfinite(*focalLength) && *focalLength > 0;
    const double focal = known ? *focalLength / unit : focalLengthFrom(level, plumb);
    const double ratio = std::sqrt(stretch(level, focal) / stretch(plumb, focal));
    const double across = ratio / std::sqrt(horizon[2]);
    const double down = 1 / ratio / std::sqrt(horizon[2]);
    return {true, inPixels({across * plumb[1], -across * plumb[0], 0, //
                            -down * level[1], down * level[0], 0,     //
                            size[0], size[1], 1},
                           picture)};
}

// The lines that the points mean, in pairs that belong together; none when one is too short.
std::vector<Line> pairedLines(KeystoningTool tool, const std::vector<PointD> &points)
{
    std::vector<Line> lines;
    for (size_t i = 0; i < points.size(); i += 2)
        lines.emplace_back(points[i], points[i + 1]);
    if (tool == KeystoningTool::Rectangle)
        lines.insert(lines.end(), {{points[1], points[2]}, {points[3], points[0]}});
    if (std::any_of(lines.begin(), lines.end(), [](const Line &line) {
            return std::hypot(line.second.x - line.first.x, line.second.y - line.first.y) <
                   kShortestLine;
        }))
        return {};
    if (tool == KeystoningTool::FourLines)
        std::stable_sort(lines.begin(), lines.end(),
                         [](const Line &a, const Line &b) { return steepness(a) < steepness(b); });
    return lines;
}

} // namespace

PerspectiveSolution SolvePerspective(KeystoningTool tool, const std::vector<PointD> &points,
                                     Size picture, std::optional<double> focalLength, bool sideways)
{
    if (points.empty())
        return {};
    if (points.size() != (tool == KeystoningTool::FourLines ? 8 : 4) || picture.IsEmpty() ||
        !std::all_of(points.begin(), points.end(), IsFinite))
        return {false};
    const std::vector<Line> lines = pairedLines(tool, points);
    if (lines.empty())
        return {false};

    const bool parallel = tool == KeystoningTool::Parallel;
    const bool firstIsPlumb = parallel ? arePlumb(lines[0], lines[1])
                                       : steepness(lines[0]) + steepness(lines[1]) >
                                             steepness(lines[2]) + steepness(lines[3]);
    const auto first = meeting(lines[0], lines[1], picture);
    if (!first)
        return {false};
    const auto second =
        parallel ? squareTo(*first, firstIsPlumb, sideways) : meeting(lines[2], lines[3], picture);
    if (!second)
        return {false};
    return firstIsPlumb ? straighten(*second, *first, points, picture, focalLength)
                        : straighten(*first, *second, points, picture, focalLength);
}

std::vector<PointD> NeutralLines(const std::vector<PointD> &parallel, Size picture)
{
    if (parallel.empty() || !SolvePerspective(KeystoningTool::Parallel, parallel, picture).valid)
        return {};
    const Line first{parallel[0], parallel[1]};
    const Line second{parallel[2], parallel[3]};
    const bool plumb = arePlumb(first, second);
    VanishingPoint along = *meeting(first, second, picture);
    VanishingPoint across = squareTo(along, plumb, false);
    if (along[plumb ? 1 : 0] < 0)
        along = -along;
    if (across[plumb ? 0 : 1] < 0)
        across = -across;

    // As far from the middle and as long as the lines that a tool starts with.
    const double unit = std::max(picture.width, picture.height);
    const double apart = (plumb ? picture.height : picture.width) / unit / 4;
    const double reach = (plumb ? picture.width : picture.height) / unit / 8;
    const auto place = [&](double forward, double aside) {
        const double x = forward * along[0];
        const double y = forward * along[1];
        const double wayX = across[0] - across[2] * x;
        const double wayY = across[1] - across[2] * y;
        const double step = aside / std::hypot(wayX, wayY);
        return Uncentred({unit * (x + step * wayX), unit * (y + step * wayY)}, picture);
    };
    if (plumb)
        return {place(apart, reach), place(apart, -reach), place(-apart, reach),
                place(-apart, -reach)};
    return {place(-apart, -reach), place(-apart, reach), place(apart, reach), place(apart, -reach)};
}

} // namespace Juv
