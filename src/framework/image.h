#pragma once

#include "colorspace.h"
#include "filestamp.h"
#include "geometry.h"
#include "metadata.h"
#include "pixeldata.h"
#include "progress.h"
#include "status.h"
#include "value.h"

#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Juv {

class Image;
using ImagePtr = std::shared_ptr<const Image>;

/// With true, an XMP file beside the picture is read too.
inline constexpr const char *kImageLoadOptionXMPSidecar = "XMPSidecar";
/// For thumbnails: the pixels may be fewer, if the longer side has at least this many. The decoders
/// reduce far faster than they read the whole.
inline constexpr const char *kImageLoadOptionLongerSide = "LongerSide";

inline constexpr const char *kImageSaveOptionEXIFData = "EXIFData";                   // bool
inline constexpr const char *kImageSaveOptionJPEGQuality = "JPEGQuality";             // int 1..100
inline constexpr const char *kImageSaveOptionTIFFForce8bits = "TIFFForce8bits";       // bool
inline constexpr const char *kImageSaveOptionTIFFCompression = "TIFFCompression";     // bool
inline constexpr const char *kImageSaveOptionCustomSoftwareTag = "CustomSoftwareTag"; // text

/// A picture as it is stored: never turned, whatever its orientation says.
///
/// Never changes after loading, so that any number of threads may read it.
class Image
{
public:
    Image(std::shared_ptr<const PixelData> pixels, MetadataPtr metadata, ColorSpacePtr colorSpace,
          Size size, bool hasFilm = false);

    /// The size of the loaded pixels; without any, and in the metadata, that of the whole picture.
    Juv::Size Size() const { return m_size; }
    /// Never null.
    MetadataPtr GetMetadata() const { return m_metadata; }
    /// Never null; sRGB when the picture names none.
    ColorSpacePtr GetColorSpace() const { return m_colorSpace; }
    Juv::SampleType SampleType() const;
    /// Whether a film followed the pixels in the file. Saving over that loses it.
    bool HasFilm() const { return m_hasFilm; }

    /// The pixels at 1/2^level of the loaded size; null for an image without pixels.
    /// Reduced levels are made once, when first asked for, and shared.
    std::shared_ptr<const PixelData> Pixels(int level = 0) const;

    /// Writes a JPEG or a TIFF, by the suffix of the path. Failures are like those of
    /// `SavePixelDataWithExifDeduceFormat`.
    bool SaveDeduceFormat(const std::string &path, const Dictionary &options,
                          const MetadataPtr &metadata, ImageStatus *status,
                          Progress *progress = nullptr) const;

private:
    const MetadataPtr m_metadata;
    const ColorSpacePtr m_colorSpace;
    const Juv::Size m_size;
    const bool m_hasFilm;

    mutable std::mutex m_mutex;
    /// Guarded by the mutex. The first never changes.
    mutable std::vector<std::shared_ptr<const PixelData>> m_levels;
};

/// Size and metadata only, in a few milliseconds.
ImagePtr LoadInfoImage(const std::string &path, const Dictionary &options, ImageStatus *status,
                       Progress *progress = nullptr);
/// The preview embedded in the file; never decodes the whole picture.
ImagePtr LoadSmallImage(const std::string &path, ImageStatus *status, Progress *progress = nullptr);
ImagePtr LoadFullImage(const std::string &path, const Dictionary &options, ImageStatus *status,
                       Progress *progress = nullptr);

/// About how much memory `LoadFullImage` takes for the picture, when so many pixels are enough on
/// its longer side. 0 when it can't be read.
int64_t MemoryToLoad(const std::string &path, int longerSide);

/// A picture from pixels in memory, which it shares. Null when the pixels can't be used.
ImagePtr CreateImageFromPixelData(std::shared_ptr<const PixelData> pixels,
                                  ColorSpacePtr colorSpace = {}, MetadataPtr metadata = {});

/// Writes pixels in the format that the path's suffix names. The old file stays intact on failure,
/// unless it can only be overwritten: then a safety copy of the new one is left. The stamp
/// identifies the new file, even if others write to it right after.
bool SavePixelDataWithExifDeduceFormat(const PixelData &pixels, const MetadataPtr &metadata,
                                       const std::string &path, const Dictionary &options,
                                       ImageStatus *status, Progress *progress = nullptr,
                                       const ColorSpacePtr &colorSpace = {},
                                       FileStamp *written = nullptr);

struct UnifiedCameraIdentifier
{
    std::string maker;
    std::string model;
};

/// 0 is supported, 11 a raw file of an unknown camera.
using ImageFormatStatus = int;

struct ImageSupport
{
    ImageFormatStatus status = 0;
    std::optional<UnifiedCameraIdentifier> camera;
};

ImageSupport IsImageSupportedWithCamera(const std::string &path, const std::set<int> &loadingTypes);

/// The scale at which the picture renders at full resolution.
unsigned int FullScaleForImage(const Image &image);

} // namespace Juv
