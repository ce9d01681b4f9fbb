#include "framework/filecontent.h"
#include "support/testsuite.h"
#include "testpictures.h"

#include <QTemporaryDir>
#include <QTest>

#include <exiv2/exiv2.hpp>

#include <sys/stat.h>
#include <tiffio.h>

using namespace Juv;

class TestFileFormat : public QObject
{
    Q_OBJECT

private slots:
    void nameAndContent_data();
    void nameAndContent();
    void rawTiff();
    void pipesHoldNothingUp();
    void moreThanOnePicture_data();
    void moreThanOnePicture();
    void transparency_data();
    void transparency();
};

void TestFileFormat::nameAndContent_data()
{
    QTest::addColumn<QByteArray>("content");
    QTest::addColumn<int>("byName");
    QTest::addColumn<int>("byContent");

    const QByteArray jpeg("\xff\xd8\xff\xe1", 4);
    const QByteArray tiff("II*\0\x08\0\0\0", 8);
    QTest::newRow("a.JPG") << jpeg << 0 << 0;
    QTest::newRow("a.b.tiff") << tiff << 1 << 1;
    QTest::newRow("wrong.tif") << jpeg << 1 << 0;
    QTest::newRow("a.NEF") << tiff << 8 << 8;
    QTest::newRow("a.jpe") << QByteArray("text") << 0 << -1;
    QTest::newRow("a.iiq") << QByteArray() << 27 << -1;
    QTest::newRow("folder.jpg/a") << tiff << -1 << 1;
}

void TestFileFormat::nameAndContent()
{
    QFETCH(QByteArray, content);
    const QTemporaryDir folder;
    QVERIFY(QDir(folder.path()).mkdir("folder.jpg"));
    const QString path = folder.filePath(QTest::currentDataTag());
    TestPictures::write(path, content);
    QTEST(int(GetFileFormatFromPath(path.toStdString())), "byName");
    QTEST(int(GetFileFormat(path.toStdString())), "byContent");
}

void TestFileFormat::rawTiff()
{
    const QTemporaryDir folder;
    TestPictures::writeDng(folder.filePath("raw.tif"), {64, 64});
    const std::string path = folder.filePath("raw.tif").toStdString();
    QCOMPARE(GetFileFormat(path), FileFormat::kRawTiff); // must not be saved over as a TIFF
    QCOMPARE(LoadInfoImage(path, {}, nullptr)->GetMetadata()->ImageKind(), 2);
}

void TestFileFormat::pipesHoldNothingUp()
{
    const QTemporaryDir folder;
    const std::string pipe = folder.filePath("a.jpg").toStdString();
    QCOMPARE(mkfifo(pipe.c_str(), 0600), 0);
    QCOMPARE(GetFileFormat(pipe), FileFormat::kNone);
    ImageStatus status;
    QVERIFY(!LoadFullImage(pipe, {}, &status));
    QCOMPARE(status.code, ImageStatusCode::CannotOpen);

    const std::string picture = folder.filePath("b.jpg").toStdString();
    QVERIFY(SavePixelDataWithExifDeduceFormat(*TestPictures::gradient({64, 64}), {}, picture, {},
                                              nullptr));
    QCOMPARE(mkfifo((picture + ".xmp").c_str(), 0600), 0);
    QVERIFY(LoadFullImage(picture, {{kImageLoadOptionXMPSidecar, true}}, nullptr));
}

void TestFileFormat::moreThanOnePicture_data()
{
    QTest::addColumn<QList<int>>("pages"); // by their kinds
    QTest::addColumn<QByteArray>("editorBlocks");
    QTest::addColumn<bool>("isMore");
    const QByteArray start("Adobe Photoshop Document Data Block\0", 36);
    QTest::newRow("one") << QList<int>{0} << QByteArray() << false;
    QTest::newRow("with preview and mask")
        << QList<int>{FILETYPE_REDUCEDIMAGE, 0, FILETYPE_MASK} << QByteArray() << false;
    QTest::newRow("two pages") << QList<int>{FILETYPE_PAGE, FILETYPE_PAGE} << QByteArray() << true;
    QTest::newRow("layers") << QList<int>{0} << start + "MIB8ryaL" << true;
    QTest::newRow("an editor's notes") << QList<int>{0} << start + "MIB8ttaP" << false;
}

void TestFileFormat::moreThanOnePicture()
{
    QFETCH(QList<int>, pages);
    QFETCH(QByteArray, editorBlocks);
    const QTemporaryDir folder;
    const QByteArray path = folder.filePath("a.tif").toLocal8Bit();
    TIFF *const tiff = TIFFOpen(path, "w");
    for (const int kind : pages) {
        TIFFSetField(tiff, TIFFTAG_SUBFILETYPE, kind);
        TIFFSetField(tiff, TIFFTAG_IMAGEWIDTH, 1);
        TIFFSetField(tiff, TIFFTAG_IMAGELENGTH, 1);
        TIFFSetField(tiff, TIFFTAG_BITSPERSAMPLE, 8);
        TIFFSetField(tiff, TIFFTAG_PHOTOMETRIC, PHOTOMETRIC_MINISBLACK);
        char pixel = 0;
        TIFFWriteScanline(tiff, &pixel, 0);
        TIFFWriteDirectory(tiff);
    }
    TIFFClose(tiff);
    if (!editorBlocks.isEmpty()) {
        const auto file = Exiv2::ImageFactory::open(path.toStdString());
        file->readMetadata();
        Exiv2::DataValue blocks(Exiv2::undefined);
        blocks.read(reinterpret_cast<const Exiv2::byte *>(editorBlocks.data()),
                    editorBlocks.size());
        file->exifData().add(Exiv2::ExifKey(0x935c, "Image"), &blocks);
        file->writeMetadata();
    }
    QTEST(HasOtherTiffPictures(path.toStdString()), "isMore");
}

void TestFileFormat::transparency_data()
{
    QTest::addColumn<int>("lastAlpha"); // below 0, the end of the picture is missing
    QTest::addColumn<bool>("isTiled");
    QTest::addColumn<int>("planes");
    QTest::addColumn<bool>("isTransparent");
    QTest::newRow("opaque") << 255 << false << 1 << false;
    QTest::newRow("one pixel") << 254 << false << 1 << true;
    QTest::newRow("one pixel, in tiles") << 0 << true << 1 << true;
    QTest::newRow("opaque, in tiles of one colour") << 255 << true << 4 << false;
    QTest::newRow("one pixel, in tiles of one colour") << 254 << true << 4 << true;
    QTest::newRow("nobody knows") << -1 << false << 1 << true;
}

void TestFileFormat::transparency()
{
    QFETCH(int, lastAlpha);
    QFETCH(bool, isTiled);
    QFETCH(int, planes);
    constexpr int kSide = 32;
    constexpr int kTile = 16;
    const QTemporaryDir folder;
    const QByteArray path = folder.filePath("a.tif").toLocal8Bit();
    TIFF *const tiff = TIFFOpen(path, "w");
    TIFFSetField(tiff, TIFFTAG_IMAGEWIDTH, kSide);
    TIFFSetField(tiff, TIFFTAG_IMAGELENGTH, kSide);
    TIFFSetField(tiff, TIFFTAG_BITSPERSAMPLE, 8);
    TIFFSetField(tiff, TIFFTAG_SAMPLESPERPIXEL, 4);
    TIFFSetField(tiff, TIFFTAG_PHOTOMETRIC, PHOTOMETRIC_RGB);
    const uint16_t alpha = EXTRASAMPLE_UNASSALPHA;
    TIFFSetField(tiff, TIFFTAG_EXTRASAMPLES, 1, &alpha);
    TIFFSetField(tiff, TIFFTAG_PLANARCONFIG,
                 planes > 1 ? PLANARCONFIG_SEPARATE : PLANARCONFIG_CONTIG);
    if (isTiled) {
        TIFFSetField(tiff, TIFFTAG_TILEWIDTH, kTile);
        TIFFSetField(tiff, TIFFTAG_TILELENGTH, kTile);
    } else {
        TIFFSetField(tiff, TIFFTAG_ROWSPERSTRIP, 5);
    }
    const int blocks = isTiled ? TIFFNumberOfTiles(tiff) : TIFFNumberOfStrips(tiff);
    for (int i = 0; i < blocks - (lastAlpha < 0); ++i) {
        const int pixels = isTiled ? kTile * kTile : kSide * std::min(5, kSide - 5 * i);
        QByteArray block(4 * pixels / planes, '\xff');
        if (i == blocks - 1)
            block.back() = char(lastAlpha);
        isTiled ? TIFFWriteEncodedTile(tiff, i, block.data(), block.size())
                : TIFFWriteEncodedStrip(tiff, i, block.data(), block.size());
    }
    TIFFClose(tiff);
    QTEST(HasTransparency(path.toStdString()), "isTransparent");
}

TEST_CLASS(TestFileFormat)
#include "tst_fileformat.moc"
