#pragma once

#include "metadata.h"

#include <exiv2/exiv2.hpp>

#include <string>

namespace Juv {

/// All that a picture file tells beside its pixels.
struct MetadataTags
{
    Exiv2::ExifData exif;
    Exiv2::IptcData iptc;
    Exiv2::XmpData xmp;
};

/// The way of loaders and writers to what `Metadata` keeps.
struct MetadataAccess
{
    /// The size is that of the stored picture.
    static MetadataPtr create(MetadataTags tags, Size size, bool isRaw);
    static const MetadataTags &tags(const Metadata &metadata);
    static Exiv2::ExifData &entries(Exif &exif);
};

/// Makes Exiv2 fit for several threads. Comes before every other use of it.
void initializeExiv2();

/// What an opened file tells. Parts that can't be read are missing.
MetadataTags readTags(Exiv2::Image &file);
/// Adds what an XMP file beside the picture says.
void addSidecar(MetadataTags &tags, const std::string &picturePath, bool isRaw);

/// Replaces an entry by one of the type that belongs to its key; false when the text doesn't fit.
bool setExifTag(Exiv2::ExifData &exif, const std::string &key, const std::string &text);

} // namespace Juv
