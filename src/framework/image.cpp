#include "image.h"

#include "pixelmatrix.h"

#include <opencv2/imgproc.hpp>

namespace Juv {

namespace {

/// Each pixel is the mean of four; at odd edges, of those that there are.
std::shared_ptr<const PixelData> halved(const PixelData &source)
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

Image::Image(std::shared_ptr<const PixelData> pixels, MetadataPtr metadata,
             ColorSpacePtr colorSpace, Juv::Size size, bool hasFilm)
    : m_metadata(metadata ? std::move(metadata) : std::make_shared<Metadata>()),
      m_colorSpace(colorSpace ? std::move(colorSpace) : ColorSpace::sRGB()),
      m_size(size),
      m_hasFilm(hasFilm),
      m_levels{std::move(pixels)}
{
}

SampleType Image::SampleType() const
{
    const auto pixels = Pixels();
    return pixels ? pixels->Type() : SampleType::kUInt8;
}

std::shared_ptr<const PixelData> Image::Pixels(int level) const
{
    const std::lock_guard lock(m_mutex);
    while (level >= static_cast<int>(m_levels.size()) && m_levels.back())
        m_levels.push_back(halved(*m_levels.back()));
    return m_levels[std::min<size_t>(std::max(level, 0), m_levels.size() - 1)];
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
