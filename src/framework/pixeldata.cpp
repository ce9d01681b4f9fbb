#include "pixeldata.h"

#include "memory.h"

#include <cstdlib>

#include <sys/mman.h>

namespace Juv {

namespace {

constexpr size_t kCacheLine = 64;
constexpr size_t kHugePage = 2 << 20;

bool isKnown(SampleType type, SampleLayout layout)
{
    return (type == SampleType::kUInt8 || type == SampleType::kUInt16) &&
           (layout == SampleLayout::kRgb || layout == SampleLayout::kBgra);
}

/// Large buffers get huge pages: the first access to small ones can take longer than decoding.
std::shared_ptr<void> allocate(size_t bytes)
{
    const size_t alignment = bytes > 2 * kHugePage ? kHugePage : kCacheLine;
    const size_t rounded = (bytes + alignment - 1) / alignment * alignment;
    std::shared_ptr<void> memory(std::aligned_alloc(alignment, rounded), std::free);
    if (memory && alignment == kHugePage)
        madvise(memory.get(), rounded, MADV_HUGEPAGE);
    return memory;
}

} // namespace

PixelData::PixelData(SampleType type, SampleLayout layout, int width, int height)
    : m_type(type), m_layout(layout), m_width(width), m_height(height)
{
    m_bytesPerLine = int64_t(width) * Channels() * BytesPerSample();
    if (isKnown(type, layout) && width > 0 && height > 0 &&
        m_bytesPerLine <= UsableMemory() / height && HasMemoryFor(m_bytesPerLine * height))
        m_pixels = allocate(m_bytesPerLine * height);
}

std::unique_ptr<PixelData> PixelData::CreateNoOwnership(void *pixels, SampleType type,
                                                        SampleLayout layout, int width, int height,
                                                        int64_t bytesPerLine)
{
    return CreateShared(std::shared_ptr<void>(std::shared_ptr<void>(), pixels), type, layout, width,
                        height, bytesPerLine);
}

std::unique_ptr<PixelData> PixelData::CreateShared(std::shared_ptr<void> pixels, SampleType type,
                                                   SampleLayout layout, int width, int height,
                                                   int64_t bytesPerLine)
{
    std::unique_ptr<PixelData> data(new PixelData);
    data->m_type = type;
    data->m_layout = layout;
    data->m_width = width;
    data->m_height = height;
    data->m_bytesPerLine = bytesPerLine;
    const bool usable = pixels && isKnown(type, layout) && width > 0 && height > 0 &&
                        bytesPerLine >= int64_t(width) * data->Channels() * data->BytesPerSample();
    if (!usable)
        return nullptr;
    data->m_pixels = std::move(pixels);
    return data;
}

void NarrowSamples(const uint16_t *deep, uint8_t *narrow, int count)
{
    for (int i = 0; i < count; ++i)
        narrow[i] = (deep[i] * 255u + 32895u) >> 16;
}

} // namespace Juv
