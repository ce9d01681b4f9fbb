#pragma once

#include <string>

namespace Juv {

/// The file formats by number. Settings, statistics and other programs use these numbers.
enum class FileFormat {
    kNone = -1,
    kJpeg = 0,
    kTiff = 1,
    kRawTiff = 2,
    kDng = 3,
    kDngLinear = 4,
    kCr2 = 5,
    kCr3 = 6,
    kCrw = 7,
    kNef = 8,
    kMrw = 9,
    kArw = 10,
    kRaf = 11,
    kPef = 12,
    kOrf = 13,
    kRw2 = 14,
    kNrw = 15,
    kSrw = 16,
    kRawOther = 17,
    kBmp = 18,
    kCfa = 19,
    kPng = 20,
    kThm = 21,
    kJuv = 22,
    kRwl = 23,
    k3fr = 24,
    kIiq = 27,
};

/// By the suffix alone, without regard to letter case.
FileFormat GetFileFormatFromPath(const std::string &path);
/// By the first bytes of the file, helped by the suffix where raw formats look alike.
FileFormat GetFileFormat(const std::string &path);
/// The same for an open file. Of the path, only the suffix is used.
FileFormat GetFileFormat(int file, const std::string &path);

/// Whether files of the format hold raw sensor data, which has to be developed first.
bool NeedsDevelopment(FileFormat format);

} // namespace Juv
