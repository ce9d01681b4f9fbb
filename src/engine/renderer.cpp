#include "renderer.h"

#include "parallel.h"
#include "warper.h"

namespace Juv {

int ScaledLength(int length, unsigned int scale)
{
    return static_cast<int>((int64_t(length) + (int64_t(1) << scale) - 1) >> scale);
}

bool Render(const RenderJob &job, int x, int y, PixelData &pixels, Progress *progress)
{
    const Warper warper(job.picture->image(), job.geometry, job.scale,
                        {x, y, pixels.Width(), pixels.Height()});
    return RunInParallel(
        warper.bandCount(), [&](int band) { warper.fillBand(band, pixels); }, progress, 1.0);
}

} // namespace Juv
