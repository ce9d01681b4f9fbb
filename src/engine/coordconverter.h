#pragma once

#include <string>
#include <vector>

namespace Juv {

/// Maps points between the stored picture and the corrected one.
///
/// Every mapping is total: points outside the picture go on smoothly, and a point at or beyond a
/// vanishing line gets a far, finite place. Only a point that isn't finite fails. Cheap enough for
/// every mouse move; usable on any thread, while renders run.
class ICoordConverter
{
public:
    static constexpr const char *kInputImage = "InputImage";   ///< the stored picture
    static constexpr const char *kOutputImage = "OutputImage"; ///< with crop and orientation
    /// In the list of skipped corrections, leaves the free warp out.
    static constexpr const char *kGridWarpingCorrection = "GridWarping";

    using SkippedCorrections = std::vector<std::string>;

    virtual ~ICoordConverter() = default;

    /// In pixels of either image.
    virtual bool Project(const char *fromImage, double x, double y, const char *toImage,
                         double &outX, double &outY,
                         const SkippedCorrections &skipped = {}) const = 0;
    /// The same with 0 to 1 across the width and height of either image.
    virtual bool ProjectNormalized(const char *fromImage, double x, double y, const char *toImage,
                                   double &outX, double &outY,
                                   const SkippedCorrections &skipped = {}) const = 0;
};

} // namespace Juv
