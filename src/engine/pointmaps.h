#pragma once

#include "latticemap.h"
#include "lenscurve.h"
#include "points.h"

#include <memory>
#include <optional>

namespace Juv {

class Dictionary;

// Each correction is a small object that never changes: `forward` returns where it moves a
// place, `back` where that came from. Both take any finite place.

/// A projective map of the plane. Places at or beyond its vanishing line go far away.
class PlaneMap
{
public:
    explicit PlaneMap(const Matrix3 &matrix = kIdentity3);

    PointD forward(PointD point) const;
    PointD back(PointD point) const;
    const Matrix3 &matrix() const { return m_forward; }
    const Matrix3 &matrixBack() const { return m_back; }

private:
    Matrix3 m_forward;
    Matrix3 m_back;
};

/// Moves places towards the origin or away from it, or coordinates along an axis.
struct ScaledCurve
{
    LensCurve curve;
    double unit = 1.0; ///< length that the curve counts as 1

    PointD forward(PointD point) const;
    PointD back(PointD point) const;
    double forward(double coordinate) const { return curve.forward(coordinate / unit) * unit; }
    double back(double coordinate) const { return curve.back(coordinate / unit) * unit; }
};

/// The free warp of a picture, in its pixels.
class WarpMap
{
public:
    /// Reads "GridWarpingGrids". Null for a warp that moves nothing or can't be used.
    static std::shared_ptr<const WarpMap> fromGrids(const Dictionary &grids, Size picture);

    PointD forward(PointD point) const;
    PointD back(PointD point) const;

private:
    WarpMap(Size picture, LatticeMap output) : m_picture(picture), m_output(std::move(output)) {}

    Size m_picture;
    std::optional<LatticeMap> m_input; // none when the lattice starts out even
    LatticeMap m_output;
};

} // namespace Juv
