#pragma once

#include "decodedpicture.h"

#include <string>

namespace Juv {

class ImageJob;
struct MetadataTags;

/// The first whole picture of the file. Throws `ImageError`, as do all functions here.
DecodedPicture DecodeTiff(const std::string &path, const DecodingRequest &request, ImageJob &job);

/// Whether it holds the data of a sensor, which only a raw decoder understands.
bool IsRawTiff(const std::string &path);

/// Whether there are pages, or layers of an image editor, beside the picture that is decoded.
bool HasOtherPictures(const std::string &path);

/// Whether one of the picture's pixels isn't wholly opaque. Reads them up to the first that isn't;
/// pictures that can't be read this way count as transparent.
bool HasTransparentPixels(const std::string &path);

struct TiffOptions
{
    bool compressed = false; ///< without loss
    bool only8Bits = false;
};

void EncodeTiff(const std::string &path, const PixelData &pixels, const TiffOptions &options,
                const ColorSpacePtr &colorSpace, const MetadataTags &tags, ImageJob &job);

} // namespace Juv
