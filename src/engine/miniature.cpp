#include "miniature.h"

#include "linearlight.h"
#include "sampler.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace Juv {

namespace {

constexpr int kTile = 128;
constexpr double kSharp = 0.5; // a disc of this radius is a single pixel
// A disc that grows beyond the largest radius is drawn in the next smaller picture; from here on
// both are mixed.
constexpr double kLargest = BlurShape::kLargestRadius;
constexpr double kMixed = 6.5;

Rect tilesOf(Rect part)
{
    const auto floorDivided = [](int value) {
        return (value - (value < 0 ? kTile - 1 : 0)) / kTile;
    };
    const int left = floorDivided(part.x);
    const int top = floorDivided(part.y);
    return {left, top, floorDivided(part.x + part.width - 1) - left + 1,
            floorDivided(part.y + part.height - 1) - top + 1};
}

Rect tileRect(Rect tiles, int tile)
{
    return {(tiles.x + tile % tiles.width) * kTile, (tiles.y + tile / tiles.width) * kTile, kTile,
            kTile};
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
    for (; radius > kMixed; radius /= 2)
        ++levels;
    return levels;
}

// Hides the steps between the few colours of a smooth surface; the same at each place every time.
float grainAt(int x, int y)
{
    const float mixed = 0.06711056f * (x & 1023) + 0.00583715f * (y & 1023);
    const float fraction = 52.9829189f * (mixed - std::floor(mixed));
    return fraction - std::floor(fraction) - 0.5f;
}

} // namespace

/// Red, green, blue and coverage, each for itself.
struct Miniature::Planes
{
    Rect area;
    int stride = 0;
    std::array<std::vector<float>, 4> values;

    Planes() = default;
    explicit Planes(Rect rect) : area(rect), stride((rect.width + 2 * kRun - 1) / kRun * kRun)
    {
        for (std::vector<float> &plane : values)
            plane.resize(size_t(stride) * rect.height + kRun);
    }
    size_t index(int x, int y) const { return size_t(y - area.y) * stride + (x - area.x); }
};

Miniature::Miniature(const Image &image, std::shared_ptr<const PictureGeometry> geometry,
                     unsigned int scale, const BlurField &field,
                     std::shared_ptr<const BlurShape> shape, Rect part, SampleType type)
    : m_field(field), m_shape(std::move(shape)), m_part(part), m_type(type), m_tiles(tilesOf(part))
{
    const Rect whole{m_tiles.x * kTile, m_tiles.y * kTile, m_tiles.width * kTile,
                     m_tiles.height * kTile};
    const int levels = levelsFor(m_field.rangeIn(whole).largest);
    m_margin = (BlurShape::kReach + 2) << levels;
    m_prepared = levels > 0 ? tilesOf(grown(whole, m_margin)) : Rect{};
    const Rect prepared{m_prepared.x * kTile, m_prepared.y * kTile, m_prepared.width * kTile,
                        m_prepared.height * kTile};
    for (int level = 1; level <= levels; ++level) {
        const Rect area = reduced(prepared, level);
        m_levels.push_back({area, {}});
        m_levels.back().light.resize(size_t(area.width) * area.height);
    }
    m_warper = std::make_unique<Warper>(image, std::move(geometry), scale,
                                        levels > 0 ? prepared : grown(whole, m_margin));
}

Miniature::Planes Miniature::lightIn(Rect area) const
{
    PixelData pixels(m_type, SampleLayout::kRgb, area.width, area.height);
    m_warper->read(area.x, area.y, pixels);
    const std::vector<float> coverage = m_warper->coverage(area);
    const float *const light = LightOf(m_type);

    Planes planes(area);
    for (int y = 0; y < area.height; ++y) {
        const char *const line =
            static_cast<const char *>(pixels.Buffer()) + y * pixels.BytesPerLine();
        const size_t first = size_t(y) * planes.stride;
        for (int channel = 0; channel < 3; ++channel) {
            float *const values = &planes.values[channel][first];
            if (m_type == SampleType::kUInt8) {
                for (int x = 0; x < area.width; ++x)
                    values[x] = light[reinterpret_cast<const uint8_t *>(line)[3 * x + channel]];
            } else {
                for (int x = 0; x < area.width; ++x)
                    values[x] = light[reinterpret_cast<const uint16_t *>(line)[3 * x + channel]];
            }
        }
        float *const covered = &planes.values[3][first];
        if (coverage.empty())
            std::fill_n(covered, area.width, 1.0f);
        else
            std::copy_n(&coverage[size_t(y) * area.width], area.width, covered);
    }
    return planes;
}

void Miniature::prepare(int tile)
{
    const Rect rect = tileRect(m_prepared, tile);
    if (m_field.rangeIn(grown(rect, m_margin)).largest <= kMixed)
        return; // nobody near will look at it
    Planes planes = lightIn(rect);
    for (Level &level : m_levels) {
        const Rect area = reduced(planes.area, 1);
        Planes half(area);
        for (int y = 0; y < area.height; ++y) {
            std::array<uint16_t, 4> *const to =
                &level.light[size_t(area.y + y - level.area.y) * level.area.width + area.x -
                             level.area.x];
            for (int plane = 0; plane < 4; ++plane) {
                const float *const above = &planes.values[plane][size_t(2 * y) * planes.stride];
                const float *const below = above + planes.stride;
                float *const values = &half.values[plane][size_t(y) * half.stride];
                for (int x = 0; x < area.width; ++x) {
                    values[x] =
                        (above[2 * x] + above[2 * x + 1] + below[2 * x] + below[2 * x + 1]) / 4;
                    to[x][plane] = static_cast<uint16_t>(values[x] * 0xffff + 0.5f);
                }
            }
        }
        planes = std::move(half);
    }
}

Miniature::Planes Miniature::lightAt(int number, Rect area) const
{
    const Level &level = m_levels[number - 1];
    Planes planes(area);
    for (int y = area.y; y < area.y + area.height; ++y) {
        const std::array<uint16_t, 4> *const from =
            &level.light[size_t(y - level.area.y) * level.area.width + area.x - level.area.x];
        const size_t first = planes.index(area.x, y);
        for (int plane = 0; plane < 4; ++plane) {
            for (int x = 0; x < area.width; ++x)
                planes.values[plane][first + x] = from[x][plane] * (1.0f / 0xffff);
        }
    }
    return planes;
}

Miniature::Planes Miniature::blurredAt(int level, Rect tile) const
{
    // One more pixel all around, to read between them.
    const Rect area = level == 0 ? tile : grown(reduced(tile, level), 1);
    const Rect reach = grown(area, BlurShape::kReach);
    const Planes light = level == 0 ? lightIn(reach) : lightAt(level, reach);
    const double size = std::ldexp(1.0, level);
    const double smallest = level == 0 ? kSharp : kMixed / 2 - 0.5;

    Planes blurred(area);
    for (int y = area.y; y < area.y + area.height; ++y) {
        const auto radiusAt = [&](int x) {
            return m_field.radiusAt((x + 0.5) * size, (y + 0.5) * size) / size;
        };
        for (int x = area.x; x < area.x + area.width; x += kRun) {
            const double first = radiusAt(x);
            const double last = radiusAt(x + kRun - 1);
            if (std::max(first, last) < smallest || std::min(first, last) > kLargest + 0.5)
                continue;
            BlurRun run{{},
                        light.stride,
                        m_shape->weights(first),
                        m_shape->weights(last),
                        BlurShape::kReach};
            for (int plane = 0; plane < 4; ++plane)
                run.planes[plane] = &light.values[plane][light.index(x, y)];
            BlurredRun sums;
            Blur(run, sums);
            for (int plane = 0; plane < 4; ++plane)
                std::copy(sums[plane].begin(), sums[plane].end(),
                          &blurred.values[plane][blurred.index(x, y)]);
        }
    }
    return blurred;
}

void Miniature::read(int number, PixelData &part) const
{
    const Rect tile = tileRect(m_tiles, number);
    Rect wanted = tile;
    wanted.Intersect(m_part);
    const int pixelBytes = part.Channels() * part.BytesPerSample();
    const auto target = PixelData::CreateNoOwnership(
        static_cast<char *>(part.Buffer()) + (wanted.y - m_part.y) * part.BytesPerLine() +
            int64_t(wanted.x - m_part.x) * pixelBytes,
        part.Type(), part.Layout(), wanted.width, wanted.height, part.BytesPerLine());
    m_warper->read(wanted.x, wanted.y, *target);

    const BlurField::Range range = m_field.rangeIn(tile);
    if (range.largest <= kSharp)
        return;
    std::vector<Planes> blurred(m_levels.size() + 1);
    for (int level = 0; level <= levelsFor(range.largest); ++level) {
        if (range.smallest <= std::ldexp(kLargest, level))
            blurred[level] = blurredAt(level, tile);
    }
    mix(blurred, wanted, *target);
}

void Miniature::mix(const std::vector<Planes> &blurred, Rect wanted, PixelData &pixels) const
{
    const auto lightAt = [&](int level, int x, int y) {
        std::array<float, 4> color{};
        const Planes &planes = blurred[level];
        if (level == 0) {
            for (int plane = 0; plane < 4; ++plane)
                color[plane] = planes.values[plane][planes.index(x, y)];
            return color;
        }
        const float size = std::ldexp(1.0f, -level);
        const float placeX = (x + 0.5f) * size - 0.5f;
        const float placeY = (y + 0.5f) * size - 0.5f;
        const float left = std::floor(placeX);
        const float top = std::floor(placeY);
        const float right = placeX - left;
        const float down = placeY - top;
        const size_t first = planes.index(int(left), int(top));
        for (int plane = 0; plane < 4; ++plane) {
            const float *const values = &planes.values[plane][first];
            const float above = values[0] + right * (values[1] - values[0]);
            const float below =
                values[planes.stride] + right * (values[planes.stride + 1] - values[planes.stride]);
            color[plane] = above + down * (below - above);
        }
        return color;
    };

    const std::vector<float> coverage = m_warper->coverage(wanted);
    const float highest = m_type == SampleType::kUInt8 ? 0xff : 0xffff;
    const StoreRun store = storeRunFor(pixels.Type(), pixels.Layout());
    const int pixelBytes = pixels.Channels() * pixels.BytesPerSample();
    for (int y = 0; y < wanted.height; ++y) {
        char *const line = static_cast<char *>(pixels.Buffer()) + y * pixels.BytesPerLine();
        for (int x = 0; x < wanted.width; ++x) {
            const int placeX = wanted.x + x;
            const int placeY = wanted.y + y;
            double radius = m_field.radiusAt(placeX + 0.5, placeY + 0.5);
            if (radius <= kSharp)
                continue;
            int level = 0;
            for (; radius > kLargest; radius /= 2)
                ++level;
            std::array<float, 4> color = lightAt(level, placeX, placeY);
            if (radius > kMixed) {
                const std::array<float, 4> next = lightAt(level + 1, placeX, placeY);
                const float share = static_cast<float>((radius - kMixed) / (kLargest - kMixed));
                for (int plane = 0; plane < 4; ++plane)
                    color[plane] += share * (next[plane] - color[plane]);
            }
            const float covered = coverage.empty() ? 1.0f : coverage[size_t(y) * wanted.width + x];
            ColorRun run{};
            for (int channel = 0; channel < 3; ++channel)
                run[0][channel] =
                    covered * (StoredOf(color[channel] / std::max(color[3], 1e-6f)) * highest +
                               grainAt(placeX, placeY));
            std::array<char, kRun * 8> stored;
            store(run, stored.data());
            std::memcpy(line + int64_t(x) * pixelBytes, stored.data(), pixelBytes);
        }
    }
}

} // namespace Juv
