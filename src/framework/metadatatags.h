#pragma once

#include "metadata.h"

#include <exiv2/exiv2.hpp>

#include <memory>
#include <string>
#include <vector>

namespace Juv {

/// All that a picture file holds beside its pixels.
struct MetadataTags
{
    Exiv2::ExifData exif;
    Exiv2::IptcData iptc;
    Exiv2::XmpData xmp;
    double pixelsPerInch = 0;               ///< for print, if not in EXIF; 0 when unknown
    std::vector<std::string> comments = {}; ///< those of a JPEG file, byte by byte
};

/// Gives loaders and writers access to the data of `Metadata`.
struct MetadataAccess
{
    /// The size is that of the stored picture.
    static MetadataPtr Create(MetadataTags tags, Size size, bool isRaw);
    static const MetadataTags &Tags(const Metadata &metadata);
    static Exiv2::ExifData &Entries(Exif &exif);
};

/// Prepares Exiv2 for several threads. Call it before any other use of Exiv2.
void InitializeExiv2();

/// Throws when Exiv2 doesn't know the format. Exiv2 by itself takes some relative paths for the
/// standard input or for URLs.
std::unique_ptr<Exiv2::Image> OpenWithExiv2(const std::string &path);
/// The same, but opens the file only once. Exiv2 by itself opens it for each thing that it reads,
/// which takes long on a share.
std::unique_ptr<Exiv2::Image> OpenToRead(const std::string &path);
/// The tags of an opened file. Parts that can't be read are missing.
MetadataTags ReadTags(Exiv2::Image &file);
/// Adds what an XMP file beside the picture says.
void AddSidecar(MetadataTags &tags, const std::string &picturePath, bool isRaw);

/// Null when there is no such entry. A copy, as values of Exiv2 store whether their last conversion
/// succeeded, which isn't thread-safe.
std::unique_ptr<Exiv2::Value> ValueOf(const Exiv2::ExifData &exif, const std::string &key);
/// With the precision of the stored fraction; 0 when it isn't a number.
double NumberOf(const Exiv2::Value &value);
/// The first of the entries that holds a number above 0, else 0.
double PositiveNumberOf(const Exiv2::ExifData &exif, std::initializer_list<const char *> keys);
/// Without the blanks that cameras pad it with.
std::string TextOf(const Exiv2::ExifData &exif, const std::string &key);

/// Replaces an entry by one of the type that belongs to its key; false when the text doesn't fit.
bool SetExifTag(Exiv2::ExifData &exif, const std::string &key, const std::string &text);

} // namespace Juv
