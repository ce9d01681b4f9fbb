#include "metadatatags.h"

#include "descriptor.h"
#include "logging.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <mutex>

namespace Juv {

namespace {

void lockXmp(void *, bool lock)
{
    static std::recursive_mutex s_mutex;
    lock ? s_mutex.lock() : s_mutex.unlock();
}

void logExiv2(int level, const char *text)
{
    if (level >= Exiv2::LogMsg::warn)
        Log(LogLevel::kDebug, "Exiv2: %s", text);
}

/// From TIFF files, and the many raw formats that are built like them, Exiv2 only takes XMP that it
/// understands. The text is still among the EXIF entries.
std::string xmpPacketOf(const Exiv2::Image &file)
{
    const auto entry = file.exifData().findKey(Exiv2::ExifKey("Exif.Image.XMLPacket"));
    if (!file.xmpPacket().empty() || entry == file.exifData().end())
        return file.xmpPacket();
    std::string packet(entry->size(), '\0');
    entry->copy(reinterpret_cast<Exiv2::byte *>(packet.data()), Exiv2::littleEndian);
    return packet;
}

std::string asFraction(double value)
{
    const int parts = std::abs(value) < 2000 ? 1'000'000 : 1000; // both halves are small numbers
    return std::to_string(std::lround(value * parts)) + "/" + std::to_string(parts);
}

} // namespace

void InitializeExiv2()
{
    static std::once_flag s_once;
    std::call_once(s_once, [] {
        Exiv2::LogMsg::setHandler(logExiv2);
        Exiv2::XmpParser::initialize(lockXmp);
        Exiv2::enableBMFF();
    });
}

Exiv2::Value::AutoPtr ValueOf(const Exiv2::ExifData &exif, const std::string &key)
{
    const auto entry = exif.findKey(Exiv2::ExifKey(key));
    return entry == exif.end() || entry->count() == 0 ? Exiv2::Value::AutoPtr() : entry->getValue();
}

double NumberOf(const Exiv2::Value &value)
{
    const Exiv2::Rational fraction = value.toRational();
    return fraction.second != 0 ? double(fraction.first) / fraction.second : 0.0;
}

std::string TextOf(const Exiv2::ExifData &exif, const std::string &key)
{
    const auto value = ValueOf(exif, key);
    std::string text = value.get() ? value->toString() : std::string();
    text.resize(std::min(text.find('\0'), text.size()));
    text.resize(text.find_last_not_of(" \t\r\n") + 1);
    return text;
}

Exiv2::Image::AutoPtr OpenWithExiv2(const std::string &path)
{
    InitializeExiv2();
    return Exiv2::ImageFactory::open(std::filesystem::absolute(path).string());
}

MetadataTags ReadTags(Exiv2::Image &file)
{
    MetadataTags tags;
    try {
        file.readMetadata();
    } catch (const std::exception &error) {
        Log(LogLevel::kWarning, "Metadata can't be read whole: %s", error.what());
    }
    tags.exif = file.exifData();
    tags.iptc = file.iptcData();
    tags.xmp = file.xmpData();
    const std::string packet = xmpPacketOf(file);
    if (tags.xmp.empty() && !packet.empty()) { // kept as it is, when not understood
        tags.xmp.setPacket(packet);
        tags.xmp.usePacket(true);
    }
    return tags;
}

void AddSidecar(MetadataTags &tags, const std::string &picturePath, bool isRaw)
try {
    std::string path = picturePath + ".xmp";
    if (isRaw && !std::filesystem::exists(path)) // beside a JPEG it belongs to the raw file
        path = std::filesystem::path(picturePath).replace_extension(".xmp").string();
    if (!std::filesystem::exists(path))
        return;
    const Descriptor file(path);
    const MetadataTags added = ReadTags(*OpenWithExiv2(PathOf(file)));
    if (added.xmp.usePacket() && tags.xmp.empty() && !tags.xmp.usePacket())
        tags.xmp = added.xmp;
    for (const Exiv2::Xmpdatum &entry : added.xmp)
        tags.xmp[entry.key()] = entry.value();
    tags.xmp.usePacket(tags.xmp.usePacket() && tags.xmp.empty());
    const auto orientation = added.xmp.findKey(Exiv2::XmpKey("Xmp.tiff.Orientation"));
    // A JPEG or TIFF may have been saved upright since.
    const bool isCurrent = isRaw || std::filesystem::last_write_time(path) >=
                                        std::filesystem::last_write_time(picturePath);
    if (orientation != added.xmp.end() && isCurrent)
        SetExifTag(tags.exif, Exif::kMetaDataOrientationKey, orientation->toString());
} catch (const std::exception &error) {
    Log(LogLevel::kWarning, "The XMP file of %s can't be read: %s", picturePath.c_str(),
        error.what());
}

bool SetExifTag(Exiv2::ExifData &exif, const std::string &key, const std::string &text)
try {
    const Exiv2::ExifKey exifKey(key);
    Exiv2::Exifdatum entry(exifKey);
    if (entry.setValue(text) != 0)
        return false;
    if (const auto old = exif.findKey(exifKey); old != exif.end())
        exif.erase(old);
    exif.add(entry);
    return true;
} catch (const std::exception &) { // no such key
    return false;
}

struct Exif::Data
{
    Exiv2::ExifData entries;
};

Exiv2::ExifData &MetadataAccess::Entries(Exif &exif)
{
    return exif.m_data->entries;
}

Exif::Exif() : m_data(std::make_unique<Data>()) {}

Exif::Exif(const Exif &other) : m_data(std::make_unique<Data>(*other.m_data)) {}

Exif &Exif::operator=(const Exif &other)
{
    *m_data = *other.m_data;
    return *this;
}

Exif::~Exif() = default;

std::optional<Exif::Item> Exif::GetValue(std::string_view key) const
try {
    const auto value = ValueOf(m_data->entries, std::string(key));
    if (!value.get())
        return {};
    switch (value->typeId()) {
    case Exiv2::unsignedByte:
    case Exiv2::unsignedShort:
    case Exiv2::unsignedLong:
    case Exiv2::signedByte:
    case Exiv2::signedShort:
    case Exiv2::signedLong:
        if (value->count() == 1)
            return static_cast<int>(value->toLong());
        break;
    case Exiv2::unsignedRational:
    case Exiv2::signedRational:
    case Exiv2::tiffFloat:
    case Exiv2::tiffDouble:
        if (value->count() == 1)
            return NumberOf(*value);
        break;
    default:
        break;
    }
    return TextOf(m_data->entries, std::string(key));
} catch (const std::exception &) { // no such key
    return {};
}

void Exif::SetValue(std::string_view key, const Item &value)
{
    const auto asText = [](const auto &value) -> std::string {
        if constexpr (std::is_same_v<decltype(value), const int &>)
            return std::to_string(value);
        else if constexpr (std::is_same_v<decltype(value), const double &>)
            return asFraction(value);
        else
            return value;
    };
    if (!SetExifTag(m_data->entries, std::string(key), std::visit(asText, value)))
        Log(LogLevel::kWarning, "EXIF can't hold this value for %s", std::string(key).c_str());
}

std::string Exif::LensName() const
try {
    std::string name = TextOf(m_data->entries, "Exif.Photo.LensModel");
    const auto entry = Exiv2::lensName(m_data->entries);
    if (name.empty() && entry != m_data->entries.end())
        name = entry->print(&m_data->entries);
    return name.starts_with('(') ? std::string() : name; // a number that Exiv2 doesn't know
} catch (const std::exception &) {
    return {};
}

bool XmpHelpers::CreateFakeExifFromBuffer(const char *xmp, size_t xmpLength, const char *,
                                          size_t iccLength, int width, int height, Exif &exif)
try {
    if (!xmp || xmpLength == 0)
        return false;
    InitializeExiv2();
    Exiv2::XmpData properties;
    if (Exiv2::XmpParser::decode(properties, std::string(xmp, xmpLength)) != 0)
        return false;
    Exiv2::ExifData entries;
    Exiv2::copyXmpToExif(properties, entries);
    SetExifTag(entries, "Exif.Photo.PixelXDimension", std::to_string(width));
    SetExifTag(entries, "Exif.Photo.PixelYDimension", std::to_string(height));
    constexpr const char *kSRgb = "1";
    constexpr const char *kUncalibrated = "65535"; // as the profile says
    SetExifTag(entries, "Exif.Photo.ColorSpace", iccLength > 0 ? kUncalibrated : kSRgb);
    MetadataAccess::Entries(exif) = entries;
    return true;
} catch (const std::exception &error) {
    Log(LogLevel::kWarning, "The XMP of the picture can't be read: %s", error.what());
    return false;
}

} // namespace Juv
