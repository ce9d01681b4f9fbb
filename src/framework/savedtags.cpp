#include "savedtags.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <regex>

namespace Juv {

namespace {

/// Ranges of tags in the main directory that only make sense in their own file: where and how
/// pixels lie, what raw decoders need, and what the writers add themselves.
constexpr std::pair<int, int> kStructure[] = {
    {0x00fe, 0x010a}, // kind, size, compression
    {0x0111, 0x0111}, // strips
    {0x0115, 0x0119}, // samples, strips
    {0x011c, 0x011c}, // planes
    {0x0122, 0x0125}, // grey response, fax
    {0x012d, 0x012d}, // transfer function
    {0x013d, 0x013d}, // predictor
    {0x0140, 0x015b}, // palette, tiles, sub-directories, inks, JPEG tables
    {0x0200, 0x0214}, // old JPEG
    {0x02bc, 0x02bc}, // XMP
    {0x828d, 0x828f}, // colour filter
    {0x83bb, 0x83bb}, // IPTC
    {0x8649, 0x8649}, // IPTC
    {0x8773, 0x8773}, // colour profile
    {0x935c, 0x935c}, // layers of an image editor
    {0xc4a5, 0xc4a5}, // print matching
    {0xc612, 0xffff}, // DNG
};

/// Cameras also keep previews in their own notes, which would show the uncorrected picture.
bool isPreview(const std::string &name)
{
    return name.find("Preview") != std::string::npos || name.find("Thumbnail") != std::string::npos;
}

/// Where something was before the correction.
bool isPlace(const std::string &name)
{
    return name == "SubjectArea" || name == "SubjectLocation" || name.starts_with("Face");
}

/// Some readers give up a whole directory when the type of an entry makes no sense.
bool isDamaged(const Exiv2::Exifdatum &entry)
{
    constexpr int kUtf8 = 129; // since Exif 3.0
    const int type = entry.typeId();
    return entry.count() == 0 ||
           ((type < Exiv2::unsignedByte || type > Exiv2::tiffIfd) && type != kUtf8);
}

bool isKept(const Exiv2::Exifdatum &entry)
{
    const std::string group = entry.groupName();
    const std::string name = entry.tagName();
    if (isDamaged(entry) || isPreview(group) || isPreview(name) || isPlace(name))
        return false;
    if (group == "Image") {
        return std::none_of(std::begin(kStructure), std::end(kStructure), [&](const auto &range) {
            return entry.tag() >= range.first && entry.tag() <= range.second;
        });
    }
    return group == "Photo" || group == "GPSInfo" || Exiv2::ExifTags::isMakerGroup(group);
}

/// For print. TIFF files can't be written with an invalid one.
void mendResolution(Exiv2::ExifData &exif, double pixelsPerInch)
{
    constexpr double kUnknown = 72; // as the Exif standard has it
    constexpr const char *kInches = "2";
    if (PositiveNumberOf(exif, {"Exif.Image.XResolution"}) == 0 ||
        PositiveNumberOf(exif, {"Exif.Image.YResolution"}) == 0) {
        const double resolution = pixelsPerInch > 0 ? pixelsPerInch : kUnknown;
        const std::string fraction = std::to_string(std::lround(resolution)) + "/1";
        SetExifTag(exif, "Exif.Image.XResolution", fraction);
        SetExifTag(exif, "Exif.Image.YResolution", fraction);
        SetExifTag(exif, "Exif.Image.ResolutionUnit", kInches);
    }
    const double unit = PositiveNumberOf(exif, {"Exif.Image.ResolutionUnit"});
    if (unit < 1 || unit > 3)
        SetExifTag(exif, "Exif.Image.ResolutionUnit", kInches);
}

void updateExif(Exiv2::ExifData &exif, const SavedPicture &picture)
{
    SetExifTag(exif, Exif::kMetaDataOrientationKey, "1");
    SetExifTag(exif, "Exif.Photo.PixelXDimension", std::to_string(picture.size.width));
    SetExifTag(exif, "Exif.Photo.PixelYDimension", std::to_string(picture.size.height));
    SetExifTag(exif, "Exif.Photo.ColorSpace", picture.colorSpace->IsSRgb() ? "1" : "65535");
    if (!picture.software.empty()) {
        SetExifTag(exif, "Exif.Image.Software", picture.software);
        SetExifTag(exif, "Exif.Image.ProcessingSoftware", picture.software);
    }
}

/// XMP that the corrected picture no longer keeps, by the starts of namespaces and names: where
/// things are in it, how it should be cropped or looked at, and data behind the old file's end.
constexpr std::pair<const char *, const char *> kUntrue[] = {
    {"", "MicroVideo"},
    {"", "MotionPhoto"},
    {"", "Thumbnails"},
    {"http://www.metadataworkinggroup.com/schemas/regions/", "Regions"},
    {"http://ns.microsoft.com/photo/1.2/", "RegionInfo"},
    {"http://iptc.org/std/Iptc4xmpExt/", "ImageRegion"},
    {"http://ns.adobe.com/camera-raw-settings/", "Crop"},
    {"http://ns.adobe.com/camera-raw-settings/", "HasCrop"},
    {"http://ns.adobe.com/camera-raw-settings/", "Perspective"},
    {"http://ns.adobe.com/camera-raw-settings/", "Upright"},
    {"http://ns.adobe.com/hdr-gain-map/", ""},
    {"http://ns.adobe.com/xmp/note/", "HasExtendedXMP"},
    {"http://ns.apple.com/HDRGainMap/", ""},
    {"http://ns.google.com/photos/1.0/audio/", ""},
    {"http://ns.google.com/photos/1.0/container/", ""},
    {"http://ns.google.com/photos/1.0/depthmap/", ""},
    {"http://ns.google.com/photos/1.0/image/", ""},
    {"http://ns.google.com/photos/1.0/panorama/", ""},
    {"http://ns.google.com/photos/dd/", ""},
};

bool isUntrue(const std::string &nameSpace, const std::string &name)
{
    return std::any_of(std::begin(kUntrue), std::end(kUntrue), [&](const auto &untrue) {
        return nameSpace.starts_with(untrue.first) && name.starts_with(untrue.second);
    });
}

/// By their prefixes, which each packet chooses for itself.
std::map<std::string, std::string> namespacesIn(const std::string &packet)
{
    static const std::regex s_declaration(R"(xmlns:([\w.-]{1,99})\s?=\s?["']([^"']{1,99}))");
    std::map<std::string, std::string> namespaces;
    for (std::sregex_iterator i(packet.begin(), packet.end(), s_declaration), end; i != end; ++i)
        namespaces[i->str(1)] = i->str(2);
    return namespaces;
}

/// Where the element or attribute that starts here ends, with all that is in it.
size_t endOfProperty(const std::string &packet, size_t start, const std::string &name)
{
    const bool isElement = packet[start] == '<';
    const size_t valueStart = packet.find_first_of(isElement ? ">" : "\"'", start);
    if (valueStart == std::string::npos)
        return valueStart;
    if (isElement && packet[valueStart - 1] == '/')
        return valueStart + 1;
    const std::string endMark = isElement ? "</" + name + '>' : packet.substr(valueStart, 1);
    const size_t end = packet.find(endMark, valueStart + 1);
    return end == std::string::npos ? end : end + endMark.size();
}

/// Even a packet that Exiv2 can't read must not turn the saved picture, or mark faces in it.
std::string mended(const std::string &packet)
{
    static const std::regex s_property(R"(([<\s])([\w.-]{1,99}):([\w.-]{1,99})\s?(=?))");
    static const std::regex s_orientation(R"((tiff:Orientation(>|\s?=\s?["']))[2-8])");
    std::map<std::string, std::string> namespaces = namespacesIn(packet);
    std::string result;
    size_t copied = 0;
    std::smatch found;
    for (size_t start = 0;
         std::regex_search(packet.cbegin() + start, packet.cend(), found, s_property);) {
        start += found.position();
        const std::string prefix = found.str(2);
        const std::string name = found.str(3);
        const bool isProperty = found.str(1) == "<" || found.length(4) > 0; // else only text
        if (!isProperty || !isUntrue(namespaces[prefix], name)) {
            ++start;
            continue;
        }
        const size_t end = endOfProperty(packet, start, prefix + ':' + name);
        if (end == std::string::npos) // no reader gets any further
            break;
        result.append(packet, copied, start - copied);
        start = copied = end;
    }
    result.append(packet, copied);
    return std::regex_replace(result, s_orientation, "$011");
}

/// Updates the entries of the source and adds none.
void updateXmp(Exiv2::XmpData &xmp, const SavedPicture &picture)
{
    if (xmp.usePacket()) {
        xmp.setPacket(mended(xmp.xmpPacket()));
        xmp.usePacket(true); // which `setPacket` resets
        return;
    }
    for (auto entry = xmp.begin(); entry != xmp.end();)
        entry = isUntrue(Exiv2::XmpProperties::ns(entry->groupName()), entry->tagName())
                    ? xmp.erase(entry)
                    : entry + 1;
    const std::string width = std::to_string(picture.size.width);
    const std::string height = std::to_string(picture.size.height);
    const std::pair<const char *, std::string> changes[] = {
        {"Xmp.tiff.Orientation", "1"},        {"Xmp.tiff.ImageWidth", width},
        {"Xmp.tiff.ImageLength", height},     {"Xmp.exif.PixelXDimension", width},
        {"Xmp.exif.PixelYDimension", height}, {"Xmp.xmp.CreatorTool", picture.software},
    };
    for (const auto &[key, value] : changes) {
        const auto entry = xmp.findKey(Exiv2::XmpKey(key));
        if (entry != xmp.end() && !value.empty())
            entry->setValue(value);
    }
}

} // namespace

MetadataTags TagsForSaving(MetadataTags tags, const SavedPicture &picture)
{
    Exiv2::ExifData kept;
    for (const Exiv2::Exifdatum &entry : tags.exif) {
        if (isKept(entry))
            kept.add(entry);
    }
    tags.exif = kept;
    mendResolution(tags.exif, tags.pixelsPerInch);
    updateExif(tags.exif, picture);
    updateXmp(tags.xmp, picture);
    return tags;
}

} // namespace Juv
