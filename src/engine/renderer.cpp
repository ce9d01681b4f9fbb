#include "renderer.h"

#include "framework/memory.h"
#include "framework/parallel.h"
#include "miniature.h"
#include "sampler.h"
#include "tiles.h"
#include "warper.h"

#include <algorithm>
#include <new>
#include <vector>

namespace Juv {

namespace {

// The first line of each band that is read by itself, and the end of the last.
std::vector<int> bandsOf(int top, int height)
{
    std::vector<int> lines{top};
    const int bottom = top + height;
    while (lines.back() < bottom)
        lines.push_back(std::min(bottom, (lines.back() / kRun + 1) * kRun));
    return lines;
}

} // namespace

int ScaledLength(int length, unsigned int scale)
{
    return static_cast<int>((int64_t(length) + (int64_t(1) << scale) - 1) >> scale);
}

bool Render(const RenderJob &job, int x, int y, PixelData &pixels, Progress *progress)
{
    const Image &image = job.picture->image();
    const Rect part{x, y, pixels.Width(), pixels.Height()};
    std::shared_ptr<const DisplayColors> colors;
    if (job.displayProfile)
        colors = job.picture->displayColors(*job.displayProfile, pixels.Type(), pixels.Layout());

    const std::vector<int> lines = bandsOf(y, pixels.Height());
    const int bands = static_cast<int>(lines.size()) - 1;
    const auto bandOf = [&](int band) {
        return PartOf(pixels, {0, lines[band] - y, part.width, lines[band + 1] - lines[band]});
    };
    if (!job.blur) {
        const Warper warper(image, job.geometry, job.scale, part);
        const auto fill = [&](int band) {
            const auto pixelsOfBand = bandOf(band);
            warper.read(x, lines[band], *pixelsOfBand);
            if (colors)
                colors->convert(*pixelsOfBand);
        };
        return RunInParallel(bands, fill, progress, 1.0);
    }

    const BlurField field(*job.blur, *job.geometry, job.scale);
    Miniature miniature(image, job.geometry, job.scale, field, BlurShapes::find(job.blur->shape),
                        part, pixels.Type());
    const auto prepare = [&](int tile) { miniature.prepare(tile); };
    const auto read = [&](int tile) { miniature.read(tile, pixels); };
    const auto convert = [&](int band) { colors->convert(*bandOf(band)); };
    if (!RunInParallel(miniature.preparedTiles(), prepare, progress, 0.3))
        return false;
    // Memory is only taken when it is first written to, so there is less by now.
    if (!HasMemoryFor(pixels.BytesPerLine() * pixels.Height()))
        throw std::bad_alloc();
    return RunInParallel(miniature.tiles(), read, progress, 0.7) &&
           (!colors || RunInParallel(bands, convert, progress));
}

} // namespace Juv
