#pragma once

#include "framework/image.h"
#include "picturegeometry.h"

#include <array>
#include <memory>
#include <vector>

namespace Juv {

/// Reads the corrected picture out of the stored one, in a single resampling.
///
/// Works in pixels of the output reduced to 1/2^scale, anywhere on the canvas, also where the crop
/// ends. A pixel comes out the same whatever it is read together with.
class Warper
{
public:
    /// All that is read has to lie in the area.
    Warper(const Image &image, std::shared_ptr<const PictureGeometry> geometry, unsigned int scale,
           Rect area);

    /// Fills the pixels with the part of the picture that starts at a place. What the picture
    /// doesn't reach is black. Safe from several threads.
    void read(int x, int y, PixelData &pixels) const;
    /// How much of each pixel the picture covers, 0 to 1, line by line; empty when it is all of
    /// them.
    std::vector<float> coverage(Rect part) const;

private:
    struct Block;
    struct Span;

    template <typename Function>
    void forEachRun(Rect part, Function function) const;
    template <typename Function>
    void forEachRun(Rect part, Rect blocks, Function &function) const;
    const PointD *corner(int column, int line) const;
    int levelAt(const PointD *corner) const;
    Block blockAt(const PointD *corner) const;
    PointD shrinkAt(const PointD *corner) const;
    std::array<float, 16> coverageOf(const Block &block, const PointD *places) const;

    std::shared_ptr<const PictureGeometry> m_geometry;
    std::vector<std::shared_ptr<const PixelData>> m_levels; // each half as large as the one before
    int m_side;                                             // of a block, in pixels
    Rect m_blocks;                                          // counted from the corner of the output
    int m_stride;                                           // from one line of corners to the next
    bool m_isPreview;
    std::vector<PointD> m_corners; // where those of the blocks come from, with a ring around
};

} // namespace Juv
