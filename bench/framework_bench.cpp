#include "framework/image.h"
#include "measure.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <random>

#include <jpeglib.h>

using namespace Juv;

namespace {

constexpr int kWidth = 6000;
constexpr int kHeight = 4000;
constexpr int kQuality = 85;

/// Edges, gradients and a little noise, so that it compresses like a photograph.
std::shared_ptr<PixelData> makePhotograph()
{
    auto pixels =
        std::make_shared<PixelData>(SampleType::kUInt8, SampleLayout::kRgb, kWidth, kHeight);
    std::minstd_rand random(1);
    for (int y = 0; y < kHeight; ++y) {
        uint8_t *row = pixels->Row<uint8_t>(y);
        for (int x = 0; x < kWidth; ++x) {
            const double wave = std::sin(x * 0.01 + y * 0.003) * std::cos(y * 0.013) * 60;
            const int wall = (x / 90 + y / 60) % 5 * 12;
            const int noise = int(random() >> 8) % 33;
            for (int channel = 0; channel < 3; ++channel)
                row[3 * x + channel] = uint8_t(70 + wave + wall + noise + 10 * channel);
        }
    }
    return pixels;
}

/// Into memory that was used before, so that nothing but the decoding counts.
void decodeBarely(const std::string &path)
{
    static const std::unique_ptr<JSAMPLE[]> s_pixels(new JSAMPLE[size_t(3) * kWidth * kHeight]);
    jpeg_decompress_struct codec;
    jpeg_error_mgr errors;
    codec.err = jpeg_std_error(&errors);
    jpeg_create_decompress(&codec);
    std::FILE *file = std::fopen(path.c_str(), "rb");
    jpeg_stdio_src(&codec, file);
    jpeg_read_header(&codec, TRUE);
    jpeg_start_decompress(&codec);
    const size_t bytesPerLine = size_t(codec.output_width) * 3;
    while (codec.output_scanline < codec.output_height) {
        JSAMPROW row = s_pixels.get() + codec.output_scanline * bytesPerLine;
        jpeg_read_scanlines(&codec, &row, 1);
    }
    jpeg_finish_decompress(&codec);
    jpeg_destroy_decompress(&codec);
    std::fclose(file);
}

void encodeBarely(const PixelData &pixels, const std::string &path)
{
    jpeg_compress_struct codec;
    jpeg_error_mgr errors;
    codec.err = jpeg_std_error(&errors);
    jpeg_create_compress(&codec);
    std::FILE *file = std::fopen(path.c_str(), "wb");
    jpeg_stdio_dest(&codec, file);
    codec.image_width = pixels.Width();
    codec.image_height = pixels.Height();
    codec.input_components = 3;
    codec.in_color_space = JCS_RGB;
    jpeg_set_defaults(&codec);
    jpeg_set_quality(&codec, kQuality, TRUE);
    jpeg_start_compress(&codec, TRUE);
    while (codec.next_scanline < codec.image_height) {
        JSAMPROW row = const_cast<JSAMPROW>(pixels.Row<uint8_t>(codec.next_scanline));
        jpeg_write_scanlines(&codec, &row, 1);
    }
    jpeg_finish_compress(&codec);
    jpeg_destroy_compress(&codec);
    std::fclose(file);
}

} // namespace

int main()
{
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("framework_bench_" + std::to_string(std::rand()));
    std::filesystem::create_directory(folder);
    const std::string ours = folder / "ours.jpg";
    const std::string bare = folder / "bare.jpg";

    const ImagePtr photograph = CreateImageFromPixelData(makePhotograph());
    const Dictionary options{{kImageSaveOptionJPEGQuality, kQuality}};
    compare(
        "save a JPEG of 24 megapixels",
        [&] {
            std::filesystem::remove(ours); // replacing it would count the flush to the disk
            photograph->SaveDeduceFormat(ours, options, photograph->GetMetadata(), nullptr);
        },
        [&] { encodeBarely(*photograph->Pixels(), bare); });
    compare(
        "load a JPEG of 24 megapixels", [&] { LoadFullImage(ours, {}, nullptr); },
        [&] { decodeBarely(ours); });
    compare(
        "load it for a thumbnail",
        [&] {
            LoadFullImage(ours, {{kImageLoadOptionLongerSide, 700}}, nullptr);
        },
        [&] { decodeBarely(ours); });
    std::filesystem::remove_all(folder);
}
