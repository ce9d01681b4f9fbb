#pragma once

#include "geometry.h"
#include "status.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace Juv {

/// In millimetres, of 24 by 36 mm film, to which focal lengths are compared.
inline constexpr double kFilmDiagonal = 43.27;

class Metadata;
using MetadataPtr = std::shared_ptr<const Metadata>;

/// What `Exif` and `Metadata` return for a tag, if it is of this type.
template <typename T, typename Item>
std::optional<T> TagAs(const std::optional<Item> &item)
{
    const T *const value = item ? std::get_if<T>(&*item) : nullptr;
    return value ? std::optional(*value) : std::nullopt;
}

/// The EXIF entries of a picture, by the names that the Exif standard and Exiv2 give them.
class Exif
{
public:
    using Item = std::variant<int, double, std::string>;

    static constexpr const char *kMetaDataOrientationKey = "Exif.Image.Orientation";
    static constexpr const char *kMetaDataExposureProgramKey = "Exif.Photo.ExposureProgram";
    static constexpr const char *kMetaDataExifSceneCaptureTypeKey = "Exif.Photo.SceneCaptureType";

    Exif();
    Exif(const Exif &other);
    Exif &operator=(const Exif &other);
    ~Exif();

    std::optional<Item> GetValue(std::string_view key) const;
    void SetValue(std::string_view key, const Item &value);
    /// As the camera writes it; empty when it doesn't.
    std::string LensName() const;

    struct NumberedLens
    {
        std::string name;      ///< several have "|" between them; empty when unknown
        bool isUnique = false; ///< else other lenses may have the same number
    };
    /// The lens that the number in the maker's notes stands for.
    NumberedLens LensByNumber() const;

private:
    friend struct MetadataAccess;
    struct Data;
    std::unique_ptr<Data> m_data;
};

/// What a picture's file says about it: capture, camera, size, orientation. Never changes.
///
/// Orientation names mean "turn clockwise first, then flip".
class Metadata
{
public:
    /// The numbers that callers use for tags.
    enum class TagId {
        kIsoSpeed = 5,
        kAperture = 6,     ///< f-number
        kExposureTime = 7, ///< seconds
        kDateTime = 11,
        kMaker = 14,
        kModel = 15,
        kSoftware = 17,
        kOrientation = 61,
        kTagRatio = 66,
    };

    struct TimeZoneOffset
    {
        int sign = 0; ///< 0 east of Greenwich, 1 west
        int hours = 0;
        int minutes = 0;
        bool present = false;
    };

    struct DateTime
    {
        int year = 0;
        int month = 0;
        int day = 0;
        int hour = 0;
        int minute = 0;
        int second = 0;
        int millisecond = 0;
        TimeZoneOffset timeZoneOffset;
    };

    using Item = std::variant<int, double, std::string, DateTime>;
    using TagUpdates = std::map<TagId, std::string>;

    Metadata();
    ~Metadata();
    Metadata(const Metadata &) = delete;
    Metadata &operator=(const Metadata &) = delete;

    /// Reads the file's metadata and an XMP file beside it; null on failure.
    static MetadataPtr LoadMetadata(const std::string &path, ExifStatus *status = nullptr);
    static MetadataPtr CreateMetadata_Legacy(const Exif &exif);
    /// A copy with some tags changed; null when a value isn't understood.
    MetadataPtr CreateUpdatedMetadata(const TagUpdates &updates) const;

    /// Null when the picture has none.
    std::shared_ptr<const Exif> GetExifRepresentation() const;
    std::optional<Item> GetTagItem(TagId tag) const;
    std::optional<Item> GetTagItem(int tag) const { return GetTagItem(static_cast<TagId>(tag)); }
    /// The name of the orientation, for example "90CW"; none when the picture doesn't say.
    std::optional<std::string> GetOutputOrientation() const;
    /// Of the stored picture, unrotated; 0 by 0 when unknown.
    Size GetRGBImageSize() const;

    /// 2 for camera raw, 4 for JPEG and TIFF from a camera, 0 for all else.
    int ImageKind() const;
    bool IsBodyCalibrated() const { return false; }
    /// Whether the picture comes straight from a camera.
    bool IsOriginalFromCamera() const;
    /// Whether `FocalLength35mm` can be trusted.
    bool IsFieldOfViewWellEstimated() const;
    /// The focal length that gives this field of view on 24 by 36 mm film.
    std::optional<double> FocalLength35mm() const;
    /// That of the lens itself, in millimetres.
    std::optional<double> FocalLength() const;

private:
    friend struct MetadataAccess; // the framework's own loaders and writers
    struct Data;
    std::unique_ptr<Data> m_data;
};

namespace XmpHelpers {
/// Fills EXIF from an XMP packet, as hosts hand it over beside bare pixels.
bool CreateFakeExifFromBuffer(const char *xmp, size_t xmpLength, const char *icc, size_t iccLength,
                              int width, int height, Exif &exif);
} // namespace XmpHelpers

} // namespace Juv
