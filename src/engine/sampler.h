#pragma once

#include "framework/pixeldata.h"

#include <array>
#include <cstdint>

namespace Juv {

// The inner loops of rendering: reading a source between its pixels, and storing the result. They
// work on runs of sixteen pixels, with colours as red, green, blue and a fourth number.

inline constexpr int kRun = 16;
using ColorRun = std::array<std::array<float, 4>, kRun>;

/// The weights of the pixels around a place, for each of `kSteps` places within a pixel.
struct SamplingKernel
{
    static constexpr int kSteps = 256;
    const float *weights; ///< `taps` numbers a step
    int taps;             ///< 4, 8 or 16
    int unused;           ///< of them at either end, which are 0 everywhere

    /// Wider than 1 where a picture shrinks, up to 4, so that fine patterns don't flicker.
    static SamplingKernel ofWidth(double width);
};

/// Where a run of pixels comes from: a smooth curve through four places, the run between the middle
/// two. In pixels of the source from its origin, with whole numbers at the middles of pixels.
struct SourceRun
{
    std::array<float, 4> x;
    std::array<float, 4> y;
    float limitX; ///< places are clamped to 0 and the limits
    float limitY;
    const void *origin;
    int64_t bytesPerLine;
    SamplingKernel across;
    SamplingKernel down;
};

/// How far each pixel of a run is between the middle two of four places, as weights of all four.
extern const std::array<std::array<float, kRun>, 4> kRunWeights;

using SampleRun = void (*)(const SourceRun &run, ColorRun &colors);
/// All pixels that the kernel reaches from within the limits have to be there.
SampleRun SampleRunFor(SampleType type, SampleLayout layout, int tapsAcross);

/// Writes runs of colours, of 0 to 255 or 0 to 65535, into pixels that show a part of the output.
class RunWriter
{
public:
    RunWriter(PixelData &pixels, int left, int top);

    /// Leaves out what lies beside the part. The place is that of the run's first pixel.
    void write(const ColorRun &colors, int x, int y) const;

private:
    void (*m_store)(const ColorRun &colors, void *pixels);
    PixelData &m_pixels;
    int m_pixelBytes;
    int m_left;
    int m_top;
};

/// Sixteen pixels to be blurred, within planes of equal size.
struct BlurRun
{
    std::array<const float *, 4> planes; ///< the first pixel, in each
    int stride;                          ///< of the planes' lines
    const float *first;                  ///< weights around the first pixel: lines of 2 `reach` + 1
    const float *last;                   ///< and around the last one; those between lie between
    int reach;
};

/// The sums of all planes, each of sixteen pixels.
using BlurredRun = std::array<std::array<float, kRun>, 4>;
void Blur(const BlurRun &run, BlurredRun &sums);

} // namespace Juv
