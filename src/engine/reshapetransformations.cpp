#include "reshapetransformations.h"

#include "matrices.h"
#include "perspectivesolver.h"
#include "pointmaps.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <optional>

namespace Juv {

namespace {

constexpr double kShortestLine = 0.01; // of the longer side
constexpr double kMostSlider = 200;

float falloff(double distance)
{
    if (distance >= 1)
        return 0;
    return static_cast<float>((1 - distance) * (1 - distance) * (1 + 2 * distance));
}

// 1 for selected points, less for their neighbours, 0 from the reach on.
std::vector<float> weightsAround(const std::vector<PointF> &points, const GridSelection &selection,
                                 double reach)
{
    std::vector<float> weights(points.size(), 0.0f);
    std::vector<PointF> selected;
    for (const uint64_t index : selection) {
        if (index < points.size()) {
            selected.push_back(points[index]);
            weights[index] = 1;
        }
    }
    if (!(reach > 0))
        return weights;
    for (size_t i = 0; i < points.size(); ++i) {
        if (weights[i] == 1)
            continue;
        float nearest = std::numeric_limits<float>::max();
        for (const PointF point : selected) {
            const float x = point.x - points[i].x;
            const float y = point.y - points[i].y;
            nearest = std::min(nearest, x * x + y * y);
        }
        weights[i] = falloff(std::sqrt(nearest) / reach);
    }
    return weights;
}

// Borders that stick take no part. All others go their weight's share of the way.
template <typename Move>
std::vector<PointF> moved(const std::vector<PointF> &points, Size gridSize, bool freeBorders,
                          std::vector<float> &weights, Move move)
{
    std::vector<PointF> result = points;
    for (size_t i = 0; i < points.size(); ++i) {
        const int column = static_cast<int>(i) % gridSize.width;
        const int row = static_cast<int>(i) / gridSize.width;
        const bool isBorder =
            column == 0 || row == 0 || column == gridSize.width - 1 || row == gridSize.height - 1;
        if (isBorder && !freeBorders)
            weights[i] = 0;
        if (weights[i] == 0)
            continue;
        const PointF target = move(points[i]);
        result[i].x += weights[i] * (target.x - points[i].x);
        result[i].y += weights[i] * (target.y - points[i].y);
    }
    return result;
}

PointF middleOf(const std::vector<PointF> &points, const GridSelection &selection)
{
    double x = 0;
    double y = 0;
    int count = 0;
    for (const uint64_t index : selection) {
        if (index >= points.size())
            continue;
        x += points[index].x;
        y += points[index].y;
        ++count;
    }
    if (count == 0)
        return {};
    return {static_cast<float>(x / count), static_cast<float>(y / count)};
}

double longerSide(Size size)
{
    return std::max(size.width, size.height);
}

std::optional<double> focalLength35(const MetadataPtr &metadata)
{
    return metadata ? metadata->FocalLength35mm() : std::nullopt;
}

// The slider position that undoes the stretch of a picture so many focal lengths from its middle.
float sliderAt(double distance)
{
    return static_cast<float>(std::min(100 * (std::hypot(1.0, distance) - 1), kMostSlider));
}

float shrinkBy(float slider)
{
    return 1 / (1 + slider / 100);
}

// The corrected picture, which perspective lines are drawn on.
struct Frame
{
    PointD corner;
    Size size;
};

Frame frameOf(Size picture, const PointConverter &toCorrected)
{
    const auto width = static_cast<float>(picture.width);
    const auto height = static_cast<float>(picture.height);
    const std::vector<PointF> corners =
        toCorrected({{0, 0}, {width, 0}, {width, height}, {0, height}});
    if (corners.empty())
        return {{}, picture};
    const auto [left, right] = std::minmax_element(corners.begin(), corners.end(),
                                                   [](PointF a, PointF b) { return a.x < b.x; });
    const auto [top, bottom] = std::minmax_element(corners.begin(), corners.end(),
                                                   [](PointF a, PointF b) { return a.y < b.y; });
    return {{left->x, top->y},
            {static_cast<int>(std::lround(right->x - left->x)),
             static_cast<int>(std::lround(bottom->y - top->y))}};
}

struct Straightening
{
    PerspectiveValidity validity = PerspectiveValidity::Valid;
    Matrix3 matrix = kIdentity3;
};

// Turns the picture about its middle.
Matrix3 levelling(PointD from, PointD to, Size size)
{
    const double angle = std::atan((to.y - from.y) / (to.x - from.x));
    const double c = std::cos(angle);
    const double s = std::sin(angle);
    const double x = size.width / 2.0;
    const double y = size.height / 2.0;
    return {c, s, x - c * x - s * y, -s, c, y + s * x - c * y, 0, 0, 1};
}

// The segments come as pairs of points: one becomes level, two go one way, four make a rectangle.
Straightening straighten(const std::vector<PointF> &ends, Size picture,
                         const PointConverter &toCorrected, const MetadataPtr &metadata)
{
    const Frame frame = frameOf(picture, toCorrected);
    std::vector<PointD> points;
    for (const PointF end : ends)
        points.push_back({end.x - frame.corner.x, end.y - frame.corner.y});

    int steep = 0;
    for (size_t i = 0; i < points.size(); i += 2) {
        const double length =
            std::hypot(points[i + 1].x - points[i].x, points[i + 1].y - points[i].y);
        if (!(length >= kShortestLine * longerSide(frame.size)))
            return {PerspectiveValidity::TooShort};
        steep += Steepness(points[i], points[i + 1]) > std::numbers::pi / 4;
    }

    Matrix3 matrix;
    if (points.size() == 2) {
        if (steep > 0)
            return {PerspectiveValidity::TooSteep};
        matrix = levelling(points[0], points[1], frame.size);
    } else {
        if (points.size() == 8 && steep != 2)
            return {PerspectiveValidity::NotTwoAndTwo};
        std::optional<double> focalLength = focalLength35(metadata);
        if (focalLength)
            focalLength = FocalLengthInPixels(picture, focalLength);
        const PerspectiveSolution solution = SolvePerspective(
            points.size() == 8 ? KeystoningTool::FourLines : KeystoningTool::Parallel, points,
            frame.size, focalLength);
        if (!solution.valid)
            return {PerspectiveValidity::MeetInPicture};
        matrix = solution.matrix;
    }
    const cv::Matx33d toFrame = Moving(-frame.corner.x, -frame.corner.y);
    return {PerspectiveValidity::Valid,
            Plain(toFrame.inv() * cv::Matx33d(matrix.data()) * toFrame)};
}

PointF mapped(const PlaneMap &map, PointF point)
{
    const PointD place = map.forward({point.x, point.y});
    return {static_cast<float>(place.x), static_cast<float>(place.y)};
}

} // namespace

FreeTransform::FreeTransform(GridSelection selection, Size imageSize)
    : TransformationWithPropagation(imageSize), m_selection(std::move(selection))
{
}

std::vector<float> FreeTransform::GetPreWeights(const ReshapeGrid &grid,
                                                const GridSelection &selection, float propagation,
                                                double longerSide)
{
    return weightsAround(grid.CommittedPoints(), selection, propagation * longerSide);
}

std::vector<PointF> FreeTransform::Apply(const std::vector<PointF> &committed, Size gridSize,
                                         std::vector<float> &weights) const
{
    weights = weightsAround(committed, m_selection, propagation * longerSide(GetImageSize()));
    const PointF middle = middleOf(committed, m_selection);
    const float cosine = std::cos(rotation);
    const float sine = std::sin(rotation);
    return moved(committed, gridSize, freeBorders, weights, [&](PointF point) {
        const float x = horizontalScale * (point.x - middle.x);
        const float y = verticalScale * (point.y - middle.y);
        return PointF{middle.x + cosine * x - sine * y + m_translation.x,
                      middle.y + sine * x + cosine * y + m_translation.y};
    });
}

AnamorphosisTransform::AnamorphosisTransform(MetadataPtr metadata, GridSelection selection,
                                             Size imageSize, Size gridSize)
    : TransformationWithPropagation(imageSize),
      m_metadata(std::move(metadata)),
      m_selection(std::move(selection)),
      m_gridSize(gridSize)
{
}

bool AnamorphosisTransform::IsValid(const GridSelection &selection, Size gridSize)
{
    const uint64_t count = gridSize.IsEmpty() ? 0 : uint64_t(gridSize.width) * gridSize.height;
    return !selection.empty() && std::all_of(selection.begin(), selection.end(),
                                             [count](uint64_t index) { return index < count; });
}

void AnamorphosisTransform::SetSelection(GridSelection selection, Size gridSize)
{
    m_selection = std::move(selection);
    m_gridSize = gridSize;
}

VectorF AnamorphosisTransform::Offset() const
{
    const PointF middle = middleOf(ReshapeGrid(m_gridSize).CommittedPoints(), m_selection);
    const Size size = GetImageSize();
    const double focalLength = FocalLengthInPixels(size, focalLength35(m_metadata));
    return {static_cast<float>((middle.x - 0.5) * size.width / focalLength),
            static_cast<float>((middle.y - 0.5) * size.height / focalLength)};
}

float AnamorphosisTransform::GetHorizontalSliderAutoValue() const
{
    return sliderAt(Offset().x);
}

float AnamorphosisTransform::GetVerticalSliderAutoValue() const
{
    return sliderAt(Offset().y);
}

float AnamorphosisTransform::GetRadialSliderAutoValue() const
{
    const VectorF offset = Offset();
    return sliderAt(std::hypot(offset.x, offset.y));
}

std::vector<PointF> AnamorphosisTransform::Apply(const std::vector<PointF> &committed,
                                                 Size gridSize, std::vector<float> &weights) const
{
    const Size size = GetImageSize();
    weights = weightsAround(committed, m_selection, propagation * longerSide(size));
    const PointF middle = middleOf(committed, m_selection);
    const float outX = middle.x - size.width / 2.0f;
    const float outY = middle.y - size.height / 2.0f;
    const float out = std::max(std::hypot(outX, outY), 1.0f);
    return moved(committed, gridSize, freeBorders, weights, [&](PointF point) {
        float x = shrinkBy(horizontalSlider) * (point.x - middle.x);
        float y = shrinkBy(verticalSlider) * (point.y - middle.y);
        const float along = (x * outX + y * outY) / out * (shrinkBy(radialSlider) - 1);
        x += along * outX / out;
        y += along * outY / out;
        return PointF{middle.x + x, middle.y + y};
    });
}

template <typename Parameters>
PerspectiveTransformation<Parameters>::PerspectiveTransformation(MetadataPtr metadata,
                                                                 Size imageSize,
                                                                 PointConverter toCorrected)
    : TransformationWithPropagation(imageSize),
      m_metadata(std::move(metadata)),
      m_toCorrected(std::move(toCorrected))
{
}

template <typename Parameters>
PerspectiveTransformation<Parameters>::~PerspectiveTransformation() = default;

template <typename Parameters>
PerspectiveValidity PerspectiveTransformation<Parameters>::IsValid(
    const Parameters &parameters, const PointConverter & /*toInput*/, bool /*strict*/) const
{
    return straighten(parameters.ToFlattenPoints(), GetImageSize(), m_toCorrected, m_metadata)
        .validity;
}

template <typename Parameters>
Parameters PerspectiveTransformation<Parameters>::Update(const Parameters &parameters,
                                                         const PointConverter & /*toInput*/)
{
    m_matrix =
        straighten(parameters.ToFlattenPoints(), GetImageSize(), m_toCorrected, m_metadata).matrix;
    const PlaneMap map(m_matrix);
    Parameters straight;
    std::transform(parameters.points.begin(), parameters.points.end(), straight.points.begin(),
                   [&map](PointF point) { return mapped(map, point); });
    return straight;
}

template <typename Parameters>
std::vector<PointF>
PerspectiveTransformation<Parameters>::Apply(const std::vector<PointF> &committed, Size gridSize,
                                             std::vector<float> &weights) const
{
    weights.assign(committed.size(), 1.0f);
    const PlaneMap map(m_matrix);
    return moved(committed, gridSize, freeBorders, weights,
                 [&map](PointF point) { return mapped(map, point); });
}

template class PerspectiveTransformation<Perspective::Parameters::Horizon>;
template class PerspectiveTransformation<Perspective::Parameters::ForceParallel>;
template class PerspectiveTransformation<Perspective::Parameters::EightPoints>;

} // namespace Juv
