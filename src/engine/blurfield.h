#pragma once

#include "corrections.h"
#include "picturegeometry.h"

#include <array>

namespace Juv {

/// How far the miniature effect blurs the picture at each place of the scaled output.
class BlurField
{
public:
    BlurField(const BlurParameters &parameters, const PictureGeometry &geometry,
              unsigned int scale);

    /// Of the disc that a point becomes, in pixels.
    double radiusAt(double x, double y) const;

    struct Range
    {
        double smallest;
        double largest;
    };
    /// Bounds of the radius within a part.
    Range rangeIn(Rect part) const;

private:
    struct Gradient
    {
        PointD start;
        PointD slope; ///< how much of the way to the end a pixel is
        double radius = 0.0;

        double radiusAt(double x, double y) const;
    };
    std::array<Gradient, 2> m_gradients;
};

} // namespace Juv
