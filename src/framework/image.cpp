#include "image.h"

#include "pixelmatrix.h"

#include <opencv2/imgproc.hpp>

#include <mutex>
#include <vector>

namespace Juv {

namespace {

using PixelsPtr = std::shared_ptr<const PixelData>;

/// Each pixel is the mean of four; at odd edges, of those that there are.
PixelsPtr halved(const PixelData &source)
{
    const int width = (source.Width() + 1) / 2;
    const int height = (source.Height() + 1) / 2;
    const auto result = std::make_shared<PixelData>(source.Type(), source.Layout(), width, height);
    if (result->Status() != 0)
        return nullptr;

    const cv::Mat from = MatrixOf(source);
    const cv::Mat to = MatrixOf(*result);
    const auto shrink = [&](cv::Rect sourcePart, cv::Rect resultPart) {
        if (sourcePart.empty())
            return;
        cv::Mat part = to(resultPart);
        cv::resize(from(sourcePart), part, part.size(), 0, 0, cv::INTER_AREA);
    };
    const int evenWidth = source.Width() & ~1;
    const int evenHeight = source.Height() & ~1;
    const int restWidth = source.Width() - evenWidth;
    const int restHeight = source.Height() - evenHeight;
    shrink({0, 0, evenWidth, evenHeight}, {0, 0, evenWidth / 2, evenHeight / 2});
    shrink({evenWidth, 0, restWidth, evenHeight}, {evenWidth / 2, 0, restWidth, evenHeight / 2});
    shrink({0, evenHeight, evenWidth, restHeight}, {0, evenHeight / 2, evenWidth / 2, restHeight});
    shrink({evenWidth, evenHeight, restWidth, restHeight},
           {evenWidth / 2, evenHeight / 2, restWidth, restHeight});
    return result;
}

} // namespace

struct Image::Data
{
    MetadataPtr metadata;
    ColorSpacePtr colorSpace;
    Juv::Size size;
    bool hasFilm = false;

    std::mutex mutex;
    std::vector<PixelsPtr> levels; // guarded by the mutex; the first never changes
};

Image::Image(std::shared_ptr<const PixelData> pixels, MetadataPtr metadata,
             ColorSpacePtr colorSpace, Juv::Size size, bool hasFilm)
    : m_data(std::make_unique<Data>())
{
    m_data->metadata = metadata ? std::move(metadata) : std::make_shared<Metadata>();
    m_data->colorSpace = colorSpace ? std::move(colorSpace) : ColorSpace::sRGB();
    m_data->size = size;
    m_data->hasFilm = hasFilm;
    m_data->levels.push_back(std::move(pixels));
}

Image::~Image() = default;

Size Image::Size() const
{
    return m_data->size;
}

MetadataPtr Image::GetMetadata() const
{
    return m_data->metadata;
}

ColorSpacePtr Image::GetColorSpace() const
{
    return m_data->colorSpace;
}

SampleType Image::SampleType() const
{
    const PixelsPtr pixels = Pixels();
    return pixels ? pixels->Type() : SampleType::kUInt8;
}

bool Image::HasFilm() const
{
    return m_data->hasFilm;
}

std::shared_ptr<const PixelData> Image::Pixels(int level) const
{
    const std::lock_guard lock(m_data->mutex);
    std::vector<PixelsPtr> &levels = m_data->levels;
    while (level >= static_cast<int>(levels.size()) && levels.back())
        levels.push_back(halved(*levels.back()));
    return levels[std::min<size_t>(std::max(level, 0), levels.size() - 1)];
}

ImagePtr CreateImageFromPixelData(std::shared_ptr<const PixelData> pixels, ColorSpacePtr colorSpace,
                                  MetadataPtr metadata)
{
    if (!pixels || pixels->Status() != 0)
        return nullptr;
    const Size size{pixels->Width(), pixels->Height()};
    return std::make_shared<Image>(std::move(pixels), std::move(metadata), std::move(colorSpace),
                                   size);
}

unsigned int FullScaleForImage(const Image &)
{
    return 0;
}

} // namespace Juv
