#include "samplerkernels.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <vector>

namespace Juv {

namespace {

constexpr double kWidthSteps = 64; // widths are told apart by a 64th of a pixel

// Bends a cubic through the four places, which are at -1, 0, 1 and 2.
constexpr std::array<std::array<float, kRun>, 4> makeRunWeights()
{
    std::array<std::array<float, kRun>, 4> weights{};
    for (int i = 0; i < kRun; ++i) {
        const double t = (i + 0.5) / kRun;
        weights[0][i] = static_cast<float>(-t * (t - 1) * (t - 2) / 6);
        weights[1][i] = static_cast<float>((t + 1) * (t - 1) * (t - 2) / 2);
        weights[2][i] = static_cast<float>(-(t + 1) * t * (t - 2) / 2);
        weights[3][i] = static_cast<float>((t + 1) * t * (t - 1) / 6);
    }
    return weights;
}

double bicubic(double distance)
{
    const double t = std::abs(distance);
    if (t < 1)
        return (1.5 * t - 2.5) * t * t + 1;
    return t < 2 ? ((-0.5 * t + 2.5) * t - 4) * t + 2 : 0.0;
}

std::vector<float> makeKernels(int taps, int widths)
{
    std::vector<float> weights;
    weights.reserve(static_cast<size_t>(widths) * SamplingKernel::kSteps * taps);
    for (int width = 0; width < widths; ++width) {
        for (int step = 0; step < SamplingKernel::kSteps; ++step) {
            const double place = taps / 2 - 1 + static_cast<double>(step) / SamplingKernel::kSteps;
            std::array<double, 16> taken;
            double sum = 0;
            for (int tap = 0; tap < taps; ++tap)
                sum += taken[tap] = bicubic((tap - place) / (1 + width / kWidthSteps));
            for (int tap = 0; tap < taps; ++tap)
                weights.push_back(static_cast<float>(taken[tap] / sum));
        }
    }
    return weights;
}

const SamplerKernels &s_kernels =
    __builtin_cpu_supports("avx2") && __builtin_cpu_supports("fma") ? kAvx2Kernels : kPlainKernels;

} // namespace

constexpr std::array<std::array<float, kRun>, 4> kRunWeights = makeRunWeights();

SamplingKernel SamplingKernel::ofWidth(double width)
{
    if (width <= 1) {
        static const std::vector<float> s_narrow = makeKernels(4, 1);
        return {s_narrow.data(), 4, 0};
    }
    const size_t step = std::lround((width - 1) * kWidthSteps);
    if (step <= kWidthSteps) {
        static const std::vector<float> s_wide = makeKernels(8, 1 + int(kWidthSteps));
        return {&s_wide[step * kSteps * 8], 8, step <= kWidthSteps / 2 ? 1 : 0};
    }
    static const std::vector<float> s_widest = makeKernels(16, 1 + 3 * int(kWidthSteps));
    const size_t held = std::min<size_t>(step, 3 * kWidthSteps);
    const double reach = 2 * (1 + held / kWidthSteps);
    return {&s_widest[held * kSteps * 16], 16, 8 - int(std::ceil(reach))};
}

SampleRun SampleRunFor(SampleType type, SampleLayout layout, int taps)
{
    return s_kernels.sampleRunFor(type, layout, taps);
}

RunWriter::RunWriter(PixelData &pixels, int left, int top)
    : m_store(s_kernels.storeRunFor(pixels.Type(), pixels.Layout())),
      m_pixels(pixels),
      m_pixelBytes(pixels.Channels() * pixels.BytesPerSample()),
      m_left(left),
      m_top(top)
{
}

void RunWriter::write(const ColorRun &colors, int x, int y) const
{
    const int first = std::max(x, m_left);
    const int end = std::min(x + kRun, m_left + m_pixels.Width());
    char *const target = m_pixels.Row<char>(y - m_top) + int64_t(first - m_left) * m_pixelBytes;
    if (end - first == kRun) {
        m_store(colors, target);
    } else if (first < end) {
        std::array<char, kRun * 8> run;
        m_store(colors, run.data());
        std::memcpy(target, &run[(first - x) * m_pixelBytes], (end - first) * m_pixelBytes);
    }
}

void Blur(const BlurRun &run, BlurredRun &sums)
{
    s_kernels.blur(run, sums);
}

} // namespace Juv
