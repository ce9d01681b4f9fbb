#include "renderer.h"

#include "parallel.h"
#include "warper.h"

#include <algorithm>
#include <vector>

namespace Juv {

namespace {

// The first line of each band that is read by itself, and the end of the last.
std::vector<int> bandsOf(int top, int height)
{
    std::vector<int> lines{top};
    const int bottom = top + height;
    while (lines.back() < bottom)
        lines.push_back(std::min(bottom, (lines.back() / Warper::kBlock + 1) * Warper::kBlock));
    return lines;
}

std::unique_ptr<PixelData> linesOf(PixelData &pixels, int from, int to)
{
    return PixelData::CreateNoOwnership(
        static_cast<char *>(pixels.Buffer()) + from * pixels.BytesPerLine(), pixels.Type(),
        pixels.Layout(), pixels.Width(), to - from, pixels.BytesPerLine());
}

} // namespace

int ScaledLength(int length, unsigned int scale)
{
    return static_cast<int>((int64_t(length) + (int64_t(1) << scale) - 1) >> scale);
}

bool Render(const RenderJob &job, int x, int y, PixelData &pixels, Progress *progress)
{
    const Warper warper(job.picture->image(), job.geometry, job.scale,
                        {x, y, pixels.Width(), pixels.Height()});
    std::shared_ptr<const DisplayColors> colors;
    if (job.displayProfile)
        colors = job.picture->displayColors(*job.displayProfile, pixels.Type(), pixels.Layout());

    const std::vector<int> lines = bandsOf(y, pixels.Height());
    const auto fillBand = [&](int band) {
        const auto part = linesOf(pixels, lines[band] - y, lines[band + 1] - y);
        warper.read(x, lines[band], *part);
        if (colors)
            colors->convert(*part);
    };
    return RunInParallel(static_cast<int>(lines.size()) - 1, fillBand, progress, 1.0);
}

} // namespace Juv
