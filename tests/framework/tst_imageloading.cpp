#include "framework/filecontent.h"
#include "framework/memory.h"
#include "support/testsuite.h"
#include "testpictures.h"

#include <QDir>
#include <QElapsedTimer>
#include <QTemporaryDir>
#include <QTest>

#include <exiv2/exiv2.hpp>
#include <lcms2.h>
#include <tiffio.h>

#include <jpeglib.h>

#include <filesystem>
#include <set>
#include <thread>

using namespace Juv;

class TestImageLoading : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void files_data();
    void files();
    void films();
    void printingColours_data();
    void printingColours();
    void greyOfLabIsNeutral();
    void paletteWithAlphaIsTransparent();
    void greyProfiles();
    void profilesWithOneTable();
    void bigTiff();
    void largeScan();
    void pictureBelowItsPreview_data();
    void pictureBelowItsPreview();
    void tooLargeWithItsBuffers();
    void rawFiles();
    void damagedRawFileEndsSoon();
    void unknownCamera();
    void orientations_data();
    void orientations();
    void previews();
    void reducedForThumbnails();
    void sidecar();
    void progressRunsOnTheCallingThread();
    void cancelling();
    void levelsAreSharedAndKeepTheMean();

private:
    std::string path(const QString &name) const { return m_folder.filePath(name).toStdString(); }
    void save(const QString &name, const std::shared_ptr<PixelData> &pixels,
              const Dictionary &options = {}) const;

    const QTemporaryDir m_folder;
    const Size m_size{150, 101};
};

namespace {

/// Sixteen bits, each colour in tiles of its own.
void writeTiledTiff(const std::string &path, const PixelData &pixels)
{
    constexpr int kSide = 64;
    TIFF *tiff = TIFFOpen(path.c_str(), "w");
    TIFFSetField(tiff, TIFFTAG_IMAGEWIDTH, pixels.Width());
    TIFFSetField(tiff, TIFFTAG_IMAGELENGTH, pixels.Height());
    TIFFSetField(tiff, TIFFTAG_BITSPERSAMPLE, 16);
    TIFFSetField(tiff, TIFFTAG_SAMPLESPERPIXEL, 3);
    TIFFSetField(tiff, TIFFTAG_PHOTOMETRIC, PHOTOMETRIC_RGB);
    TIFFSetField(tiff, TIFFTAG_PLANARCONFIG, PLANARCONFIG_SEPARATE);
    TIFFSetField(tiff, TIFFTAG_TILEWIDTH, kSide);
    TIFFSetField(tiff, TIFFTAG_TILELENGTH, kSide);
    TIFFSetField(tiff, TIFFTAG_COMPRESSION, COMPRESSION_LZW);
    for (int plane = 0; plane < 3; ++plane) {
        for (int y = 0; y < pixels.Height(); y += kSide) {
            for (int x = 0; x < pixels.Width(); x += kSide) {
                std::vector<uint16_t> tile(kSide * kSide);
                for (int i = 0; i < kSide * kSide; ++i) {
                    const int row = std::min(y + i / kSide, pixels.Height() - 1);
                    const int column = std::min(x + i % kSide, pixels.Width() - 1);
                    tile[i] = pixels.Row<uint16_t>(row)[3 * column + plane];
                }
                TIFFWriteTile(tiff, tile.data(), x, y, 0, plane);
            }
        }
    }
    TIFFClose(tiff);
}

/// One strip with the same pixel all over.
template <typename T>
void writePlainTiff(const std::string &path, const char *mode, int photometric,
                    const std::vector<T> &pixel, const std::vector<char> &profile = {})
{
    constexpr int kSide = 40;
    TIFF *tiff = TIFFOpen(path.c_str(), mode);
    TIFFSetField(tiff, TIFFTAG_IMAGEWIDTH, kSide);
    TIFFSetField(tiff, TIFFTAG_IMAGELENGTH, kSide);
    TIFFSetField(tiff, TIFFTAG_BITSPERSAMPLE, 8 * sizeof(T));
    TIFFSetField(tiff, TIFFTAG_SAMPLESPERPIXEL, pixel.size());
    TIFFSetField(tiff, TIFFTAG_PHOTOMETRIC, photometric);
    TIFFSetField(tiff, TIFFTAG_ORIENTATION, ORIENTATION_RIGHTTOP);
    if (const uint16_t black[256] = {}; photometric == PHOTOMETRIC_PALETTE)
        TIFFSetField(tiff, TIFFTAG_COLORMAP, black, black, black);
    if (!profile.empty())
        TIFFSetField(tiff, TIFFTAG_ICCPROFILE, profile.size(), profile.data());
    std::vector<T> samples;
    for (int i = 0; i < kSide * kSide; ++i)
        samples.insert(samples.end(), pixel.begin(), pixel.end());
    TIFFWriteEncodedStrip(tiff, 0, samples.data(), samples.size() * sizeof(T));
    TIFFClose(tiff);
}

/// Programs that write such files store how much light is left, not how much ink there is.
void writeCmykJpeg(const std::string &path, const std::array<uint8_t, 4> &light)
{
    FILE *file = fopen(path.c_str(), "wb");
    jpeg_error_mgr errors;
    jpeg_compress_struct codec;
    codec.err = jpeg_std_error(&errors);
    jpeg_create_compress(&codec);
    jpeg_stdio_dest(&codec, file);
    codec.image_width = codec.image_height = 40;
    codec.input_components = 4;
    codec.in_color_space = JCS_CMYK;
    jpeg_set_defaults(&codec);
    jpeg_start_compress(&codec, TRUE);
    std::vector<uint8_t> row;
    for (int x = 0; x < 40; ++x)
        row.insert(row.end(), light.begin(), light.end());
    JSAMPROW rows = row.data();
    while (codec.next_scanline < codec.image_height)
        jpeg_write_scanlines(&codec, &rows, 1);
    jpeg_finish_compress(&codec);
    jpeg_destroy_compress(&codec);
    fclose(file);
}

/// The same picture, whose details come later in the file.
QByteArray asProgressive(const QByteArray &jpeg)
{
    jpeg_error_mgr errors;
    jpeg_decompress_struct from;
    from.err = jpeg_std_error(&errors);
    jpeg_create_decompress(&from);
    jpeg_mem_src(&from, reinterpret_cast<const uint8_t *>(jpeg.data()), jpeg.size());
    jpeg_read_header(&from, TRUE);
    jvirt_barray_ptr *const blocks = jpeg_read_coefficients(&from);
    jpeg_compress_struct to;
    to.err = from.err;
    jpeg_create_compress(&to);
    uint8_t *bytes = nullptr;
    unsigned long length = 0;
    jpeg_mem_dest(&to, &bytes, &length);
    jpeg_copy_critical_parameters(&from, &to);
    jpeg_simple_progression(&to);
    jpeg_write_coefficients(&to, blocks);
    jpeg_finish_compress(&to);
    jpeg_destroy_compress(&to);
    jpeg_destroy_decompress(&from);
    const QByteArray result(reinterpret_cast<const char *>(bytes), length);
    std::free(bytes);
    return result;
}

/// What a screen shows for a pixel of the profile, 0 to 255.
template <typename... T>
int greenOnScreen(const std::vector<char> &profile, int format, T... pixel)
{
    const cmsHPROFILE from = cmsOpenProfileFromMem(profile.data(), profile.size());
    const cmsHPROFILE screen = cmsCreate_sRGBProfile();
    const cmsHTRANSFORM transform =
        cmsCreateTransform(from, format, screen, TYPE_RGB_8, INTENT_RELATIVE_COLORIMETRIC, 0);
    const uint8_t samples[] = {pixel...};
    uint8_t rgb[3] = {};
    cmsDoTransform(transform, samples, rgb, 1);
    cmsDeleteTransform(transform);
    cmsCloseProfile(screen);
    cmsCloseProfile(from);
    return rgb[1];
}

/// Writes a size into the header of a JPEG file.
QByteArray withSize(QByteArray jpeg, quint16 width, quint16 height)
{
    const int frame = jpeg.lastIndexOf("\xff\xc0"); // the first is the thumbnail's
    const char size[] = {char(height >> 8), char(height), char(width >> 8), char(width)};
    return jpeg.replace(frame + 5, 4, QByteArray(size, 4));
}

constexpr const char *kSidecar =
    "<x:xmpmeta xmlns:x='adobe:ns:meta/'>"
    "<rdf:RDF xmlns:rdf='http://www.w3.org/1999/02/22-rdf-syntax-ns#'>"
    "<rdf:Description xmlns:tiff='http://ns.adobe.com/tiff/1.0/' tiff:Orientation='8'/>"
    "</rdf:RDF></x:xmpmeta>";

/// A letter that looks different from every side, as rows of a picture.
using Letter = std::vector<std::string>;
const Letter kLetter = {"#####", "#    ", "#### ", "#    ", "#    ", "#    ", "#    "};

/// The letter as a file with this EXIF orientation has to store it.
Letter storedFor(int tag)
{
    const int width = tag < 5 ? 5 : 7;
    const int height = tag < 5 ? 7 : 5;
    Letter stored(height, std::string(width, ' '));
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const int right = width - 1 - x;
            const int bottom = height - 1 - y;
            // where the first row and the first column are when the picture is looked at
            const std::pair<int, int> seen[] = {{x, y}, {right, y},  {right, bottom}, {x, bottom},
                                                {y, x}, {bottom, x}, {bottom, right}, {y, right}};
            const auto [column, row] = seen[tag - 1];
            stored[y][x] = kLetter[row][column];
        }
    }
    return stored;
}

Letter turnedClockwise(const Letter &letter)
{
    Letter turned(letter[0].size(), std::string(letter.size(), ' '));
    for (size_t y = 0; y < letter.size(); ++y) {
        for (size_t x = 0; x < letter[0].size(); ++x)
            turned[x][letter.size() - 1 - y] = letter[y][x];
    }
    return turned;
}

/// Does what an orientation's name says: turns, then flips.
Letter applied(const std::string &name, Letter letter)
{
    for (int angle = std::atoi(name.c_str()); angle > 0; angle -= 90)
        letter = turnedClockwise(letter);
    if (name.find("HorizontalFlip") != std::string::npos) {
        for (std::string &row : letter)
            std::reverse(row.begin(), row.end());
    }
    if (name.find("VerticalFlip") != std::string::npos)
        std::reverse(letter.begin(), letter.end());
    return letter;
}

std::shared_ptr<PixelData> drawn(const Letter &letter)
{
    auto pixels = std::make_shared<PixelData>(SampleType::kUInt8, SampleLayout::kRgb,
                                              int(letter[0].size()), int(letter.size()));
    for (int y = 0; y < pixels->Height(); ++y) {
        for (int x = 0; x < 3 * pixels->Width(); ++x)
            pixels->Row<uint8_t>(y)[x] = letter[y][x / 3];
    }
    return pixels;
}

Letter read(const PixelData &pixels)
{
    Letter letter(pixels.Height(), std::string(pixels.Width(), ' '));
    for (int y = 0; y < pixels.Height(); ++y) {
        for (int x = 0; x < pixels.Width(); ++x)
            letter[y][x] = char(pixels.Row<uint8_t>(y)[3 * x]);
    }
    return letter;
}

/// Remembers who reports.
class RecordingProgress : public Progress
{
public:
    using Progress::Progress;
    void AddCurrentProgress(double increment) override
    {
        threads.insert(std::this_thread::get_id());
        Progress::AddCurrentProgress(increment);
    }

    std::set<std::thread::id> threads;
};

class Cancelled : public Testable
{
    bool Test() const override { return true; }
};

} // namespace

void TestImageLoading::save(const QString &name, const std::shared_ptr<PixelData> &pixels,
                            const Dictionary &options) const
{
    ImageStatus status;
    QVERIFY2(CreateImageFromPixelData(pixels)->SaveDeduceFormat(path(name), options, {}, &status),
             status.message.c_str());
}

void TestImageLoading::initTestCase()
{
    const auto deep = TestPictures::gradient(m_size, SampleType::kUInt16);
    save("small.jpg", TestPictures::gradient(m_size), {{kImageSaveOptionJPEGQuality, 95}});
    save("8 bits.TIF", TestPictures::gradient(m_size));
    save("16 bits.tif", deep, {{kImageSaveOptionTIFFCompression, true}});
    writeTiledTiff(path("tiles.tif"), *deep);
    QDir(m_folder.path()).mkdir("folder.jpg");

    using namespace TestPictures;
    const QByteArray jpeg = read(m_folder.filePath("small.jpg"));
    const QByteArray tiff = read(m_folder.filePath("8 bits.TIF"));
    write(m_folder.filePath("jpeg.tif"), jpeg);
    write(m_folder.filePath("Bäume 木.jpeg"), jpeg);
    write(m_folder.filePath("no end.jpg"), jpeg.chopped(2));
    write(m_folder.filePath("short.jpg"), jpeg.chopped(6));
    const QByteArray progressive = asProgressive(jpeg);
    write(m_folder.filePath("short progressive.jpg"), progressive.chopped(6));
    write(m_folder.filePath("cut progressive.jpg"), progressive.chopped(jpeg.size() / 4));
    write(m_folder.filePath("cut.jpg"), jpeg.chopped(jpeg.size() / 4));
    write(m_folder.filePath("cut.tif"), tiff.chopped(tiff.size() / 4));
    writeDng(m_folder.filePath("cut.dng"), m_size);
    QByteArray raw = read(m_folder.filePath("cut.dng"));
    const int stripOffset = raw.lastIndexOf(QByteArray("\x11\x01\x04\0\x01\0\0\0", 8)) + 8;
    raw[stripOffset + 1] = 0x40; // the pixels would reach beyond the end
    write(m_folder.filePath("cut.dng"), raw);
    write(m_folder.filePath("start.jpg"), jpeg.left(3));
    write(m_folder.filePath("start.tif"), tiff.left(5));
    write(m_folder.filePath("empty.jpg"), {});
    write(m_folder.filePath("text.jpg"), "This is a text.");
    write(m_folder.filePath("text.nef"), "This is a text.");
    write(m_folder.filePath("huge.jpg"), withSize(jpeg, 30000, 30000));
    write(m_folder.filePath("none.jpg"), withSize(jpeg, 0, 100));

    write(m_folder.filePath("huge.tif"), tiff);
    TIFF *huge = TIFFOpen(path("huge.tif").c_str(), "r+");
    TIFFSetField(huge, TIFFTAG_IMAGEWIDTH, 2'000'000'000);
    TIFFSetField(huge, TIFFTAG_IMAGELENGTH, 2'000'000'000);
    TIFFClose(huge);
}

void TestImageLoading::files_data()
{
    QTest::addColumn<int>("status");
    QTest::addColumn<int>("bytesPerSample"); // 0 when it can't be opened
    QTest::addColumn<double>("tolerance");

    const auto row = [](const char *name, ImageStatusCode status, int bytes = 0,
                        double tolerance = 0) {
        QTest::newRow(name) << int(status) << bytes << tolerance;
    };
    using enum ImageStatusCode;
    row("small.jpg", Ok, 1, 1.0);
    row("Bäume 木.jpeg", Ok, 1, 1.0);
    row("jpeg.tif", Ok, 1, 1.0);
    row("8 bits.TIF", Ok, 1);
    row("16 bits.tif", Ok, 2);
    row("tiles.tif", Ok, 2);
    row("no end.jpg", Ok, 1, 1.0); // all pixels are there
    row("short.jpg", Ok, 1, 1.0);  // nearly all
    row("short progressive.jpg", Ok, 1, 1.0);
    row("cut progressive.jpg", Damaged);
    row("cut.jpg", Damaged);
    row("cut.tif", Damaged);
    row("cut.dng", Damaged);
    row("start.jpg", Damaged);
    row("start.tif", Damaged);
    row("none.jpg", Damaged);
    row("huge.jpg", Damaged);
    row("huge.tif", Damaged);
    row("empty.jpg", UnknownFormat);
    row("text.jpg", UnknownFormat);
    row("text.nef", UnknownFormat);
    row("missing.jpg", CannotOpen);
    row("folder.jpg", CannotOpen);
}

void TestImageLoading::files()
{
    QFETCH(int, bytesPerSample);
    QFETCH(double, tolerance);
    const std::string file = path(QTest::currentDataTag());
    ImageStatus status;
    const ImagePtr image = LoadFullImage(file, {}, &status);
    QTEST(int(status.code), "status");
    QCOMPARE(bool(image), bytesPerSample > 0);
    QCOMPARE(status.message.empty(), bytesPerSample > 0);
    if (!image)
        return;
    QCOMPARE(image->Pixels()->BytesPerSample(), bytesPerSample);
    QVERIFY(TestPictures::difference(*image->Pixels(),
                                     *TestPictures::gradient(m_size, image->SampleType())) <=
            tolerance);

    const ImagePtr info = LoadInfoImage(file, {}, &status);
    QVERIFY2(info && !info->Pixels(), status.message.c_str());
    QCOMPARE(info->Size(), image->Size());
}

void TestImageLoading::films()
{
    const QByteArray jpeg = TestPictures::read(m_folder.filePath("small.jpg"));
    const QByteArray film = QByteArray("\0\0\0\x18", 4) + "ftypmp42";
    const auto hasFilm = [&](const QByteArray &file) {
        TestPictures::write(m_folder.filePath("film.jpg"), file);
        return LoadFullImage(path("film.jpg"), {}, nullptr)->HasFilm();
    };
    QVERIFY(hasFilm(jpeg + film));
    QVERIFY(hasFilm(jpeg + jpeg + "MotionPhoto_Data" + film));
    QVERIFY(!hasFilm(jpeg + jpeg));
    const QByteArray comment = QByteArray("\xff\xfe\0\x0e", 4) + film; // which isn't one
    QVERIFY(!hasFilm(QByteArray(jpeg).insert(2, comment)));
}

void TestImageLoading::printingColours_data()
{
    QTest::addColumn<int>("bytesPerSample");
    QTest::newRow("cmyk.jpg") << 1;
    QTest::newRow("cmyk 8 bits.tif") << 1;
    QTest::newRow("cmyk 16 bits.tif") << 2;
    QTest::newRow("cmyk and alpha.tif") << 2;
}

void TestImageLoading::printingColours()
{
    writeCmykJpeg(path("cmyk.jpg"), {255, 0, 0, 255});
    writePlainTiff<uint8_t>(path("cmyk 8 bits.tif"), "w", PHOTOMETRIC_SEPARATED, {0, 255, 255, 0});
    writePlainTiff<uint16_t>(path("cmyk 16 bits.tif"), "w", PHOTOMETRIC_SEPARATED,
                             {0, 65535, 65535, 0});
    writePlainTiff<uint16_t>(path("cmyk and alpha.tif"), "w", PHOTOMETRIC_SEPARATED,
                             {0, 65535, 65535, 0, 65535});
    const ImagePtr image = LoadFullImage(path(QTest::currentDataTag()), {}, nullptr);
    QVERIFY(image);
    QTEST(image->Pixels()->BytesPerSample(), "bytesPerSample");
    PixelData red(SampleType::kUInt8, SampleLayout::kRgb, 40, 40);
    for (int i = 0; i < 40 * 40 * 3; ++i)
        red.Row<uint8_t>(0)[i] = i % 3 == 0 ? 255 : 0;
    QVERIFY(TestPictures::difference(*image->Pixels(), red) < 1);

    const std::string file = path(QTest::currentDataTag());
    QVERIFY(HasPrintingColors(file));
    QVERIFY(image->SaveDeduceFormat(file, {}, nullptr, nullptr));
    QVERIFY(!HasPrintingColors(file));
}

void TestImageLoading::greyOfLabIsNeutral()
{
    writePlainTiff<uint8_t>(path("lab.tif"), "w", PHOTOMETRIC_CIELAB, {137, 0, 0});
    const ImagePtr image = LoadFullImage(path("lab.tif"), {}, nullptr);
    QVERIFY(image);
    const uint8_t *rgb = image->Pixels()->Row<uint8_t>(0);
    QVERIFY(std::abs(rgb[1] - 128) < 8);
    QVERIFY(std::abs(rgb[0] - rgb[1]) <= 1 && std::abs(rgb[2] - rgb[1]) <= 1);
}

void TestImageLoading::paletteWithAlphaIsTransparent()
{
    writePlainTiff<uint8_t>(path("palette.tif"), "w", PHOTOMETRIC_PALETTE, {7, 0});
    QVERIFY(HasTransparency(path("palette.tif")));
    writePlainTiff<uint8_t>(path("palette.tif"), "w", PHOTOMETRIC_PALETTE, {7});
    QVERIFY(!HasTransparency(path("palette.tif")));
}

void TestImageLoading::greyProfiles()
{
    cmsToneCurve *tones = cmsBuildGamma(nullptr, 1.2);
    const cmsHPROFILE profile = cmsCreateGrayProfile(cmsD50_xyY(), tones);
    cmsUInt32Number length = 0;
    cmsSaveProfileToMem(profile, nullptr, &length);
    std::vector<char> bytes(length);
    cmsSaveProfileToMem(profile, bytes.data(), &length);
    cmsCloseProfile(profile);
    cmsFreeToneCurve(tones);

    writePlainTiff<uint8_t>(path("grey.tif"), "w", PHOTOMETRIC_MINISBLACK, {100}, bytes);
    const ImagePtr image = LoadFullImage(path("grey.tif"), {}, nullptr);
    const uint8_t *pixel = image->Pixels()->Row<uint8_t>(0);
    const int expected = greenOnScreen(bytes, TYPE_GRAY_8, uint8_t(100));
    QVERIFY(expected > 150);
    QVERIFY(std::abs(greenOnScreen(image->GetColorSpace()->IccBytes(), TYPE_RGB_8, pixel[0],
                                   pixel[1], pixel[2]) -
                     expected) <= 1);
}

void TestImageLoading::profilesWithOneTable()
{
    const cmsHPROFILE profile = cmsCreate_sRGBProfile();
    cmsSetProfileVersion(profile, 2.4);
    cmsPipeline *table = cmsPipelineAlloc(nullptr, 3, 3);
    cmsPipelineInsertStage(table, cmsAT_BEGIN, cmsStageAllocCLut16bit(nullptr, 2, 3, 3, nullptr));
    QVERIFY(cmsWriteTag(profile, cmsSigAToB0Tag, table));
    QVERIFY(cmsWriteTag(profile, cmsSigRedColorantTag, nullptr)); // so that only the table is left
    QVERIFY(cmsSaveProfileToFile(profile, path("scanner.icc").c_str()));
    cmsPipelineFree(table);
    cmsCloseProfile(profile);
    QVERIFY(ColorSpace::FromFile(path("scanner.icc"))->IsValidForReadingData());
}

void TestImageLoading::bigTiff()
{
    writePlainTiff<uint8_t>(path("big.tif"), "w8", PHOTOMETRIC_RGB, {1, 2, 3});
    const ImagePtr image = LoadFullImage(path("big.tif"), {}, nullptr);
    QVERIFY(image);
    QCOMPARE(image->GetMetadata()->GetOutputOrientation(), std::optional<std::string>("90CW"));
    ImageStatus status;
    QVERIFY(!LoadSmallImage(path("big.tif"), &status));
    QCOMPARE(status.code, ImageStatusCode::NoPreview);
}

/// One bit a pixel, in one strip, which libtiff converts to 8 bits. Half of each line is white, on
/// the left down to the middle.
void TestImageLoading::largeScan()
{
    constexpr int kSide = 8400;
    constexpr int kBytesPerLine = kSide / 8;
    TIFF *tiff = TIFFOpen(path("scan.tif").c_str(), "w");
    TIFFSetField(tiff, TIFFTAG_IMAGEWIDTH, kSide);
    TIFFSetField(tiff, TIFFTAG_IMAGELENGTH, kSide);
    TIFFSetField(tiff, TIFFTAG_PHOTOMETRIC, PHOTOMETRIC_MINISBLACK);
    TIFFSetField(tiff, TIFFTAG_COMPRESSION, COMPRESSION_CCITTFAX4);
    std::vector<uint8_t> bits(kSide * kBytesPerLine);
    for (int y = 0; y < kSide; ++y) {
        const auto half =
            bits.begin() + y * kBytesPerLine + (y < kSide / 2 ? 0 : kBytesPerLine / 2);
        std::fill_n(half, kBytesPerLine / 2, 0xff);
    }
    TIFFWriteEncodedStrip(tiff, 0, bits.data(), bits.size());
    TIFFClose(tiff);

    const ImagePtr image = LoadFullImage(path("scan.tif"), {}, nullptr);
    QVERIFY(image);
    for (const int y : {0, kSide / 2 - 1, kSide / 2, kSide - 1}) {
        const uint8_t *row = image->Pixels()->Row<uint8_t>(y);
        const bool isLeft = y < kSide / 2;
        QCOMPARE(row[0], isLeft ? 255 : 0);
        QCOMPARE(row[3 * kSide - 1], isLeft ? 0 : 255);
    }
}

void TestImageLoading::pictureBelowItsPreview_data()
{
    QTest::addColumn<int>("colours");
    QTest::addColumn<FileFormat>("format");
    QTest::newRow("picture") << PHOTOMETRIC_MINISBLACK << FileFormat::kTiff;
    QTest::newRow("raw") << PHOTOMETRIC_CFA << FileFormat::kRawTiff;
}

void TestImageLoading::pictureBelowItsPreview()
{
    QFETCH(int, colours);
    TIFF *tiff = TIFFOpen(path("camera.tif").c_str(), "w");
    const auto write = [tiff](int type, int side, int colours, int orientation) {
        TIFFSetField(tiff, TIFFTAG_SUBFILETYPE, type);
        TIFFSetField(tiff, TIFFTAG_IMAGEWIDTH, side);
        TIFFSetField(tiff, TIFFTAG_IMAGELENGTH, side);
        TIFFSetField(tiff, TIFFTAG_BITSPERSAMPLE, 8);
        TIFFSetField(tiff, TIFFTAG_PHOTOMETRIC, colours);
        TIFFSetField(tiff, TIFFTAG_ORIENTATION, orientation);
        std::vector<uint8_t> samples(side * side);
        TIFFWriteEncodedStrip(tiff, 0, samples.data(), samples.size());
        TIFFWriteDirectory(tiff);
    };
    const uint64_t later[2] = {};
    TIFFSetField(tiff, TIFFTAG_SUBIFD, 2, later);
    const std::vector<char> &profile = ColorSpace::AdobeRGB()->IccBytes();
    TIFFSetField(tiff, TIFFTAG_ICCPROFILE, uint32_t(profile.size()), profile.data());
    write(FILETYPE_REDUCEDIMAGE, 40, PHOTOMETRIC_MINISBLACK, ORIENTATION_RIGHTTOP);
    write(FILETYPE_MASK, 200, PHOTOMETRIC_MINISBLACK, ORIENTATION_TOPLEFT);
    write(0, 200, colours, ORIENTATION_TOPLEFT);
    TIFFClose(tiff);
    QTEST(GetFileFormat(path("camera.tif")), "format");
    if (colours == PHOTOMETRIC_CFA)
        return; // not of a camera that can be developed
    const ImagePtr image = LoadFullImage(path("camera.tif"), {}, nullptr);
    QVERIFY(image);
    QCOMPARE(image->Size(), (Size{200, 200}));
    QCOMPARE(*image->GetMetadata()->GetOutputOrientation(), std::string("90CW"));
    QVERIFY(!image->GetColorSpace()->IsSRgb());
}

/// The pixels alone would fit.
void TestImageLoading::tooLargeWithItsBuffers()
{
    writePlainTiff<uint8_t>(path("claim.tif"), "w", PHOTOMETRIC_RGB, {1, 2, 3});
    TIFF *tiff = TIFFOpen(path("claim.tif").c_str(), "r+");
    constexpr int kWidth = 10'000;
    const int height = int(UsableMemory() * 2 / 3 / (3 * kWidth));
    TIFFSetField(tiff, TIFFTAG_IMAGEWIDTH, kWidth);
    TIFFSetField(tiff, TIFFTAG_IMAGELENGTH, height);
    TIFFSetField(tiff, TIFFTAG_ROWSPERSTRIP, height);
    TIFFSetField(tiff, TIFFTAG_COMPRESSION, COMPRESSION_LZW); // else libtiff cuts the strip up
    TIFFClose(tiff);
    ImageStatus status;
    QVERIFY(!LoadFullImage(path("claim.tif"), {}, &status));
    QCOMPARE(status.code, ImageStatusCode::TooLarge);
}

void TestImageLoading::rawFiles()
{
    const Size size{160, 120};
    TestPictures::writeDng(m_folder.filePath("raw.dng"), size);
    QVERIFY(IsImageSupportedWithCamera(path("raw.dng"), {1}).status == 0);

    ImageStatus status;
    const ImagePtr image = LoadFullImage(path("raw.dng"), {}, &status);
    QVERIFY2(image, status.message.c_str());
    QCOMPARE(image->Size(), size); // not turned, though the file says so
    QCOMPARE(image->GetMetadata()->GetOutputOrientation(), std::optional<std::string>("90CW"));
    QCOMPARE(image->GetMetadata()->ImageKind(), 2);
    QCOMPARE(image->SampleType(), SampleType::kUInt16);
    const uint16_t *row = image->Pixels()->Row<uint16_t>(60);
    QVERIFY(row[3 * 40] > 2 * row[3 * 40 + 2]);
    QVERIFY(row[3 * 120 + 2] > 2 * row[3 * 120]);

    const ImagePtr reduced =
        LoadFullImage(path("raw.dng"), {{kImageLoadOptionLongerSide, 80}}, nullptr);
    QCOMPARE(reduced->Size(), (Size{80, 60}));
    QCOMPARE(reduced->GetMetadata()->GetRGBImageSize(), size);
}

// It sends the decoder behind its end, to a list that would have four thousand million entries.
void TestImageLoading::damagedRawFileEndsSoon()
{
    QByteArray bytes("IIII\0waR\x0c\0\0\0" // where the first list begins
                     "\1\0\0\0\0\0\0\0"    // it has one entry
                     "\x10\1\0\0\3\0\0\0\xe3\5\0\0\xb5\xbd\xd0\x0e",
                     36);
    bytes.append(200 - bytes.size(), 0);
    TestPictures::write(m_folder.filePath("cut.iiq"), bytes);
    QElapsedTimer clock;
    clock.start();
    ImageStatus status;
    QVERIFY(!LoadInfoImage(path("cut.iiq"), {}, &status));
    QVERIFY(!clock.hasExpired(10'000));
}

void TestImageLoading::unknownCamera()
{
    TestPictures::write(m_folder.filePath("new.nef"),
                        TestPictures::read(m_folder.filePath("8 bits.TIF")));
    TestPictures::writeTags(m_folder.filePath("new.nef"),
                            {{"Exif.Image.Make", "Lumen"}, {"Exif.Image.Model", "Two"}});
    const ImageSupport support = IsImageSupportedWithCamera(path("new.nef"), {1});
    QCOMPARE(support.status, 11);
    QVERIFY(support.camera);
    QCOMPARE(support.camera->maker, std::string("Lumen"));
    QCOMPARE(support.camera->model, std::string("Two"));
    QVERIFY(!IsImageSupportedWithCamera(path("text.jpg"), {1}).camera);
}

void TestImageLoading::orientations_data()
{
    QTest::addColumn<int>("tag");
    QTest::addColumn<QByteArray>("name");
    const char *const names[] = {
        "None", "HorizontalFlip",         "180CW", "VerticalFlip", "90CWAndHorizontalFlip",
        "90CW", "270CWAndHorizontalFlip", "270CW"};
    for (int tag = 1; tag <= 8; ++tag)
        QTest::newRow(names[tag - 1]) << tag << QByteArray(names[tag - 1]);
}

void TestImageLoading::orientations()
{
    QFETCH(int, tag);
    save("letter.tif", drawn(storedFor(tag)));
    TestPictures::writeTags(m_folder.filePath("letter.tif"),
                            {{"Exif.Image.Orientation", std::to_string(tag).c_str()}});
    const ImagePtr image = LoadFullImage(path("letter.tif"), {}, nullptr);
    const std::string name = image->GetMetadata()->GetOutputOrientation().value_or("");
    QTEST(QByteArray::fromStdString(name), "name");
    QVERIFY(applied(name, read(*image->Pixels())) == kLetter);
}

void TestImageLoading::previews()
{
    const Size size{600, 400};
    save("large.jpg", TestPictures::gradient(size));
    const QString file = m_folder.filePath("large.jpg");
    TestPictures::writeTags(file, {{"Exif.Image.Orientation", "6"}});
    const ImagePtr preview = LoadSmallImage(path("large.jpg"), nullptr);
    QVERIFY(preview);
    const Size small{160, 107};
    QVERIFY(TestPictures::difference(*preview->Pixels(), *TestPictures::gradient(small)) < 4);
    QCOMPARE(preview->GetMetadata()->GetOutputOrientation(), std::optional<std::string>("90CW"));
    QCOMPARE(preview->GetMetadata()->GetRGBImageSize(), size);

    // a preview of another shape, as cameras fill them up with bars
    save("bars.jpg", TestPictures::gradient({160, 120}));
    const auto tagged = Exiv2::ImageFactory::open(path("large.jpg"));
    tagged->readMetadata();
    Exiv2::ExifThumb(tagged->exifData()).setJpegThumbnail(path("bars.jpg"));
    tagged->writeMetadata();
    QCOMPARE(LoadSmallImage(path("large.jpg"), nullptr)->Size(), small);

    save("bare.jpg", TestPictures::gradient(size), {{kImageSaveOptionEXIFData, false}});
    ImageStatus status;
    QVERIFY(!LoadSmallImage(path("bare.jpg"), &status));
    QCOMPARE(status.code, ImageStatusCode::NoPreview);
}

void TestImageLoading::reducedForThumbnails()
{
    save("large.jpg", TestPictures::gradient({800, 600}));
    const ImagePtr image =
        LoadFullImage(path("large.jpg"), {{kImageLoadOptionLongerSide, 150}}, nullptr);
    QCOMPARE(image->Size(), (Size{200, 150}));
    QCOMPARE(image->GetMetadata()->GetRGBImageSize(), (Size{800, 600}));
    QVERIFY(TestPictures::difference(*image->Pixels(), *TestPictures::gradient({200, 150})) < 2);
}

void TestImageLoading::sidecar()
{
    const auto orientation = [&](const char *name, bool withSidecar) {
        const ImagePtr image =
            LoadInfoImage(path(name), {{kImageLoadOptionXMPSidecar, withSidecar}}, nullptr);
        return QString::fromStdString(image->GetMetadata()->GetOutputOrientation().value_or(""));
    };
    TestPictures::writeDng(m_folder.filePath("pair.dng"), {64, 64});
    save("pair.jpg", TestPictures::gradient(m_size));
    TestPictures::write(m_folder.filePath("pair.xmp"), kSidecar);
    QCOMPARE(orientation("pair.dng", false), QString("90CW"));
    QCOMPARE(orientation("pair.dng", true), QString("270CW"));
    QCOMPARE(orientation("pair.jpg", true), QString("None")); // the file belongs to the raw one
    TestPictures::write(m_folder.filePath("pair.jpg.xmp"), kSidecar);
    QCOMPARE(orientation("pair.jpg", true), QString("270CW"));
    namespace fs = std::filesystem;
    fs::last_write_time(path("pair.jpg.xmp"),
                        fs::last_write_time(path("pair.jpg")) - std::chrono::seconds(1));
    QCOMPARE(orientation("pair.jpg", true), QString("None")); // saved upright since
}

void TestImageLoading::progressRunsOnTheCallingThread()
{
    RecordingProgress progress;
    QVERIFY(LoadFullImage(path("small.jpg"), {}, nullptr, &progress));
    QCOMPARE(progress.threads, std::set{std::this_thread::get_id()});
    QCOMPARE(progress.ProgressValue(), 1.0);
}

void TestImageLoading::cancelling()
{
    const Cancelled cancelled;
    Progress progress(&cancelled);
    ImageStatus status;
    QVERIFY(!LoadFullImage(path("small.jpg"), {}, &status, &progress));
    QCOMPARE(status.code, ImageStatusCode::Cancelled);
}

void TestImageLoading::levelsAreSharedAndKeepTheMean()
{
    const ImagePtr image = CreateImageFromPixelData(TestPictures::gradient({61, 35}));
    std::vector<std::shared_ptr<const PixelData>> seen(4);
    std::vector<std::thread> threads;
    for (auto &pixels : seen)
        threads.emplace_back([&] { pixels = image->Pixels(2); });
    for (std::thread &thread : threads)
        thread.join();
    QCOMPARE(std::set(seen.begin(), seen.end()).size(), size_t(1));

    const PixelData &half = *image->Pixels(1);
    QCOMPARE((Size{half.Width(), half.Height()}), (Size{31, 18}));
    const auto mean = [&](int x, int y) {
        const PixelData &whole = *image->Pixels();
        const int right = std::min(x + 1, 60);
        const int below = std::min(y + 1, 34);
        return (whole.Row<uint8_t>(y)[3 * x] + whole.Row<uint8_t>(y)[3 * right] +
                whole.Row<uint8_t>(below)[3 * x] + whole.Row<uint8_t>(below)[3 * right]) /
               4.0;
    };
    for (const auto &[x, y] : {std::pair(0, 0), {15, 9}, {30, 4}, {7, 17}, {30, 17}})
        QVERIFY(std::abs(half.Row<uint8_t>(y)[3 * x] - mean(2 * x, 2 * y)) <= 1);
}

TEST_CLASS(TestImageLoading)
#include "tst_imageloading.moc"
