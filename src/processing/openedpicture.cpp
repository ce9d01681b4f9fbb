#include "openedpicture.h"

#include "calibration/originalpictures.h"

#include <cmath>

namespace Processing {

namespace {

int decimalsFor(QSize pictureSize)
{
    const int longer = std::max(pictureSize.width(), pictureSize.height());
    return longer > 0 ? int(std::log10(longer)) + 1 : 10;
}

// The flags of raw pictures are for saving; without a format, only those from the camera count.
ProcessingFlags previewFlags(const CJuvImageWrapper &image)
{
    const ProcessingFlags flags = CeUtils::processingFlags(
        image.effectiveMetadata(), image.fileFormat(), image.imageCategory());
    if (image.fileFormat() == Juv::FileFormat::kNone)
        return flags &
               (ProcessingFlags(ProcessingFlag::SceneMask) | ProcessingFlag::ExposureProgramMask);
    return flags & ~ProcessingFlags(ProcessingFlag::RawCategory);
}

} // namespace

OpenedPicture::OpenedPicture(CJuvImageWrapperPtr opened, ApplicationMode mode)
    : image(std::move(opened)),
      mode(mode),
      agent(std::make_shared<Juv::Agent>(image->image())),
      cropDecimals(decimalsFor(image->actualSize()))
{
}

PictureFacts OpenedPicture::facts() const
{
    return {
        .size = image->actualSize(),
        // The pixels of Photoshop are upright already.
        .cameraOrientation = mode == ApplicationMode::Photoshop
                                 ? ImageOrientation()
                                 : ImageOrientation::fromMetadata(image->metadata()),
        .category = image->imageCategory(),
        .flags = previewFlags(*image),
        .format = image->fileFormat(),
        .isFieldOfViewWellEstimated = image->effectiveMetadata()->IsFieldOfViewWellEstimated(),
    };
}

void attachOriginalMetadata(CJuvImageWrapper &image)
{
    if (image.metadata()->IsOriginalFromCamera())
        return;
    for (const QString &path : getPossibleOriginalImagesForImage(image.filePath())) {
        const Juv::MetadataPtr metadata = CJuvImageWrapper::loadMetadata(path);
        if (metadata && metadata->IsOriginalFromCamera() && image.attachMetadataFromFile(path))
            return;
    }
}

} // namespace Processing
