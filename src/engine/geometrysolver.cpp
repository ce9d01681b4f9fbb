#include "geometrysolver.h"

#include "convexpart.h"
#include "largestrectangle.h"
#include "matrices.h"
#include "perspectivesolver.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Juv {

namespace {

constexpr double kSliderStrength = 0.003;
constexpr double kLeastDepth = 0.2; // of the picture's places, with 1 at its middle
constexpr double kLargestGrowth = 2;
constexpr int kPointsPerBentSide = 32;
constexpr int kPointsPerWarpedSide = 256; // a few for each cell of the finest lattice

struct Bounds
{
    double left = HUGE_VAL;
    double top = HUGE_VAL;
    double right = -HUGE_VAL;
    double bottom = -HUGE_VAL;

    explicit Bounds(const std::vector<PointD> &points)
    {
        for (const PointD point : points) {
            left = std::min(left, point.x);
            top = std::min(top, point.y);
            right = std::max(right, point.x);
            bottom = std::max(bottom, point.y);
        }
    }
    double width() const { return right - left; }
    double height() const { return bottom - top; }
    PointD middle() const { return {(left + right) / 2, (top + bottom) / 2}; }
};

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

// Clockwise from the top left corner, about the middle.
std::vector<PointD> rectangleOutline(double width, double height, int pointsPerSide)
{
    const PointD corners[] = {{-width / 2, -height / 2},
                              {width / 2, -height / 2},
                              {width / 2, height / 2},
                              {-width / 2, height / 2}};
    std::vector<PointD> outline;
    for (int side = 0; side < 4; ++side) {
        const PointD from = corners[side];
        const PointD to = corners[(side + 1) % 4];
        for (int i = 0; i < pointsPerSide; ++i) {
            const double t = static_cast<double>(i) / pointsPerSide;
            outline.push_back({from.x + t * (to.x - from.x), from.y + t * (to.y - from.y)});
        }
    }
    return outline;
}

std::vector<PointD> withPointsBetween(const std::vector<PointD> &corners, double distance)
{
    std::vector<PointD> outline;
    for (size_t i = 0; i < corners.size(); ++i) {
        const PointD from = corners[i];
        const PointD to = corners[(i + 1) % corners.size()];
        const double steps = std::ceil(std::hypot(to.x - from.x, to.y - from.y) / distance);
        for (int step = 0; step < steps; ++step)
            outline.push_back(
                {from.x + step / steps * (to.x - from.x), from.y + step / steps * (to.y - from.y)});
    }
    return outline;
}

PointD heldIn(Size frame, PointD point)
{
    return {std::clamp(point.x, 0.0, double(frame.width)),
            std::clamp(point.y, 0.0, double(frame.height))};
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
    if (lens.horizontal > 0) {
        map.cylinder.across = LensCurve::Kind::Cylinder;
        map.cylinder.unitAcross = focalLength / std::sqrt(lens.horizontal);
    }
    if (lens.vertical > 0) {
        map.cylinder.down = LensCurve::Kind::Cylinder;
        map.cylinder.unitDown = focalLength / std::sqrt(lens.vertical);
    }
    return map;
}

/// The canvas after the lens corrections, which perspective works on.
struct LensCanvas
{
    Size size;
    std::vector<PointD> picture; ///< outline of all that the picture fills
    std::vector<PointD> wanted;  ///< outline of what the result has to hold
};

LensCanvas lensCanvas(const LensParameters &parameters, const LensMap &lens, Size stored)
{
    if (lens.isIdentity()) {
        const std::vector<PointD> corners = rectangleOutline(stored.width, stored.height, 1);
        return {stored, corners, corners};
    }
    LensCanvas canvas;
    canvas.picture = rectangleOutline(stored.width, stored.height, kPointsPerBentSide);
    for (PointD &point : canvas.picture)
        point = lens.forward(point);

    const double ratio = static_cast<double>(stored.width) / stored.height;
    double width = 0;
    double height = 0;
    if (parameters.keepsAll) {
        const Bounds bounds(canvas.picture);
        width = bounds.width();
        height = bounds.height();
        if (parameters.keepsRatio) {
            width = std::max(width, height * ratio);
            height = width / ratio;
        }
    } else {
        const Bounds bounds(canvas.picture);
        const PlaneMap photograph(Plain(Scaling(bounds.width(), bounds.height())));
        const RectD filled =
            LargestRectangle(canvas.picture, parameters.keepsRatio ? ratio : 0, photograph);
        width = filled.width;
        height = filled.height;
    }
    canvas.size = {rounded(width), rounded(height)};
    const bool isFramed = parameters.keepsRatio || !parameters.keepsAll;
    canvas.wanted = isFramed ? rectangleOutline(width, height, 1) : canvas.picture;
    return canvas;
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

// All about the middle of the canvas, which stays where it is.
struct BlendedPerspective
{
    bool valid = true;
    cv::Matx33d matrix = cv::Matx33d::eye();
};

BlendedPerspective perspectiveOf(const PerspectiveParameters &parameters,
                                 const std::vector<PointD> &points, const LensCanvas &canvas,
                                 std::optional<double> focalLength)
{
    const double width = canvas.size.width;
    const double height = canvas.size.height;
    cv::Matx33d matrix = cv::Matx33d::eye();
    if (!points.empty()) {
        std::vector<PointD> pixels;
        for (const PointD point : points)
            pixels.push_back({point.x * width, point.y * height});
        const PerspectiveSolution solution = SolvePerspective(parameters.tool, pixels, canvas.size,
                                                              focalLength, parameters.isSideways);
        if (!solution.valid)
            return {false};
        matrix = Moving(-width / 2, -height / 2) * cv::Matx33d(solution.matrix.data()) *
                 Moving(width / 2, height / 2);
    }
    matrix *= 1 / matrix(2, 2);
    matrix = tilted(matrix, kSliderStrength * parameters.leftRight * 2 / width,
                    kSliderStrength * parameters.upDown * 2 / height, canvas.picture);

    if (parameters.blending < 1) {
        const cv::Matx33d back = matrix.inv();
        const cv::Matx33d blended = cv::Matx33d::eye() * (1 - parameters.blending) +
                                    back * (parameters.blending / back(2, 2));
        matrix = blended.inv();
    }
    matrix *= 1 / matrix(2, 2);
    return {isInSight(matrix, canvas.picture), matrix};
}

std::vector<PointD> mapped(std::vector<PointD> points, const cv::Matx33d &matrix)
{
    const PlaneMap map(Plain(matrix));
    for (PointD &point : points)
        point = map.forward(point);
    return points;
}

// The angle that levels the picture once its perspective is corrected.
AutoHorizon horizonOf(std::vector<LineSegment> lines, const cv::Matx33d &perspective, Size canvas,
                      bool isSideways)
{
    const double x = canvas.width / 2.0;
    const double y = canvas.height / 2.0;
    const PlaneMap map(Plain(Moving(x, y) * perspective * Moving(-x, -y)));
    for (LineSegment &line : lines)
        line = {map.forward(line.from), map.forward(line.to)};
    return FindHorizon(lines, canvas, isSideways);
}

// Places the corrected picture on its canvas.
cv::Matx33d fitCanvas(const cv::Matx33d &matrix, const std::vector<PointD> &wanted, Size stored,
                      bool keepsSize, Size &canvas)
{
    const Bounds bounds(mapped(wanted, matrix));
    if (keepsSize) {
        canvas = stored;
        return Moving(stored.width / 2.0, stored.height / 2.0) * matrix;
    }
    const double shrink = std::min({1.0, kLargestGrowth * stored.width / bounds.width(),
                                    kLargestGrowth * stored.height / bounds.height()});
    canvas = {rounded(bounds.width() * shrink), rounded(bounds.height() * shrink)};
    const PointD middle = bounds.middle();
    return Moving(canvas.width / 2.0 - middle.x * shrink, canvas.height / 2.0 - middle.y * shrink) *
           Scaling(shrink, shrink) * matrix;
}

// An untouched picture has nothing to crop, unless it is to get another shape.
bool isWhole(const std::vector<PointD> &picture, Size canvas, double ratio)
{
    const double width = canvas.width;
    const double height = canvas.height;
    return picture == std::vector<PointD>{{0, 0}, {width, 0}, {width, height}, {0, height}} &&
           (ratio <= 0 || ratio == width / height);
}

std::array<double, 4> automaticCrop(const std::vector<PointD> &picture, Size canvas, double ratio,
                                    const PlaneMap &photograph, const Subject &subject)
{
    const RectD frame{0, 0, double(canvas.width), double(canvas.height)};
    const RectD rect = LargestRectangle(picture, ratio, photograph, subject, frame);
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

// A stretch in whole pixels, at least one.
void cropSide(double start, double length, int whole, double &from, int &size)
{
    const int first = std::clamp(static_cast<int>(std::lround(start * whole)), 0, whole - 1);
    const int last =
        std::clamp(static_cast<int>(std::lround((start + length) * whole)), first + 1, whole);
    from = first;
    size = last - first;
}

cv::Matx33d orienting(int orientation, Size stored)
{
    const double w = stored.width;
    const double h = stored.height;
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

// Crop, orientation and size, from the canvas on.
cv::Matx33d outputMatrix(const std::array<double, 4> &crop, const OutputParameters &parameters,
                         Size canvas, Size &output)
{
    double left = 0;
    double top = 0;
    cropSide(crop[0], crop[2], canvas.width, left, output.width);
    cropSide(crop[1], crop[3], canvas.height, top, output.height);
    cv::Matx33d matrix = orienting(parameters.orientation, output) * Moving(-left, -top);
    if (parameters.orientation > 4)
        std::swap(output.width, output.height);

    const int longer = std::max(output.width, output.height);
    if (parameters.longerSide > 0 && parameters.longerSide < longer) {
        const double shrink = static_cast<double>(parameters.longerSide) / longer;
        const Size full = output;
        output = {rounded(full.width * shrink), rounded(full.height * shrink)};
        matrix = Scaling(static_cast<double>(output.width) / full.width,
                         static_cast<double>(output.height) / full.height) *
                 matrix;
    }
    return matrix;
}

class Solver
{
public:
    Solver(const Corrections &corrections, const GeometryFacts &facts,
           const PictureContent &content);
    SolvedGeometry solve();

private:
    PointD onLensCanvas(PointD point) const;
    std::vector<LineSegment> linesOnLensCanvas() const;
    AutoPerspective findPerspective() const;
    BlendedPerspective solvePerspective();
    double solveHorizon(const cv::Matx33d &perspective);
    std::vector<PointD> warpedPicture() const;
    Subject subject(const PlaneMap &photograph) const;
    void placeOnOutput(const cv::Matx33d &toCanvas);

    const Corrections &m_corrections;
    const PerspectiveParameters &m_parameters;
    const GeometryFacts &m_facts;
    const PictureContent &m_content;
    std::shared_ptr<PictureGeometry> m_geometry = std::make_shared<PictureGeometry>();
    LensCanvas m_canvas;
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
    m_canvas = lensCanvas(corrections.lens, m_geometry->lens, facts.size);
}

SolvedGeometry Solver::solve()
{
    const BlendedPerspective perspective = solvePerspective();
    if (!perspective.valid)
        return m_solved;
    const cv::Matx33d corrected = Scaling(m_parameters.growthAcross(), m_parameters.growthDown()) *
                                  turning(solveHorizon(perspective.matrix)) * perspective.matrix;
    placeOnOutput(fitCanvas(corrected, m_canvas.wanted, m_facts.size, m_parameters.keepsSize,
                            m_geometry->canvas));
    m_solved.geometry = m_geometry;
    return m_solved;
}

PointD Solver::onLensCanvas(PointD point) const
{
    const PointD place = m_geometry->lens.forward(
        {point.x - m_facts.size.width / 2.0, point.y - m_facts.size.height / 2.0});
    return {place.x + m_canvas.size.width / 2.0, place.y + m_canvas.size.height / 2.0};
}

std::vector<LineSegment> Solver::linesOnLensCanvas() const
{
    std::vector<LineSegment> lines = m_content.lines();
    for (LineSegment &line : lines)
        line = {onLensCanvas(line.from), onLensCanvas(line.to)};
    return lines;
}

// A correction of the lens must not end one that the user sees. Where the lines behind it tell too
// little, those of the stored picture decide.
AutoPerspective Solver::findPerspective() const
{
    const auto find = [this](const std::vector<LineSegment> &lines, Size canvas) {
        return FindPerspective(lines, *m_parameters.automatic, canvas, m_parameters.isSideways);
    };
    AutoPerspective found = find(linesOnLensCanvas(), m_canvas.size);
    if (found.status == AutoStatus::Ok || m_geometry->lens.isIdentity())
        return found;
    AutoPerspective stored = find(m_content.lines(), m_facts.size);
    if (stored.points.empty() || stored.status == found.status)
        return found;
    for (PointD &point : stored.points)
        point = onLensCanvas(point);
    return stored;
}

BlendedPerspective Solver::solvePerspective()
{
    std::vector<PointD> points = m_parameters.points;
    const Size canvas = m_canvas.size;
    if (m_parameters.automatic) {
        AutoPerspective found = findPerspective();
        for (PointD &point : found.points)
            point = {point.x / canvas.width, point.y / canvas.height};
        m_solved.perspectiveStatus = found.status;
        m_solved.perspectivePoints = points = std::move(found.points);
    }
    std::optional<double> focalLength;
    if (m_facts.focalLength35)
        focalLength = FocalLengthInPixels(m_facts.size, m_facts.focalLength35);
    const BlendedPerspective perspective =
        perspectiveOf(m_parameters, points, m_canvas, focalLength);
    if (perspective.valid || !m_parameters.automatic)
        return perspective;
    // A strong fisheye correction stretches the picture too far for what was found.
    m_solved.perspectiveStatus = AutoStatus::NotEnoughLines;
    m_solved.perspectivePoints.clear();
    return perspectiveOf(m_parameters, {}, m_canvas, focalLength);
}

double Solver::solveHorizon(const cv::Matx33d &perspective)
{
    if (!m_parameters.autoHorizon)
        return m_parameters.horizon - m_parameters.horizonBase;
    if (m_parameters.automatic) {
        m_solved.horizonStatus = AutoStatus::Disabled;
        return 0;
    }
    const auto find = [&](const std::vector<LineSegment> &lines, Size canvas) {
        return horizonOf(lines, perspective, canvas, m_parameters.isHorizonSideways);
    };
    AutoHorizon found = find(linesOnLensCanvas(), m_canvas.size);
    if (found.status != AutoStatus::Ok)
        found = find(m_content.lines(), m_facts.size); // as for the perspective
    m_solved.horizonStatus = found.status;
    if (found.status != AutoStatus::Ok)
        return 0;
    m_solved.horizon = found.angle + m_parameters.horizonBase;
    return found.angle;
}

// The outline of what a crop may take, on the canvas.
std::vector<PointD> Solver::warpedPicture() const
{
    constexpr auto kWithout = PictureGeometry::Warp::Without;
    const Size stored = m_facts.size;
    std::vector<PointD> outline =
        rectangleOutline(stored.width, stored.height, kPointsPerWarpedSide);
    for (PointD &point : outline) {
        point = m_geometry->warp->forward(
            {point.x + stored.width / 2.0, point.y + stored.height / 2.0});
        // What was drawn out of the canvas must not make bays of the places beside it.
        const PointD inside = heldIn(stored, point);
        if (inside == point)
            continue;
        const PointD seen = m_geometry->toStored(
            heldIn(m_geometry->canvas, m_geometry->toOutput(point, kWithout)), kWithout);
        point = heldIn(stored, seen) == seen ? inside : seen;
    }
    outline = ConvexPart(outline);
    if (!m_geometry->lens.isIdentity())
        outline = withPointsBetween(outline, double(std::min(stored.width, stored.height)) /
                                                 kPointsPerBentSide);
    for (PointD &point : outline)
        point = m_geometry->toOutput(point, kWithout);
    return outline;
}

// What stands out, as the lens' canvas shows it.
Subject Solver::subject(const PlaneMap &photograph) const
{
    const cv::Matx33d shown = orienting(m_corrections.output.orientation, m_facts.size);
    const PointD up{-shown(1, 0), -shown(1, 1)};
    const PictureDetails details = m_content.details();
    const PointD top = up.x < 0   ? details.left
                       : up.x > 0 ? details.right
                       : up.y < 0 ? details.top
                                  : details.bottom;
    const auto shownAt = [&](PointD place) {
        return photograph.back(m_geometry->toOutput(
            {(place.x + 0.5) * m_facts.size.width, (place.y + 0.5) * m_facts.size.height}));
    };
    return {shownAt(details.middle), shownAt(top), up};
}

void Solver::placeOnOutput(const cv::Matx33d &toCanvas)
{
    const CropParameters &crop = m_corrections.crop;
    const double ownRatio = static_cast<double>(m_facts.size.width) / m_facts.size.height;
    const double ratio = crop.ratio == 0 ? ownRatio : crop.ratio;
    m_geometry->plane = PlaneMap(Plain(toCanvas)); // until there is a crop
    const std::vector<PointD> picture =
        m_geometry->warp ? warpedPicture() : mapped(m_canvas.picture, toCanvas);
    if (!isWhole(picture, m_geometry->canvas, ratio)) {
        const PlaneMap photograph(
            Plain(toCanvas * Scaling(m_canvas.size.width, m_canvas.size.height)));
        m_solved.automaticCrop =
            automaticCrop(picture, m_geometry->canvas, ratio, photograph, subject(photograph));
    }
    const cv::Matx33d toOutput =
        outputMatrix(crop.active && crop.automatic ? m_solved.automaticCrop : crop.rect,
                     m_corrections.output, m_geometry->canvas, m_geometry->output);
    m_geometry->plane = PlaneMap(Plain(toOutput * toCanvas));
    m_geometry->canvasToOutput = PlaneMap(Plain(toOutput));
}

} // namespace

SolvedGeometry SolveGeometry(const Corrections &corrections, const GeometryFacts &facts,
                             const PictureContent &content)
{
    return Solver(corrections, facts, content).solve();
}

} // namespace Juv
