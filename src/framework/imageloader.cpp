#include "decodedpicture.h"
#include "descriptor.h"
#include "fileformat.h"
#include "image.h"
#include "imagejob.h"
#include "jpegfile.h"
#include "metadatatags.h"
#include "rawfile.h"
#include "streams.h"
#include "tifffile.h"

#include <cmath>

namespace Juv {

namespace {

constexpr int kPreviewSide = 320; // the smallest preview with at least this size is taken

/// JPEG, TIFF, or whatever needs development; nothing else can be opened.
FileFormat formatOf(std::FILE *file, const std::string &path)
{
    FileFormat format = GetFileFormat(fileno(file), path);
    if (format == FileFormat::kJpeg || format == FileFormat::kTiff)
        return format;
    if (format == FileFormat::kNone) // some raw formats have no signature
        format = GetFileFormatFromPath(path);
    if (!NeedsDevelopment(format))
        throw ImageError(ImageStatusCode::UnknownFormat);
    return format;
}

File openOrThrow(const std::string &path)
{
    File file = OpenForReading(path);
    if (!file)
        throw ImageError(ImageStatusCode::CannotOpen);
    return file;
}

/// Empty when Exiv2 doesn't know the format; a decoder still may.
MetadataTags tagsOf(const std::string &path)
{
    try {
        return ReadTags(*OpenToRead(path));
    } catch (const std::exception &) {
        return {};
    }
}

bool namesCamera(const MetadataTags &tags)
{
    return tags.exif.findKey(Exiv2::ExifKey("Exif.Image.Make")) != tags.exif.end();
}

/// Cameras that record in Adobe RGB say so by this mark instead of a profile.
bool isAdobeRgb(const Exiv2::ExifData &exif)
{
    const auto mark = exif.findKey(Exiv2::ExifKey("Exif.Iop.InteroperabilityIndex"));
    return mark != exif.end() && mark->toString().starts_with("R03");
}

DecodedPicture decode(const std::string &path, std::FILE *file, const MetadataTags &tags,
                      FileFormat format, const DecodingRequest &request, ImageJob &job)
{
    if (format == FileFormat::kJpeg)
        return DecodeJpeg(file, request, job);
    if (format == FileFormat::kTiff)
        return DecodeTiff(path, request, job);
    try {
        return DecodeRaw(path, request, job);
    } catch (const ImageError &error) {
        const bool isUnreadable = error.Code() == ImageStatusCode::UnsupportedCamera ||
                                  error.Code() == ImageStatusCode::Damaged;
        if (isUnreadable && !namesCamera(tags)) // only its name says that it is a raw file
            throw ImageError(ImageStatusCode::UnknownFormat);
        throw;
    }
}

ImagePtr openImage(const std::string &path, const DecodingRequest &request, bool withSidecar,
                   ImageJob &job)
{
    const File file = openOrThrow(path);
    const std::string opened = PathOf(fileno(file.get()));
    const FileFormat format = formatOf(file.get(), path);
    const bool isRaw = NeedsDevelopment(format);
    MetadataTags tags = tagsOf(opened);
    DecodedPicture picture = decode(opened, file.get(), tags, format, request, job);
    if (picture.orientation > 0)
        SetExifTag(tags.exif, Exif::kMetaDataOrientationKey, std::to_string(picture.orientation));
    tags.pixelsPerInch = picture.pixelsPerInch;
    tags.comments = std::move(picture.comments);
    if (!picture.colorSpace && isAdobeRgb(tags.exif))
        picture.colorSpace = ColorSpace::AdobeRGB();
    if (withSidecar)
        AddSidecar(tags, path, isRaw);

    const Size size =
        picture.pixels ? Size{picture.pixels->Width(), picture.pixels->Height()} : picture.size;
    return std::make_shared<Image>(picture.pixels,
                                   MetadataAccess::Create(std::move(tags), picture.size, isRaw),
                                   picture.colorSpace, size, picture.hasFilm);
}

std::vector<uint8_t> previewBytes(const std::string &path)
try {
    const Descriptor opened(path);
    const auto file = OpenToRead(PathOf(opened));
    file->readMetadata();
    const Exiv2::PreviewManager previews(*file);
    const Exiv2::PreviewProperties *best = nullptr;
    const Exiv2::PreviewPropertiesList all = previews.getPreviewProperties(); // smallest first
    for (const Exiv2::PreviewProperties &preview : all) {
        if (preview.mimeType_ != "image/jpeg")
            continue;
        best = &preview;
        if (std::max(preview.width_, preview.height_) >= kPreviewSide)
            break;
    }
    if (!best)
        return {};
    const Exiv2::PreviewImage image = previews.getPreviewImage(*best);
    return {image.pData(), image.pData() + image.size()};
} catch (const Exiv2::Error &) { // not a file that it knows
    return {};
}

/// Cameras fill previews up with black bars when their shape isn't that of the picture.
std::shared_ptr<const PixelData> withoutBars(const std::shared_ptr<PixelData> &preview, Size whole)
{
    const double scale =
        std::min(double(preview->Width()) / whole.width, double(preview->Height()) / whole.height);
    const int width = std::max<int>(1, std::lround(whole.width * scale));
    const int height = std::max<int>(1, std::lround(whole.height * scale));
    const int x = (preview->Width() - width) / 2;
    const int y = (preview->Height() - height) / 2;
    const std::shared_ptr<void> start(preview, preview->Row<uint8_t>(y) + preview->Channels() * x);
    return PixelData::CreateShared(start, preview->Type(), preview->Layout(), width, height,
                                   preview->BytesPerLine());
}

ImagePtr openPreview(const std::string &path, ImageJob &job)
{
    const ImagePtr whole = openImage(path, {.pixels = false}, false, job);
    std::vector<uint8_t> bytes = previewBytes(path);
    if (bytes.empty())
        throw ImageError(ImageStatusCode::NoPreview);
    const File file(fmemopen(bytes.data(), bytes.size(), "rb"));
    const DecodedPicture preview = DecodeJpeg(file.get(), {.longerSide = kPreviewSide}, job);
    return CreateImageFromPixelData(
        withoutBars(preview.pixels, whole->Size()),
        preview.colorSpace ? preview.colorSpace : whole->GetColorSpace(), whole->GetMetadata());
}

/// Runs the work and returns its image; null, with a status, when it fails.
template <typename Work>
ImagePtr load(ImageStatus *status, Progress *progress, Work work)
{
    ImagePtr image;
    const ImageStatus result = RunImageJob(progress, [&](ImageJob &job) { image = work(job); });
    if (status)
        *status = result;
    return result.IsOk() ? image : nullptr;
}

bool wantsSidecar(const Dictionary &options)
{
    return options.GetValueForKey(kImageLoadOptionXMPSidecar).AsBool();
}

} // namespace

ImagePtr LoadInfoImage(const std::string &path, const Dictionary &options, ImageStatus *status,
                       Progress *progress)
{
    return load(status, progress, [&](ImageJob &job) {
        return openImage(path, {.pixels = false}, wantsSidecar(options), job);
    });
}

ImagePtr LoadSmallImage(const std::string &path, ImageStatus *status, Progress *progress)
{
    return load(status, progress, [&](ImageJob &job) { return openPreview(path, job); });
}

ImagePtr LoadFullImage(const std::string &path, const Dictionary &options, ImageStatus *status,
                       Progress *progress)
{
    const int longerSide = options.GetValueForKey(kImageLoadOptionLongerSide).AsInt();
    return load(status, progress, [&](ImageJob &job) {
        return openImage(path, {.longerSide = longerSide}, wantsSidecar(options), job);
    });
}

int64_t MemoryToLoad(const std::string &path, int longerSide)
{
    int64_t bytes = 0;
    RunImageJob(nullptr, [&](ImageJob &job) {
        const File file = openOrThrow(path);
        const DecodingRequest request{.pixels = false, .longerSide = longerSide};
        bytes = decode(path, file.get(), {}, formatOf(file.get(), path), request, job).bytesNeeded;
    });
    return bytes;
}

ImageSupport IsImageSupportedWithCamera(const std::string &path, const std::set<int> &)
{
    ImageStatus status;
    if (LoadInfoImage(path, {}, &status))
        return {};
    ImageSupport support{static_cast<ImageFormatStatus>(status.code), {}};
    if (status.code == ImageStatusCode::UnsupportedCamera) {
        const Descriptor file(path);
        const MetadataPtr metadata = MetadataAccess::Create(tagsOf(PathOf(file)), {}, true);
        const auto textOf = [&](Metadata::TagId tag) {
            return TagAs<std::string>(metadata->GetTagItem(tag)).value_or("");
        };
        support.camera = {textOf(Metadata::TagId::kMaker), textOf(Metadata::TagId::kModel)};
    }
    return support;
}

} // namespace Juv
