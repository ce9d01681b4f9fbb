#include "samplerkernels.h"

#include <immintrin.h>

#include <array>
#include <cstring>
#include <limits>
#include <type_traits>

namespace Juv {

// Without a name, as this file is compiled more than once.
namespace {

using Float4 = float __attribute__((vector_size(16)));
using Float8 = float __attribute__((vector_size(32)));
using Int8 = int __attribute__((vector_size(32)));

template <typename Vector>
inline Vector load(const void *from)
{
    Vector vector;
    std::memcpy(&vector, from, sizeof(vector));
    return vector;
}

#ifdef __AVX2__
inline Float4 load4(const uint8_t *from)
{
    return Float4(_mm_cvtepi32_ps(_mm_cvtepu8_epi32(_mm_loadu_si32(from))));
}
inline Float4 load4(const uint16_t *from)
{
    return Float4(_mm_cvtepi32_ps(_mm_cvtepu16_epi32(_mm_loadu_si64(from))));
}
inline Float8 load8(const uint8_t *from)
{
    return Float8(_mm256_cvtepi32_ps(_mm256_cvtepu8_epi32(_mm_loadu_si64(from))));
}
inline Float8 load8(const uint16_t *from)
{
    const __m128i samples = _mm_loadu_si128(reinterpret_cast<const __m128i *>(from));
    return Float8(_mm256_cvtepi32_ps(_mm256_cvtepu16_epi32(samples)));
}

struct EightSums
{
    Float8 sums{};

    template <typename Sample>
    void add(const Sample *samples, float weight)
    {
        sums += load8(samples) * weight;
    }
    Float4 low() const { return __builtin_shufflevector(sums, sums, 0, 1, 2, 3); }
    Float4 high() const { return __builtin_shufflevector(sums, sums, 4, 5, 6, 7); }
};
#else
inline Float4 load4(const uint16_t *from)
{
    const __m128i samples = _mm_loadu_si64(from);
    return Float4(_mm_cvtepi32_ps(_mm_unpacklo_epi16(samples, _mm_setzero_si128())));
}
inline Float4 load4(const uint8_t *from)
{
    const __m128i zero = _mm_setzero_si128();
    const __m128i samples = _mm_unpacklo_epi8(_mm_loadu_si32(from), zero);
    return Float4(_mm_cvtepi32_ps(_mm_unpacklo_epi16(samples, zero)));
}

// Compilers emulate wider vectors in memory, which takes three times as long.
struct EightSums
{
    std::array<Float4, 2> sums{};

    template <typename Sample>
    void add(const Sample *samples, float weight)
    {
        sums[0] += load4(samples) * weight;
        sums[1] += load4(samples + 4) * weight;
    }
    Float4 low() const { return sums[0]; }
    Float4 high() const { return sums[1]; }
};
#endif

inline Float8 held(Float8 values, float limit)
{
    values = values > 0 ? values : Float8{};
    return values < limit ? values : Float8{} + limit;
}

/// Four pixels of three samples, summed over the lines that a kernel covers.
template <typename Sample, int Channels>
struct FourPixels
{
    EightSums first;
    Float4 rest{};

    void add(const Sample *line, float weight)
    {
        first.add(line, weight);
        rest += load4(line + 8) * weight;
    }
    Float4 sum(Float4 weights) const
    {
        const Float4 a = first.low() * __builtin_shufflevector(weights, weights, 0, 0, 0, 1);
        const Float4 b = first.high() * __builtin_shufflevector(weights, weights, 1, 1, 2, 2);
        const Float4 c = rest * __builtin_shufflevector(weights, weights, 2, 3, 3, 3);
        return a + __builtin_shufflevector(a, b, 3, 4, 5, 5) +
               __builtin_shufflevector(b, c, 2, 3, 4, 4) +
               __builtin_shufflevector(c, c, 1, 2, 3, 3);
    }
};

/// The same for blue, green, red and a fourth sample.
template <typename Sample>
struct FourPixels<Sample, 4>
{
    EightSums first;
    EightSums rest;

    void add(const Sample *line, float weight)
    {
        first.add(line, weight);
        rest.add(line + 8, weight);
    }
    Float4 sum(Float4 weights) const
    {
        const Float4 color = first.low() * weights[0] + first.high() * weights[1] +
                             rest.low() * weights[2] + rest.high() * weights[3];
        return __builtin_shufflevector(color, color, 2, 1, 0, 3);
    }
};

template <typename Sample, int Channels, int Taps>
void sampleRun(const SourceRun &run, ColorRun &colors)
{
    constexpr int kSteps = SamplingKernel::kSteps;
    alignas(32) std::array<unsigned, kRun> x;
    alignas(32) std::array<unsigned, kRun> y;
    for (int half = 0; half < kRun; half += 8) {
        Float8 across{};
        Float8 down{};
        for (int node = 0; node < 4; ++node) {
            const Float8 weights = load<Float8>(&kRunWeights[node][half]) * float(kSteps);
            across += weights * run.x[node];
            down += weights * run.y[node];
        }
        const Int8 wholeX = __builtin_convertvector(held(across + 0.5f, run.limitX * kSteps), Int8);
        const Int8 wholeY = __builtin_convertvector(held(down + 0.5f, run.limitY * kSteps), Int8);
        std::memcpy(&x[half], &wholeX, sizeof(wholeX));
        std::memcpy(&y[half], &wholeY, sizeof(wholeY));
    }

    const char *const origin = static_cast<const char *>(run.origin) -
                               (run.down.taps / 2 - 1 - run.down.unused) * run.bytesPerLine -
                               (Taps / 2 - 1) * int64_t(Channels * sizeof(Sample));
    const auto sample = [&](auto lines) {
        for (int i = 0; i < kRun; ++i) {
            const char *line = origin + y[i] / kSteps * run.bytesPerLine +
                               x[i] / kSteps * int64_t(Channels * sizeof(Sample));
            const float *across = run.across.weights + x[i] % kSteps * Taps;
            const float *down = run.down.weights + y[i] % kSteps * run.down.taps + run.down.unused;
            std::array<FourPixels<Sample, Channels>, Taps / 4> sums;
            for (int tap = 0; tap < lines; ++tap, line += run.bytesPerLine) {
                for (int part = 0; part < Taps / 4; ++part)
                    sums[part].add(reinterpret_cast<const Sample *>(line) + part * 4 * Channels,
                                   down[tap]);
            }
            Float4 color{};
            for (int part = 0; part < Taps / 4; ++part)
                color += sums[part].sum(load<Float4>(across + part * 4));
            std::memcpy(&colors[i], &color, sizeof(color));
        }
    };
    if (run.down.taps == 4)
        sample(std::integral_constant<int, 4>()); // by far the most frequent
    else
        sample(run.down.taps - 2 * run.down.unused);
}

template <typename Sample, SampleLayout Layout>
void storeRun(const ColorRun &colors, void *pixels)
{
    constexpr float kHighest = std::numeric_limits<Sample>::max();
    constexpr int kBytes = (Layout == SampleLayout::kRgb ? 3 : 4) * sizeof(Sample);
    std::array<char, kRun * kBytes + 4 * sizeof(Sample)> packed; // each pixel overwrites the fourth
    for (int i = 0; i < kRun; ++i) {                             // sample of the one before
        Float4 color = load<Float4>(&colors[i]);
        if constexpr (Layout == SampleLayout::kBgra)
            color = __builtin_shufflevector(color, Float4{kHighest}, 2, 1, 0, 4);
        __m128i samples = _mm_cvtps_epi32(__m128(color));
        if constexpr (sizeof(Sample) == 1) {
            samples = _mm_packs_epi32(samples, samples);
            samples = _mm_packus_epi16(samples, samples);
        } else { // only signed numbers can be packed to sixteen bits everywhere
            samples = _mm_sub_epi32(samples, _mm_set1_epi32(0x8000));
            samples = _mm_packs_epi32(samples, samples);
            samples = _mm_xor_si128(samples, _mm_set1_epi16(-0x8000));
        }
        std::memcpy(&packed[i * kBytes], &samples, 4 * sizeof(Sample));
    }
    std::memcpy(pixels, packed.data(), kRun * kBytes);
}

template <bool Varies>
void blurRun(const BlurRun &run, BlurredRun &sums)
{
    const Float8 early = Float8{0, 1, 2, 3, 4, 5, 6, 7} / (kRun - 1.0f);
    const Float8 late = Float8{8, 9, 10, 11, 12, 13, 14, 15} / (kRun - 1.0f);
    std::array<Float8, 4> left{};
    std::array<Float8, 4> right{};
    const float *first = run.first;
    const float *last = run.last;
    for (int y = -run.reach; y <= run.reach; ++y) {
        for (int x = -run.reach; x <= run.reach; ++x, ++first, ++last) {
            if (*first == 0 && *last == 0)
                continue;
            Float8 leftWeight = Float8{} + *first;
            Float8 rightWeight = leftWeight;
            if constexpr (Varies) {
                leftWeight += early * (*last - *first);
                rightWeight += late * (*last - *first);
            }
            const ptrdiff_t place = ptrdiff_t(y) * run.stride + x;
            for (int plane = 0; plane < 4; ++plane) {
                left[plane] += load<Float8>(run.planes[plane] + place) * leftWeight;
                right[plane] += load<Float8>(run.planes[plane] + place + 8) * rightWeight;
            }
        }
    }
    for (int plane = 0; plane < 4; ++plane) {
        std::memcpy(&sums[plane][0], &left[plane], sizeof(Float8));
        std::memcpy(&sums[plane][8], &right[plane], sizeof(Float8));
    }
}

template <typename Sample, int Channels>
SampleRun sampleRunFor(int taps)
{
    switch (taps) {
    case 4:
        return sampleRun<Sample, Channels, 4>;
    case 8:
        return sampleRun<Sample, Channels, 8>;
    default:
        return sampleRun<Sample, Channels, 16>;
    }
}

SampleRun sampleRunFor(SampleType type, SampleLayout layout, int taps)
{
    const bool isRgb = layout == SampleLayout::kRgb;
    if (type == SampleType::kUInt8)
        return isRgb ? sampleRunFor<uint8_t, 3>(taps) : sampleRunFor<uint8_t, 4>(taps);
    return isRgb ? sampleRunFor<uint16_t, 3>(taps) : sampleRunFor<uint16_t, 4>(taps);
}

StoreRun storeRunFor(SampleType type, SampleLayout layout)
{
    const bool isRgb = layout == SampleLayout::kRgb;
    if (type == SampleType::kUInt8)
        return isRgb ? storeRun<uint8_t, SampleLayout::kRgb>
                     : storeRun<uint8_t, SampleLayout::kBgra>;
    return isRgb ? storeRun<uint16_t, SampleLayout::kRgb> : storeRun<uint16_t, SampleLayout::kBgra>;
}

void blur(const BlurRun &run, BlurredRun &sums)
{
    if (run.first == run.last)
        blurRun<false>(run, sums);
    else
        blurRun<true>(run, sums);
}

} // namespace

const SamplerKernels JUV_KERNELS = {sampleRunFor, storeRunFor, blur};

} // namespace Juv
