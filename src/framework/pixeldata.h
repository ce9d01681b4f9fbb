#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>

namespace Juv {

/// How one sample is stored.
enum class SampleType {
    kUInt8 = 1,
    kUInt16 = 4,
};

/// How the samples of a pixel follow each other.
enum class SampleLayout {
    kRgb = 9,   ///< red, green, blue
    kBgra = 13, ///< blue, green, red, opaque: the 32-bit pixels that screens use
};

/// A rectangle of pixels in one interleaved plane.
///
/// The status is 0 when the buffer can be used. Too large a size sets another status instead of
/// throwing. Copies share the pixels.
class PixelData
{
public:
    PixelData(SampleType type, SampleLayout layout, int width, int height);

    /// Pixels that belong to the caller, who keeps them alive; rows need not be packed.
    static std::unique_ptr<PixelData> CreateNoOwnership(void *pixels, SampleType type,
                                                        SampleLayout layout, int width, int height,
                                                        int64_t bytesPerLine);
    /// The same, with shared ownership of the pixels.
    static std::unique_ptr<PixelData> CreateShared(std::shared_ptr<void> pixels, SampleType type,
                                                   SampleLayout layout, int width, int height,
                                                   int64_t bytesPerLine);

    int Status() const { return m_pixels ? 0 : 1; }
    SampleType Type() const { return m_type; }
    SampleLayout Layout() const { return m_layout; }
    int Width() const { return m_width; }
    int Height() const { return m_height; }
    int Channels() const { return m_layout == SampleLayout::kBgra ? 4 : 3; }
    int BytesPerSample() const { return m_type == SampleType::kUInt8 ? 1 : 2; }
    int64_t BytesPerLine() const { return m_bytesPerLine; }

    void *Buffer(int plane = 0) { return plane == 0 ? m_pixels.get() : nullptr; }
    const void *Buffer(int plane = 0) const { return plane == 0 ? m_pixels.get() : nullptr; }

    /// The samples of one line; T is uint8_t or uint16_t, as the type says.
    template <typename T>
    T *Row(int y)
    {
        return reinterpret_cast<T *>(static_cast<char *>(m_pixels.get()) + y * m_bytesPerLine);
    }
    template <typename T>
    const T *Row(int y) const
    {
        return const_cast<PixelData *>(this)->Row<T>(y);
    }

private:
    PixelData() = default;

    SampleType m_type = SampleType::kUInt8;
    SampleLayout m_layout = SampleLayout::kRgb;
    int m_width = 0;
    int m_height = 0;
    int64_t m_bytesPerLine = 0;
    std::shared_ptr<void> m_pixels;
};

/// From 16 to 8 bits, rounded.
void NarrowSamples(const uint16_t *deep, uint8_t *narrow, int count);

} // namespace Juv
