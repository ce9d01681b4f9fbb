#pragma once

#include "colorspace.h"
#include "metadatatags.h"

#include <string>

namespace Juv {

/// The values of the saved picture, which replace those of the source.
struct SavedPicture
{
    Size size;
    ColorSpacePtr colorSpace;
    std::string software; ///< may be empty
};

/// The source's tags, without those on its file's structure, corrected for the saved picture.
MetadataTags TagsForSaving(MetadataTags tags, const SavedPicture &picture);

} // namespace Juv
