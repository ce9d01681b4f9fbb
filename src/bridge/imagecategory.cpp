#include "imagecategory.h"

#include "imageformats.h"
#include "utils/log.h"

namespace {

int exifNumber(const Juv::Metadata &metadata, const char *key)
{
    const auto exif = metadata.GetExifRepresentation();
    return exif ? Juv::TagAs<int>(exif->GetValue(key)).value_or(0) : 0;
}

/// The bit of a number that cameras write; the first bit stands for 1.
ProcessingFlags flagOfExifNumber(const Juv::Metadata &metadata, const char *key, int largest,
                                 ProcessingFlag first)
{
    const int number = exifNumber(metadata, key);
    if (number < 0 || number > largest) {
        JUV_NAMESPACE::writeLog(
            'E', "CeUtils::processingFlags",
            QStringLiteral("Unknown exif value: %1, 0 will be used instead").arg(number));
        return {};
    }
    return number == 0 ? ProcessingFlags() : ProcessingFlags::fromInt(int(first) << (number - 1));
}

bool hasNonUnitTagRatio(const Juv::Metadata &metadata)
{
    const auto item = metadata.GetTagItem(Juv::Metadata::TagId::kTagRatio);
    const double ratio = Juv::TagAs<double>(item).value_or(1);
    return ratio != 0 && !qFuzzyCompare(ratio, 1.0);
}

} // namespace

namespace CeUtils {

ImageCategory imageCategory(const Juv::Image &image, Juv::FileFormat format)
{
    switch (image.GetMetadata()->ImageKind()) {
    case 2:
        return ImageCategory::Raw;
    case 3:
        return format == Juv::FileFormat::kJuv ? ImageCategory::OwnRaw : ImageCategory::Camera;
    case 4:
        return ImageCategory::Camera;
    default:
        return ImageCategory::Other;
    }
}

ProcessingFlags processingFlags(const Juv::MetadataPtr &metadata, Juv::FileFormat format,
                                ImageCategory category)
{
    const bool isEditable = isEditableFileFormat(format);
    ProcessingFlags flags;
    flags.setFlag(ProcessingFlag::NonEditableSource, !isEditable);
    flags.setFlag(ProcessingFlag::RawCategory, isRaw(category));
    if (!metadata)
        return flags;

    flags.setFlag(ProcessingFlag::CalibratedSource,
                  format != Juv::FileFormat::kNone &&
                      (!isEditable || metadata->IsBodyCalibrated()));
    flags.setFlag(ProcessingFlag::NonUnitTagRatio, hasNonUnitTagRatio(*metadata));
    return flags |
           flagOfExifNumber(*metadata, Juv::Exif::kMetaDataExifSceneCaptureTypeKey, 3,
                            ProcessingFlag::LandscapeScene) |
           flagOfExifNumber(*metadata, Juv::Exif::kMetaDataExposureProgramKey, 8,
                            ProcessingFlag::ManualExposure);
}

} // namespace CeUtils
