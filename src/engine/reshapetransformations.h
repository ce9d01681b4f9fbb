#pragma once

#include "framework/geometry.h"
#include "framework/metadata.h"
#include "points.h"
#include "reshapegrid.h"

#include <algorithm>
#include <array>
#include <vector>

namespace Juv {

/// A change of selected grid points that carries their neighbours along.
class TransformationWithPropagation
{
public:
    virtual ~TransformationWithPropagation() = default;

    /// 0 moves the selection alone, 1 reaches across the longer side of the picture.
    void SetGlobalPropagationValue(float value) { propagation = value; }
    Size GetImageSize() const { return m_imageSize; }

    /// New places, and the weight that each point took part with.
    virtual std::vector<PointF> Apply(const std::vector<PointF> &committed, Size gridSize,
                                      std::vector<float> &weights) const = 0;

    float propagation = 0.0f;
    bool freeBorders = false; ///< otherwise the outer ring of points stays

protected:
    explicit TransformationWithPropagation(Size imageSize) : m_imageSize(imageSize) {}

private:
    Size m_imageSize;
};

/// Moves, turns and scales the selected points about their middle.
class FreeTransform : public TransformationWithPropagation
{
public:
    FreeTransform(GridSelection selection, Size imageSize);

    void SetSelection(GridSelection selection) { m_selection = std::move(selection); }
    const GridSelection &GetSelection() const { return m_selection; }
    void SetTranslation(VectorF translation) { m_translation = translation; }

    /// One weight a point, for showing what a change would carry along.
    static std::vector<float> GetPreWeights(const ReshapeGrid &grid, const GridSelection &selection,
                                            float propagation, double longerSide);

    std::vector<PointF> Apply(const std::vector<PointF> &committed, Size gridSize,
                              std::vector<float> &weights) const override;

    float rotation = 0.0f; ///< radians, positive clockwise as seen
    float horizontalScale = 1.0f;
    float verticalScale = 1.0f;

private:
    GridSelection m_selection;
    VectorF m_translation;
};

/// Gives stretched subjects near the edges their proportions back, within the selected points.
class AnamorphosisTransform : public TransformationWithPropagation
{
public:
    AnamorphosisTransform(MetadataPtr metadata, GridSelection selection, Size imageSize,
                          Size gridSize);

    static bool IsValid(const GridSelection &selection, Size gridSize);
    void SetSelection(GridSelection selection, Size gridSize);
    const GridSelection &GetSelection() const { return m_selection; }

    float GetHorizontalSliderAutoValue() const;
    float GetVerticalSliderAutoValue() const;
    float GetRadialSliderAutoValue() const;

    std::vector<PointF> Apply(const std::vector<PointF> &committed, Size gridSize,
                              std::vector<float> &weights) const override;

    // 0 to 200, 0 changes nothing
    float horizontalSlider = 0.0f;
    float verticalSlider = 0.0f;
    float radialSlider = 0.0f;

private:
    /// From the middle of the picture to that of the selected points, in focal lengths.
    VectorF Offset() const;

    MetadataPtr m_metadata;
    GridSelection m_selection;
    Size m_gridSize;
};

namespace Perspective::Parameters {

/// The ends of `Segments` lines that the user drew.
template <int Segments, int Kind>
struct Lines
{
    std::array<PointF, 2 * Segments> points{};

    /// All zero when the count is wrong.
    static Lines FromPoints(const std::vector<PointF> &points)
    {
        Lines lines;
        if (points.size() == lines.points.size())
            std::copy(points.begin(), points.end(), lines.points.begin());
        return lines;
    }
    std::vector<PointF> ToFlattenPoints() const { return {points.begin(), points.end()}; }
};

using Horizon = Lines<1, 0>;       ///< becomes level
using ForceParallel = Lines<2, 1>; ///< both become plumb, or level
using EightPoints = Lines<4, 2>;   ///< become a rectangle

} // namespace Perspective::Parameters

/// Why lines can't define a perspective; 0 is valid.
enum class PerspectiveValidity {
    Valid = 0,
    TooShort = 1,
    MeetInPicture = 2,
    NotTwoAndTwo = 3,
    TooSteep = 4,
};

/// Straightens the whole lattice by lines drawn on the picture. Defined for the three kinds above.
template <typename Parameters>
class PerspectiveTransformation : public TransformationWithPropagation
{
public:
    PerspectiveTransformation(MetadataPtr metadata, Size imageSize, PointConverter toCorrected);
    ~PerspectiveTransformation() override;

    PerspectiveValidity IsValid(const Parameters &parameters, const PointConverter &toInput,
                                bool strict = false) const;
    /// Takes the lines over and returns where they lie once straightened.
    Parameters Update(const Parameters &parameters, const PointConverter &toInput);

    std::vector<PointF> Apply(const std::vector<PointF> &committed, Size gridSize,
                              std::vector<float> &weights) const override;

private:
    MetadataPtr m_metadata;
    PointConverter m_toCorrected;
    Matrix3 m_matrix = kIdentity3;
};

} // namespace Juv
