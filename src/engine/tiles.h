#pragma once

#include "framework/geometry.h"
#include "framework/pixeldata.h"

#include <memory>

namespace Juv {

/// The squares of an endless board that a part of a picture touches; the first one starts at 0, 0.
inline Rect TilesOf(Rect part, int side)
{
    const auto tileAt = [side](int place) { return (place - (place < 0 ? side - 1 : 0)) / side; };
    const int left = tileAt(part.x);
    const int top = tileAt(part.y);
    return {left, top, tileAt(part.x + part.width - 1) - left + 1,
            tileAt(part.y + part.height - 1) - top + 1};
}

/// To write to a part of the pixels alone.
inline std::unique_ptr<PixelData> PartOf(PixelData &pixels, Rect part)
{
    char *const first =
        pixels.Row<char>(part.y) + int64_t(part.x) * pixels.Channels() * pixels.BytesPerSample();
    return PixelData::CreateNoOwnership(first, pixels.Type(), pixels.Layout(), part.width,
                                        part.height, pixels.BytesPerLine());
}

} // namespace Juv
