#include "metadatatags.h"

#include "descriptor.h"
#include "logging.h"
#include "mappedpages.h"

#include <algorithm>
#include <filesystem>
#include <mutex>
#include <optional>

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

#if EXIV2_TEST_VERSION(0, 28, 0)
using IoPointer = Exiv2::BasicIo::UniquePtr;
#else
using IoPointer = Exiv2::BasicIo::AutoPtr;
#endif

/// Stays open until it is destroyed. Others may shorten it meanwhile, or pull out its disk: Exiv2
/// maps some formats into memory, and relies on the size that they had.
class OpenFile : public Exiv2::FileIo
{
public:
    using FileIo::FileIo;
    int open() override { return isopen() ? seek(0, beg) : FileIo::open(); }
    int close() override { return 0; }
    Exiv2::byte *mmap(bool isWriteable) override
    {
        Exiv2::byte *const start = FileIo::mmap(isWriteable);
        m_pages.emplace(start, m_bytes);
        return start;
    }
    size_t size() const override { return m_bytes; }

private:
    const size_t m_bytes = FileIo::size();
    std::optional<MappedPages> m_pages;
};

bool isOrigin(const std::string &xmpKey)
{
    return xmpKey.starts_with("Xmp.xmpMM.DerivedFrom") || xmpKey.starts_with("Xmp.xmpMM.History");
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

} // namespace

void InitializeExiv2()
{
    static std::once_flag s_once;
    std::call_once(s_once, [] {
        Exiv2::LogMsg::setHandler(logExiv2);
        Exiv2::XmpParser::initialize(lockXmp);
#if !EXIV2_TEST_VERSION(0, 28, 0) // later versions always read these formats
        Exiv2::enableBMFF();
#endif
    });
}

std::unique_ptr<Exiv2::Value> ValueOf(const Exiv2::ExifData &exif, const std::string &key)
{
    const auto entry = exif.findKey(Exiv2::ExifKey(key));
    if (entry == exif.end() || entry->count() == 0)
        return nullptr;
    return std::unique_ptr<Exiv2::Value>(entry->getValue().release());
}

double NumberOf(const Exiv2::Value &value)
{
    const Exiv2::Rational fraction = value.toRational();
    return fraction.second != 0 ? double(fraction.first) / fraction.second : 0.0;
}

double PositiveNumberOf(const Exiv2::ExifData &exif, std::initializer_list<const char *> keys)
{
    for (const char *key : keys) {
        const auto value = ValueOf(exif, key);
        if (const double number = value ? NumberOf(*value) : 0.0; number > 0)
            return number;
    }
    return 0.0;
}

std::string TextOf(const Exiv2::ExifData &exif, const std::string &key)
{
    const auto value = ValueOf(exif, key);
    std::string text = value ? value->toString() : std::string();
    text.resize(std::min(text.find('\0'), text.size()));
    text.resize(text.find_last_not_of(" \t\r\n") + 1);
    return text;
}

std::unique_ptr<Exiv2::Image> OpenWithExiv2(const std::string &path)
{
    InitializeExiv2();
    const std::string absolute = std::filesystem::absolute(path).string();
    return std::unique_ptr<Exiv2::Image>(Exiv2::ImageFactory::open(absolute).release());
}

std::unique_ptr<Exiv2::Image> OpenToRead(const std::string &path)
{
    InitializeExiv2();
    std::unique_ptr<Exiv2::Image> file(
        Exiv2::ImageFactory::open(IoPointer(new OpenFile(path))).release());
    if (!file)
        throw Exiv2::Error(Exiv2::ErrorCode::kerFileContainsUnknownImageType, path);
    return file;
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
    if (isRaw && !std::filesystem::exists(path)) // beside a JPEG, this one belongs to the raw file
        path = std::filesystem::path(picturePath).replace_extension(".xmp").string();
    if (!std::filesystem::exists(path))
        return;
    const Descriptor file(path);
    const MetadataTags added = ReadTags(*OpenWithExiv2(PathOf(file)));
    if (added.xmp.usePacket() && tags.xmp.empty() && !tags.xmp.usePacket())
        tags.xmp = added.xmp;
    for (const Exiv2::Xmpdatum &entry : added.xmp) {
        if (isRaw || !isOrigin(entry.key())) // which isn't that of the pixels in a JPEG or TIFF
            tags.xmp[entry.key()] = entry.value();
    }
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

} // namespace Juv
