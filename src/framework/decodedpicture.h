#pragma once

#include "colorspace.h"
#include "geometry.h"
#include "pixeldata.h"

#include <cstdint>
#include <cstdio>
#include <memory>
#include <span>
#include <string>

namespace Juv {

/// How much of a picture is wanted.
struct DecodingRequest
{
    bool pixels = true;
    /// Above 0, a picture reduced to at least this many pixels on its longer side will do.
    int longerSide = 0;

    /// How often the decoder may halve the picture.
    int Halvings(Size size, int maximum) const;
};

/// What a decoder makes of a file.
struct DecodedPicture
{
    Size size;                         ///< of the whole picture
    std::shared_ptr<PixelData> pixels; ///< null when none were wanted
    int64_t bytesNeeded = 0;           ///< about what decoding takes, known without any pixels
    ColorSpacePtr colorSpace;          ///< null when the file names none
    int orientation = 0;      ///< an EXIF value, when the decoder knows better than the tags
    double pixelsPerInch = 0; ///< for print; 0 when only the tags can tell
};

/// RGB pixels. Throws when there isn't enough memory for them.
std::shared_ptr<PixelData> AllocatePixels(SampleType type, Size size);

/// From 16 to 8 bits, rounded.
void NarrowSamples(const uint16_t *deep, uint8_t *narrow, int count);

struct FileCloser
{
    void operator()(std::FILE *file) const { std::fclose(file); }

    std::unique_ptr<char[]> buffer; ///< must outlive the open file
};
using File = std::unique_ptr<std::FILE, FileCloser>;

/// Null on failure, and for all but regular files. Reads in large pieces, as codecs ask for small
/// ones.
File OpenForReading(const std::string &path);
/// The same, for a file that exists and loses what it holds.
File OpenForWriting(const std::string &path);

/// For code that writes files, when their bytes are wanted instead.
class MemoryFile
{
public:
    MemoryFile();
    ~MemoryFile();
    MemoryFile(const MemoryFile &) = delete;
    MemoryFile &operator=(const MemoryFile &) = delete;

    std::FILE *Stream() { return m_stream.get(); }
    /// Ends the writing. The bytes live as long as this object.
    std::span<uint8_t> Finish();

private:
    char *m_bytes = nullptr;
    size_t m_length = 0;
    File m_stream;
};

} // namespace Juv
