#include "miniature.h"

#include "framework/exception.h"
#include "linearlight.h"
#include "sampler.h"
#include "tiles.h"

#include <algorithm>
#include <cmath>

namespace Juv {

namespace {

constexpr int kTile = 128;
constexpr int kMostLevels = 7; // then a tile is a single pixel
constexpr double kSharp = 0.5; // a disc of this radius is a single pixel
// Larger discs are drawn in the next smaller picture. Before that both are mixed.
constexpr double kLargest = BlurShape::kLargestRadius;
constexpr double kMixed = 0.8 * kLargest;

Rect pixelsOf(Rect tiles)
{
    return {tiles.x * kTile, tiles.y * kTile, tiles.width * kTile, tiles.height * kTile};
}

Rect tileAt(Rect tiles, int number)
{
    return pixelsOf({tiles.x + number % tiles.width, tiles.y + number / tiles.width, 1, 1});
}

Rect grown(Rect rect, int margin)
{
    return {rect.x - margin, rect.y - margin, rect.width + 2 * margin, rect.height + 2 * margin};
}

// Of a rectangle whose sides fall on whole pixels.
Rect reduced(Rect rect, int level)
{
    return {rect.x >> level, rect.y >> level, rect.width >> level, rect.height >> level};
}

int levelsFor(double radius)
{
    int levels = 0;
    for (; radius > kMixed && levels < kMostLevels; radius /= 2)
        ++levels;
    return levels;
}

// The share that a level has in a disc of this radius; those of all levels make 1.
float shareOf(int level, double radius)
{
    const auto passed = [](double size) {
        return std::clamp((size - kMixed) / (kLargest - kMixed), 0.0, 1.0);
    };
    const double size = std::ldexp(radius, -level);
    return static_cast<float>((level == 0 ? 1 : passed(2 * size)) - passed(size));
}

// Hides the steps between the few colours of a smooth surface; the same at each place every time.
float grainAt(int x, int y)
{
    const float mixed = 0.06711056f * (x & 1023) + 0.00583715f * (y & 1023);
    const float fraction = 52.9829189f * (mixed - static_cast<int>(mixed));
    return fraction - static_cast<int>(fraction) - 0.5f;
}

} // namespace

/// Red, green, blue and coverage, each for itself.
struct Miniature::Planes
{
    Rect area;
    int stride = 0;
    std::array<std::vector<float>, 4> values;

    void reset(Rect rect)
    {
        area = rect;
        stride = (rect.width + 2 * kRun - 1) / kRun * kRun; // runs may end beyond the area
        for (std::vector<float> &plane : values)
            plane.resize(std::max(plane.size(), size_t(stride) * rect.height + kRun));
    }
    size_t index(int x, int y) const { return size_t(y - area.y) * stride + (x - area.x); }
};

/// Kept by each thread, for it takes longer to get memory than to fill it.
struct Miniature::Workspace
{
    Planes light;
    std::vector<Planes> blurred; ///< by level
    int firstLevel = 0;
    int lastLevel = 0;

    static Workspace &ofThread()
    {
        thread_local Workspace s_workspace;
        return s_workspace;
    }
};

Miniature::Miniature(const Image &image, std::shared_ptr<const PictureGeometry> geometry,
                     unsigned int scale, const BlurField &field,
                     std::shared_ptr<const BlurShape> shape, Rect part, SampleType type)
    : m_field(field),
      m_shape(std::move(shape)),
      m_part(part),
      m_type(type),
      m_tiles(TilesOf(part, kTile))
{
    const Rect whole = pixelsOf(m_tiles);
    const int levels = levelsFor(m_field.rangeIn(whole).largest);
    m_margin = (BlurShape::kReach + 2) << levels;
    m_prepared = levels > 0 ? TilesOf(grown(whole, m_margin), kTile) : Rect{};
    for (int level = 1; level <= levels; ++level) {
        const Rect area = reduced(pixelsOf(m_prepared), level);
        m_levels.push_back(
            {area, {SampleType::kUInt16, SampleLayout::kBgra, area.width, area.height}});
        if (m_levels.back().light.Status() != 0)
            throw std::bad_alloc();
    }
    m_warper = std::make_unique<Warper>(image, std::move(geometry), scale,
                                        levels > 0 ? pixelsOf(m_prepared) : grown(whole, m_margin));
}

void Miniature::readLight(Rect area, Planes &planes) const
{
    planes.reset(area);
    PixelData pixels(m_type, SampleLayout::kRgb, area.width, area.height);
    if (pixels.Status() != 0)
        throw std::bad_alloc();
    m_warper->read(area.x, area.y, pixels);
    const std::vector<float> coverage = m_warper->coverage(area);
    const float *const light = LightOf(m_type);
    const auto convert = [&](const auto *samples, size_t first) {
        for (int x = 0; x < area.width; ++x, samples += 3) {
            for (int channel = 0; channel < 3; ++channel)
                planes.values[channel][first + x] = light[samples[channel]];
        }
    };
    for (int y = 0; y < area.height; ++y) {
        const size_t first = size_t(y) * planes.stride;
        if (m_type == SampleType::kUInt8)
            convert(pixels.Row<uint8_t>(y), first);
        else
            convert(pixels.Row<uint16_t>(y), first);
        float *const covered = &planes.values[3][first];
        if (coverage.empty())
            std::fill_n(covered, area.width, 1.0f);
        else
            std::copy_n(&coverage[size_t(y) * area.width], area.width, covered);
    }
}

void Miniature::prepare(int number)
{
    const Rect tile = tileAt(m_prepared, number);
    const BlurField::Range near = m_field.rangeIn(grown(tile, m_margin));
    if (near.largest <= kMixed)
        return; // no disc in reach is drawn at a reduced size
    Planes &planes = Workspace::ofThread().light;
    readLight(tile, planes);
    double size = 1;
    for (Level &level : m_levels) {
        halve(planes);
        const bool isRead = near.largest > size * kMixed && near.smallest < 2 * size * kLargest;
        for (int y = 0; y < planes.area.height && isRead; ++y) {
            uint16_t *const to = level.light.Row<uint16_t>(planes.area.y + y - level.area.y) +
                                 4 * (planes.area.x - level.area.x);
            for (int plane = 0; plane < 4; ++plane) {
                const float *const from = &planes.values[plane][size_t(y) * planes.stride];
                for (int x = 0; x < planes.area.width; ++x)
                    to[4 * x + plane] = static_cast<uint16_t>(from[x] * 0xffff + 0.5f);
            }
        }
        size *= 2;
    }
}

// The smaller picture takes the place of the larger one.
void Miniature::halve(Planes &planes)
{
    planes.area = reduced(planes.area, 1);
    for (std::vector<float> &plane : planes.values) {
        for (int y = 0; y < planes.area.height; ++y) {
            const float *const above = &plane[size_t(2 * y) * planes.stride];
            const float *const below = above + planes.stride;
            float *const to = &plane[size_t(y) * planes.stride];
            for (int x = 0; x < planes.area.width; ++x)
                to[x] = (above[2 * x] + above[2 * x + 1] + below[2 * x] + below[2 * x + 1]) / 4;
        }
    }
}

void Miniature::readLevel(int number, Rect area, Planes &planes) const
{
    const Level &level = m_levels[number - 1];
    planes.reset(area);
    for (int y = 0; y < area.height; ++y) {
        const uint16_t *const from =
            level.light.Row<uint16_t>(area.y + y - level.area.y) + 4 * (area.x - level.area.x);
        for (int plane = 0; plane < 4; ++plane) {
            float *const values = &planes.values[plane][size_t(y) * planes.stride];
            for (int x = 0; x < area.width; ++x)
                values[x] = from[4 * x + plane] * (1.0f / 0xffff);
        }
    }
}

void Miniature::blur(int level, Rect tile, Workspace &workspace) const
{
    // One more pixel all around, to read between them.
    const Rect area = level == 0 ? tile : grown(reduced(tile, level), 1);
    const Rect reach = grown(area, BlurShape::kReach);
    Planes &light = workspace.light;
    if (level == 0)
        readLight(reach, light);
    else
        readLevel(level, reach, light);

    Planes &blurred = workspace.blurred[level];
    blurred.reset(area);
    const int size = 1 << level;
    const double smallest = level == 0 ? kSharp : kMixed / 2;
    const int margin = level == 0 ? 0 : size + kRun; // of the runs that are mixed from this one
    for (int y = area.y; y < area.y + area.height; ++y) {
        for (int x = area.x; x < area.x + area.width; x += kRun) {
            const BlurField::Range near =
                m_field.rangeIn(grown({x * size, y * size, kRun * size, size}, margin));
            if (near.largest < smallest * size || near.smallest > kLargest * size)
                continue; // other levels draw these
            const auto weightsAt = [&](int pixel) {
                return m_shape->weights(m_field.radiusAt((pixel + 0.5) * size, (y + 0.5) * size) /
                                        size);
            };
            BlurRun run{{}, light.stride, weightsAt(x), weightsAt(x + kRun - 1), BlurShape::kReach};
            for (int plane = 0; plane < 4; ++plane)
                run.planes[plane] = &light.values[plane][light.index(x, y)];
            BlurredRun sums;
            Blur(run, sums);
            for (int plane = 0; plane < 4; ++plane)
                std::copy(sums[plane].begin(), sums[plane].end(),
                          &blurred.values[plane][blurred.index(x, y)]);
        }
    }
}

void Miniature::read(int number, PixelData &part) const
{
    const Rect tile = tileAt(m_tiles, number);
    Rect wanted = tile;
    wanted.Intersect(m_part);
    const auto pixels =
        PartOf(part, {wanted.x - m_part.x, wanted.y - m_part.y, wanted.width, wanted.height});

    const BlurField::Range range = m_field.rangeIn(tile);
    if (range.smallest <= kSharp)
        m_warper->read(wanted.x, wanted.y, *pixels);
    if (range.largest <= kSharp)
        return;
    Workspace &workspace = Workspace::ofThread();
    workspace.lastLevel = levelsFor(range.largest);
    workspace.firstLevel = 0;
    while (std::ldexp(kLargest, workspace.firstLevel) < range.smallest)
        ++workspace.firstLevel;
    workspace.blurred.resize(std::max(workspace.blurred.size(), m_levels.size() + 1));
    for (int level = workspace.firstLevel; level <= workspace.lastLevel; ++level)
        blur(level, tile, workspace);
    mix(wanted, workspace, *pixels);
}

// Adds a run of the blurred level, as large as the output, to the sums. Its share in the first and
// in the last pixel is given.
void Miniature::addRun(const Planes &blurred, int level, int x, int y, std::array<float, 2> share,
                       BlurredRun &sums)
{
    if (share[0] == 0 && share[1] == 0)
        return;
    std::array<float, kRun> shares;
    for (int i = 0; i < kRun; ++i)
        shares[i] = share[0] + (share[1] - share[0]) * i / (kRun - 1);
    if (level == 0) {
        const size_t first = blurred.index(x, y);
        for (int plane = 0; plane < 4; ++plane) {
            for (int i = 0; i < kRun; ++i)
                sums[plane][i] += shares[i] * blurred.values[plane][first + i];
        }
        return;
    }
    const float size = std::ldexp(1.0f, -level);
    const auto placeOf = [&](int pixel) { return (pixel + 0.5f) * size - 0.5f; };
    const int top = static_cast<int>(std::floor(placeOf(y)));
    const float down = placeOf(y) - top;
    const int left = static_cast<int>(std::floor(placeOf(x)));
    std::array<int, kRun> before;
    std::array<float, kRun> right;
    for (int i = 0; i < kRun; ++i) {
        const float place = placeOf(x + i) - left;
        before[i] = static_cast<int>(place);
        right[i] = place - before[i];
    }
    const size_t first = blurred.index(left, top);
    for (int plane = 0; plane < 4; ++plane) {
        const float *const above = &blurred.values[plane][first];
        const float *const below = above + blurred.stride;
        std::array<float, kRun + 1> line; // between the two
        for (int i = 0; i <= before[kRun - 1] + 1; ++i)
            line[i] = above[i] + down * (below[i] - above[i]);
        for (int i = 0; i < kRun; ++i) {
            const float *const values = &line[before[i]];
            sums[plane][i] += shares[i] * (values[0] + right[i] * (values[1] - values[0]));
        }
    }
}

void Miniature::mix(Rect wanted, const Workspace &workspace, PixelData &pixels) const
{
    const std::vector<float> coverage = m_warper->coverage(wanted);
    const RunWriter writer(pixels, wanted.x, wanted.y);
    const int right = wanted.x + wanted.width;
    for (int y = wanted.y; y < wanted.y + wanted.height; ++y) {
        for (int x = wanted.x & ~(kRun - 1); x < right; x += kRun) {
            const double first = m_field.radiusAt(x + 0.5, y + 0.5);
            const double last = m_field.radiusAt(x + kRun - 0.5, y + 0.5);
            if (std::max(first, last) <= kSharp)
                continue;
            BlurredRun sums{};
            for (int level = workspace.firstLevel; level <= workspace.lastLevel; ++level)
                addRun(workspace.blurred[level], level, x, y,
                       {shareOf(level, first), shareOf(level, last)}, sums);
            const double grain = std::clamp(std::min(first, last) - kSharp, 0.0, 1.0);
            ColorRun colors = storedColors(sums, x, y, static_cast<float>(grain));
            for (int i = std::max(x, wanted.x); i < std::min(x + kRun, right); ++i) {
                for (float &channel : colors[i - x])
                    channel *= coverage.empty()
                                   ? 1.0f
                                   : coverage[size_t(y - wanted.y) * wanted.width + i - wanted.x];
            }
            writer.write(colors, x, y);
        }
    }
}

ColorRun Miniature::storedColors(BlurredRun &light, int x, int y, float grain) const
{
    const float highest = m_type == SampleType::kUInt8 ? 0xff : 0xffff;
    ColorRun colors;
    for (int channel = 0; channel < 3; ++channel) {
        std::array<float, kRun> &values = light[channel];
        for (int i = 0; i < kRun; ++i)
            values[i] /= std::max(light[3][i], 1e-6f);
        StoreLight(values);
        for (int i = 0; i < kRun; ++i)
            colors[i][channel] = values[i] * highest + grain * grainAt(x + i, y);
    }
    return colors;
}

} // namespace Juv
