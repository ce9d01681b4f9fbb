#include "warper.h"

#include "framework/parallel.h"
#include "sampler.h"
#include "tiles.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <new>

namespace Juv {

namespace {

constexpr double kFarthest = 1e6; // keeps single precision out of trouble
constexpr double kWidestKernel = 4;
constexpr int kSmallestLevel = 16;   // pixels
constexpr int kSmallestSmooth = 128; // pixels
constexpr int kBlocksAtOnce = 32;    // few, as each may have its own copy of a part of the picture

// How many pixels beyond the edge still get its colour: enough that a crop along it shows no dark
// line, and too few to be seen.
double repeatedEdge(Size picture)
{
    return std::clamp(std::max(picture.width, picture.height) / 1000.0, 1.5, 8.0);
}

// Shrinking by a few percent needs no wider kernel; from there on the width catches up smoothly.
double kernelWidth(double shrink)
{
    return std::clamp(1 + (shrink - 1.1) * 1.5, 1.0, std::max(1.0, shrink));
}

PointD between(const PointD *places, int stride, int position)
{
    PointD sum;
    for (int i = 0; i < 4; ++i) {
        const double weight = kRunWeights[i][position];
        sum.x += weight * places[i * stride].x;
        sum.y += weight * places[i * stride].y;
    }
    return sum;
}

// In small pictures a block would reach far beyond the picture, where places make no sense. There
// each pixel is a block of its own.
int blockSide(Size canvas, unsigned int scale)
{
    return std::min(canvas.width, canvas.height) >> scale < kSmallestSmooth ? 1 : kRun;
}

} // namespace

/// Sixteen by sixteen pixels of the output, or a single one, which are read alike.
struct Warper::Block
{
    SampleRun sample = nullptr; ///< null when there is nothing to see
    SourceRun run{};            ///< all but the places
    double scale = 1.0;         ///< from the stored picture to the source
    int left = 0;               ///< of the origin, in the source
    int top = 0;
    std::vector<char> copy; ///< of the source with its edge repeated, where that is needed

    bool isCut = false;     ///< the picture may end within
    PointD pixelSize{1, 1}; ///< of the output, in the stored picture

    SourceRun runAt(const PointD *places) const;
    int reach() const { return std::max(run.across.taps, run.down.taps) / 2; }
    /// Where it reads, and how far the places within may go.
    void setSource(const PixelData &source, const Span &x, const Span &y);
    void repeatEdge(const PixelData &source, int right, int bottom);
};

/// The places along one axis that a block comes from, in pixels of the source.
struct Warper::Span
{
    double low = HUGE_VAL;
    double high = -HUGE_VAL;
    double bend = 0.0;

    void add(double before, double here, double after)
    {
        low = std::min(low, here);
        high = std::max(high, here);
        bend += std::abs(before - 2 * here + after);
    }
    /// Leaves room for the curves between the corners.
    void scale(double factor)
    {
        low = low * factor - 0.5 - 1 - bend * factor / 8;
        high = high * factor - 0.5 + 1 + bend * factor / 8;
    }
};

Warper::Warper(const Image &image, std::shared_ptr<const PictureGeometry> geometry,
               unsigned int scale, Rect area)
    : m_geometry(std::move(geometry)),
      m_side(blockSide(m_geometry->canvas, scale)),
      m_blocks(TilesOf(area, m_side)),
      m_stride(m_blocks.width + 3),
      m_isPreview(scale > 0)
{
    const double step = std::ldexp(m_side, static_cast<int>(scale));
    const double middle = m_side == 1 ? 0.5 : 0.0; // single pixels are read at their middles
    const int lines = m_blocks.height + 3;
    m_corners.resize(static_cast<size_t>(m_stride) * lines);
    RunInParallel(lines, [&](int line) {
        PointD *corner = &m_corners[static_cast<size_t>(line) * m_stride];
        for (int column = 0; column < m_stride; ++column) {
            const PointD place = m_geometry->toStored({(m_blocks.x + column - 1 + middle) * step,
                                                       (m_blocks.y + line - 1 + middle) * step});
            *corner++ = {std::clamp(place.x, -kFarthest, kFarthest),
                         std::clamp(place.y, -kFarthest, kFarthest)};
        }
    });

    std::vector<int> highest(m_blocks.height);
    RunInParallel(m_blocks.height, [&](int line) {
        for (int column = 0; column < m_blocks.width; ++column)
            highest[line] = std::max(highest[line], levelAt(corner(column, line)));
    });
    const int levels = 1 + *std::max_element(highest.begin(), highest.end());
    for (int level = 0; level < levels; ++level) {
        m_levels.push_back(image.Pixels(level));
        if (!m_levels.back())
            throw std::bad_alloc();
    }
}

const PointD *Warper::corner(int column, int line) const
{
    return &m_corners[static_cast<size_t>(line + 1) * m_stride + column + 1];
}

// How many pixels of the stored picture the steps of an output pixel cover in x and in y.
PointD Warper::shrinkAt(const PointD *corner) const
{
    const PointD right{corner[1].x - corner[0].x, corner[1].y - corner[0].y};
    const PointD down{corner[m_stride].x - corner[0].x, corner[m_stride].y - corner[0].y};
    return {std::sqrt(right.x * right.x + down.x * down.x) / m_side,
            std::sqrt(right.y * right.y + down.y * down.y) / m_side};
}

// Reduced levels save time in previews. What is looked at closely is read from the largest picture
// that a kernel can cope with, for reduced ones have lost some of their fine patterns.
int Warper::levelAt(const PointD *corner) const
{
    const PointD shrink = shrinkAt(corner);
    const double least = std::min(shrink.x, shrink.y);
    const double most = std::max(shrink.x, shrink.y);
    constexpr double kAlmost = 1.1; // reading a picture that is a little too small does no harm
    const int level =
        std::ilogb(std::max({1.0, m_isPreview ? least * kAlmost : 1.0, 2 * most / kWidestKernel}));
    const int shorter = std::min(m_geometry->stored.width, m_geometry->stored.height);
    return std::min(level, std::max(0, std::ilogb(double(shorter) / kSmallestLevel)));
}

Warper::Block Warper::blockAt(const PointD *corner) const
{
    Span x;
    Span y;
    for (const PointD *place : {corner, corner + 1, corner + m_stride, corner + m_stride + 1}) {
        for (const int step : {1, m_stride}) {
            x.add(place[-step].x, place->x, place[step].x);
            y.add(place[-step].y, place->y, place[step].y);
        }
    }
    Block block;
    const int level = levelAt(corner);
    const PixelData &source = *m_levels[level];
    block.scale = std::ldexp(1.0, -level);
    x.scale(block.scale);
    y.scale(block.scale);

    const PointD shrink = shrinkAt(corner);
    const Size stored = m_geometry->stored;
    block.pixelSize = {std::clamp(shrink.x, 1e-3, double(stored.width)),
                       std::clamp(shrink.y, 1e-3, double(stored.height))};
    const double edgeX = (repeatedEdge(stored) + block.pixelSize.x) * block.scale;
    const double edgeY = (repeatedEdge(stored) + block.pixelSize.y) * block.scale;
    if (x.high < -edgeX || y.high < -edgeY || x.low > source.Width() + edgeX ||
        y.low > source.Height() + edgeY)
        return block;

    block.run.across = SamplingKernel::ofWidth(kernelWidth(shrink.x * block.scale));
    block.run.down = SamplingKernel::ofWidth(kernelWidth(shrink.y * block.scale));
    block.sample = SampleRunFor(source.Type(), source.Layout(), block.run.across.taps);
    block.setSource(source, x, y);
    return block;
}

void Warper::Block::setSource(const PixelData &source, const Span &x, const Span &y)
{
    // Farther out than the kernel reaches, all looks like the edge.
    const int reach = this->reach();
    const auto clamped = [reach](double place, int length) {
        return std::clamp(place, -1.0 * reach, length - 1.0 + reach);
    };
    left = static_cast<int>(std::floor(clamped(x.low, source.Width())));
    top = static_cast<int>(std::floor(clamped(y.low, source.Height())));
    const int right = static_cast<int>(std::ceil(clamped(x.high, source.Width())));
    const int bottom = static_cast<int>(std::ceil(clamped(y.high, source.Height())));
    run.limitX = static_cast<float>(right - left);
    run.limitY = static_cast<float>(bottom - top);
    if (left >= reach && top >= reach && right + reach < source.Width() &&
        bottom + reach < source.Height()) {
        run.bytesPerLine = source.BytesPerLine();
        run.origin =
            source.Row<char>(top) + int64_t(left) * source.Channels() * source.BytesPerSample();
    } else {
        repeatEdge(source, right, bottom);
        isCut =
            x.low < 0 || y.low < 0 || x.high > source.Width() - 1 || y.high > source.Height() - 1;
    }
}

SourceRun Warper::Block::runAt(const PointD *places) const
{
    SourceRun placed = run;
    for (int i = 0; i < 4; ++i) {
        placed.x[i] = static_cast<float>(places[i].x * scale - 0.5 - left);
        placed.y[i] = static_cast<float>(places[i].y * scale - 0.5 - top);
    }
    return placed;
}

void Warper::Block::repeatEdge(const PixelData &source, int right, int bottom)
{
    const int reach = this->reach();
    const int pixelBytes = source.Channels() * source.BytesPerSample();
    const int width = right - left + 2 * reach + 1;
    const int height = bottom - top + 2 * reach + 1;
    run.bytesPerLine = int64_t(width) * pixelBytes;
    copy.resize(run.bytesPerLine * height);
    char *to = copy.data();
    for (int y = top - reach; y <= bottom + reach; ++y) {
        const char *const line = source.Row<char>(std::clamp(y, 0, source.Height() - 1));
        for (int x = left - reach; x <= right + reach; ++x, to += pixelBytes)
            std::memcpy(to, line + int64_t(std::clamp(x, 0, source.Width() - 1)) * pixelBytes,
                        pixelBytes);
    }
    run.origin = copy.data() + reach * (run.bytesPerLine + pixelBytes);
}

// Calls the function with the block, the four places around each run, and the run's first pixel.
template <typename Function>
void Warper::forEachRun(Rect part, Function function) const
{
    const Rect blocks = TilesOf(part, m_side);
    for (int row = blocks.y; row < blocks.y + blocks.height; ++row) {
        for (int column = 0; column < blocks.width; column += kBlocksAtOnce) {
            const int count = std::min(kBlocksAtOnce, blocks.width - column);
            forEachRun(part, {blocks.x + column, row, count, 1}, function);
        }
    }
}

template <typename Function>
void Warper::forEachRun(Rect part, Rect blocks, Function &function) const
{
    const PointD *const first = corner(blocks.x - m_blocks.x, blocks.y - m_blocks.y);
    std::array<Block, kBlocksAtOnce> line;
    for (int column = 0; column < blocks.width; ++column)
        line[column] = blockAt(first + column);

    const int top = blocks.y * m_side;
    const int end = std::min(part.y + part.height, top + m_side);
    std::array<PointD, kBlocksAtOnce + 3> places;
    for (int y = std::max(part.y, top); y < end; ++y) {
        for (int i = 0; i < blocks.width + 3; ++i)
            places[i] = between(first - m_stride + i - 1, m_stride, y - top);
        for (int column = 0; column < blocks.width; ++column) {
            const int x = (blocks.x + column) * m_side;
            if (m_side > 1) {
                function(line[column], &places[column], x, y);
            } else { // the run repeats one pixel, and those that follow overwrite it
                std::array<PointD, 4> place;
                place.fill(first[column]);
                function(line[column], place.data(), x, y);
            }
        }
    }
}

std::array<float, 16> Warper::coverageOf(const Block &block, const PointD *places) const
{
    std::array<float, kRun> covered;
    covered.fill(block.sample ? 1 : 0);
    if (!block.isCut)
        return covered;
    const Size stored = m_geometry->stored;
    for (int i = 0; i < kRun; ++i) {
        const PointD place = between(places, 1, i);
        const double x = repeatedEdge(stored) + std::min(place.x, stored.width - place.x);
        const double y = repeatedEdge(stored) + std::min(place.y, stored.height - place.y);
        covered[i] = static_cast<float>(
            std::clamp(0.5 + std::min(x / block.pixelSize.x, y / block.pixelSize.y), 0.0, 1.0));
    }
    return covered;
}

void Warper::read(int left, int top, PixelData &pixels) const
{
    const RunWriter writer(pixels, left, top);
    const SampleType sourceType = m_levels[0]->Type();
    const float brightness = sourceType == pixels.Type()        ? 1.0f
                             : sourceType == SampleType::kUInt8 ? 257.0f
                                                                : 1 / 257.0f;
    const auto readRun = [&](const Block &block, const PointD *places, int x, int y) {
        ColorRun colors{};
        if (block.sample)
            block.sample(block.runAt(places), colors);
        if (block.isCut || brightness != 1) {
            const std::array<float, kRun> covered = coverageOf(block, places);
            for (int i = 0; i < kRun; ++i) {
                for (float &channel : colors[i])
                    channel *= covered[i] * brightness;
            }
        }
        writer.write(colors, x, y);
    };
    forEachRun({left, top, pixels.Width(), pixels.Height()}, readRun);
}

std::vector<float> Warper::coverage(Rect part) const
{
    const Rect blocks = TilesOf(part, m_side);
    bool isWhole = true;
    for (int row = blocks.y; row < blocks.y + blocks.height; ++row) {
        const PointD *const first = corner(blocks.x - m_blocks.x, row - m_blocks.y);
        for (int column = 0; column < blocks.width && isWhole; ++column) {
            const Block block = blockAt(first + column);
            isWhole = block.sample && !block.isCut;
        }
    }
    if (isWhole)
        return {};

    std::vector<float> covered(static_cast<size_t>(part.width) * part.height);
    forEachRun(part, [&](const Block &block, const PointD *places, int x, int y) {
        const std::array<float, kRun> run = coverageOf(block, places);
        const int first = std::max(x, part.x);
        const int end = std::min(x + kRun, part.x + part.width);
        std::copy(run.begin() + (first - x), run.begin() + (end - x),
                  &covered[static_cast<size_t>(y - part.y) * part.width + first - part.x]);
    });
    return covered;
}

} // namespace Juv
