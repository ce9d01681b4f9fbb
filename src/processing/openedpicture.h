#pragma once

#include "applicationmode.h"
#include "bridge/juvimagewrapper.h"
#include "picturecorrections.h"
#include "previews.h"
#include "targetcache.h"

namespace Processing {

/// All that the process engine has for as long as a picture is open.
struct OpenedPicture
{
    OpenedPicture(CJuvImageWrapperPtr opened, ApplicationMode mode);
    PictureFacts facts() const;

    const CJuvImageWrapperPtr image;
    const ApplicationMode mode;
    const std::shared_ptr<Juv::Agent> agent;
    const int cropDecimals;     ///< to which rectangles are rounded
    TargetCache targets{agent}; ///< for geometry, on the engine's thread
    std::shared_ptr<Previews> previews;

    /// What another process is to write.
    struct HandedOver
    {
        Juv::Dictionary parameters;
        PictureCorrections::Saved corrections;
    };
    std::optional<HandedOver> handedOver; ///< the newest, until it is saved
};

/// What Lightroom hands over lacks the camera's notes, but the raw file may lie beside it.
void attachOriginalMetadata(CJuvImageWrapper &image);

} // namespace Processing
