#include "filecontent.h"

#include "descriptor.h"
#include "imagejob.h"
#include "jpegfile.h"
#include "metadatatags.h"
#include "streams.h"
#include "tifffile.h"

#include <algorithm>

namespace Juv {

namespace {

/// Telephones append one to some of their pictures.
bool announcesFilm(const std::string &path)
try {
    const MetadataTags tags = ReadTags(*OpenWithExiv2(path));
    return std::any_of(tags.xmp.begin(), tags.xmp.end(), [](const Exiv2::Xmpdatum &entry) {
        const std::string name = entry.tagName();
        return entry.groupName() == "GCamera" && (name == "MotionPhoto" || name == "MicroVideo") &&
               entry.toString() == "1";
    });
} catch (const std::exception &) { // not a file that Exiv2 knows
    return false;
}

} // namespace

bool CanHold(FileFormat format, Size size)
{
    constexpr int kLongestJpegSide = 65500; // that of the codec
    return format != FileFormat::kJpeg || std::max(size.width, size.height) <= kLongestJpegSide;
}

bool HoldsMoreThanPicture(const std::string &path)
{
    const Descriptor file(path);
    switch (GetFileFormat(path)) {
    case FileFormat::kTiff:
        return HasOtherPictures(PathOf(file));
    case FileFormat::kJpeg:
        return announcesFilm(PathOf(file));
    default:
        return false;
    }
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
