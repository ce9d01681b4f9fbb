#include "testpictures.h"

#include <QFile>

#include <exiv2/exiv2.hpp>
#include <tiffio.h>

#include <cmath>

using namespace Juv;

namespace TestPictures {

namespace {

template <typename T>
void fill(PixelData &pixels)
{
    constexpr int kStep = sizeof(T) == 1 ? 1 : 257;
    for (int y = 0; y < pixels.Height(); ++y) {
        T *row = pixels.Row<T>(y);
        for (int x = 0; x < pixels.Width(); ++x) {
            row[3 * x] = 255 * x / pixels.Width() * kStep;
            row[3 * x + 1] = 255 * y / pixels.Height() * kStep;
            row[3 * x + 2] = 60 * kStep;
        }
    }
}

double sample(const PixelData &pixels, int x, int y)
{
    return pixels.Type() == SampleType::kUInt8 ? pixels.Row<uint8_t>(y)[x]
                                               : pixels.Row<uint16_t>(y)[x] / 257.0;
}

} // namespace

std::shared_ptr<PixelData> gradient(Size size, SampleType type)
{
    auto pixels = std::make_shared<PixelData>(type, SampleLayout::kRgb, size.width, size.height);
    type == SampleType::kUInt8 ? fill<uint8_t>(*pixels) : fill<uint16_t>(*pixels);
    return pixels;
}

double difference(const PixelData &a, const PixelData &b)
{
    if (a.Width() != b.Width() || a.Height() != b.Height())
        return 255;
    double sum = 0;
    for (int y = 0; y < a.Height(); ++y) {
        for (int x = 0; x < 3 * a.Width(); ++x)
            sum += std::abs(sample(a, x, y) - sample(b, x, y));
    }
    return sum / (3.0 * a.Width() * a.Height());
}

void writeTags(const QString &path, const std::vector<std::pair<const char *, const char *>> &tags)
{
    const auto file = Exiv2::ImageFactory::open(path.toStdString());
    file->readMetadata();
    for (const auto &[key, value] : tags) {
        const std::string_view name = key;
        if (name.starts_with("Exif."))
            file->exifData()[key].setValue(value);
        else if (name.starts_with("Xmp."))
            file->xmpData()[key] = value;
        else
            file->iptcData()[key] = std::string(value);
    }
    file->writeMetadata();
}

QByteArray readTag(const QString &path, const char *key)
{
    const auto file = Exiv2::ImageFactory::open(path.toStdString());
    file->readMetadata();
    const auto textIn = [](const auto &data, const auto &key) {
        const auto entry = data.findKey(key);
        return QByteArray::fromStdString(entry == data.end() ? "" : entry->toString());
    };
    const std::string_view name = key;
    if (name.starts_with("Exif."))
        return textIn(file->exifData(), Exiv2::ExifKey(key));
    if (name.starts_with("Xmp."))
        return textIn(file->xmpData(), Exiv2::XmpKey(key));
    return textIn(file->iptcData(), Exiv2::IptcKey(key));
}

void writeDng(const QString &path, Size size)
{
    TIFF *tiff = TIFFOpen(path.toLocal8Bit(), "w");
    TIFFSetField(tiff, TIFFTAG_IMAGEWIDTH, size.width);
    TIFFSetField(tiff, TIFFTAG_IMAGELENGTH, size.height);
    TIFFSetField(tiff, TIFFTAG_BITSPERSAMPLE, 16);
    TIFFSetField(tiff, TIFFTAG_SAMPLESPERPIXEL, 1);
    TIFFSetField(tiff, TIFFTAG_PLANARCONFIG, PLANARCONFIG_CONTIG);
    TIFFSetField(tiff, TIFFTAG_PHOTOMETRIC, PHOTOMETRIC_CFA);
    TIFFSetField(tiff, TIFFTAG_ROWSPERSTRIP, size.height);
    TIFFSetField(tiff, TIFFTAG_ORIENTATION, ORIENTATION_RIGHTTOP);
    TIFFSetField(tiff, TIFFTAG_MAKE, "Lumen");
    TIFFSetField(tiff, TIFFTAG_MODEL, "One");
    TIFFSetField(tiff, TIFFTAG_UNIQUECAMERAMODEL, "Lumen One");
    const uint8_t version[] = {1, 4, 0, 0};
    TIFFSetField(tiff, TIFFTAG_DNGVERSION, version);
    const uint16_t patternSize[] = {2, 2};
    TIFFSetField(tiff, TIFFTAG_CFAREPEATPATTERNDIM, patternSize);
    const uint8_t pattern[] = {0, 1, 1, 2};
    TIFFSetField(tiff, TIFFTAG_CFAPATTERN, 4, pattern);
    const float fromXyz[] = {3.24f, -1.54f, -0.5f, -0.97f, 1.88f, 0.04f, 0.06f, -0.2f, 1.06f};
    TIFFSetField(tiff, TIFFTAG_COLORMATRIX1, 9, fromXyz);
    const float neutral[] = {1, 1, 1};
    TIFFSetField(tiff, TIFFTAG_ASSHOTNEUTRAL, 3, neutral);

    std::vector<uint16_t> row(size.width);
    for (int y = 0; y < size.height; ++y) {
        for (int x = 0; x < size.width; ++x) {
            const bool sees = x < size.width / 2 ? x % 2 == 0 && y % 2 == 0  // red
                                                 : x % 2 == 1 && y % 2 == 1; // blue
            row[x] = sees ? 40000 : 2000;
        }
        TIFFWriteScanline(tiff, row.data(), y);
    }
    TIFFClose(tiff);
}

QByteArray read(const QString &path)
{
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

void write(const QString &path, const QByteArray &bytes)
{
    QFile file(path);
    if (file.open(QIODevice::WriteOnly))
        file.write(bytes);
}

} // namespace TestPictures
