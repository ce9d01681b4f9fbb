#pragma once

#include "framework/geometry.h"
#include "framework/value.h"

#include <cstdint>
#include <functional>
#include <vector>

namespace Juv {

class TransformationWithPropagation;

/// The indices of grid points that the user selected.
using GridSelection = std::vector<uint64_t>;

/// Maps a list of points to a list of the same length.
using PointConverter = std::function<std::vector<PointF>(const std::vector<PointF> &)>;

/// A lattice of points that bends a picture: what lies at an input point appears at its working
/// point.
///
/// Transformations change the working points only; they start from the committed state each time,
/// so that the steps of a gesture never add up.
class ReshapeGrid
{
public:
    struct GridPoint
    {
        uint64_t index = 0; ///< column + points per row * row
        float x = 0;
        float y = 0;
        float weight = 0;
    };

    /// Points per row and per column, spread evenly over 0 to 1.
    explicit ReshapeGrid(Size size = {});
    /// A copy with all points passed through the converter.
    ReshapeGrid(const ReshapeGrid &other, const PointConverter &converter);

    Size GetGridSize() const { return m_size; }
    std::vector<GridPoint> GetAllInputPoints() const;
    std::vector<GridPoint> GetAllWorkingPoints() const;
    /// Where the points stood before the change that is under way.
    const std::vector<PointF> &CommittedPoints() const { return m_committed; }

    void Transform(const TransformationWithPropagation &transformation);
    void Cancel();
    void Commit();
    void Reset();
    void ResetSelectedPoints(const GridSelection &indices);

    /// Between lattices whose cells double in both directions; the picture doesn't jump.
    bool Subdivide(Size from, Size to, double aspect);
    bool Merge(Size from, Size to);

    bool IsIdentity(double tolerance) const;

    Dictionary ToDict() const;
    bool FromDict(const Dictionary &dictionary);

private:
    Size m_size;
    std::vector<PointF> m_input;
    std::vector<PointF> m_committed;
    std::vector<PointF> m_working;
    std::vector<float> m_weights;
};

} // namespace Juv
