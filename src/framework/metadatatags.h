#pragma once

#include "metadata.h"

#include <exiv2/exiv2.hpp>

#include <memory>
#include <string>
#include <vector>

namespace Juv {

/// All that a picture file tells beside its pixels.
struct MetadataTags
{
    Exiv2::ExifData exif;
    Exiv2::IptcData iptc;
    Exiv2::XmpData xmp;
    double pixelsPerInch = 0; ///< for print, where EXIF doesn't tell; 0 when nothing does
    std::vector<std::string> comments = {}; ///< those of a JPEG file, byte by byte
};

/// The way of loaders and writers to what `Metadata` keeps.
struct MetadataAccess
{
    /// The size is that of the stored picture.
    static MetadataPtr Create(MetadataTags tags, Size size, bool isRaw);
    static const MetadataTags &Tags(const Metadata &metadata);
    static Exiv2::ExifData &Entries(Exif &exif);
};

/// Makes Exiv2 fit for several threads. Comes before every other use of it.
void InitializeExiv2();

/// Throws when it doesn't know such files. Left to itself, it takes some relative paths for the
/// standard input or for addresses.
std::unique_ptr<Exiv2::Image> OpenWithExiv2(const std::string &path);
/// The same, but opens the file only once. Exiv2 by itself does so for each thing that it reads,
/// which takes long on a share.
std::unique_ptr<Exiv2::Image> OpenToRead(const std::string &path);
/// What an opened file tells. Parts that can't be read are missing.
MetadataTags ReadTags(Exiv2::Image &file);
/// Adds what an XMP file beside the picture says.
void AddSidecar(MetadataTags &tags, const std::string &picturePath, bool isRaw);

/// Null when there is no such entry. A copy, for values of Exiv2 remember whether their last
/// conversion went well, which no two threads may do at once.
std::unique_ptr<Exiv2::Value> ValueOf(const Exiv2::ExifData &exif, const std::string &key);
/// As exact as fractions are kept; 0 for no number.
double NumberOf(const Exiv2::Value &value);
/// Without the blanks that cameras fill up with.
std::string TextOf(const Exiv2::ExifData &exif, const std::string &key);

/// Replaces an entry by one of the type that belongs to its key; false when the text doesn't fit.
bool SetExifTag(Exiv2::ExifData &exif, const std::string &key, const std::string &text);

} // namespace Juv
