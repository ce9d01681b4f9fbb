#pragma once

#include <memory>
#include <string>
#include <vector>

namespace Juv {

/// The discs of light that a lens makes of points out of focus, in all sizes that are needed.
///
/// Larger discs are drawn in a picture of half the size.
class BlurShape
{
public:
    static constexpr int kReach = 13;              ///< pixels that a disc covers beside its middle
    static constexpr int kStride = 2 * kReach + 1; ///< of the lines of weights
    static constexpr double kLargestRadius = 12.0;

    BlurShape(int blades, double softness, double rim);

    /// The weights of all pixels around the middle, line by line; together they are 1.
    const float *weights(double radius) const;

private:
    std::vector<float> m_weights;
};

namespace BlurShapes {
/// Reads the table of shapes; false when that can't be done.
bool load(const std::string &path);
/// An even disc when there is no shape of that name.
std::shared_ptr<const BlurShape> find(const std::string &name);
} // namespace BlurShapes

} // namespace Juv
