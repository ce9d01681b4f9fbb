#include "metadata.h"

#include "logging.h"
#include "metadatatags.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <regex>

namespace Juv {

namespace {

std::string asFraction(double value)
{
    const int parts = std::abs(value) < 2000 ? 1'000'000 : 1000; // both halves are small numbers
    return std::to_string(std::lround(value * parts)) + "/" + std::to_string(parts);
}

} // namespace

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
    if (!value)
        return {};
    switch (value->typeId()) {
    case Exiv2::unsignedByte:
    case Exiv2::unsignedShort:
    case Exiv2::unsignedLong:
    case Exiv2::signedByte:
    case Exiv2::signedShort:
    case Exiv2::signedLong:
        if (value->count() == 1)
            return static_cast<int>(NumberOf(*value));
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
{
    const std::string name = TextOf(m_data->entries, "Exif.Photo.LensModel");
    return name.empty() ? TextOf(m_data->entries, "Exif.Canon.LensModel") : name;
}

Exif::NumberedLens Exif::LensByNumber() const
try {
    Exiv2::ExifData entries = m_data->entries;
    const auto written = entries.findKey(Exiv2::ExifKey("Exif.Photo.LensModel"));
    if (written != entries.end()) // Exiv2 prefers it to most numbers
        entries.erase(written);
    const auto entry = Exiv2::lensName(entries);
    if (entry == entries.end())
        return {};
    const auto nameOf = [entry](const Exiv2::ExifData *others) {
        const std::string text = entry->print(others);
        const bool isName =
            !text.starts_with("Unknown") &&
            std::any_of(text.begin(), text.end(), [](unsigned char c) { return std::isalpha(c); });
        return isName ? text : std::string(); // else only the number again
    };
    // Where lenses share a number, Exiv2 guesses by the other entries. Since 0.28 it does so for
    // each of Canon's numbers, and joins the names of all that fit. Two of Canon's own are versions
    // of one lens.
    static const std::regex s_versions(R"(^(Canon[^*]+) \*OR\* Canon[^*]+$)");
    static const std::regex s_or(R"( \*OR\* )");
    const std::string joined = std::regex_replace(nameOf(&entries), s_versions, "$1");
    const std::string name = std::regex_replace(joined, s_or, " | ");
    const bool isCanon = entry->groupName() == "CanonCs";
    const bool isUnique =
        isCanon && EXIV2_TEST_VERSION(0, 28, 0) ? name == joined : !nameOf(nullptr).empty();
    // Other makers borrow Canon's numbers. Its cameras call their own lenses by name.
    const bool isBorrowed = isCanon && !LensName().empty();
    if (name.empty() || (isBorrowed && name.starts_with("Canon")))
        return {};
    return {name, !isBorrowed && isUnique};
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
