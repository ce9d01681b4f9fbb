#include "warper.h"

#include "parallel.h"
#include "sampler.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace Juv {

namespace {

constexpr double kRepeatedEdge =
    8;                            // pixels of the source beyond its edge that still get its colour
constexpr double kFarthest = 1e6; // keeps single precision out of trouble
constexpr double kWidestKernel = 4;
constexpr int kSmallestLevel = 16; // pixels

int floorDivided(int value, int by)
{
    return (value >= 0 ? value : value - by + 1) / by;
}

// Shrinking by a few percent needs no wider kernel; from there on the width catches up smoothly.
double kernelWidth(double shrink)
{
    return std::clamp(1 + (shrink - 1.1) * 1.5, 1.0, std::max(1.0, shrink));
}

// The slow way to read a pixel, for the edges.
template <typename Sample>
std::array<float, 3> colorOf(const PixelData &pixels, int x, int y)
{
    x = std::clamp(x, 0, pixels.Width() - 1);
    y = std::clamp(y, 0, pixels.Height() - 1);
    const char *const line = static_cast<const char *>(pixels.Buffer()) + y * pixels.BytesPerLine();
    const Sample *const samples = reinterpret_cast<const Sample *>(line) + x * pixels.Channels();
    if (pixels.Layout() == SampleLayout::kBgra)
        return {float(samples[2]), float(samples[1]), float(samples[0])};
    return {float(samples[0]), float(samples[1]), float(samples[2])};
}

} // namespace

/// Sixteen by sixteen pixels of the output, which are read alike.
struct Warper::Block
{
    enum class Kind { Inside, NearEdge, Outside };
    Kind kind = Kind::Outside;
    const PixelData *source = nullptr;
    double scale = 1.0;     ///< from the stored picture to the source
    double pixelSize = 1.0; ///< of the output, in the source
    int originX = 0;
    int originY = 0;
    SamplingKernel across{};
    SamplingKernel down{};
    SampleRun sample = nullptr;
};

Warper::Warper(const Image &image, std::shared_ptr<const PictureGeometry> geometry,
               unsigned int scale, Rect part)
    : m_geometry(std::move(geometry)),
      m_reduction(std::ldexp(1.0, scale)),
      m_part(part),
      m_firstColumn(floorDivided(part.x, kRun)),
      m_firstBand(floorDivided(part.y, kRun)),
      m_columns(floorDivided(part.x + part.width - 1, kRun) - m_firstColumn + 1),
      m_bands(floorDivided(part.y + part.height - 1, kRun) - m_firstBand + 1)
{
    const int lines = m_bands + 3;
    m_corners.resize(static_cast<size_t>(m_columns + 3) * lines);
    RunInParallel(lines, [&](int line) {
        PointD *corner = &m_corners[static_cast<size_t>(line) * (m_columns + 3)];
        const double y = (m_firstBand + line - 1) * kRun * m_reduction;
        for (int column = 0; column < m_columns + 3; ++column) {
            const double x = (m_firstColumn + column - 1) * kRun * m_reduction;
            const PointD place = m_geometry->toStored({x, y});
            *corner++ = {std::clamp(place.x, -kFarthest, kFarthest),
                         std::clamp(place.y, -kFarthest, kFarthest)};
        }
    });

    std::vector<int> highest(m_bands);
    RunInParallel(m_bands, [&](int band) {
        for (int column = 0; column < m_columns; ++column)
            highest[band] = std::max(highest[band], levelAt(column, band));
    });
    const int levels = 1 + *std::max_element(highest.begin(), highest.end());
    for (int level = 0; level < levels; ++level)
        m_levels.push_back(image.Pixels(level));
}

// Its neighbours are one to the right, and a line of corners further.
const PointD *Warper::corner(int column, int band) const
{
    return &m_corners[static_cast<size_t>(band + 1) * (m_columns + 3) + column + 1];
}

namespace {

// How many pixels of the stored picture the steps of an output pixel cover in x and in y.
PointD shrinkAt(const PointD *corner, ptrdiff_t line)
{
    const PointD right{corner[1].x - corner[0].x, corner[1].y - corner[0].y};
    const PointD down{corner[line].x - corner[0].x, corner[line].y - corner[0].y};
    return {std::hypot(right.x, down.x) / kRun, std::hypot(right.y, down.y) / kRun};
}

} // namespace

int Warper::levelAt(int column, int band) const
{
    const PointD shrink = shrinkAt(corner(column, band), m_columns + 3);
    const double least = std::min(shrink.x, shrink.y);
    const double most = std::max(shrink.x, shrink.y);
    constexpr double kAlmost = 1.001;
    const int level = std::ilogb(std::max({1.0, least * kAlmost, most / kWidestKernel}));
    const int shorter = std::min(m_geometry->stored.width, m_geometry->stored.height);
    return std::min(level, std::max(0, std::ilogb(double(shorter) / kSmallestLevel)));
}

struct Warper::Bounds
{
    double low = HUGE_VAL;
    double high = -HUGE_VAL;
    double bend = 0.0;

    void add(double value)
    {
        low = std::min(low, value);
        high = std::max(high, value);
    }
    void addBend(double before, double here, double after)
    {
        bend += std::abs(before - 2 * here + after);
    }
    /// Enough for a cubic curve between the corners.
    void widen(double scale)
    {
        low = low * scale - 0.5 - 1 - bend * scale / 8;
        high = high * scale - 0.5 + 1 + bend * scale / 8;
    }
};

Warper::Block Warper::blockAt(int column, int band) const
{
    const ptrdiff_t line = m_columns + 3;
    const PointD *const first = corner(column, band);
    Bounds x;
    Bounds y;
    for (const PointD *place : {first, first + 1, first + line, first + line + 1}) {
        x.add(place->x);
        y.add(place->y);
        for (const ptrdiff_t step : {ptrdiff_t(1), line}) {
            x.addBend(place[-step].x, place->x, place[step].x);
            y.addBend(place[-step].y, place->y, place[step].y);
        }
    }

    Block block;
    const int level = levelAt(column, band);
    block.source = m_levels[level].get();
    block.scale = std::ldexp(1.0, -level);
    x.widen(block.scale);
    y.widen(block.scale);
    const double edge = kRepeatedEdge * block.scale;
    const int width = block.source->Width();
    const int height = block.source->Height();
    const PointD shrink = shrinkAt(first, line);
    block.pixelSize = std::max(shrink.x, shrink.y) * block.scale;
    const double beyond = edge + block.pixelSize;
    if (x.high < -beyond || y.high < -beyond || x.low > width + beyond || y.low > height + beyond)
        return block;

    const double across = kernelWidth(shrink.x * block.scale);
    const double down = kernelWidth(shrink.y * block.scale);
    const int taps = SamplingKernel::tapsFor(std::max(across, down));
    block.across = SamplingKernel::ofWidth(across, taps);
    block.down = SamplingKernel::ofWidth(down, taps);
    const double reach = taps / 2.0;
    if (x.low < reach || y.low < reach || x.high > width - 1 - reach ||
        y.high > height - 1 - reach) {
        block.kind = Block::Kind::NearEdge;
        return block;
    }
    block.kind = Block::Kind::Inside;
    block.originX = static_cast<int>(x.low);
    block.originY = static_cast<int>(y.low);
    block.sample = sampleRunFor(block.source->Type(), block.source->Layout(), taps);
    return block;
}

void Warper::sampleNearEdge(const Block &block, const PointD *places, float (*colors)[4]) const
{
    const PixelData &source = *block.source;
    const auto color = source.Type() == SampleType::kUInt8 ? colorOf<uint8_t> : colorOf<uint16_t>;
    const int taps = block.across.taps;
    for (int i = 0; i < kRun; ++i) {
        PointD place;
        for (int node = 0; node < 4; ++node) {
            place.x += runWeights()[node][i] * places[node].x * block.scale;
            place.y += runWeights()[node][i] * places[node].y * block.scale;
        }
        const double outside =
            std::max({-place.x, -place.y, place.x - source.Width(), place.y - source.Height()});
        const double covered =
            std::clamp((kRepeatedEdge * block.scale - outside) / block.pixelSize + 0.5, 0.0, 1.0);
        std::fill_n(colors[i], 4, 0.0f);
        if (covered == 0)
            continue;

        const double left = std::floor(place.x - 0.5);
        const double top = std::floor(place.y - 0.5);
        const auto step = [](double fraction) { return int(fraction * SamplingKernel::kSteps); };
        const float *const across = block.across.weights + step(place.x - 0.5 - left) * taps;
        const float *const down = block.down.weights + step(place.y - 0.5 - top) * taps;
        for (int row = 0; row < taps; ++row) {
            for (int column = 0; column < taps; ++column) {
                const std::array<float, 3> tap =
                    color(source, int(left) + column - taps / 2 + 1, int(top) + row - taps / 2 + 1);
                const float weight = across[column] * down[row] * static_cast<float>(covered);
                for (int channel = 0; channel < 3; ++channel)
                    colors[i][channel] += weight * tap[channel];
            }
        }
    }
}

void Warper::fillBand(int band, PixelData &pixels) const
{
    std::vector<Block> blocks;
    for (int column = 0; column < m_columns; ++column)
        blocks.push_back(blockAt(column, band));

    const StoreRun store = storeRunFor(pixels.Type(), pixels.Layout());
    const int pixelBytes = pixels.Channels() * pixels.BytesPerSample();
    const SampleType sourceType = m_levels[0]->Type();
    const float toTarget = sourceType == pixels.Type()        ? 1.0f
                           : sourceType == SampleType::kUInt8 ? 257.0f
                                                              : 1 / 257.0f;
    const int firstLine = (m_firstBand + band) * kRun;
    const int from = std::max(firstLine, m_part.y);
    const int to = std::min(firstLine + kRun, m_part.y + m_part.height);
    const ptrdiff_t line = m_columns + 3;
    std::vector<PointD> places(line);
    for (int y = from; y < to; ++y) {
        const PointD *const above = corner(-1, band - 1);
        for (ptrdiff_t i = 0; i < line; ++i) {
            places[i] = {};
            for (int node = 0; node < 4; ++node) {
                const double weight = runWeights()[node][y - firstLine];
                places[i].x += weight * above[i + node * line].x;
                places[i].y += weight * above[i + node * line].y;
            }
        }
        char *const target =
            static_cast<char *>(pixels.Buffer()) + (y - m_part.y) * pixels.BytesPerLine();
        for (int column = 0; column < m_columns; ++column) {
            const Block &block = blocks[column];
            ColorRun colors{};
            if (block.kind == Block::Kind::Inside) {
                SourceRun run{{},           {},        nullptr, block.source->BytesPerLine(),
                              block.across, block.down};
                run.origin =
                    static_cast<const char *>(block.source->Buffer()) +
                    block.originY * block.source->BytesPerLine() +
                    block.originX * block.source->Channels() * block.source->BytesPerSample();
                for (int node = 0; node < 4; ++node) {
                    const PointD place = places[column + node];
                    run.x[node] = float(place.x * block.scale - 0.5 - block.originX);
                    run.y[node] = float(place.y * block.scale - 0.5 - block.originY);
                }
                block.sample(run, colors);
            } else if (block.kind == Block::Kind::NearEdge) {
                sampleNearEdge(block, &places[column],
                               reinterpret_cast<float(*)[4]>(colors.data()));
            }
            if (toTarget != 1.0f) {
                for (auto &color : colors) {
                    for (float &channel : color)
                        channel *= toTarget;
                }
            }

            const int x = (m_firstColumn + column) * kRun;
            const int left = std::max(x, m_part.x);
            const int right = std::min(x + kRun, m_part.x + m_part.width);
            char *const to = target + int64_t(left - m_part.x) * pixelBytes;
            if (right - left == kRun) {
                store(colors, to);
                continue;
            }
            std::array<char, kRun * 8> run;
            store(colors, run.data());
            std::memcpy(to, run.data() + (left - x) * pixelBytes, (right - left) * pixelBytes);
        }
    }
}

} // namespace Juv
