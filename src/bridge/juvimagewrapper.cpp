#include "juvimagewrapper.h"

#include "camerasupport.h"
#include "engine/agent.h"
#include "enginedictionary.h"
#include "framework/exception.h"
#include "platform/silentshares.h"
#include "utils/filehelpers.h"
#include "utils/log.h"
#include "utils/productname.h"

#include <QCoreApplication>

using namespace JUV_NAMESPACE;

namespace {

constexpr int kSmallestSide = 32;

Juv::ImagePtr load(const QString &path, CJuvImageWrapper::LoadKind kind, int longerSide,
                   Juv::ImageStatus *status, Juv::Progress *progress)
{
    using Kind = CJuvImageWrapper::LoadKind;
    const std::string file = path.toStdString();
    const bool withSidecar = kind == Kind::InfoWithSidecar || kind == Kind::Full;
    const Juv::Dictionary options{{Juv::kImageLoadOptionXMPSidecar, withSidecar},
                                  {Juv::kImageLoadOptionLongerSide, longerSide}};
    switch (kind) {
    case Kind::Info:
    case Kind::InfoWithSidecar:
        return Juv::LoadInfoImage(file, options, status, progress);
    case Kind::Preview:
        return Juv::LoadSmallImage(file, status, progress);
    case Kind::FullWithoutSidecar:
    case Kind::Full:
        break;
    }
    return Juv::LoadFullImage(file, options, status, progress);
}

/// The size in the metadata, as files may hold only a part of the picture; else the pixels' size.
QSize actualSizeOf(const Juv::Image &image)
{
    const Juv::Size described = image.GetMetadata()->GetRGBImageSize();
    const Juv::Size size = described.IsEmpty() ? image.Size() : described;
    return {size.width, size.height};
}

/// Why the program can't work on a picture.
struct Refusal
{
    QString logLine;
    QString text; // for the user
};

Refusal unsupported(const QString &logLine)
{
    return {logLine, CJuvImageWrapper::tr("This image cannot be processed since it was taken with "
                                          "a camera that is not supported by this version of %1.")
                         .arg(kProductCoreName)};
}

std::optional<Refusal> refusalOfSize(QSize size)
{
    if (std::min(size.width(), size.height()) >= kSmallestSide)
        return {};
    return Refusal{
        "image size is too small",
        CJuvImageWrapper::tr("This image is too small. Each side must have at least %1 pixels.")
            .arg(kSmallestSide)};
}

std::optional<Refusal> refusalOfEngine(const Juv::ImagePtr &image, Juv::FileFormat format)
{
    const ImageCategory category = CeUtils::imageCategory(*image, format);
    const ProcessingFlags flags = CeUtils::processingFlags(image->GetMetadata(), format, category);
    Juv::Agent agent(image);
    Juv::Target *target = agent.AddTarget(Juv::CorrectionMode::Preview,
                                          CeUtils::preprocessDictionary({}, category, flags));
    if (!target)
        return unsupported("Unable to get processing agent for requested image");
    Juv::Size size;
    if (!target->ComputeScaledOutputSize(0, size))
        return unsupported("Unable to get of computed image size");
    return refusalOfSize({size.width, size.height});
}

std::optional<Refusal> refusal(const Juv::ImagePtr &image, Juv::FileFormat format, bool askEngine)
{
    const QSize size = actualSizeOf(*image);
    if (size.isEmpty())
        return unsupported("Unable to get of actual image size");
    if (const auto refused = refusalOfSize(size))
        return refused;
    try {
        return askEngine ? refusalOfEngine(image, format) : std::nullopt;
    } catch (const Juv::Exception &exception) {
        return unsupported(exception.what());
    }
}

/// From a host that has no file to show, only the XMP text.
Juv::MetadataPtr metadataFromXmp(const std::string &xmp, const std::vector<char> &iccProfile,
                                 QSize size)
{
    Juv::Exif exif;
    const bool isRead = !xmp.empty() && Juv::XmpHelpers::CreateFakeExifFromBuffer(
                                            xmp.data(), xmp.size(), iccProfile.data(),
                                            iccProfile.size(), size.width(), size.height(), exif);
    return isRead ? Juv::Metadata::CreateMetadata_Legacy(exif) : nullptr;
}

} // namespace

CJuvImageWrapperPtr CJuvImageWrapper::createFromFile(const QString &path, LoadFlags flags,
                                                     LoadKind kind, Juv::FileFormat format,
                                                     Juv::Progress *progress, QString *reason,
                                                     int longerSide)
{
    if (reason)
        reason->clear();
    if (!CHECK("CJuvImageWrapper::createFromFile", !path.isEmpty(), "Path is empty"))
        return nullptr;
    const auto fail = [&](const QString &logLine, const QString &text) {
        if (flags.testFlag(LogFailures))
            writeLog('D', "CJuvImageWrapper::createFromFile", logLine);
        if (reason)
            *reason = text;
        return nullptr;
    };

    // Without a text, as the observer of such pictures notifies the user.
    if (const int status = flags.testFlag(CheckSupport) ? CeUtils::imageSupportStatus(path) : 0)
        return fail(QStringLiteral("Error: Image '%1' is not supported [reason: %2]")
                        .arg(path, QString::number(status)),
                    {});

    const bool isWhole = kind == LoadKind::Full || kind == LoadKind::FullWithoutSidecar;
    const auto stamp = isWhole ? Juv::StampOf(path.toStdString()) : Juv::FileStamp();
    Juv::ImageStatus status;
    const Juv::ImagePtr image = load(path, kind, longerSide, &status, progress);
    if (progress && progress->TestCancel())
        return nullptr; // not logged: the program may be ending, and the log be gone
    if (!image) {
        const QString text =
            status.code == Juv::ImageStatusCode::TooLarge
                ? outOfMemoryText()
                : QCoreApplication::translate(
                      "QObject", "Sorry, but this file type is not supported. Please, try again.");
        return fail(QStringLiteral("Error: '%1' loading failed [status: %2]")
                        .arg(path, QString::fromStdString(status.message)),
                    text);
    }

    if (const auto refused = refusal(image, format, isWhole && flags.testFlag(AskEngine)))
        return fail(refused->logLine, refused->text);

    return CJuvImageWrapperPtr(new CJuvImageWrapper(image, format, path, stamp, {}));
}

CJuvImageWrapperPtr CJuvImageWrapper::fromBuffer(std::shared_ptr<void> pixels, QSize size,
                                                 int bitsPerChannel, const std::string &xmp,
                                                 const std::vector<char> &iccProfile,
                                                 const QString &sourceFilePath)
{
    constexpr const char *kFunction = "CJuvImageWrapper::fromBuffer";
    if (!CHECK(kFunction, pixels && !size.isEmpty(), "Wrong parameters") ||
        !CHECK(kFunction, bitsPerChannel == 8 || bitsPerChannel == 16, "Wrong parameters"))
        return nullptr;

    const auto type = bitsPerChannel == 8 ? Juv::SampleType::kUInt8 : Juv::SampleType::kUInt16;
    std::shared_ptr<const Juv::PixelData> data =
        Juv::PixelData::CreateShared(std::move(pixels), type, Juv::SampleLayout::kRgb, size.width(),
                                     size.height(), qint64(size.width()) * 3 * bitsPerChannel / 8);
    const Juv::ImagePtr image =
        data ? Juv::CreateImageFromPixelData(data, Juv::ColorSpace::FromPicture(iccProfile))
             : nullptr;
    if (!CHECK(kFunction, image, "failed to create JUV image from pixel data"))
        return nullptr;

    AttachedMetadata attached;
    if (QFileInfo::exists(sourceFilePath))
        attached = {loadMetadata(sourceFilePath), sourceFilePath};
    if (!attached.metadata)
        attached = {metadataFromXmp(xmp, iccProfile, size), {}};
    return CJuvImageWrapperPtr(
        new CJuvImageWrapper(image, Juv::FileFormat::kNone, {}, {},
                             attached.metadata ? std::optional(attached) : std::nullopt));
}

QString CJuvImageWrapper::outOfMemoryText()
{
    return tr("There is not enough memory for this picture. Please close other programs and try "
              "again.");
}

Juv::MetadataPtr CJuvImageWrapper::loadMetadata(const QString &path)
{
    Juv::ExifStatus status;
    const Juv::MetadataPtr metadata =
        mayTouch(path) ? Juv::Metadata::LoadMetadata(path.toStdString(), &status) : nullptr;
    if (metadata && status.IsOk())
        return metadata;
    writeLog('E', "CJuvImageWrapper::loadMetadata",
             "Failed loading exif data " + QString::fromStdString(status.message));
    return nullptr;
}

CJuvImageWrapper::CJuvImageWrapper(Juv::ImagePtr image, Juv::FileFormat format, const QString &path,
                                   const Juv::FileStamp &stamp,
                                   std::optional<AttachedMetadata> attached)
    : m_image(std::move(image)),
      m_fileFormat(format),
      m_imageCategory(CeUtils::imageCategory(*m_image, format)),
      m_actualSize(actualSizeOf(*m_image)),
      m_fileStamp(stamp),
      m_filePath(path),
      m_attached(std::move(attached))
{
}

QString CJuvImageWrapper::filePath() const
{
    const std::lock_guard lock(m_mutex);
    return m_filePath;
}

void CJuvImageWrapper::setFilePath(const QString &path)
{
    const std::lock_guard lock(m_mutex);
    m_filePath = path;
}

std::optional<CJuvImageWrapper::AttachedMetadata> CJuvImageWrapper::attachedMetadata() const
{
    const std::lock_guard lock(m_mutex);
    return m_attached;
}

Juv::MetadataPtr CJuvImageWrapper::effectiveMetadata() const
{
    const auto attached = attachedMetadata();
    return attached ? attached->metadata : metadata();
}

QString CJuvImageWrapper::metadataFilePath() const
{
    const std::lock_guard lock(m_mutex);
    return m_attached ? m_attached->filePath : m_filePath;
}

bool CJuvImageWrapper::attachMetadataFromFile(const QString &path)
{
    if (path.isEmpty())
        return detachMetadata();

    constexpr const char *kFunction = "CJuvImageWrapper::attachMetadataFromFile";
    if (normalizedFilePath(path) == normalizedFilePath(metadataFilePath())) {
        writeLog('E', kFunction, "Trying to attach metadata from current image: " + path);
        return false;
    }
    const Juv::MetadataPtr metadata = loadMetadata(path);
    if (!metadata) {
        writeLog('E', kFunction, "Cannot load metadata from file: " + path);
        return false;
    }
    replaceAttachedMetadata(AttachedMetadata{metadata, path});
    return true;
}

bool CJuvImageWrapper::detachMetadata()
{
    if (!attachedMetadata())
        return false;
    replaceAttachedMetadata({});
    return true;
}

void CJuvImageWrapper::replaceAttachedMetadata(std::optional<AttachedMetadata> attached)
{
    emit beginChangeMetadata();
    {
        const std::lock_guard lock(m_mutex);
        m_attached.swap(attached);
    }
    emit endChangeMetadata();
}

bool OTCEUtils::is16BitTiffSaveOptionSupported(const CJuvImageWrapperPtr &picture)
{
    if (!CHECK("OTCEUtils::is16BitTiffSaveOptionSupported", picture, "Image is nullptr"))
        return false;
    switch (picture->fileFormat()) {
    case Juv::FileFormat::kTiff:
        return picture->image()->SampleType() != Juv::SampleType::kUInt8;
    case Juv::FileFormat::kJpeg:
    case Juv::FileFormat::kNone:
        return false;
    default:
        return true;
    }
}
