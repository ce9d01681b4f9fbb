#include "filecontent.h"

#include "descriptor.h"
#include "imagejob.h"
#include "jpegfile.h"
#include "streams.h"
#include "tifffile.h"

#include <algorithm>

namespace Juv {

bool CanHold(FileFormat format, Size size)
{
    constexpr int kLongestJpegSide = 65500; // that of the codec
    return format != FileFormat::kJpeg || std::max(size.width, size.height) <= kLongestJpegSide;
}

bool HasOtherTiffPictures(const std::string &path)
{
    const Descriptor file(path);
    return GetFileFormat(path) == FileFormat::kTiff && HasOtherPictures(PathOf(file));
}

bool HasPrintingColors(const std::string &path)
{
    bool result = false;
    RunImageJob(nullptr, [&](ImageJob &job) {
        constexpr DecodingRequest kNoPixels{.pixels = false};
        const FileFormat format = GetFileFormat(path);
        if (format == FileFormat::kTiff)
            result = DecodeTiff(path, kNoPixels, job).hasPrintingColors;
        else if (const File file = OpenForReading(path); file && format == FileFormat::kJpeg)
            result = DecodeJpeg(file.get(), kNoPixels, job).hasPrintingColors;
    });
    return result;
}

bool HasTransparency(const std::string &path)
{
    bool result = false;
    RunImageJob(nullptr, [&](ImageJob &) {
        result = GetFileFormat(path) == FileFormat::kTiff && HasTransparentPixels(path);
    });
    return result;
}

} // namespace Juv
