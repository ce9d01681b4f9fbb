#include "blurfield.h"

#include <algorithm>
#include <cmath>

namespace Juv {

namespace {

constexpr double kLargestDisc = 0.025;    // its diameter, of the longer side of the canvas
constexpr double kShortestGradient = 0.5; // pixels of the canvas

} // namespace

BlurField::BlurField(const BlurParameters &parameters, const PictureGeometry &geometry,
                     unsigned int scale)
{
    const double reduction = std::ldexp(1.0, -static_cast<int>(scale));
    const Matrix3 &toOutput = geometry.canvasToOutput.matrix();
    const double size =
        std::sqrt(std::abs(toOutput[0] * toOutput[4] - toOutput[1] * toOutput[3])) * reduction;
    const double radius =
        kLargestDisc / 2 * std::max(geometry.canvas.width, geometry.canvas.height) * size;
    const auto placed = [&](PointD fraction) {
        const PointD place = geometry.canvasToOutput.forward(
            {fraction.x * geometry.canvas.width, fraction.y * geometry.canvas.height});
        return PointD{place.x * reduction, place.y * reduction};
    };

    for (size_t i = 0; i < m_gradients.size(); ++i) {
        const BlurGradient &gradient = parameters.gradients[i];
        const PointD start = placed(gradient.sharp);
        const PointD end = placed(gradient.blurred);
        const PointD way{end.x - start.x, end.y - start.y};
        const double squared = way.x * way.x + way.y * way.y;
        if (std::sqrt(squared) >= kShortestGradient * size && squared > 0)
            m_gradients[i] = {start, {way.x / squared, way.y / squared}, gradient.level * radius};
    }
}

double BlurField::Gradient::radiusAt(double x, double y) const
{
    const double t = std::clamp((x - start.x) * slope.x + (y - start.y) * slope.y, 0.0, 1.0);
    return radius * t * t * (3 - 2 * t);
}

double BlurField::radiusAt(double x, double y) const
{
    return std::max(m_gradients[0].radiusAt(x, y), m_gradients[1].radiusAt(x, y));
}

// Each gradient rises in one direction, so that its extremes lie at corners.
BlurField::Range BlurField::rangeIn(Rect part) const
{
    Range range{0, 0};
    for (const Gradient &gradient : m_gradients) {
        const auto at = [&](int right, int down) {
            return gradient.radiusAt(part.x + right * part.width, part.y + down * part.height);
        };
        const auto [smallest, largest] = std::minmax({at(0, 0), at(1, 0), at(0, 1), at(1, 1)});
        range.smallest = std::max(range.smallest, smallest);
        range.largest = std::max(range.largest, largest);
    }
    return range;
}

} // namespace Juv
