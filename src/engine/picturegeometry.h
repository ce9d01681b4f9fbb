#pragma once

#include "framework/value.h"
#include "pointmaps.h"

#include <memory>

namespace Juv {

/// The corrections of the lens: from the stored picture to the undistorted one, which perspective
/// works on. Both are counted from the middle.
struct LensMap
{
    // Towards the middle or away from it
    ScaledCurve distortion;
    ScaledCurve sphere;
    // Along the axes, as cylinders
    ScaledCurve across;
    ScaledCurve down;

    PointD forward(PointD point) const;
    PointD back(PointD point) const;
    bool isIdentity() const;
};

/// Where each place of the stored picture appears in the corrected one: all corrections, solved to
/// plain numbers. Never changes, so that any thread may use it.
struct PictureGeometry
{
    Size stored;
    Size canvas; ///< the corrected picture before the crop, in stored orientation
    Size output;

    std::shared_ptr<const WarpMap> warp; ///< null for none
    Dictionary warpGrids;                ///< what it was made from
    LensMap lens;
    PlaneMap plane;          ///< from centred places of the undistorted picture to the output
    PlaneMap canvasToOutput; ///< crop, orientation and size

    enum class Warp { With, Without };
    PointD toOutput(PointD storedPoint, Warp warp = Warp::With) const;
    PointD toStored(PointD outputPoint, Warp warp = Warp::With) const;

    Dictionary toValues() const;
    /// Null when the values aren't from `toValues`.
    static std::shared_ptr<const PictureGeometry> fromValues(const Dictionary &values);
};

} // namespace Juv
