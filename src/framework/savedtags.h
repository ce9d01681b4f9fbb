#pragma once

#include "colorspace.h"
#include "metadatatags.h"

#include <string>

namespace Juv {

/// What holds for the saved pixels, in place of what the source said.
struct SavedPicture
{
    Size size;
    ColorSpacePtr colorSpace;
    std::string software; ///< may be empty
};

/// The source's tags without those that describe how its own file was built, and true again.
MetadataTags TagsForSaving(MetadataTags tags, const SavedPicture &picture);

} // namespace Juv
