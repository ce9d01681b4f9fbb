#include "jpegfile.h"

#include "descriptor.h"
#include "imagejob.h"
#include "memory.h"
#include "parallel.h"
#include "printingcolors.h"
#include "streams.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <csetjmp>
#include <cstdlib>
#include <cstring>
#include <span>

#include <jpeglib.h>

#include <jerror.h>

namespace Juv {

namespace {

constexpr int kMaximumScans = 500; // more only come in files made to keep us busy
constexpr int kFullColourQuality = 90;
constexpr int kRowsAtOnce = 16;

/// Replaces libjpeg's own handlers, which print errors and end the process.
struct Errors : jpeg_error_mgr
{
    std::jmp_buf caller;
    ImageStatusCode code = ImageStatusCode::Ok;
    char text[JMSG_LENGTH_MAX] = {};
};

struct Monitor : jpeg_progress_mgr
{
    ImageJob *job = nullptr;
};

[[noreturn]] void leave(j_common_ptr codec, ImageStatusCode code)
{
    auto *errors = static_cast<Errors *>(codec->err);
    errors->code = code;
    errors->format_message(codec, errors->text);
    std::longjmp(errors->caller, 1);
}

void onError(j_common_ptr codec)
{
    switch (codec->err->msg_code) {
    case JERR_OUT_OF_MEMORY:
        leave(codec, ImageStatusCode::TooLarge);
    case JERR_FILE_WRITE:
        leave(codec, ImageStatusCode::CannotWrite);
    default:
        leave(codec,
              codec->is_decompressor ? ImageStatusCode::Damaged : ImageStatusCode::CannotWrite);
    }
}

/// Whether the picture is complete after the current scan.
bool isInLastScan(const jpeg_decompress_struct &codec)
{
    const std::span colors(codec.comp_info, codec.num_components);
    return codec.input_scan_number > 0 &&
           std::all_of(colors.begin(), colors.end(), [&](const jpeg_component_info &color) {
               if (!codec.progressive_mode)
                   return color.quant_table != nullptr; // known since its scan began
               const auto &missingBits = codec.coef_bits[color.component_index];
               return std::all_of(std::begin(missingBits), std::end(missingBits),
                                  [](int count) { return count == 0; });
           });
}

/// Called for warnings, too. Those that leave the rest of a picture grey are errors for us. A
/// missing end mark does no harm, nor do a few bytes before it, which only show in the last rows.
void onMessage(j_common_ptr codec, int)
{
    const int message = codec->err->msg_code;
    if (message != JWRN_JPEG_EOF && message != JWRN_HIT_MARKER)
        return;
    const auto &decoder = *reinterpret_cast<j_decompress_ptr>(codec);
    const bool isInLastRows =
        isInLastScan(decoder) && decoder.input_iMCU_row + 1 >= decoder.total_iMCU_rows;
    if (message == JWRN_JPEG_EOF ? !isInLastScan(decoder)
                                 : decoder.unread_marker == JPEG_EOI && !isInLastRows)
        leave(codec, ImageStatusCode::Damaged);
}

void onProgress(j_common_ptr codec)
{
    const auto *monitor = static_cast<Monitor *>(codec->progress);
    if (monitor->job->IsCancelled())
        leave(codec, ImageStatusCode::Cancelled);
    if (codec->is_decompressor &&
        reinterpret_cast<j_decompress_ptr>(codec)->input_scan_number > kMaximumScans)
        leave(codec, ImageStatusCode::Damaged);
    if (!codec->is_decompressor)
        return; // one strip of many
    monitor->job->SetFraction(
        (monitor->completed_passes + double(monitor->pass_counter) / monitor->pass_limit) /
        monitor->total_passes);
}

/// A codec of libjpeg whose errors become exceptions.
template <typename Codec, void (*destroy)(Codec *)>
class JpegCodec
{
public:
    explicit JpegCodec(ImageJob &job)
    {
        codec.err = jpeg_std_error(&m_errors);
        m_errors.error_exit = onError;
        m_errors.emit_message = onMessage;
        m_monitor.progress_monitor = onProgress;
        m_monitor.job = &job;
    }
    ~JpegCodec() { destroy(&codec); }
    JpegCodec(const JpegCodec &) = delete;
    JpegCodec &operator=(const JpegCodec &) = delete;

    /// Errors jump out of the work, so nothing in it may need a destructor.
    template <typename Work>
    void run(Work work)
    {
        if (setjmp(m_errors.caller) != 0) {
            throw ImageError(m_errors.code, m_errors.msg_code == JERR_FILE_WRITE
                                                ? std::strerror(errno)
                                                : m_errors.text);
        }
        work();
    }

    void watch() { codec.progress = &m_monitor; }

    Codec codec{};

private:
    Errors m_errors;
    Monitor m_monitor{};
};

using Decoder = JpegCodec<jpeg_decompress_struct, jpeg_destroy_decompress>;
using Encoder = JpegCodec<jpeg_compress_struct, jpeg_destroy_compress>;

std::vector<char> embeddedProfile(Decoder &decoder)
{
    JOCTET *bytes = nullptr;
    unsigned int length = 0;
    decoder.run([&] { jpeg_read_icc_profile(&decoder.codec, &bytes, &length); });
    const std::unique_ptr<JOCTET, decltype(&std::free)> owned(bytes, std::free);
    return {bytes, bytes + length};
}

std::vector<std::string> commentsOf(const jpeg_decompress_struct &codec)
{
    std::vector<std::string> comments;
    for (const jpeg_marker_struct *part = codec.marker_list; part; part = part->next) {
        if (part->marker == JPEG_COM)
            comments.emplace_back(part->data, part->data + part->data_length);
    }
    return comments;
}

/// Telephones append films to some pictures, each maker in its own way, and maybe behind further
/// pictures. All films begin alike: with a length below 256, and a name.
bool isFilmAhead(std::FILE *file, const ImageJob &job)
{
    constexpr uint64_t kLength = 0xffull << 32;
    constexpr uint64_t kName = 0x66747970; // "ftyp"
    uint64_t bytes = ~0ull;                // the last eight
    for (int byte; !job.IsCancelled() && (byte = getc_unlocked(file)) != EOF;) {
        bytes = bytes << 8 | uint64_t(byte);
        if ((bytes & ~kLength) == kName)
            return true;
    }
    return false;
}

/// 0 when the file doesn't say.
double pixelsPerInch(const jpeg_decompress_struct &codec)
{
    constexpr double kPerUnit[] = {0, 1, 2.54}; // none, inches, centimetres
    return codec.saw_JFIF_marker && codec.density_unit < std::size(kPerUnit)
               ? codec.X_density * kPerUnit[codec.density_unit]
               : 0;
}

bool isCmyk(const jpeg_decompress_struct &codec)
{
    return codec.jpeg_color_space == JCS_CMYK || codec.jpeg_color_space == JCS_YCCK;
}

void readRows(jpeg_decompress_struct &codec, PixelData &pixels)
{
    while (codec.output_scanline < codec.output_height) {
        JSAMPROW rows[kRowsAtOnce];
        const int count = std::min<int>(kRowsAtOnce, codec.output_height - codec.output_scanline);
        for (int i = 0; i < count; ++i)
            rows[i] = pixels.Row<uint8_t>(codec.output_scanline + i);
        jpeg_read_scanlines(&codec, rows, count);
    }
}

void readCmykRows(jpeg_decompress_struct &codec, PixelData &pixels, uint8_t *buffer,
                  const PrintingColors &colors)
{
    const int flip = codec.saw_Adobe_marker ? 255 : 0; // then the inks are stored inverted
    while (codec.output_scanline < codec.output_height) {
        uint8_t *row = pixels.Row<uint8_t>(codec.output_scanline);
        jpeg_read_scanlines(&codec, &buffer, 1);
        for (int i = 0; i < 4 * pixels.Width(); ++i)
            buffer[i] ^= flip;
        colors.ToRgb(buffer, row, pixels.Width());
    }
}

void writeRows(jpeg_compress_struct &codec, const PixelData &pixels, int first)
{
    while (codec.next_scanline < codec.image_height) {
        JSAMPROW rows[kRowsAtOnce];
        const int count = std::min<int>(kRowsAtOnce, codec.image_height - codec.next_scanline);
        for (int i = 0; i < count; ++i)
            rows[i] = const_cast<JSAMPROW>(pixels.Row<uint8_t>(first + codec.next_scanline + i));
        jpeg_write_scanlines(&codec, rows, count);
    }
}

void writeDeepRows(jpeg_compress_struct &codec, const PixelData &pixels, int first, uint8_t *buffer)
{
    while (codec.next_scanline < codec.image_height) {
        NarrowSamples(pixels.Row<uint16_t>(first + codec.next_scanline), buffer,
                      pixels.Width() * pixels.Channels());
        jpeg_write_scanlines(&codec, &buffer, 1);
    }
}

/// All that a JPEG file is made of.
struct JpegContent
{
    const PixelData &pixels;
    int quality;
    const std::vector<JpegSegment> &segments;
    const ColorSpacePtr &colorSpace;

    int blockSide() const { return quality >= kFullColourQuality ? 8 : 16; }
};

// Strips are coded on their own, as between restart markers. That gives the same picture as coding
// it in one go, however many cores take part.
int rowsOfStrip(const JpegContent &content)
{
    constexpr int kMostBlocks = 0xffff; // between two restart markers
    const int side = content.blockSide();
    const int blocksAcross = (content.pixels.Width() + side - 1) / side;
    int rows = 128;
    while (rows / side * blocksAcross > kMostBlocks)
        rows /= 2;
    return rows;
}

void writeHeader(jpeg_compress_struct &codec, const JpegContent &content)
{
    for (const JpegSegment &segment : content.segments)
        jpeg_write_marker(&codec, JPEG_APP0 + segment.marker, segment.bytes.data(),
                          segment.bytes.size());
    if (content.colorSpace) {
        const std::vector<char> &profile = content.colorSpace->IccBytes();
        jpeg_write_icc_profile(&codec, reinterpret_cast<const JOCTET *>(profile.data()),
                               profile.size());
    }
}

/// Writes a whole JPEG file that shows some rows.
void encodeStrip(std::FILE *file, const JpegContent &content, int first, int rows, ImageJob &job)
{
    const PixelData &pixels = content.pixels;
    const bool isDeep = pixels.Type() == SampleType::kUInt16;
    std::vector<uint8_t> buffer(isDeep ? size_t(pixels.Width()) * pixels.Channels() : 0);
    Encoder encoder(job);
    jpeg_compress_struct &codec = encoder.codec;
    encoder.run([&] {
        jpeg_create_compress(&codec);
        jpeg_stdio_dest(&codec, file);
        codec.image_width = pixels.Width();
        codec.image_height = rows;
        codec.input_components = pixels.Channels();
        codec.in_color_space = pixels.Layout() == SampleLayout::kBgra ? JCS_EXT_BGRX : JCS_RGB;
        jpeg_set_defaults(&codec);
        jpeg_set_quality(&codec, content.quality, TRUE);
        codec.comp_info[0].h_samp_factor = codec.comp_info[0].v_samp_factor =
            content.blockSide() / 8;
        if (rows < pixels.Height())
            codec.restart_in_rows = rowsOfStrip(content) / content.blockSide();
        codec.write_JFIF_header = content.segments.empty(); // EXIF has to come first
        encoder.watch();
        jpeg_start_compress(&codec, TRUE);
        if (first == 0)
            writeHeader(codec, content);
        if (isDeep)
            writeDeepRows(codec, pixels, first, buffer.data());
        else
            writeRows(codec, pixels, first);
        jpeg_finish_compress(&codec);
    });
}

/// Where the coded picture starts in a file of ours. Also sets the height of the frame.
size_t startOfScan(std::span<uint8_t> file, int height)
{
    constexpr uint8_t kFrame = 0xc0;
    constexpr uint8_t kScan = 0xda;
    for (size_t place = 2;;) {
        const uint8_t marker = file[place + 1];
        if (marker == kFrame) {
            file[place + 5] = uint8_t(height >> 8);
            file[place + 6] = uint8_t(height);
        }
        place += 2 + (size_t(file[place + 2]) << 8 | file[place + 3]);
        if (marker == kScan)
            return place;
    }
}

void write(std::FILE *file, std::span<const uint8_t> bytes)
{
    if (std::fwrite(bytes.data(), 1, bytes.size(), file) != bytes.size())
        FailToWrite();
}

/// Of a picture with several scans, all are kept until the last one has been read.
int64_t bytesNeeded(jpeg_decompress_struct &codec, int halvings)
{
    const int64_t pixels = int64_t(codec.image_width) * codec.image_height;
    int64_t bytes = pixels * 3 >> (2 * halvings);
    for (int i = 0; jpeg_has_multiple_scans(&codec) && i < codec.num_components; ++i) {
        const jpeg_component_info &part = codec.comp_info[i];
        bytes += int64_t(part.width_in_blocks) * part.height_in_blocks * sizeof(JBLOCK);
    }
    return bytes;
}

} // namespace

DecodedPicture DecodeJpeg(std::FILE *file, const DecodingRequest &request, ImageJob &job)
{
    Decoder decoder(job);
    jpeg_decompress_struct &codec = decoder.codec;
    decoder.run([&] {
        jpeg_create_decompress(&codec);
        codec.mem->max_memory_to_use = UsableMemory();
        jpeg_stdio_src(&codec, file);
        jpeg_save_markers(&codec, JPEG_APP0 + 2, 0xffff);
        jpeg_save_markers(&codec, JPEG_COM, 0xffff);
        jpeg_read_header(&codec, TRUE);
    });

    DecodedPicture picture;
    picture.size = {int(codec.image_width), int(codec.image_height)};
    const std::vector<char> profile = embeddedProfile(decoder);
    picture.colorSpace = ColorSpace::FromPicture(profile);
    picture.pixelsPerInch = pixelsPerInch(codec);
    picture.comments = commentsOf(codec);
    picture.hasPrintingColors = isCmyk(codec);
    const int halvings = request.Halvings(picture.size, 3);
    picture.bytesNeeded = bytesNeeded(codec, halvings);
    if (!request.pixels)
        return picture;

    const bool cmyk = picture.hasPrintingColors;
    decoder.watch();
    decoder.run([&] {
        codec.out_color_space = cmyk ? JCS_CMYK : JCS_RGB;
        codec.scale_num = 1;
        codec.scale_denom = 1u << halvings;
        jpeg_start_decompress(&codec);
    });
    const Size outputSize{int(codec.output_width), int(codec.output_height)};
    picture.pixels = AllocatePixels(SampleType::kUInt8, outputSize);
    std::vector<uint8_t> buffer(cmyk ? size_t(4) * outputSize.width : 0);
    const PrintingColors colors(profile, SampleType::kUInt8);
    decoder.run([&] {
        if (cmyk)
            readCmykRows(codec, *picture.pixels, buffer.data(), colors);
        else
            readRows(codec, *picture.pixels);
        jpeg_finish_decompress(&codec);
    });
    std::fseek(file, -long(codec.src->bytes_in_buffer), SEEK_CUR); // to the end of the picture
    picture.hasFilm = isFilmAhead(file, job);
    return picture;
}

void EncodeJpeg(std::FILE *file, const PixelData &pixels, int quality,
                const std::vector<JpegSegment> &segments, const ColorSpacePtr &colorSpace,
                ImageJob &job)
{
    const JpegContent content{pixels, quality, segments, colorSpace};
    const int height = pixels.Height();
    const int rows = rowsOfStrip(content);
    const int count = (height + rows - 1) / rows;
    std::vector<MemoryFile> strips(count);
    std::atomic<int> done = 0;
    RunInParallel(count, [&](int i) {
        encodeStrip(strips[i].Stream(), content, i * rows, std::min(rows, height - i * rows), job);
        job.SetFraction(double(++done) / count);
    });
    for (int i = 0; i < count; ++i) {
        const std::span<uint8_t> strip = strips[i].Finish();
        const size_t scan = startOfScan(strip, height);
        const size_t start = i == 0 ? 0 : scan;
        const uint8_t end = i == count - 1 ? JPEG_EOI : JPEG_RST0 + i % 8;
        strip.back() = end; // takes the place of the strip's own end mark
        write(file, strip.subspan(start));
    }
}

} // namespace Juv
