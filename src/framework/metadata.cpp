#include "metadata.h"

#include "image.h"
#include "metadatatags.h"
#include "orientation.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

namespace Juv {

namespace {

/// From the value of the EXIF tag to the number of the orientation, and back. The tag means "flip,
/// then turn" and our names "turn, then flip", so that 5 and 7 change places.
constexpr int otherWayRound(int orientation)
{
    return orientation == 5 ? 7 : orientation == 7 ? 5 : orientation;
}

constexpr std::pair<Metadata::TagId, const char *> kTagKeys[] = {
    {Metadata::TagId::kIsoSpeed, "Exif.Photo.ISOSpeedRatings"},
    {Metadata::TagId::kAperture, "Exif.Photo.FNumber"},
    {Metadata::TagId::kExposureTime, "Exif.Photo.ExposureTime"},
    {Metadata::TagId::kDateTime, "Exif.Photo.DateTimeOriginal"},
    {Metadata::TagId::kMaker, "Exif.Image.Make"},
    {Metadata::TagId::kModel, "Exif.Image.Model"},
    {Metadata::TagId::kSoftware, "Exif.Image.Software"},
    {Metadata::TagId::kOrientation, Exif::kMetaDataOrientationKey},
};

/// Null for a tag that no single entry holds.
const char *keyOf(Metadata::TagId tag)
{
    for (const auto &[known, key] : kTagKeys) {
        if (known == tag)
            return key;
    }
    return nullptr;
}

double relativeAperture(const Exiv2::ExifData &exif)
{
    if (const double number = PositiveNumberOf(exif, {"Exif.Photo.FNumber", "Exif.Image.FNumber"}))
        return number;
    const double apex = PositiveNumberOf(exif, {"Exif.Photo.ApertureValue"});
    return apex > 0 ? std::exp2(apex / 2) : 0.0;
}

double exposureSeconds(const Exiv2::ExifData &exif)
{
    if (const double time =
            PositiveNumberOf(exif, {"Exif.Photo.ExposureTime", "Exif.Image.ExposureTime"}))
        return time;
    const auto apex = ValueOf(exif, "Exif.Photo.ShutterSpeedValue");
    return apex ? std::exp2(-NumberOf(*apex)) : 0.0;
}

int isoNumber(const Exiv2::ExifData &exif)
{
    const auto entry = Exiv2::isoSpeed(exif); // looks into the makers' notes too
    if (entry == exif.end())
        return 0;
    return std::atoi(entry->print(&exif).c_str()); // some makers write a code for it
}

Metadata::TimeZoneOffset timeZone(const Exiv2::ExifData &exif)
{
    Metadata::TimeZoneOffset offset;
    const std::string text = TextOf(exif, "Exif.Photo.OffsetTimeOriginal");
    char sign = 0;
    if (std::sscanf(text.c_str(), "%c%2d:%2d", &sign, &offset.hours, &offset.minutes) != 3 ||
        (sign != '+' && sign != '-') || offset.hours > 14 || offset.minutes > 59)
        return {};
    offset.sign = sign == '-';
    offset.present = true;
    return offset;
}

std::optional<Metadata::DateTime> captureTime(const Exiv2::ExifData &exif)
{
    for (const char *key : {"Exif.Photo.DateTimeOriginal", "Exif.Photo.DateTimeDigitized",
                            "Exif.Image.DateTimeOriginal", "Exif.Image.DateTime"}) {
        Metadata::DateTime time;
        if (std::sscanf(TextOf(exif, key).c_str(), "%4d%*1[:-]%2d%*1[:-]%2d%*1[ T]%2d:%2d:%2d",
                        &time.year, &time.month, &time.day, &time.hour, &time.minute,
                        &time.second) != 6 ||
            time.month < 1)
            continue;
        const std::string fraction = "0." + TextOf(exif, "Exif.Photo.SubSecTimeOriginal");
        double seconds = 0;
        std::from_chars(fraction.data(), fraction.data() + fraction.size(), seconds);
        time.millisecond = static_cast<int>(seconds * 1000);
        time.timeZoneOffset = timeZone(exif);
        return time;
    }
    return {};
}

/// The width of the sensor follows from the pixels per length on it.
double cropFactor(const Exiv2::ExifData &exif, Size size)
{
    const double resolution = PositiveNumberOf(exif, {"Exif.Photo.FocalPlaneXResolution"});
    const double width = PositiveNumberOf(exif, {"Exif.Photo.PixelXDimension"});
    if (resolution <= 0 || size.IsEmpty())
        return 0;
    const double unit = PositiveNumberOf(exif, {"Exif.Photo.FocalPlaneResolutionUnit"});
    const double unitLength = unit == 3 ? 10.0 : 25.4;
    const double longerSide = std::max(size.width, size.height);
    const double sensorWidth = (width > 0 ? width : longerSide) / resolution * unitLength;
    const double diagonal = sensorWidth * std::hypot(size.width, size.height) / longerSide;
    return diagonal > 3 && diagonal < 100 ? kFilmDiagonal / diagonal : 0;
}

double focalLength35mm(const Exiv2::ExifData &exif, double focalLength, Size size)
{
    const double stated = PositiveNumberOf(exif, {"Exif.Photo.FocalLengthIn35mmFilm"});
    const double length = stated > 0 ? stated : focalLength * cropFactor(exif, size);
    return length >= 4 && length <= 3000 ? length : 0;
}

bool isFromCamera(const Exiv2::ExifData &exif)
{
    return !TextOf(exif, "Exif.Image.Make").empty() &&
           (exposureSeconds(exif) > 0 || relativeAperture(exif) > 0);
}

/// Many telephones write no maker's notes. Their lenses are shorter than those of system cameras.
/// Small cameras name their kind in `FileSource`, though old ones not always. A TIFF comes from a
/// program.
bool isFromTelephone(const Exiv2::ExifData &exif)
{
    const double millimetres = PositiveNumberOf(exif, {"Exif.Photo.FocalLength"});
    return millimetres > 0 && millimetres < 7 &&
           TextOf(exif, "Exif.Photo.DateTimeOriginal") > "2008" &&
           !ValueOf(exif, "Exif.Photo.FileSource") && !ValueOf(exif, "Exif.Image.StripOffsets") &&
           !ValueOf(exif, "Exif.Image.TileOffsets");
}

/// Steps in the history that have only changed tags or ratings don't count.
bool hasEdits(const Exiv2::XmpData &xmp)
{
    return std::any_of(xmp.begin(), xmp.end(), [&xmp](const Exiv2::Xmpdatum &entry) {
        const std::string key = entry.key();
        if (!key.starts_with("Xmp.xmpMM.History[") || !key.ends_with(']'))
            return key == "Xmp.xmpMM.DerivedFrom";
        const auto changed = xmp.findKey(Exiv2::XmpKey(key + "/stEvt:changed"));
        return changed == xmp.end() || changed->toString() != "/metadata";
    });
}

/// Programs drop the maker's notes, name themselves, or leave a history in the XMP.
bool wasEdited(const MetadataTags &tags)
{
    return (!ValueOf(tags.exif, "Exif.Photo.MakerNote") && !isFromTelephone(tags.exif)) ||
           ValueOf(tags.exif, "Exif.Image.ProcessingSoftware") || hasEdits(tags.xmp);
}

std::optional<int> orientationByName(const std::string &name)
{
    if (name == "Horizontal")
        return 1;
    const auto number = OrientationNumber(name);
    return number ? std::optional(otherWayRound(*number)) : std::nullopt;
}

} // namespace

struct Metadata::Data
{
    MetadataTags tags;
    Size size;
    bool isRaw = false;
    std::shared_ptr<const Exif> exif;
    std::map<TagId, Item> items;
    double focalLength = 0;
    double focalLength35mm = 0;
    bool isFromCamera = false;
    bool wasEdited = false;

    void readItems();
};

void Metadata::Data::readItems()
{
    const Exiv2::ExifData &exif = tags.exif;
    if (const int iso = isoNumber(exif); iso > 0)
        items[TagId::kIsoSpeed] = iso;
    if (const double number = relativeAperture(exif); number > 0)
        items[TagId::kAperture] = number;
    if (const double seconds = exposureSeconds(exif); seconds > 0)
        items[TagId::kExposureTime] = seconds;
    if (const auto time = captureTime(exif))
        items[TagId::kDateTime] = *time;
    for (const TagId tag : {TagId::kMaker, TagId::kModel, TagId::kSoftware}) {
        if (const std::string text = TextOf(exif, keyOf(tag)); !text.empty())
            items[tag] = text;
    }
    const double orientation = PositiveNumberOf(exif, {Exif::kMetaDataOrientationKey});
    if (orientation >= 1 && orientation <= 8)
        items[TagId::kOrientation] =
            std::string(OrientationName(otherWayRound(static_cast<int>(orientation))));
}

Metadata::Metadata() : m_data(std::make_unique<Data>()) {}

Metadata::~Metadata() = default;

MetadataPtr MetadataAccess::Create(MetadataTags tags, Size size, bool isRaw)
{
    const auto metadata = std::make_shared<Metadata>();
    Metadata::Data &data = *metadata->m_data;
    data.tags = std::move(tags);
    data.size = size;
    data.isRaw = isRaw;
    const Exiv2::ExifData &exif = data.tags.exif;
    if (!exif.empty()) {
        const auto representation = std::make_shared<Exif>();
        Entries(*representation) = exif;
        data.exif = representation;
    }
    data.readItems();
    data.focalLength = PositiveNumberOf(exif, {"Exif.Photo.FocalLength", "Exif.Image.FocalLength"});
    data.focalLength35mm = focalLength35mm(exif, data.focalLength, size);
    data.isFromCamera = isFromCamera(exif);
    data.wasEdited = wasEdited(data.tags);
    return metadata;
}

const MetadataTags &MetadataAccess::Tags(const Metadata &metadata)
{
    return metadata.m_data->tags;
}

MetadataPtr Metadata::LoadMetadata(const std::string &path, ExifStatus *status)
{
    ImageStatus imageStatus;
    const ImagePtr image = LoadInfoImage(path, {{kImageLoadOptionXMPSidecar, true}}, &imageStatus);
    if (status) {
        status->code = image ? ExifStatusCode::Ok
                       : imageStatus.code == ImageStatusCode::CannotOpen
                           ? ExifStatusCode::CannotOpen
                           : ExifStatusCode::Damaged;
        status->message = imageStatus.message;
    }
    return image ? image->GetMetadata() : nullptr;
}

MetadataPtr Metadata::CreateMetadata_Legacy(const Exif &exif)
{
    Exif copy = exif;
    const Exiv2::ExifData &entries = MetadataAccess::Entries(copy);
    const Size size{static_cast<int>(PositiveNumberOf(entries, {"Exif.Photo.PixelXDimension"})),
                    static_cast<int>(PositiveNumberOf(entries, {"Exif.Photo.PixelYDimension"}))};
    return MetadataAccess::Create({entries, {}, {}}, size, false);
}

MetadataPtr Metadata::CreateUpdatedMetadata(const TagUpdates &updates) const
{
    MetadataTags tags = m_data->tags;
    for (const auto &[tag, text] : updates) {
        const char *const key = keyOf(tag);
        if (!key)
            return nullptr;
        std::string value = text;
        if (tag == TagId::kOrientation) {
            const std::optional<int> orientation = orientationByName(text);
            if (!orientation)
                return nullptr;
            value = std::to_string(*orientation);
        }
        if (!SetExifTag(tags.exif, key, value))
            return nullptr;
    }
    return MetadataAccess::Create(std::move(tags), m_data->size, m_data->isRaw);
}

std::shared_ptr<const Exif> Metadata::GetExifRepresentation() const
{
    return m_data->exif;
}

std::optional<Metadata::Item> Metadata::GetTagItem(TagId tag) const
{
    const auto item = m_data->items.find(tag);
    return item == m_data->items.end() ? std::nullopt : std::optional(item->second);
}

std::optional<std::string> Metadata::GetOutputOrientation() const
{
    return TagAs<std::string>(GetTagItem(TagId::kOrientation));
}

Size Metadata::GetRGBImageSize() const
{
    return m_data->size;
}

int Metadata::ImageKind() const
{
    if (m_data->isRaw)
        return 2;
    return m_data->isFromCamera ? 4 : 0;
}

bool Metadata::IsOriginalFromCamera() const
{
    return m_data->isRaw || (m_data->isFromCamera && !m_data->wasEdited);
}

bool Metadata::IsFieldOfViewWellEstimated() const
{
    return m_data->focalLength35mm > 0;
}

std::optional<double> Metadata::FocalLength35mm() const
{
    return IsFieldOfViewWellEstimated() ? std::optional(m_data->focalLength35mm) : std::nullopt;
}

std::optional<double> Metadata::FocalLength() const
{
    return m_data->focalLength > 0 ? std::optional(m_data->focalLength) : std::nullopt;
}

} // namespace Juv
