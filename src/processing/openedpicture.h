#pragma once

#include "bridge/juvimagewrapper.h"
#include "previews.h"
#include "targetcache.h"

#include <QFileInfo>

namespace Processing {

/// All that the process engine has for as long as a picture is open.
struct OpenedPicture
{
    OpenedPicture(CJuvImageWrapperPtr image, std::shared_ptr<Juv::Agent> agent)
        : image(std::move(image)), agent(std::move(agent))
    {
    }

    const CJuvImageWrapperPtr image;
    const std::shared_ptr<Juv::Agent> agent;
    QFileInfo file{image->filePath()}; ///< as it was when the picture was opened
    TargetCache targets{agent};        ///< for geometry, on the engine's thread
    std::shared_ptr<Previews> previews;
    int cropDecimals = 0; ///< to which rectangles are rounded
};

} // namespace Processing
