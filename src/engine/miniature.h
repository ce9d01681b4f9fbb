#pragma once

#include "blurfield.h"
#include "blurshapes.h"
#include "sampler.h"
#include "warper.h"

#include <memory>
#include <vector>

namespace Juv {

/// Makes a part of the picture look like that of a model, which blurs away from a sharp band.
///
/// Large discs are drawn in reduced pictures, so that the strongest blur takes no longer than a
/// weak one. The work is done in tiles: first all are prepared, then all are read; each of them may
/// be done on its own.
class Miniature
{
public:
    Miniature(const Image &image, std::shared_ptr<const PictureGeometry> geometry,
              unsigned int scale, const BlurField &field, std::shared_ptr<const BlurShape> shape,
              Rect part, SampleType type);

    int preparedTiles() const { return m_prepared.width * m_prepared.height; }
    void prepare(int tile);
    int tiles() const { return m_tiles.width * m_tiles.height; }
    /// Fills what the tile and the part have in common.
    void read(int tile, PixelData &part) const;

private:
    struct Planes;
    struct Workspace;
    /// The picture's light at half the size of the level before, as far as it is needed. Its fourth
    /// samples are how much of each pixel the picture covers.
    struct Level
    {
        Rect area;
        PixelData light;
    };

    void readLight(Rect area, Planes &planes) const;
    static void halve(Planes &planes);
    void readLevel(int level, Rect area, Planes &planes) const;
    void blur(int level, Rect tile, Workspace &workspace) const;
    static void addRun(const Planes &blurred, int level, int x, int y, std::array<float, 2> share,
                       BlurredRun &sums);
    ColorRun storedColors(BlurredRun &light, int x, int y, float grain) const;
    void mix(Rect wanted, const Workspace &workspace, PixelData &pixels) const;

    BlurField m_field;
    std::shared_ptr<const BlurShape> m_shape;
    Rect m_part;
    SampleType m_type;
    Rect m_tiles;                // that make up the part; counted from the corner of the output
    int m_margin;                // that discs reach beyond a tile
    Rect m_prepared;             // tiles too
    std::vector<Level> m_levels; // from half the size on
    std::unique_ptr<const Warper> m_warper;
};

} // namespace Juv
