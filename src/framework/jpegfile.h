#pragma once

#include "decodedpicture.h"

#include <cstdint>
#include <cstdio>
#include <vector>

namespace Juv {

class ImageJob;

/// All functions here throw `ImageError`. A file that ends too early is an error, too.
DecodedPicture DecodeJpeg(std::FILE *file, const DecodingRequest &request, ImageJob &job);

/// A part beside the pixels, such as EXIF or XMP, with the identifier that it starts with.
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
