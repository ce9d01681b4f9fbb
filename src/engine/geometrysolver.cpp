#include "geometrysolver.h"

#include "convexpart.h"
#include "largestrectangle.h"
#include "matrices.h"
#include "perspectivesolver.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Juv {

// The picture goes through four stages, each with a size and pixels of its own:
//
//     stored       as in the file; the free warp moves places within it
//     undistorted  after the corrections of the lens; perspective and horizon work on it
//     canvas       straightened, but not cropped yet
//     output       the result, after crop, orientation and size
//
// Places are counted from the top left corner, centred ones from the middle, which lens,
// perspective and horizon leave where it is. The automatic crop looks at the "photograph": the
// undistorted picture, centred, in units of its own width and height.

namespace {

constexpr double kSliderStrength = 0.003;
constexpr double kLeastDepth = 0.2; // of the picture's places, with 1 at its middle
constexpr double kLargestGrowth = 2;
constexpr int kPointsPerBentSide = 32;
constexpr int kPointsPerWarpedSide = 256; // a few for each cell of the finest lattice

cv::Matx33d turning(double degrees)
{
    const double angle = degrees * std::numbers::pi / 180;
    const double c = std::cos(angle);
    const double s = std::sin(angle);
    return {c, -s, 0, s, c, 0, 0, 0, 1};
}

int rounded(double length)
{
    return std::max(1, static_cast<int>(std::lround(length)));
}

// Divides each side into as many steps as the function returns for its length.
template <typename Function>
std::vector<PointD> divided(const std::vector<PointD> &corners, Function stepsFor)
{
    std::vector<PointD> outline;
    for (size_t i = 0; i < corners.size(); ++i) {
        const PointD from = corners[i];
        const PointD to = corners[(i + 1) % corners.size()];
        const double steps = stepsFor(std::hypot(to.x - from.x, to.y - from.y));
        for (int step = 0; step < steps; ++step)
            outline.push_back(
                {from.x + step / steps * (to.x - from.x), from.y + step / steps * (to.y - from.y)});
    }
    return outline;
}

// Clockwise from the top left corner.
std::vector<PointD> centredRectangle(double width, double height, int pointsPerSide = 1)
{
    const double x = width / 2;
    const double y = height / 2;
    return divided({{-x, -y}, {x, -y}, {x, y}, {-x, y}}, [=](double) { return pointsPerSide; });
}

PointD clampedTo(Size stage, PointD point)
{
    return {std::clamp(point.x, 0.0, double(stage.width)),
            std::clamp(point.y, 0.0, double(stage.height))};
}

LensCurve distortionCurve(const LensParameters &lens, std::vector<double> measured)
{
    const double strength = lens.distortionStrength;
    switch (lens.distortion) {
    case Distortion::Off:
        return {};
    case Distortion::Barrel:
        return {LensCurve::Kind::Barrel, {0.2 * strength}};
    case Distortion::Pincushion:
        return {LensCurve::Kind::Pincushion, {0.2 * strength}};
    case Distortion::Fisheye:
        return {LensCurve::Kind::Fisheye, {1.2 * strength}};
    case Distortion::Auto:
        break;
    }
    for (double &coefficient : measured)
        coefficient *= strength;
    return {LensCurve::Kind::Polynomial, std::move(measured)};
}

LensMap lensMap(const LensParameters &lens, const GeometryFacts &facts)
{
    LensMap map;
    map.distortion = {distortionCurve(lens, facts.lensCoefficients),
                      std::hypot(facts.size.width, facts.size.height) / 2};
    const double focalLength = FocalLengthInPixels(facts.size, facts.focalLength35);
    if (lens.radial > 0)
        map.sphere = {LensCurve::Kind::Sphere, focalLength / std::sqrt(lens.radial)};
    if (lens.horizontal > 0)
        map.across = {LensCurve::Kind::Cylinder, focalLength / std::sqrt(lens.horizontal)};
    if (lens.vertical > 0)
        map.down = {LensCurve::Kind::Cylinder, focalLength / std::sqrt(lens.vertical)};
    return map;
}

struct UndistortedPicture
{
    Size size;
    // Centred outlines.
    std::vector<PointD> outline; ///< of all there is, which may reach beyond the size
    std::vector<PointD> wanted;  ///< of what the canvas has to hold
};

UndistortedPicture undistorted(const LensParameters &parameters, const LensMap &lens, Size stored)
{
    if (lens.isIdentity()) {
        const std::vector<PointD> corners = centredRectangle(stored.width, stored.height);
        return {stored, corners, corners};
    }
    std::vector<PointD> outline = centredRectangle(stored.width, stored.height, kPointsPerBentSide);
    for (PointD &point : outline)
        point = lens.forward(point);

    const Bounds bounds(outline);
    const double ratio = static_cast<double>(stored.width) / stored.height;
    double width = bounds.width();
    double height = bounds.height();
    if (!parameters.keepsAll) {
        const PlaneMap fromPhotograph(Plain(Scaling(width, height)));
        const RectD filled =
            LargestRectangle(outline, parameters.keepsRatio ? ratio : 0, fromPhotograph);
        width = filled.width;
        height = filled.height;
    } else if (parameters.keepsRatio) {
        width = std::max(width, height * ratio);
        height = width / ratio;
    }
    const bool isFramed = parameters.keepsRatio || !parameters.keepsAll;
    return {{rounded(width), rounded(height)},
            outline,
            isFramed ? centredRectangle(width, height) : outline};
}

// How far a place is from the horizon, beyond which there is no picture.
double depthAt(const cv::Matx33d &matrix, PointD point)
{
    return matrix(2, 0) * point.x + matrix(2, 1) * point.y + matrix(2, 2);
}

bool isInSight(const cv::Matx33d &matrix, const std::vector<PointD> &outline)
{
    constexpr double kRounding = 1e-9;
    return std::all_of(outline.begin(), outline.end(), [&](PointD point) {
        return depthAt(matrix, point) > kLeastDepth - kRounding;
    });
}

// A slider that would push the picture over the horizon stops having an effect instead.
cv::Matx33d tilted(const cv::Matx33d &matrix, double across, double down,
                   const std::vector<PointD> &picture)
{
    const auto tiltedBy = [&](double part) {
        return cv::Matx33d(1, 0, 0, 0, 1, 0, part * across, part * down, 1) * matrix;
    };
    double part = 1;
    for (const PointD point : picture) {
        const double before = depthAt(matrix, point);
        const double loss = before - depthAt(tiltedBy(1), point);
        if (loss > 0)
            part = std::min(part, std::max(0.0, before - kLeastDepth) / loss);
    }
    return tiltedBy(part);
}

// A matrix between centred places; none when the points can't be straightened. As the perspective
// gets weaker, the picture comes back to how it looks without: turned by the angle `level`.
std::optional<cv::Matx33d> perspectiveOf(const PerspectiveParameters &parameters,
                                         const std::vector<PointD> &points,
                                         const UndistortedPicture &picture,
                                         std::optional<double> focalLength, double level)
{
    const double width = picture.size.width;
    const double height = picture.size.height;
    cv::Matx33d matrix = cv::Matx33d::eye();
    if (!points.empty()) {
        std::vector<PointD> pixels;
        for (const PointD point : points)
            pixels.push_back({point.x * width, point.y * height});
        const PerspectiveSolution solution = SolvePerspective(parameters.tool, pixels, picture.size,
                                                              focalLength, parameters.isSideways);
        if (!solution.valid)
            return {};
        matrix = Moving(-width / 2, -height / 2) * cv::Matx33d(solution.matrix.data()) *
                 Moving(width / 2, height / 2);
    }
    matrix *= 1 / matrix(2, 2);
    matrix = tilted(matrix, kSliderStrength * parameters.leftRight * 2 / width,
                    kSliderStrength * parameters.upDown * 2 / height, picture.outline);

    if (parameters.blending < 1) {
        const cv::Matx33d back = matrix.inv();
        const cv::Matx33d blended =
            turning(-level) * (1 - parameters.blending) + back * (parameters.blending / back(2, 2));
        matrix = blended.inv();
    }
    matrix *= 1 / matrix(2, 2);
    return isInSight(matrix, picture.outline) ? std::optional(matrix) : std::nullopt;
}

std::vector<PointD> mapped(std::vector<PointD> points, const cv::Matx33d &matrix)
{
    const PlaneMap map(Plain(matrix));
    for (PointD &point : points)
        point = map.forward(point);
    return points;
}

// The angle that levels the picture once its perspective is corrected.
AutoHorizon horizonOf(std::vector<LineSegment> lines, const cv::Matx33d &perspective, Size picture,
                      bool isSideways)
{
    const double x = picture.width / 2.0;
    const double y = picture.height / 2.0;
    const PlaneMap map(Plain(Moving(x, y) * perspective * Moving(-x, -y)));
    for (LineSegment &line : lines)
        line = {map.forward(line.from), map.forward(line.to)};
    return FindHorizon(lines, picture, isSideways);
}

struct Stage
{
    Size size;
    cv::Matx33d matrix; ///< from the stage before
};

// The matrix takes centred places.
Stage canvasOf(const cv::Matx33d &straightening, const std::vector<PointD> &wanted, Size stored,
               bool keepsSize)
{
    if (keepsSize)
        return {stored, Moving(stored.width / 2.0, stored.height / 2.0) * straightening};
    const Bounds bounds(mapped(wanted, straightening));
    const double shrink = std::min({1.0, kLargestGrowth * stored.width / bounds.width(),
                                    kLargestGrowth * stored.height / bounds.height()});
    const Size size{rounded(bounds.width() * shrink), rounded(bounds.height() * shrink)};
    const PointD middle = bounds.middle();
    return {size,
            Moving(size.width / 2.0 - middle.x * shrink, size.height / 2.0 - middle.y * shrink) *
                Scaling(shrink, shrink) * straightening};
}

// An untouched picture has nothing to crop, unless it is to get another shape.
bool isWhole(const std::vector<PointD> &outline, Size canvas, double ratio)
{
    const double width = canvas.width;
    const double height = canvas.height;
    return outline == std::vector<PointD>{{0, 0}, {width, 0}, {width, height}, {0, height}} &&
           (ratio <= 0 || ratio == width / height);
}

std::array<double, 4> inFractions(const RectD &rect, Size canvas)
{
    constexpr double kNothing = 1e-4; // less than any pixel
    const auto fraction = [](double length, int whole) {
        const double value = std::clamp(length / whole, 0.0, 1.0);
        return value < kNothing ? 0.0 : value > 1 - kNothing ? 1.0 : value;
    };
    const double left = fraction(rect.x, canvas.width);
    const double top = fraction(rect.y, canvas.height);
    const double width = fraction(rect.x + rect.width, canvas.width) - left;
    const double height = fraction(rect.y + rect.height, canvas.height) - top;
    if (width < kNothing || height < kNothing)
        return {0, 0, 1, 1}; // a warp has moved all of the picture away
    return {left, top, width, height};
}

// In whole pixels, at least one.
Rect cropInPixels(const std::array<double, 4> &crop, Size canvas)
{
    const auto pixel = [](double place, int lowest, int highest) {
        return std::clamp(static_cast<int>(std::lround(place)), lowest, highest);
    };
    const int left = pixel(crop[0] * canvas.width, 0, canvas.width - 1);
    const int top = pixel(crop[1] * canvas.height, 0, canvas.height - 1);
    const int right = pixel((crop[0] + crop[2]) * canvas.width, left + 1, canvas.width);
    const int bottom = pixel((crop[1] + crop[3]) * canvas.height, top + 1, canvas.height);
    return {left, top, right - left, bottom - top};
}

cv::Matx33d orienting(int orientation, Size size)
{
    const double w = size.width;
    const double h = size.height;
    switch (orientation) {
    case 2:
        return {-1, 0, w, 0, 1, 0, 0, 0, 1};
    case 3:
        return {-1, 0, w, 0, -1, h, 0, 0, 1};
    case 4:
        return {1, 0, 0, 0, -1, h, 0, 0, 1};
    case 5:
        return {0, -1, h, -1, 0, w, 0, 0, 1};
    case 6:
        return {0, -1, h, 1, 0, 0, 0, 0, 1};
    case 7:
        return {0, 1, 0, 1, 0, 0, 0, 0, 1};
    case 8:
        return {0, 1, 0, -1, 0, w, 0, 0, 1};
    default:
        return cv::Matx33d::eye();
    }
}

Stage outputOf(const std::array<double, 4> &crop, const OutputParameters &parameters, Size canvas)
{
    const Rect rect = cropInPixels(crop, canvas);
    Size size{rect.width, rect.height};
    cv::Matx33d matrix = orienting(parameters.orientation, size) * Moving(-rect.x, -rect.y);
    if (parameters.orientation > 4)
        std::swap(size.width, size.height);

    const int longer = std::max(size.width, size.height);
    if (parameters.longerSide <= 0 || parameters.longerSide >= longer)
        return {size, matrix};
    const double shrink = static_cast<double>(parameters.longerSide) / longer;
    const Size reduced{rounded(size.width * shrink), rounded(size.height * shrink)};
    return {reduced, Scaling(static_cast<double>(reduced.width) / size.width,
                             static_cast<double>(reduced.height) / size.height) *
                         matrix};
}

class Solver
{
public:
    Solver(const Corrections &corrections, const GeometryFacts &facts,
           const PictureContent &content);
    SolvedGeometry solve();

private:
    PointD undistort(PointD storedPoint) const;
    std::vector<LineSegment> undistortedLines(std::vector<LineSegment> lines) const;
    AutoPerspective findPerspective(decltype(FindPerspective) find,
                                    const std::vector<LineSegment> &lines) const;
    std::optional<cv::Matx33d> solvePerspective();
    AutoHorizon findHorizon(const cv::Matx33d &perspective) const;
    double solveIncludedHorizon();
    double solveHorizon(const cv::Matx33d &perspective);
    std::vector<PointD> warpedOutline() const;
    Subject subject(const PlaneMap &fromPhotograph) const;
    std::array<double, 4> automaticCrop(const cv::Matx33d &toCanvas) const;

    const Corrections &m_corrections;
    const PerspectiveParameters &m_parameters;
    const GeometryFacts &m_facts;
    const PictureContent &m_content;
    std::shared_ptr<PictureGeometry> m_geometry = std::make_shared<PictureGeometry>();
    UndistortedPicture m_undistorted;
    SolvedGeometry m_solved;
};

Solver::Solver(const Corrections &corrections, const GeometryFacts &facts,
               const PictureContent &content)
    : m_corrections(corrections),
      m_parameters(corrections.perspective),
      m_facts(facts),
      m_content(content)
{
    m_geometry->stored = facts.size;
    m_geometry->lens = lensMap(corrections.lens, facts);
    m_geometry->warp = facts.warp;
    m_geometry->warpGrids = corrections.warpGrids;
    m_undistorted = undistorted(corrections.lens, m_geometry->lens, facts.size);
}

SolvedGeometry Solver::solve()
{
    const std::optional<cv::Matx33d> perspective = solvePerspective();
    if (!perspective)
        return m_solved;
    const cv::Matx33d straightening =
        Scaling(m_parameters.growthAcross(), m_parameters.growthDown()) *
        turning(solveHorizon(*perspective)) * *perspective;
    const Stage canvas =
        canvasOf(straightening, m_undistorted.wanted, m_facts.size, m_parameters.keepsSize);
    m_geometry->canvas = canvas.size;
    // Until there is a crop, the canvas is the output.
    m_geometry->plane = PlaneMap(Plain(canvas.matrix));
    m_solved.automaticCrop = automaticCrop(canvas.matrix);

    const CropParameters &crop = m_corrections.crop;
    const Stage output = outputOf(crop.automatic ? m_solved.automaticCrop : crop.rect,
                                  m_corrections.output, canvas.size);
    m_geometry->output = output.size;
    m_geometry->plane = PlaneMap(Plain(output.matrix * canvas.matrix));
    m_geometry->canvasToOutput = PlaneMap(Plain(output.matrix));
    m_solved.geometry = m_geometry;
    return m_solved;
}

PointD Solver::undistort(PointD storedPoint) const
{
    return Uncentred(m_geometry->lens.forward(Centred(storedPoint, m_facts.size)),
                     m_undistorted.size);
}

std::vector<LineSegment> Solver::undistortedLines(std::vector<LineSegment> lines) const
{
    for (LineSegment &line : lines)
        line = {undistort(line.from), undistort(line.to)};
    return lines;
}

// Correcting the lens must not end a correction of the perspective that the user sees. When the
// undistorted lines aren't enough, those of the stored picture decide.
AutoPerspective Solver::findPerspective(decltype(FindPerspective) find,
                                        const std::vector<LineSegment> &lines) const
{
    const AutoLines wanted = *m_parameters.automatic;
    const bool isSideways = m_parameters.isSideways;
    AutoPerspective found = find(undistortedLines(lines), wanted, m_undistorted.size, isSideways);
    if (found.status == AutoStatus::Ok || m_geometry->lens.isIdentity())
        return found;
    AutoPerspective stored = find(lines, wanted, m_facts.size, isSideways);
    if (stored.points.empty() || stored.status == found.status)
        return found;
    for (PointD &point : stored.points)
        point = undistort(point);
    return stored;
}

std::optional<cv::Matx33d> Solver::solvePerspective()
{
    std::vector<PointD> points = m_parameters.points;
    const Size size = m_undistorted.size;
    if (m_parameters.automatic) {
        AutoPerspective found = findPerspective(FindPerspective, m_content.lines());
        if (found.points.empty())
            found = findPerspective(FindDistantPerspective, m_content.allLines());
        for (PointD &point : found.points)
            point = {point.x / size.width, point.y / size.height};
        m_solved.perspectiveStatus = found.status;
        m_solved.perspectivePoints = points = std::move(found.points);
    }
    std::optional<double> focalLength;
    if (m_facts.focalLength35)
        focalLength = FocalLengthInPixels(m_facts.size, m_facts.focalLength35);
    const double level = solveIncludedHorizon();
    const std::optional<cv::Matx33d> perspective =
        perspectiveOf(m_parameters, points, m_undistorted, focalLength, level);
    if (perspective || !m_parameters.automatic)
        return perspective;
    // A strong fisheye correction stretches the picture too far for what was found.
    m_solved.perspectiveStatus = AutoStatus::NotEnoughLines;
    m_solved.perspectivePoints.clear();
    return perspectiveOf(m_parameters, {}, m_undistorted, focalLength, level);
}

// As for the perspective, lines of the stored picture decide when the undistorted ones don't.
AutoHorizon Solver::findHorizon(const cv::Matx33d &perspective) const
{
    const auto find = [&](const std::vector<LineSegment> &lines, Size picture) {
        return horizonOf(lines, perspective, picture, m_parameters.isHorizonSideways);
    };
    const AutoHorizon found = find(undistortedLines(m_content.lines()), m_undistorted.size);
    return found.status == AutoStatus::Ok ? found : find(m_content.lines(), m_facts.size);
}

// The turn by the horizon that the perspective includes. An automatic horizon has nothing to do
// beside an automatic perspective, until that gets weaker.
double Solver::solveIncludedHorizon()
{
    if (!m_parameters.automatic || !m_parameters.autoHorizon)
        return m_parameters.horizonBase;
    m_solved.horizonStatus = AutoStatus::Disabled;
    if (m_parameters.blending == 1)
        return 0;
    const AutoHorizon found = findHorizon(cv::Matx33d::eye());
    if (found.status != AutoStatus::Ok)
        return 0;
    m_solved.horizonStatus = found.status;
    m_solved.horizon = found.angle;
    return found.angle;
}

double Solver::solveHorizon(const cv::Matx33d &perspective)
{
    if (!m_parameters.autoHorizon)
        return m_parameters.horizon - m_parameters.horizonBase;
    if (m_parameters.automatic)
        return 0;
    const AutoHorizon found = findHorizon(perspective);
    m_solved.horizonStatus = found.status;
    if (found.status != AutoStatus::Ok)
        return 0;
    m_solved.horizon = found.angle + m_parameters.horizonBase;
    return found.angle;
}

// Of what a crop may take, on the canvas.
std::vector<PointD> Solver::warpedOutline() const
{
    constexpr auto kWithout = PictureGeometry::Warp::Without;
    const Size stored = m_facts.size;
    std::vector<PointD> outline =
        centredRectangle(stored.width, stored.height, kPointsPerWarpedSide);
    for (PointD &point : outline) {
        point = m_geometry->warp->forward(Uncentred(point, stored));
        // What was dragged out of the canvas must not leave bays beside it.
        const PointD inside = clampedTo(stored, point);
        if (inside == point)
            continue;
        const PointD seen = m_geometry->toStored(
            clampedTo(m_geometry->canvas, m_geometry->toOutput(point, kWithout)), kWithout);
        point = clampedTo(stored, seen) == seen ? inside : seen;
    }
    outline = ConvexPart(outline);
    if (!m_geometry->lens.isIdentity()) {
        const double distance = double(std::min(stored.width, stored.height)) / kPointsPerBentSide;
        outline = divided(outline, [=](double length) { return std::ceil(length / distance); });
    }
    for (PointD &point : outline)
        point = m_geometry->toOutput(point, kWithout);
    return outline;
}

// What stands out in the picture, as places of the photograph.
Subject Solver::subject(const PlaneMap &fromPhotograph) const
{
    const cv::Matx33d shown = orienting(m_corrections.output.orientation, m_facts.size);
    const PointD up{-shown(1, 0), -shown(1, 1)};
    const PictureDetails details = m_content.details();
    const PointD top = up.x < 0   ? details.left
                       : up.x > 0 ? details.right
                       : up.y < 0 ? details.top
                                  : details.bottom;
    const auto inPhotograph = [&](PointD place) {
        return fromPhotograph.back(m_geometry->toOutput(
            {(place.x + 0.5) * m_facts.size.width, (place.y + 0.5) * m_facts.size.height}));
    };
    return {inPhotograph(details.middle), inPhotograph(top), up};
}

std::array<double, 4> Solver::automaticCrop(const cv::Matx33d &toCanvas) const
{
    const Size canvas = m_geometry->canvas;
    const double ownRatio = static_cast<double>(m_facts.size.width) / m_facts.size.height;
    const double ratio = m_corrections.crop.ratio == 0 ? ownRatio : m_corrections.crop.ratio;
    const std::vector<PointD> outline =
        m_geometry->warp ? warpedOutline() : mapped(m_undistorted.outline, toCanvas);
    if (isWhole(outline, canvas, ratio))
        return {0, 0, 1, 1};
    const PlaneMap fromPhotograph(
        Plain(toCanvas * Scaling(m_undistorted.size.width, m_undistorted.size.height)));
    const RectD frame{0, 0, double(canvas.width), double(canvas.height)};
    return inFractions(
        LargestRectangle(outline, ratio, fromPhotograph, subject(fromPhotograph), frame), canvas);
}

} // namespace

SolvedGeometry SolveGeometry(const Corrections &corrections, const GeometryFacts &facts,
                             const PictureContent &content)
{
    return Solver(corrections, facts, content).solve();
}

} // namespace Juv
