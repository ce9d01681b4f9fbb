#include "fileformat.h"

#include "descriptor.h"
#include "tifffile.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include <unistd.h>

namespace Juv {

namespace {

using namespace std::string_view_literals;

constexpr std::pair<std::string_view, FileFormat> kSuffixes[] = {
    {"jpg", FileFormat::kJpeg}, {"jpeg", FileFormat::kJpeg}, {"jpe", FileFormat::kJpeg},
    {"tif", FileFormat::kTiff}, {"tiff", FileFormat::kTiff}, {"dng", FileFormat::kDng},
    {"cr2", FileFormat::kCr2},  {"cr3", FileFormat::kCr3},   {"crw", FileFormat::kCrw},
    {"nef", FileFormat::kNef},  {"mrw", FileFormat::kMrw},   {"arw", FileFormat::kArw},
    {"raf", FileFormat::kRaf},  {"pef", FileFormat::kPef},   {"orf", FileFormat::kOrf},
    {"ori", FileFormat::kOrf},  {"rw2", FileFormat::kRw2},   {"nrw", FileFormat::kNrw},
    {"srw", FileFormat::kSrw},  {"bmp", FileFormat::kBmp},   {"cfa", FileFormat::kCfa},
    {"png", FileFormat::kPng},  {"thm", FileFormat::kThm},   {"juv", FileFormat::kJuv},
    {"rwl", FileFormat::kRwl},  {"3fr", FileFormat::k3fr},   {"iiq", FileFormat::kIiq},
};

/// The first match counts. Many raw formats are based on TIFF, so it comes last.
constexpr std::pair<std::string_view, FileFormat> kFirstBytes[] = {
    {"\xff\xd8\xff"sv, FileFormat::kJpeg},
    {"\x89PNG\r\n\x1a\n"sv, FileFormat::kPng},
    {"BM"sv, FileFormat::kBmp},
    {"FUJIFILMCCD-RAW"sv, FileFormat::kRaf},
    {"\0MRM"sv, FileFormat::kMrw},
    {"IIRO"sv, FileFormat::kOrf},
    {"IIRS"sv, FileFormat::kOrf},
    {"MMOR"sv, FileFormat::kOrf},
    {"IIU\0"sv, FileFormat::kRw2},
    {"II*\0\x10\0\0\0CR"sv, FileFormat::kCr2},
    {"II\x1a\0\0\0HEAPCCDR"sv, FileFormat::kCrw},
    {"II*\0"sv, FileFormat::kTiff},
    {"MM\0*"sv, FileFormat::kTiff},
    {"II+\0"sv, FileFormat::kTiff},
    {"MM\0+"sv, FileFormat::kTiff},
};

std::string suffixOf(const std::string &path)
{
    const size_t dot = path.find_last_of("./");
    if (dot == std::string::npos || path[dot] == '/')
        return {};
    std::string suffix = path.substr(dot + 1);
    std::transform(suffix.begin(), suffix.end(), suffix.begin(),
                   [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 'a' - 'A') : c; });
    return suffix;
}

FileFormat formatOfFirstBytes(std::string_view bytes)
{
    for (const auto &[start, format] : kFirstBytes) {
        if (bytes.starts_with(start))
            return format;
    }
    return bytes.substr(std::min(bytes.size(), size_t(4)), 7) == "ftypcrx" ? FileFormat::kCr3
                                                                           : FileFormat::kNone;
}

} // namespace

FileFormat GetFileFormatFromPath(const std::string &path)
{
    const std::string suffix = suffixOf(path);
    for (const auto &[known, format] : kSuffixes) {
        if (suffix == known)
            return format;
    }
    return FileFormat::kNone;
}

FileFormat GetFileFormat(const std::string &path)
{
    return GetFileFormat(Descriptor(path), path);
}

FileFormat GetFileFormat(int file, const std::string &path)
{
    char bytes[32] = {};
    const ssize_t count = pread(file, bytes, sizeof(bytes), 0);
    if (count <= 0)
        return FileFormat::kNone;
    const FileFormat byContent = formatOfFirstBytes({bytes, size_t(count)});
    if (byContent != FileFormat::kTiff)
        return byContent;
    if (const FileFormat bySuffix = GetFileFormatFromPath(path); NeedsDevelopment(bySuffix))
        return bySuffix;
    return IsRawTiff(PathOf(file)) ? FileFormat::kRawTiff : FileFormat::kTiff;
}

bool NeedsDevelopment(FileFormat format)
{
    switch (format) {
    case FileFormat::kNone:
    case FileFormat::kJpeg:
    case FileFormat::kTiff:
    case FileFormat::kBmp:
    case FileFormat::kPng:
    case FileFormat::kThm:
        return false;
    default:
        return true;
    }
}

} // namespace Juv
