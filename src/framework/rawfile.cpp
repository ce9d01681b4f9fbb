#include "rawfile.h"

#include "imagejob.h"

#include <libraw/libraw.h>

#include <cmath>

namespace Juv {

namespace {

/// Stages are counted in bits; the last one that matters is the conversion to RGB.
constexpr double kLastStage = 19;

int onProgress(void *job, LibRaw_progress stage, int, int)
{
    auto *running = static_cast<ImageJob *>(job);
    running->SetFraction(std::min(std::log2(double(stage)) / kLastStage, 1.0));
    return running->IsCancelled();
}

/// Without it, LibRaw prints a message, and leaves the rest of the picture black.
void onDataError(void *isDamaged, const char *, int)
{
    *static_cast<bool *>(isDamaged) = true;
}

/// Stops decoders that were cancelled, or that keep reading past the end of a truncated file.
class RawStream : public LibRaw_bigfile_datastream
{
public:
    RawStream(const std::string &path, const ImageJob &job)
        : LibRaw_bigfile_datastream(path.c_str()), m_job(job)
    {
    }

    int read(void *buffer, size_t size, size_t count) override
    {
        const int done = LibRaw_bigfile_datastream::read(buffer, size, count);
        watch(size_t(done) == count);
        return done;
    }
    int get_char() override
    {
        const int character = LibRaw_bigfile_datastream::get_char();
        watch(character != EOF);
        return character;
    }

private:
    void watch(bool isInside)
    {
        constexpr int kToleratedBehindTheEnd = 100'000; // good files stay far below
        if (!isInside && ++m_behindTheEnd > kToleratedBehindTheEnd)
            throw LIBRAW_EXCEPTION_IO_EOF;
        if (m_job.IsCancelled())
            throw LIBRAW_EXCEPTION_CANCELLED_BY_CALLBACK;
    }

    const ImageJob &m_job;
    int m_behindTheEnd = 0;
};

void check(int result)
{
    switch (result) {
    case LIBRAW_SUCCESS:
        return;
    case LIBRAW_CANCELLED_BY_CALLBACK:
        throw ImageError(ImageStatusCode::Cancelled);
    case LIBRAW_FILE_UNSUPPORTED:
        throw ImageError(ImageStatusCode::UnsupportedCamera);
    case LIBRAW_UNSUFFICIENT_MEMORY:
    case LIBRAW_TOO_BIG:
        throw ImageError(ImageStatusCode::TooLarge);
    default:
        throw ImageError(ImageStatusCode::Damaged, libraw_strerror(result));
    }
}

int exifOrientation(int flip)
{
    switch (flip) {
    case 3:
        return 3;
    case 5:
        return 8;
    case 6:
        return 6;
    default:
        return 1;
    }
}

void setUp(libraw_output_params_t &options, bool isReduced)
{
    options.user_flip = 0; // pictures stay as they are stored
    options.half_size = isReduced;
    options.use_camera_wb = 1;
    options.output_bps = 16;
    options.gamm[0] = 1 / 2.4; // the curve of sRGB
    options.gamm[1] = 12.92;
}

std::shared_ptr<PixelData> copyPixels(LibRaw &raw)
{
    int width = 0;
    int height = 0;
    int colours = 0;
    int bits = 0;
    raw.get_mem_image_format(&width, &height, &colours, &bits);
    if (colours != 3 && colours != 1)
        throw ImageError(ImageStatusCode::UnsupportedCamera);
    const auto pixels = AllocatePixels(SampleType::kUInt16, {width, height});
    check(raw.copy_mem_image(pixels->Buffer(), int(pixels->BytesPerLine()), 0));
    for (int y = 0; colours == 1 && y < height; ++y) { // spread from the end of each line
        uint16_t *row = pixels->Row<uint16_t>(y);
        for (int x = width - 1; x >= 0; --x)
            row[3 * x + 2] = row[3 * x + 1] = row[3 * x] = row[x];
    }
    return pixels;
}

} // namespace

DecodedPicture DecodeRaw(const std::string &path, const DecodingRequest &request, ImageJob &job)
{
    RawStream stream(path, job);
    const auto raw = std::make_unique<LibRaw>(); // too large for the stack
    bool isDamaged = false;
    raw->set_progress_handler(onProgress, &job);
    raw->set_dataerror_handler(onDataError, &isDamaged);
    check(raw->open_datastream(&stream));
    DecodedPicture picture;
    picture.orientation = exifOrientation(raw->imgdata.sizes.flip);

    setUp(raw->imgdata.params, false);
    check(raw->adjust_sizes_info_only());
    picture.size = {raw->imgdata.sizes.iwidth, raw->imgdata.sizes.iheight};
    picture.colorSpace = ColorSpace::sRGB();
    constexpr int kBytesPerPixel = 16; // as recorded, with all colours, and as RGB
    picture.bytesNeeded = int64_t(picture.size.width) * picture.size.height * kBytesPerPixel;
    if (!request.pixels)
        return picture;

    setUp(raw->imgdata.params, request.Halvings(picture.size, 1) > 0);
    raw->recycle(); // after the size was read, the file has to be opened again
    stream.seek(0, SEEK_SET);
    check(raw->open_datastream(&stream));
    check(raw->unpack());
    if (isDamaged)
        throw ImageError(ImageStatusCode::Damaged);
    check(raw->dcraw_process());
    picture.pixels = copyPixels(*raw);
    return picture;
}

} // namespace Juv
