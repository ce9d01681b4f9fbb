#pragma once

#include "bridge/imagecategory.h"
#include "bridge/imageorientation.h"

#include <QSize>

namespace Processing {

/// What is known about the opened picture.
struct PictureFacts
{
    QSize size{0, 0}; ///< as stored
    ImageOrientation cameraOrientation;
    ImageCategory category = ImageCategory::Other;
    ProcessingFlags flags;
    Juv::FileFormat format = Juv::FileFormat::kNone;
    bool isFieldOfViewWellEstimated = false;
};

} // namespace Processing
