#pragma once

#include "framework/fileformat.h"
#include "framework/image.h"

#include <QFlags>

/// Where a picture comes from, as far as its rendering depends on it.
enum class ImageCategory {
    Other = 0,  ///< rendered without the presets for cameras
    Camera = 1, ///< a JPEG or TIFF as a camera wrote it
    OwnRaw = 2,
    Raw = 3,
};

/// What else the rendering of a picture depends on.
enum class ProcessingFlag {
    NonEditableSource = 0x1, ///< neither JPEG nor TIFF
    CalibratedSource = 0x2,  ///< the camera's noise is known, and can be removed
    NonUnitTagRatio = 0x4,   ///< the file asks for another shape than its pixels have
    RawCategory = 0x8,
    KeepBlur = 0x10, ///< the presets leave the blur alone

    // The scene that the camera was set to
    LandscapeScene = 0x200,
    PortraitScene = 0x400,
    NightScene = 0x800,
    SceneMask = 0xe00,

    // The exposure program, one bit for each of the numbers 1 to 8 that cameras write
    ManualExposure = 0x1000,
    PortraitProgram = 0x40000,
    LandscapeProgram = 0x80000,
    ExposureProgramMask = 0xff000,
};
Q_DECLARE_FLAGS(ProcessingFlags, ProcessingFlag)
Q_DECLARE_OPERATORS_FOR_FLAGS(ProcessingFlags)

namespace CeUtils {

constexpr bool isRaw(ImageCategory category)
{
    return category == ImageCategory::OwnRaw || category == ImageCategory::Raw;
}

ImageCategory imageCategory(const Juv::Image &image, Juv::FileFormat format);
/// The metadata may be null.
ProcessingFlags processingFlags(const Juv::MetadataPtr &metadata, Juv::FileFormat format,
                                ImageCategory category);

} // namespace CeUtils
