#include "tifffile.h"

#include "descriptor.h"
#include "imagejob.h"
#include "memory.h"
#include "metadatatags.h"
#include "printingcolors.h"

#include <algorithm>
#include <cstdarg>
#include <span>
#include <vector>

#include <tiffio.h>
#include <unistd.h>

namespace Juv {

namespace {

constexpr int kMaximumDirectories = 64;
constexpr uint32_t kParts = FILETYPE_REDUCEDIMAGE | FILETYPE_MASK; // of another picture
constexpr int kLinearRaw = 34892; // a photometric interpretation that only DNG has
constexpr int kRowsPerStrip = 64;
constexpr int64_t kBandBytes = 256 << 20;   // of pixels that libtiff converts at once
constexpr const char *kReadUnmapped = "rm"; // a mapped file that shrinks would crash us
constexpr const char *kLayerBlocks[] = {"8BIMLayr", "8BIMLr16", "8BIMLr32",
                                        "MIB8ryaL", "MIB861rL", "MIB823rL"};

/// An open TIFF file that stores its error texts instead of printing them.
class TiffFile
{
public:
    TiffFile(const std::string &path, const char *mode)
    {
        const std::unique_ptr<TIFFOpenOptions, decltype(&TIFFOpenOptionsFree)> options(
            TIFFOpenOptionsAlloc(), TIFFOpenOptionsFree);
        TIFFOpenOptionsSetMaxSingleMemAlloc(options.get(), UsableMemory());
        TIFFOpenOptionsSetErrorHandlerExtR(options.get(), keepError, &m_error);
        TIFFOpenOptionsSetWarningHandlerExtR(options.get(), ignoreWarning, nullptr);
        m_tiff.reset(TIFFOpenExt(path.c_str(), mode, options.get()));
    }

    operator TIFF *() const { return m_tiff.get(); }
    const std::string &error() const { return m_error; }
    void forgetError() { m_error.clear(); }
    /// Writes what is left to write.
    void close() { m_tiff.reset(); }

    template <typename T>
    T field(uint32_t tag, T absent = {}) const
    {
        T value = absent;
        return TIFFGetFieldDefaulted(m_tiff.get(), tag, &value) ? value : absent;
    }
    /// Of a strip or tile, without compression.
    int64_t blockBytes() const
    {
        return TIFFIsTiled(m_tiff.get()) ? TIFFTileSize(m_tiff.get()) : TIFFStripSize(m_tiff.get());
    }

private:
    static int keepError(TIFF *, void *text, const char *, const char *format, std::va_list values)
    {
        char line[256];
        std::vsnprintf(line, sizeof(line), format, values);
        *static_cast<std::string *>(text) = line;
        return 1;
    }
    static int ignoreWarning(TIFF *, void *, const char *, const char *, std::va_list) { return 1; }

    std::string m_error;
    std::unique_ptr<TIFF, decltype(&TIFFClose)> m_tiff{nullptr, TIFFClose};
};

/// How the samples of a picture lie in the file.
struct Layout
{
    explicit Layout(const TiffFile &tiff)
        : size{tiff.field<int>(TIFFTAG_IMAGEWIDTH), tiff.field<int>(TIFFTAG_IMAGELENGTH)},
          bits(tiff.field<uint16_t>(TIFFTAG_BITSPERSAMPLE)),
          samples(tiff.field<uint16_t>(TIFFTAG_SAMPLESPERPIXEL)),
          colours(tiff.field<uint16_t>(TIFFTAG_PHOTOMETRIC, PHOTOMETRIC_MINISBLACK)),
          isSeparate(tiff.field<uint16_t>(TIFFTAG_PLANARCONFIG) == PLANARCONFIG_SEPARATE),
          isWhole(tiff.field<uint16_t>(TIFFTAG_SAMPLEFORMAT) == SAMPLEFORMAT_UINT),
          isCmyk(tiff.field<uint16_t>(TIFFTAG_INKSET) == INKSET_CMYK)
    {
    }

    bool isGrey() const
    {
        return colours == PHOTOMETRIC_MINISBLACK || colours == PHOTOMETRIC_MINISWHITE;
    }
    bool isPrinting() const
    {
        const int mostSamples = isCmyk ? 4 + 7 : 4; // Little CMS leaves out up to seven others
        return colours == PHOTOMETRIC_SEPARATED && samples >= 4 && samples <= mostSamples &&
               !isSeparate;
    }
    /// Mostly transparency.
    bool hasExtraSamples() const
    {
        const bool isSingle = isGrey() || colours == PHOTOMETRIC_PALETTE;
        return samples > (isSingle ? 1 : colours == PHOTOMETRIC_SEPARATED ? 4 : 3);
    }
    /// Whether we can read the samples ourselves; else libtiff has to convert them to 8 bits.
    bool isPlain() const
    {
        return (bits == 8 || bits == 16) && isWhole &&
               (isGrey() || isPrinting() || (colours == PHOTOMETRIC_RGB && samples >= 3));
    }
    /// The memory that it takes to read the picture, in blocks of so many bytes.
    int64_t bytesNeeded(int64_t blockBytes) const
    {
        constexpr double kBeyondAll = 1e18; // files can claim any size
        const double pixels = double(size.width) * size.height;
        if (isPlain())
            return std::min(pixels * 3 * bits / 8 + blockBytes, kBeyondAll);
        const double band = std::min(pixels * sizeof(uint32_t), double(kBandBytes));
        const double blocks = 1 + (isSeparate ? 4 : 1); // as stored, and each colour decoded
        return std::min(pixels * 3 + band + blocks * blockBytes, kBeyondAll);
    }
    int planes() const { return isSeparate && !isGrey() ? 3 : 1; }

    Size size;
    int bits;
    int samples;
    int colours;
    bool isSeparate;
    bool isWhole;
    bool isCmyk;
};

[[noreturn]] void fail(const TiffFile &tiff)
{
    throw ImageError(ImageStatusCode::Damaged, tiff.error());
}

bool isSensorData(const TiffFile &tiff)
{
    const char *version = nullptr;
    const int colours = tiff.field<uint16_t>(TIFFTAG_PHOTOMETRIC);
    return colours == PHOTOMETRIC_CFA || colours == kLinearRaw ||
           TIFFGetField(tiff, TIFFTAG_DNGVERSION, &version);
}

/// Some cameras keep the picture in a directory below that of its preview. Smaller previews and
/// masks may lie there, too. Returns its place in the file, or 0.
uint64_t pictureBelow(const TiffFile &tiff)
{
    const auto pixels = [&tiff] {
        return uint64_t(tiff.field<uint32_t>(TIFFTAG_IMAGEWIDTH)) *
               tiff.field<uint32_t>(TIFFTAG_IMAGELENGTH);
    };
    uint16_t count = 0;
    const uint64_t *first = nullptr;
    if (!TIFFGetField(tiff, TIFFTAG_SUBIFD, &count, &first))
        return 0;
    const std::vector<uint64_t> places( // going to one frees them
        first, first + std::min<int>(count, kMaximumDirectories));
    uint64_t picture = 0;
    uint64_t most = pixels();
    for (const uint64_t place : places) {
        if (!TIFFSetSubDirectory(tiff, place) || pixels() <= most ||
            tiff.field<uint32_t>(TIFFTAG_SUBFILETYPE) & kParts)
            continue;
        picture = place;
        most = pixels();
    }
    return picture;
}

/// Goes to the first directory that isn't a preview of another, or to the very first if all are.
/// Returns whether the picture lies below its preview.
bool findWholePicture(const TiffFile &tiff)
{
    for (int i = 0; i < kMaximumDirectories; ++i) {
        if (!(tiff.field<uint32_t>(TIFFTAG_SUBFILETYPE) & FILETYPE_REDUCEDIMAGE))
            return false;
        if (!TIFFReadDirectory(tiff))
            break;
    }
    TIFFSetDirectory(tiff, 0);
    const uint64_t below = pictureBelow(tiff);
    if (below > 0 && TIFFSetSubDirectory(tiff, below))
        return true;
    TIFFSetDirectory(tiff, 0);
    return false;
}

/// Puts samples of the file in their places among those of the picture.
template <typename T>
void placeSamples(const T *from, const Layout &layout, int plane, T *to, int width)
{
    const int step = layout.isSeparate ? 1 : layout.samples;
    const T flip = layout.colours == PHOTOMETRIC_MINISWHITE ? ~T(0) : T(0);
    for (int x = 0; x < width; ++x, from += step, to += 3) {
        if (layout.isGrey())
            to[0] = to[1] = to[2] = from[0] ^ flip;
        else if (layout.isSeparate)
            to[plane] = from[0];
        else
            std::copy_n(from, 3, to);
    }
}

/// Reads the strips or tiles of one picture.
class BlockReader
{
public:
    BlockReader(const TiffFile &tiff, const Layout &layout, const std::vector<char> &profile,
                PixelData &pixels)
        : m_tiff(tiff),
          m_layout(layout),
          m_printingColors(profile, pixels.Type(), layout.isPrinting() ? layout.samples - 4 : 0),
          m_pixels(pixels),
          m_isTiled(TIFFIsTiled(tiff)),
          m_blockSize(layout.size)
    {
        if (m_isTiled) {
            m_blockSize = {tiff.field<int>(TIFFTAG_TILEWIDTH), tiff.field<int>(TIFFTAG_TILELENGTH)};
        } else {
            const uint32_t rows = tiff.field<uint32_t>(TIFFTAG_ROWSPERSTRIP);
            m_blockSize.height = std::min<uint32_t>(rows, layout.size.height);
        }
        m_bytes = tiff.blockBytes();
        if (m_blockSize.IsEmpty() || m_bytes <= 0)
            fail(tiff);
        m_buffer.reset(new uint8_t[m_bytes]);
    }

    void readAll(ImageJob &job)
    {
        const Size size = m_layout.size;
        for (int plane = 0; plane < m_layout.planes(); ++plane) {
            for (int64_t y = 0; y < size.height; y += m_blockSize.height) {
                job.Advance((plane + double(y) / size.height) / m_layout.planes());
                for (int64_t x = 0; x < size.width; x += m_blockSize.width)
                    readBlock(x, y, plane);
            }
        }
    }

private:
    void readBlock(int x, int y, int plane)
    {
        const int width = std::min(m_blockSize.width, m_layout.size.width - x);
        const int height = std::min(m_blockSize.height, m_layout.size.height - y);
        const int64_t bytesPerLine = m_bytes / m_blockSize.height;
        const int64_t needed = bytesPerLine * (m_isTiled ? m_blockSize.height : height);
        const int64_t got =
            m_isTiled ? TIFFReadEncodedTile(m_tiff, TIFFComputeTile(m_tiff, x, y, 0, plane),
                                            m_buffer.get(), needed)
                      : TIFFReadEncodedStrip(m_tiff, TIFFComputeStrip(m_tiff, y, plane),
                                             m_buffer.get(), needed);
        if (got < needed)
            fail(m_tiff);
        for (int row = 0; row < height; ++row) {
            const uint8_t *samples = m_buffer.get() + row * bytesPerLine;
            if (m_layout.bits == 8)
                placeRow(samples, plane, m_pixels.Row<uint8_t>(y + row) + 3 * x, width);
            else
                placeRow(reinterpret_cast<const uint16_t *>(samples), plane,
                         m_pixels.Row<uint16_t>(y + row) + 3 * x, width);
        }
    }

    template <typename T>
    void placeRow(const T *from, int plane, T *to, int width) const
    {
        if (m_layout.isPrinting())
            m_printingColors.ToRgb(from, to, width);
        else
            placeSamples(from, m_layout, plane, to, width);
    }

    const TiffFile &m_tiff;
    const Layout &m_layout;
    const PrintingColors m_printingColors;
    PixelData &m_pixels;
    bool m_isTiled;
    Size m_blockSize;
    int64_t m_bytes = 0;
    std::unique_ptr<uint8_t[]> m_buffer;
};

/// libtiff converts Lab to sRGB without adapting the white point: with the usual one of Lab, grey
/// would turn yellow. The file itself isn't changed.
void giveLabTheWhiteOfSrgb(const TiffFile &tiff)
{
    constexpr float kD65[] = {0.3127f, 0.3290f};
    if (tiff.field<uint16_t>(TIFFTAG_PHOTOMETRIC) == PHOTOMETRIC_CIELAB)
        TIFFSetField(tiff, TIFFTAG_WHITEPOINT, kD65);
}

/// Has libtiff convert a picture to 8 bits, in bands: all at once would take more memory than the
/// picture itself.
class ConvertedBands
{
public:
    explicit ConvertedBands(const TiffFile &tiff) : m_tiff(tiff)
    {
        giveLabTheWhiteOfSrgb(tiff);
        char reason[1024] = {};
        constexpr int kStopAtErrors = 1;
        if (!TIFFRGBAImageOK(tiff, reason) ||
            !TIFFRGBAImageBegin(&m_picture, tiff, kStopAtErrors, reason))
            throw ImageError(ImageStatusCode::UnknownFormat, reason);
        m_end.reset(&m_picture);
        m_picture.req_orientation = m_picture.orientation; // as stored

        // One strip or row of tiles. A larger one is decoded anew for each band.
        constexpr uint32_t kRowsTogether = 4; // may share their colours
        const bool isTiled = TIFFIsTiled(tiff);
        const uint32_t blockRows =
            tiff.field<uint32_t>(isTiled ? TIFFTAG_TILELENGTH : TIFFTAG_ROWSPERSTRIP);
        const uint32_t mostRows = kBandBytes / sizeof(uint32_t) / m_picture.width;
        m_rows = std::min(
            {m_picture.height, blockRows, std::max(mostRows / kRowsTogether, 1u) * kRowsTogether});
        if (m_rows == 0)
            fail(tiff);
        m_pixels.resize(size_t(m_picture.width) * m_rows);

        // libtiff's own buffer is larger than some tiles, which it then takes for damaged.
        if (isTiled && tiff.field<uint16_t>(TIFFTAG_COMPRESSION) == COMPRESSION_NONE) {
            m_tile.resize(tiff.blockBytes());
            TIFFReadBufferSetup(tiff, m_tile.data(), m_tile.size());
        }
    }

    /// Empty at the end.
    std::span<const uint32_t> next()
    {
        const uint32_t rows = std::min(m_rows, m_picture.height - m_picture.row_offset);
        if (rows > 0 && !TIFFRGBAImageGet(&m_picture, m_pixels.data(), m_picture.width, rows))
            fail(m_tiff);
        m_picture.row_offset += rows;
        return {m_pixels.data(), size_t(m_picture.width) * rows};
    }

private:
    const TiffFile &m_tiff;
    TIFFRGBAImage m_picture;
    std::unique_ptr<TIFFRGBAImage, decltype(&TIFFRGBAImageEnd)> m_end{nullptr, TIFFRGBAImageEnd};
    uint32_t m_rows = 0;
    std::vector<uint32_t> m_pixels;
    std::vector<char> m_tile;
};

/// Palettes, Lab and the like.
std::shared_ptr<PixelData> readConverted(const TiffFile &tiff, Size size, ImageJob &job)
{
    ConvertedBands bands(tiff);
    const auto pixels = AllocatePixels(SampleType::kUInt8, size);
    uint8_t *const start = pixels->Row<uint8_t>(0);
    uint8_t *to = start;
    for (auto band = bands.next(); !band.empty(); band = bands.next()) {
        for (const uint32_t pixel : band) {
            *to++ = TIFFGetR(pixel);
            *to++ = TIFFGetG(pixel);
            *to++ = TIFFGetB(pixel);
        }
        job.Advance(double(to - start) / (3.0 * size.width * size.height));
    }
    return pixels;
}

/// Those of an image editor, in blocks whose names are reversed in little-endian files.
bool hasLayers(TIFF *tiff)
{
    constexpr uint32_t kEditorBlocks = 0x935c;
    uint32_t length = 0;
    const char *bytes = nullptr;
    if (!TIFFGetField(tiff, kEditorBlocks, &length, &bytes))
        return false;
    const std::string_view blocks(bytes, length);
    return std::ranges::any_of(kLayerBlocks, [&](const char *name) {
        return blocks.find(name) != std::string_view::npos;
    });
}

/// What the present directory says of its pixels.
struct Description
{
    explicit Description(TIFF *tiff)
    {
        uint32_t length = 0;
        const char *bytes = nullptr;
        if (TIFFGetField(tiff, TIFFTAG_ICCPROFILE, &length, &bytes))
            profile.assign(bytes, bytes + length);
        TIFFGetField(tiff, TIFFTAG_ORIENTATION, &orientation);
    }

    std::vector<char> profile;
    uint16_t orientation = 0;
};

/// Goes to the whole picture. Cameras describe one below its preview together with that.
Description describeWholePicture(const TiffFile &tiff)
{
    const Description first(tiff);
    const bool isBelow = findWholePicture(tiff);
    Description description(tiff);
    if (isBelow && description.profile.empty())
        description.profile = first.profile;
    if (isBelow && first.orientation > 0)
        description.orientation = first.orientation;
    return description;
}

/// One line as RGB in the type that is written.
template <typename From, typename To>
void takeRow(const PixelData &pixels, int y, To *to)
{
    const From *from = pixels.Row<From>(y);
    const int step = pixels.Channels();
    const int red = pixels.Layout() == SampleLayout::kBgra ? 2 : 0;
    for (int x = 0; x < pixels.Width(); ++x, from += step, to += 3) {
        const From rgb[] = {from[red], from[1], from[2 - red]};
        if constexpr (sizeof(From) > sizeof(To))
            NarrowSamples(rgb, to, 3);
        else
            std::copy_n(rgb, 3, to);
    }
}

void takeRow(const PixelData &pixels, int y, bool isDeep, uint8_t *to)
{
    if (isDeep)
        takeRow<uint16_t>(pixels, y, reinterpret_cast<uint16_t *>(to));
    else if (pixels.Type() == SampleType::kUInt16)
        takeRow<uint16_t>(pixels, y, to);
    else
        takeRow<uint8_t>(pixels, y, to);
}

/// A TIFF file that is being written. All errors throw.
class TiffOutput
{
public:
    TiffOutput(const std::string &path, const char *mode) : m_tiff(path, mode)
    {
        if (m_tiff)
            m_tiff.forgetError(); // it leaves out tags that it doesn't understand
        check(m_tiff);
    }

    void setUp(bool isDeep, bool isCompressed, const ColorSpacePtr &colorSpace,
               const Exiv2::ExifData &exif)
    {
        set(TIFFTAG_BITSPERSAMPLE, isDeep ? 16 : 8);
        set(TIFFTAG_SAMPLESPERPIXEL, 3);
        set(TIFFTAG_PHOTOMETRIC, PHOTOMETRIC_RGB);
        set(TIFFTAG_PLANARCONFIG, PLANARCONFIG_CONTIG);
        set(TIFFTAG_ORIENTATION, ORIENTATION_TOPLEFT);
        if (isCompressed) {
            set(TIFFTAG_COMPRESSION, COMPRESSION_ADOBE_DEFLATE);
            set(TIFFTAG_PREDICTOR, PREDICTOR_HORIZONTAL);
        }
        setResolution(exif);
        const std::vector<char> &profile = colorSpace->IccBytes();
        set(TIFFTAG_ICCPROFILE, uint32_t(profile.size()), profile.data());
    }

    void setSize(Size size)
    {
        set(TIFFTAG_IMAGEWIDTH, size.width);
        set(TIFFTAG_IMAGELENGTH, size.height);
        set(TIFFTAG_ROWSPERSTRIP, kRowsPerStrip);
    }

    void writeStrip(int index, uint8_t *samples, size_t bytes)
    {
        check(TIFFWriteEncodedStrip(m_tiff, index, samples, bytes) >= 0);
    }

    /// Exiv2 writes no XMP that it doesn't understand.
    void setXmp(const std::string &packet)
    {
        set(TIFFTAG_XMLPACKET, uint32_t(packet.size()), packet.data());
    }
    void close()
    {
        check(TIFFFlush(m_tiff));
        // Some shares report only when a file is closed that they are full, which libtiff ignores.
        Descriptor(dup(TIFFFileno(m_tiff))).Close();
        m_tiff.close();
        check(true);
    }

private:
    /// For print. Exiv2 leaves it to those who write the pixels.
    void setResolution(const Exiv2::ExifData &exif)
    {
        for (const auto &[tag, key] : {std::pair(TIFFTAG_XRESOLUTION, "Exif.Image.XResolution"),
                                       {TIFFTAG_YRESOLUTION, "Exif.Image.YResolution"}}) {
            if (const auto value = ValueOf(exif, key))
                set(tag, NumberOf(*value));
        }
        if (const auto unit = ValueOf(exif, "Exif.Image.ResolutionUnit"))
            set(TIFFTAG_RESOLUTIONUNIT, int(NumberOf(*unit)));
    }

    template <typename... Values>
    void set(uint32_t tag, Values... values)
    {
        check(TIFFSetField(m_tiff, tag, values...));
    }

    void check(bool isGood) const
    {
        if (!isGood || !m_tiff.error().empty())
            throw ImageError(ImageStatusCode::CannotWrite, m_tiff.error());
    }

    TiffFile m_tiff;
};

void addTags(const std::string &path, const MetadataTags &tags)
{
    const auto file = OpenWithExiv2(path);
    file->readMetadata();
    // By number: some tags of makers share their names.
    const auto isSame = [](const Exiv2::Exifdatum &a, const Exiv2::Exifdatum &b) {
        return a.tag() == b.tag() && a.groupName() == b.groupName();
    };
    Exiv2::ExifData all = tags.exif;
    for (const Exiv2::Exifdatum &entry : file->exifData()) {
        if (std::none_of(tags.exif.begin(), tags.exif.end(),
                         [&](const auto &other) { return isSame(entry, other); }))
            all.add(entry);
    }
    file->setExifData(all);
    file->setIptcData(tags.iptc);
    file->setXmpData(tags.xmp);
    file->writeMetadata();
}

} // namespace

DecodedPicture DecodeTiff(const std::string &path, const DecodingRequest &request, ImageJob &job)
{
    const TiffFile tiff(path, kReadUnmapped);
    if (!tiff)
        fail(tiff);
    if (isSensorData(tiff))
        throw ImageError(ImageStatusCode::UnknownFormat);
    const auto [profile, orientation] = describeWholePicture(tiff);

    const Layout layout(tiff);
    if (layout.size.IsEmpty())
        fail(tiff);
    DecodedPicture picture;
    picture.size = layout.size;
    picture.bytesNeeded = layout.bytesNeeded(tiff.blockBytes());
    picture.colorSpace = ColorSpace::FromPicture(profile);
    picture.hasPrintingColors = layout.colours == PHOTOMETRIC_SEPARATED;
    picture.orientation = orientation; // Exiv2 can't read files above 4 GB
    if (!request.pixels)
        return picture;
    if (picture.bytesNeeded > UsableMemory())
        throw ImageError(ImageStatusCode::TooLarge);
    if (!layout.isPlain()) {
        picture.pixels = readConverted(tiff, layout.size, job);
        return picture;
    }
    const SampleType type = layout.bits == 8 ? SampleType::kUInt8 : SampleType::kUInt16;
    picture.pixels = AllocatePixels(type, layout.size);
    BlockReader(tiff, layout, profile, *picture.pixels).readAll(job);
    return picture;
}

bool IsRawTiff(const std::string &path)
{
    const TiffFile tiff(path, kReadUnmapped);
    if (!tiff)
        return false;
    if (isSensorData(tiff))
        return true;
    findWholePicture(tiff);
    return isSensorData(tiff);
}

bool HasOtherPictures(const std::string &path)
{
    const TiffFile tiff(path, kReadUnmapped);
    if (!tiff)
        return false;
    int pages = 0;
    for (int i = 0; i < kMaximumDirectories && pages < 2; ++i) {
        pages += (tiff.field<uint32_t>(TIFFTAG_SUBFILETYPE) & kParts) == 0;
        if (hasLayers(tiff))
            return true;
        if (!TIFFReadDirectory(tiff))
            break;
    }
    return pages > 1;
}

bool HasTransparentPixels(const std::string &path)
{
    const TiffFile tiff(path, kReadUnmapped);
    if (!tiff)
        return false;
    findWholePicture(tiff);
    const Layout layout(tiff);
    if (layout.size.IsEmpty() || !layout.hasExtraSamples())
        return false;
    const bool isAlphaLeftOut = // by libtiff
        (layout.isGrey() && layout.bits > 8) || layout.colours == PHOTOMETRIC_PALETTE;
    if (isAlphaLeftOut || tiff.blockBytes() > kBandBytes)
        return true;
    try {
        ConvertedBands bands(tiff);
        for (auto band = bands.next(); !band.empty(); band = bands.next()) {
            if (std::ranges::any_of(band, [](uint32_t pixel) { return TIFFGetA(pixel) < 255; }))
                return true;
        }
        return false;
    } catch (const ImageError &) {
        return true;
    }
}

void EncodeTiff(const std::string &path, const PixelData &pixels, const TiffOptions &options,
                const ColorSpacePtr &colorSpace, const MetadataTags &tags, ImageJob &job)
{
    // Exiv2 rebuilds a file around its tags. So they are written with a single pixel, and the
    // others follow.
    const bool isDeep = pixels.Type() == SampleType::kUInt16 && !options.only8Bits;
    TiffOutput start(path, "w");
    start.setUp(isDeep, options.compressed, colorSpace, tags.exif);
    start.setSize({1, 1});
    uint8_t pixel[6] = {};
    start.writeStrip(0, pixel, isDeep ? 6 : 3);
    start.close();
    addTags(path, tags);

    TiffOutput output(path, "r+m");
    output.setSize({pixels.Width(), pixels.Height()});
    if (tags.xmp.usePacket())
        output.setXmp(tags.xmp.xmpPacket());
    const size_t bytesPerLine = size_t(pixels.Width()) * 3 * (isDeep ? 2 : 1);
    std::vector<uint8_t> strip(bytesPerLine * kRowsPerStrip);
    for (int y = 0; y < pixels.Height(); y += kRowsPerStrip) {
        job.Advance(double(y) / pixels.Height());
        const int rows = std::min(kRowsPerStrip, pixels.Height() - y);
        for (int row = 0; row < rows; ++row)
            takeRow(pixels, y + row, isDeep, strip.data() + row * bytesPerLine);
        output.writeStrip(y / kRowsPerStrip, strip.data(), rows * bytesPerLine);
    }
    output.close();
}

} // namespace Juv
