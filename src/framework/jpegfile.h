#pragma once

#include "decodedpicture.h"

#include <cstdint>
#include <cstdio>
#include <vector>

namespace Juv {

class ImageJob;

/// A file that ends too early is an error, like everything that fails: all throw `ImageError`.
DecodedPicture DecodeJpeg(std::FILE *file, const DecodingRequest &request, ImageJob &job);

/// One of the parts beside the pixels: EXIF, XMP and the like, each with its own beginning.
struct JpegSegment
{
    static constexpr size_t kMaximumBytes = 65533;
    static constexpr int kComment = 30;

    int marker; ///< 0 to 15, of the APPn markers, or that of a comment
    std::vector<uint8_t> bytes;
};

/// Quality 90 and above keeps the colour of every pixel; below, four pixels share theirs.
void EncodeJpeg(std::FILE *file, const PixelData &pixels, int quality,
                const std::vector<JpegSegment> &segments, const ColorSpacePtr &colorSpace,
                ImageJob &job);

} // namespace Juv
