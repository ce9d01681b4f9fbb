#pragma once

#include "corrections.h"
#include "picturegeometry.h"
#include "sharedpicture.h"

#include <memory>
#include <optional>
#include <string>

namespace Juv {

/// All that a rendering needs to know.
struct RenderJob
{
    std::shared_ptr<const SharedPicture> picture;
    std::shared_ptr<const PictureGeometry> geometry;
    std::optional<BlurParameters> blur;
    std::optional<std::string> displayProfile;
    unsigned int scale = 0;
};

/// Of a length at 1/2^scale.
int ScaledLength(int length, unsigned int scale);

/// Fills the pixels with that part of the output which starts at the given place of the scaled one.
/// False when it was cancelled; the pixels are then unfinished.
bool Render(const RenderJob &job, int x, int y, PixelData &pixels, Progress *progress);

} // namespace Juv
