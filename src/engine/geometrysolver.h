#pragma once

#include "autoperspective.h"
#include "corrections.h"
#include "detailfinder.h"
#include "picturegeometry.h"

#include <memory>
#include <optional>
#include <vector>

namespace Juv {

/// What the geometry depends on besides the parameters.
struct GeometryFacts
{
    Size size;
    std::optional<double> focalLength35;       ///< millimetres on 24 by 36 mm film
    std::vector<double> lensCoefficients = {}; ///< measured, of the curve's polynomial
    std::shared_ptr<const WarpMap> warp = {};  ///< made from the corrections' grids
};

/// What the picture shows. Looking for it takes time, so only what is needed is asked for.
class PictureContent
{
public:
    virtual ~PictureContent() = default;

    /// The straight lines, in pixels of the stored picture.
    virtual const std::vector<LineSegment> &lines() const = 0;
    /// With the short ones.
    virtual const std::vector<LineSegment> &allLines() const = 0;
    /// In the stored picture.
    virtual PictureDetails details() const = 0;
};

/// The corrections of a picture, solved.
struct SolvedGeometry
{
    /// Null when the lines can't be straightened.
    std::shared_ptr<const PictureGeometry> geometry;
    std::array<double, 4> automaticCrop{0, 0, 1, 1}; ///< fractions of the canvas

    // Of the automatic corrections; none when they are off.
    std::optional<AutoStatus> perspectiveStatus;
    std::vector<PointD> perspectivePoints; ///< fractions of the undistorted picture
    std::optional<AutoStatus> horizonStatus;
    double horizon = 0.0;
};

SolvedGeometry SolveGeometry(const Corrections &corrections, const GeometryFacts &facts,
                             const PictureContent &content);

} // namespace Juv
