#pragma once

#include "framework/pixeldata.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <random>
#include <string>
#include <vector>

#include <jpeglib.h>

// A picture to measure with, a place for its files, and what libjpeg does by itself.

inline constexpr int kWidth = 6000;
inline constexpr int kHeight = 4000;
inline constexpr int kQuality = 85;

/// A folder that goes with its object.
struct TemporaryFolder
{
    TemporaryFolder()
    {
        std::string name = std::filesystem::temp_directory_path() / "bench-XXXXXX";
        path = mkdtemp(name.data());
    }
    ~TemporaryFolder() { std::filesystem::remove_all(path); }

    std::filesystem::path path;
};

/// Edges, gradients and a little noise, so that it compresses like a photograph.
inline std::shared_ptr<Juv::PixelData> makePhotograph()
{
    auto pixels = std::make_shared<Juv::PixelData>(Juv::SampleType::kUInt8, Juv::SampleLayout::kRgb,
                                                   kWidth, kHeight);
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

/// Into memory that its thread has used before, so that nothing but the decoding counts.
inline uint8_t *decodeBarely(const std::string &path, int reduction = 1)
{
    thread_local std::vector<JSAMPLE> s_pixels;
    jpeg_decompress_struct codec;
    jpeg_error_mgr errors;
    codec.err = jpeg_std_error(&errors);
    jpeg_create_decompress(&codec);
    std::FILE *file = std::fopen(path.c_str(), "rb");
    jpeg_stdio_src(&codec, file);
    jpeg_read_header(&codec, TRUE);
    codec.scale_num = 1;
    codec.scale_denom = reduction;
    jpeg_start_decompress(&codec);
    const size_t bytesPerLine = size_t(codec.output_width) * 3;
    s_pixels.resize(bytesPerLine * codec.output_height);
    while (codec.output_scanline < codec.output_height) {
        JSAMPROW row = s_pixels.data() + codec.output_scanline * bytesPerLine;
        jpeg_read_scanlines(&codec, &row, 1);
    }
    jpeg_finish_decompress(&codec);
    jpeg_destroy_decompress(&codec);
    std::fclose(file);
    return s_pixels.data();
}

inline void encodeBarely(const Juv::PixelData &pixels, const std::string &path)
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
