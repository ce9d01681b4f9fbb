#pragma once

#include "colorspace.h"
#include "geometry.h"
#include "pixeldata.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Juv {

/// How much of a picture is wanted.
struct DecodingRequest
{
    bool pixels = true;
    /// Above 0, a picture reduced to at least this many pixels on its longer side will do.
    int longerSide = 0;

    /// How often the decoder may halve the picture.
    int Halvings(Size size, int maximum) const;
};

/// The result of decoding a file.
struct DecodedPicture
{
    Size size;                         ///< of the whole picture
    std::shared_ptr<PixelData> pixels; ///< null when none were wanted
    int64_t bytesNeeded = 0;           ///< what decoding takes, roughly; known without any pixels
    ColorSpacePtr colorSpace;          ///< null when the file names none
    bool hasPrintingColors = false;    ///< in the file; the pixels are RGB
    int orientation = 0;      ///< an EXIF value, when the decoder knows better than the tags
    double pixelsPerInch = 0; ///< for print; 0 when only the tags can tell
    std::vector<std::string> comments; ///< beside the tags, in whatever encoding
    bool hasFilm = false;              ///< behind the pixels, known once these are read
};

/// RGB pixels. Throws when there isn't enough memory for them.
std::shared_ptr<PixelData> AllocatePixels(SampleType type, Size size);

} // namespace Juv
