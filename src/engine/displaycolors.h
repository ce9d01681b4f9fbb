#pragma once

#include "framework/colorspace.h"
#include "framework/pixeldata.h"

#include <memory>
#include <string>

namespace Juv {

/// Turns the colours of a picture into those of a display.
class DisplayColors
{
public:
    /// The display's profile is a file, or sRGB when the path is empty. Null when the colours can
    /// stay as they are.
    static std::shared_ptr<const DisplayColors> between(const ColorSpace &picture,
                                                        const std::string &displayProfile,
                                                        SampleType type, SampleLayout layout);
    ~DisplayColors();

    /// Converts pixels in place; on any thread.
    void convert(PixelData &pixels) const;

private:
    explicit DisplayColors(void *transform) : m_transform(transform) {}
    void *m_transform;
};

} // namespace Juv
