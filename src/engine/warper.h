#pragma once

#include "framework/image.h"
#include "picturegeometry.h"

#include <memory>
#include <vector>

namespace Juv {

/// Reads a part of the corrected picture out of the stored one, in a single resampling.
///
/// The part is in pixels of the output reduced to 1/2^scale. It may lie anywhere on the canvas,
/// also where the crop ends; what the picture doesn't reach is black. Equal pixels come out equal
/// whichever part they are read with.
class Warper
{
public:
    Warper(const Image &image, std::shared_ptr<const PictureGeometry> geometry, unsigned int scale,
           Rect part);

    /// The part is filled in bands, which may be done at the same time.
    int bandCount() const { return m_bands; }
    void fillBand(int band, PixelData &pixels) const;

private:
    struct Block;
    struct Bounds;

    const PointD *corner(int column, int band) const;
    int levelAt(int column, int band) const;
    Block blockAt(int column, int band) const;
    void sampleNearEdge(const Block &block, const PointD *places, float (*colors)[4]) const;

    std::shared_ptr<const PictureGeometry> m_geometry;
    std::vector<std::shared_ptr<const PixelData>> m_levels; // each half as large as the one before
    double m_reduction;
    Rect m_part;
    int m_firstColumn; // of blocks, counted from the corner of the output
    int m_firstBand;
    int m_columns;
    int m_bands;
    std::vector<PointD> m_corners; // where those of the blocks come from, with a ring around
};

} // namespace Juv
