#include "descriptor.h"
#include "filecontent.h"
#include "image.h"
#include "imagejob.h"
#include "jpegfile.h"
#include "logging.h"
#include "pixelmatrix.h"
#include "replacementfile.h"
#include "savedtags.h"
#include "streams.h"
#include "tifffile.h"

#include <opencv2/imgproc.hpp>

#include <cerrno>
#include <filesystem>
#include <map>
#include <span>
#include <string_view>

namespace Juv {

namespace {

using namespace std::string_view_literals;

constexpr int kDefaultQuality = 90;
constexpr int kThumbnailSide = 160; // as the Exif standard has it
constexpr int kThumbnailQuality = 80;

/// Few samples are enough for so small a picture, and far quicker than the mean of all.
PixelData reducedToThumbnail(const PixelData &pixels)
{
    const double scale =
        std::min(1.0, double(kThumbnailSide) / std::max(pixels.Width(), pixels.Height()));
    const cv::Size size(std::max(1, cvRound(pixels.Width() * scale)),
                        std::max(1, cvRound(pixels.Height() * scale)));
    cv::Mat samples;
    cv::resize(MatrixOf(pixels), samples, size * 4, 0, 0, cv::INTER_NEAREST);
    PixelData thumbnail(pixels.Type(), pixels.Layout(), size.width, size.height);
    if (thumbnail.Status() != 0)
        throw std::bad_alloc();
    cv::Mat result = MatrixOf(thumbnail);
    cv::resize(samples, result, size, 0, 0, cv::INTER_AREA);
    return thumbnail;
}

void addThumbnail(Exiv2::ExifData &exif, const PixelData &pixels)
{
    MemoryFile file;
    ImageJob job;
    EncodeJpeg(file.Stream(), reducedToThumbnail(pixels), kThumbnailQuality, {}, nullptr, job);
    const std::span<uint8_t> bytes = file.Finish();
    constexpr Exiv2::URational kPixelsPerInch(72, 1);
    Exiv2::ExifThumb(exif).setJpegThumbnail(bytes.data(), bytes.size(), kPixelsPerInch,
                                            kPixelsPerInch, 2);
}

JpegSegment segment(int marker, std::string_view start, const void *bytes, size_t length)
{
    JpegSegment segment{marker, {start.begin(), start.end()}};
    const auto *from = static_cast<const uint8_t *>(bytes);
    segment.bytes.insert(segment.bytes.end(), from, from + length);
    return segment;
}

JpegSegment exifSegment(Exiv2::ExifData exif)
{
    const auto encode = [&] {
        Exiv2::Blob blob;
        Exiv2::ExifParser::encode(blob, Exiv2::littleEndian, exif);
        return segment(1, "Exif\0\0"sv, blob.data(), blob.size());
    };
    JpegSegment whole = encode();
    if (whole.bytes.size() <= JpegSegment::kMaximumBytes)
        return whole;
    Log(LogLevel::kWarning, "The maker's notes are too large for a JPEG file and left out");
    Exiv2::ExifData smaller;
    for (const Exiv2::Exifdatum &entry : exif) {
        if (!Exiv2::ExifTags::isMakerGroup(entry.groupName()) && entry.tagName() != "MakerNote")
            smaller.add(entry);
    }
    exif = smaller;
    return encode();
}

JpegSegment xmpSegment(Exiv2::XmpData xmp)
{
    for (;;) {
        std::string packet = xmp.xmpPacket();
        if (!xmp.usePacket() && Exiv2::XmpParser::encode(packet, xmp) != 0)
            return {};
        JpegSegment whole =
            segment(1, "http://ns.adobe.com/xap/1.0/\0"sv, packet.data(), packet.size());
        if (whole.bytes.size() <= JpegSegment::kMaximumBytes || xmp.empty())
            return whole;
        // A history has thousands of entries, each smaller than the caption.
        const auto nameOf = [](const Exiv2::Xmpdatum &entry) {
            return entry.key().substr(0, entry.key().find_first_of("[/"));
        };
        std::map<std::string, size_t> bytes;
        for (const Exiv2::Xmpdatum &entry : xmp)
            bytes[nameOf(entry)] += entry.key().size() + entry.toString().size();
        const std::string largest = std::ranges::max_element(bytes, {}, [](const auto &property) {
                                        return property.second;
                                    })->first;
        Log(LogLevel::kWarning, "%s is too large for a JPEG file and left out", largest.c_str());
        Exiv2::XmpData smaller;
        for (const Exiv2::Xmpdatum &entry : xmp) {
            if (nameOf(entry) != largest)
                smaller.add(entry);
        }
        xmp = smaller;
    }
}

/// The buffers of Exiv2 0.27 have public members, those of later versions functions.
template <typename Buffer>
std::span<const uint8_t> bytesOf(const Buffer &buffer)
{
    if constexpr (requires { buffer.pData_; })
        return {buffer.pData_, size_t(buffer.size_)};
    else
        return {buffer.c_data(), buffer.size()};
}

std::vector<JpegSegment> segmentsOf(const MetadataTags &tags)
{
    std::vector<JpegSegment> segments{exifSegment(tags.exif)};
    if (!tags.xmp.empty() || tags.xmp.usePacket())
        segments.push_back(xmpSegment(tags.xmp));
    if (!tags.iptc.empty()) {
        const Exiv2::DataBuf block = Exiv2::Photoshop::setIptcIrb(nullptr, 0, tags.iptc);
        const std::span<const uint8_t> bytes = bytesOf(block);
        segments.push_back(segment(13, "Photoshop 3.0\0"sv, bytes.data(), bytes.size()));
    }
    for (const std::string &comment : tags.comments)
        segments.push_back(segment(JpegSegment::kComment, {}, comment.data(), comment.size()));
    std::erase_if(segments, [](const JpegSegment &segment) {
        return segment.bytes.empty() || segment.bytes.size() > JpegSegment::kMaximumBytes;
    });
    return segments;
}

/// The user's choice may be gone.
std::string temporaryFolder()
{
    std::error_code error;
    const std::filesystem::path chosen = std::filesystem::temp_directory_path(error);
    return error ? "/tmp" : chosen.string();
}

struct SaveOptions
{
    explicit SaveOptions(const Dictionary &options)
        : withTags(read(options, kImageSaveOptionEXIFData, true).AsBool()),
          quality(std::clamp(read(options, kImageSaveOptionJPEGQuality, kDefaultQuality).AsInt(), 1,
                             100)),
          tiff{read(options, kImageSaveOptionTIFFCompression, false).AsBool(),
               read(options, kImageSaveOptionTIFFForce8bits, false).AsBool()},
          software(read(options, kImageSaveOptionCustomSoftwareTag, "").AsString()),
          safetyFolder(read(options, kImageSaveOptionSafetyFolder, temporaryFolder()).AsString()),
          replacedStamp(read(options, kImageSaveOptionReplacedStamp, "").AsString())
    {
    }

    static Value read(const Dictionary &options, const char *key, const Value &absent)
    {
        const Value &value = options.GetValueForKey(key);
        return value.IsValid() ? value : absent;
    }

    bool withTags;
    int quality;
    TiffOptions tiff;
    std::string software;
    std::string safetyFolder;
    std::string replacedStamp;
};

FileStamp save(const PixelData &pixels, const MetadataPtr &metadata, const std::string &path,
               const SaveOptions &options, const ColorSpacePtr &colorSpace, ImageJob &job)
{
    const FileFormat format = GetFileFormatFromPath(path);
    if (format != FileFormat::kJpeg && format != FileFormat::kTiff)
        throw ImageError(ImageStatusCode::UnsupportedOutput);
    if (!CanHold(format, {pixels.Width(), pixels.Height()})) {
        errno = EFBIG;
        FailToWrite();
    }

    InitializeExiv2();
    MetadataTags tags;
    if (options.withTags) {
        tags = TagsForSaving(metadata ? MetadataAccess::Tags(*metadata) : MetadataTags(),
                             {{pixels.Width(), pixels.Height()}, colorSpace, options.software});
    }
    ReplacementFile file(path, options.safetyFolder, options.replacedStamp);
    if (format == FileFormat::kTiff) {
        EncodeTiff(file.Path(), pixels, options.tiff, colorSpace, tags, job);
    } else {
        if (options.withTags)
            addThumbnail(tags.exif, pixels);
        File output = OpenForWriting(file.Path());
        if (!output)
            FailToWrite();
        EncodeJpeg(output.get(), pixels, options.quality,
                   options.withTags ? segmentsOf(tags) : std::vector<JpegSegment>(), colorSpace,
                   job);
        if (std::fclose(output.release()) != 0)
            FailToWrite();
    }
    return file.Commit(job);
}

} // namespace

bool SavePixelDataWithExifDeduceFormat(const PixelData &pixels, const MetadataPtr &metadata,
                                       const std::string &path, const Dictionary &options,
                                       ImageStatus *status, Progress *progress,
                                       const ColorSpacePtr &colorSpace, FileStamp *written)
{
    FileStamp file;
    const ImageStatus result = RunImageJob(progress, [&](ImageJob &job) {
        file = save(pixels, metadata, path, SaveOptions(options),
                    colorSpace ? colorSpace : ColorSpace::sRGB(), job);
    });
    if (written)
        *written = file;
    if (status)
        *status = result;
    return result.IsOk();
}

bool Image::SaveDeduceFormat(const std::string &path, const Dictionary &options,
                             const MetadataPtr &metadata, ImageStatus *status,
                             Progress *progress) const
{
    const std::shared_ptr<const PixelData> pixels = Pixels();
    if (!pixels) {
        if (status)
            *status = {ImageStatusCode::CannotWrite, "The image has no pixels."};
        return false;
    }
    return SavePixelDataWithExifDeduceFormat(*pixels, metadata, path, options, status, progress,
                                             GetColorSpace());
}

} // namespace Juv
