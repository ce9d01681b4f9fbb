#include "framework/replacementfile.h"
#include "support/ordinaryuser.h"
#include "support/testsuite.h"
#include "testpictures.h"

#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QTemporaryDir>
#include <QTest>

#include <exiv2/exiv2.hpp>

#include <cerrno>
#include <csignal>
#include <cstdarg>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <jpeglib.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/xattr.h>
#include <unistd.h>

using namespace Juv;

class TestImageSaving : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void everythingSurvives_data();
    void everythingSurvives();
    void oddTagsSurvive_data();
    void oddTagsSurvive();
    void whatIsNoLongerTrueIsLeftOut_data();
    void whatIsNoLongerTrueIsLeftOut();
    void rawTagsAreLeftOut();
    void previewsShowWhatWasSaved();
    void options();
    void jpegFilesAreAsGoodAsCodedInOneGo_data();
    void jpegFilesAreAsGoodAsCodedInOneGo();
    void tooManyPixelsForJpeg_data();
    void tooManyPixelsForJpeg();
    void tooMuchMetadataForJpeg();
    void fullDiskKeepsTheOldFile_data();
    void fullDiskKeepsTheOldFile();
    void fullShareIsNoticed();
    void readOnlyFolder();
    void filesOfOthers();
    void sharesThatTakeFilesInOneGo_data();
    void sharesThatTakeFilesInOneGo();
    void whatWasWrittenIsTold();
    void changesWithTheirTimePutBack();
    void changesInPlaceWithTheirTimePutBack();
    void newTimesAreNoNewContent();
    void lockedFilesAreNotReplaced();
    void linksStayLinks();
    void whatBelongsToTheFileStays();
    void otherFormatsAreRefused();

private:
    QString file(const QString &name) const { return m_folder->filePath(name); }
    bool save(const QString &name, const Dictionary &options = {}, ImageStatus *status = nullptr);

    std::unique_ptr<QTemporaryDir> m_folder;
    const Size m_size{240, 161};
};

namespace {

/// No file may grow beyond this, as if the disk were full.
class SmallDisk
{
public:
    explicit SmallDisk(rlim_t bytes)
    {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &m_before);
        const rlimit limit{bytes, m_before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~SmallDisk() { setrlimit(RLIMIT_FSIZE, &m_before); }

private:
    rlimit m_before;
};

/// While it lives, its folder is like the shares that the desktop opens: a file that holds
/// something can only be emptied, or get more at its end. Who may do that shows when it is opened.
class Share
{
public:
    explicit Share(const QString &folder) { s_folder = folder.toStdString(); }
    ~Share() { s_folder.clear(); }

    static int refusal(std::string_view path, int flags)
    {
        if (s_folder.empty() || !path.starts_with(s_folder) || (flags & O_ACCMODE) == O_RDONLY)
            return 0;
        if (path.ends_with("protected.jpg"))
            return EACCES;
        return flags & (O_EXCL | O_TRUNC | O_APPEND) ? 0 : ENOTSUP;
    }

private:
    static inline std::string s_folder;
};

/// Takes the place of the system's function.
extern "C" int openOnShare(const char *path, int flags, ...) __asm__("open");
int openOnShare(const char *path, int flags, ...)
{
    va_list rest;
    va_start(rest, flags);
    const mode_t mode = flags & O_CREAT ? va_arg(rest, mode_t) : 0;
    va_end(rest);
    errno = Share::refusal(path, flags);
    return errno ? -1 : int(syscall(SYS_openat, AT_FDCWD, path, flags, mode));
}

/// Some shares report only when a file is closed that they are full.
bool s_isShareFull = false;

/// Takes the place of the system's function, but not within `std::fclose`.
extern "C" int close(int file)
{
    const long result = syscall(SYS_close, file);
    errno = s_isShareFull ? ENOSPC : errno;
    return s_isShareFull ? -1 : int(result);
}

void writeInOneGo(const PixelData &pixels, int quality, const std::string &path)
{
    std::FILE *const file = std::fopen(path.c_str(), "wb");
    jpeg_error_mgr errors;
    jpeg_compress_struct codec;
    codec.err = jpeg_std_error(&errors);
    jpeg_create_compress(&codec);
    jpeg_stdio_dest(&codec, file);
    codec.image_width = pixels.Width();
    codec.image_height = pixels.Height();
    codec.input_components = 3;
    codec.in_color_space = JCS_RGB;
    jpeg_set_defaults(&codec);
    jpeg_set_quality(&codec, quality, TRUE);
    if (quality >= 90)
        codec.comp_info[0].h_samp_factor = codec.comp_info[0].v_samp_factor = 1;
    jpeg_start_compress(&codec, TRUE);
    for (int y = 0; y < pixels.Height(); ++y) {
        JSAMPROW row = const_cast<uint8_t *>(pixels.Row<uint8_t>(y));
        jpeg_write_scanlines(&codec, &row, 1);
    }
    jpeg_finish_compress(&codec);
    jpeg_destroy_compress(&codec);
    std::fclose(file);
}

} // namespace

void TestImageSaving::init()
{
    m_folder = std::make_unique<QTemporaryDir>();
}

bool TestImageSaving::save(const QString &name, const Dictionary &options, ImageStatus *status)
{
    const ImagePtr image = CreateImageFromPixelData(TestPictures::gradient(m_size));
    return image->SaveDeduceFormat(file(name).toStdString(), options, {}, status);
}

void TestImageSaving::everythingSurvives_data()
{
    QTest::addColumn<QString>("source");
    QTest::addColumn<QString>("saved");
    QTest::addColumn<bool>("isDeep");
    QTest::newRow("JPEG to JPEG") << "a.jpg"
                                  << "b.jpg" << false;
    QTest::newRow("JPEG to TIFF") << "a.jpg"
                                  << "b.tiff" << false;
    QTest::newRow("TIFF to JPEG") << "a.tif"
                                  << "b.jpeg" << false;
    QTest::newRow("TIFF to TIFF, 16 bits") << "a.tif"
                                           << "b.tif" << true;
    QTest::newRow("JPEG over itself") << "a.jpg"
                                      << "a.jpg" << false;
}

void TestImageSaving::everythingSurvives()
{
    QFETCH(QString, source);
    QFETCH(QString, saved);
    QFETCH(bool, isDeep);
    const std::pair<const char *, const char *> kept[] = {
        {"Exif.Photo.DateTimeOriginal", "2024:05:17 18:30:12"},
        {"Exif.Photo.OffsetTimeOriginal", "+02:00"},
        {"Exif.GPSInfo.GPSLatitude", "48/1 12/1 3000/100"},
        {"Exif.Image.Make", "Lumen"},
        {"Exif.Image.Copyright", "A. Photographer"},
        {"Exif.Photo.LensModel", "24-70 mm"},
        {"Xmp.dc.source", "a film"},
        {"Iptc.Application2.City", "Graz"},
    };
    const auto type = isDeep ? SampleType::kUInt16 : SampleType::kUInt8;
    const auto pixels = TestPictures::gradient(m_size, type);
    const ImagePtr original = CreateImageFromPixelData(pixels, ColorSpace::AdobeRGB());
    const Dictionary options{{kImageSaveOptionJPEGQuality, 95},
                             {kImageSaveOptionCustomSoftwareTag, "Juv Orthane 5"}};
    QVERIFY(original->SaveDeduceFormat(file(source).toStdString(), options, {}, nullptr));
    TestPictures::writeTags(file(source), {std::begin(kept), std::end(kept)});
    TestPictures::writeTags(file(source), {{"Exif.Image.Orientation", "6"},
                                           {"Exif.Image.Software", "Camera 1.0"},
                                           {"Exif.Image.XResolution", "300/1"},
                                           {"Xmp.tiff.Orientation", "6"}});
    const QByteArray resolution = TestPictures::readTag(file(source), "Exif.Image.XResolution");

    const ImagePtr loaded = LoadFullImage(file(source).toStdString(), {}, nullptr);
    ImageStatus status;
    QVERIFY2(loaded->SaveDeduceFormat(file(saved).toStdString(), options, loaded->GetMetadata(),
                                      &status),
             status.message.c_str());

    const ImagePtr result = LoadFullImage(file(saved).toStdString(), {}, &status);
    QVERIFY2(result, status.message.c_str());
    QCOMPARE(result->SampleType(), type);
    QVERIFY(TestPictures::difference(*result->Pixels(), *pixels) < 2);
    QCOMPARE(result->GetColorSpace()->IccBytes(), ColorSpace::AdobeRGB()->IccBytes());
    for (const auto &[key, value] : kept)
        QCOMPARE(TestPictures::readTag(file(saved), key), QByteArray(value));
    QCOMPARE(TestPictures::readTag(file(saved), "Exif.Image.XResolution"), resolution);
    QCOMPARE(TestPictures::readTag(file(saved), "Exif.Image.Orientation"), QByteArray("1"));
    QCOMPARE(TestPictures::readTag(file(saved), "Xmp.tiff.Orientation"), QByteArray("1"));
    QCOMPARE(TestPictures::readTag(file(saved), "Exif.Image.Software"),
             QByteArray("Juv Orthane 5"));
    QCOMPARE(TestPictures::readTag(file(saved), "Exif.Photo.PixelXDimension"), QByteArray("240"));
    QCOMPARE(QDir(m_folder->path()).entryList(QDir::Files | QDir::Hidden).size(),
             source == saved ? 1 : 2);
}

void TestImageSaving::oddTagsSurvive_data()
{
    QTest::addColumn<QString>("source");
    QTest::addColumn<QString>("saved");
    QTest::newRow("JPEG to JPEG") << "a.jpg"
                                  << "b.jpg";
    QTest::newRow("JPEG to TIFF") << "a.jpg"
                                  << "b.tif";
    QTest::newRow("TIFF to JPEG") << "a.tif"
                                  << "b.jpg";
    QTest::newRow("TIFF to TIFF") << "a.tif"
                                  << "b.tif";
}

void TestImageSaving::oddTagsSurvive()
{
    QFETCH(QString, source);
    QFETCH(QString, saved);
    QVERIFY(save(source));
    const auto camera = Exiv2::ImageFactory::open(file(source).toStdString());
    camera->readMetadata();
    camera->exifData()["Exif.Image.Make"] = "NIKON";
    const Exiv2::ExifKey secondSaturation(170, "Nikon3"); // 148 has the same name
    const Exiv2::AsciiValue vivid("VIVID");
    camera->exifData().add(secondSaturation, &vivid);
    const Exiv2::AsciiValue nothing;
    camera->exifData().add(Exiv2::ExifKey("Exif.Photo.SubSecTime"), &nothing);
    camera->xmpData()["Xmp.dc.source"] = "Graz _mdash;";
    camera->xmpData()["Xmp.tiff.Orientation"] = "6";
    camera->writeMetadata();
    QByteArray bytesOfSource = TestPictures::read(file(source));
    bytesOfSource.replace("Graz _mdash;", "Graz &mdash;"); // XML knows no such character
    TestPictures::write(file(source), bytesOfSource);

    const ImagePtr loaded = LoadFullImage(file(source).toStdString(), {}, nullptr);
    ImageStatus status;
    QVERIFY2(
        loaded->SaveDeduceFormat(file(saved).toStdString(), {}, loaded->GetMetadata(), &status),
        status.message.c_str());
    const auto written = Exiv2::ImageFactory::open(file(saved).toStdString());
    written->readMetadata();
    const Exiv2::ExifData &exif = written->exifData();
    const auto kept = std::find_if(exif.begin(), exif.end(), [](const Exiv2::Exifdatum &entry) {
        return entry.groupName() == "Nikon3" && entry.tag() == 170;
    });
    QVERIFY(kept != exif.end());
    QCOMPARE(kept->toString(), std::string("VIVID"));
    const QByteArray bytes = TestPictures::read(file(saved));
    QVERIFY(bytes.contains("Graz &mdash;"));
    QVERIFY(bytes.contains("tiff:Orientation=\"1\""));
}

void TestImageSaving::whatIsNoLongerTrueIsLeftOut_data()
{
    QTest::addColumn<QString>("source");
    QTest::addColumn<QByteArray>("caption");
    for (const char *source : {"a.jpg", "a.tif"}) {
        QTest::addRow("%s", source) << source << QByteArray("Graz _mdash;");
        QTest::addRow("%s, XMP that nobody can read", source)
            << source << QByteArray("Graz &mdash;");
    }
}

void TestImageSaving::whatIsNoLongerTrueIsLeftOut()
{
    QFETCH(QString, source);
    QFETCH(QByteArray, caption);
    const QByteArray packet = R"(<x:xmpmeta xmlns:x="adobe:ns:meta/">
<rdf:RDF xmlns:rdf="http://www.w3.org/1999/02/22-rdf-syntax-ns#"><rdf:Description rdf:about=""
 xmlns:dc="http://purl.org/dc/elements/1.1/" xmlns:stArea="http://ns.adobe.com/xmp/sType/Area#"
 xmlns:mwg-rs="http://www.metadataworkinggroup.com/schemas/regions/"
 xmlns:Camera="http://ns.google.com/photos/1.0/camera/" Camera:MotionPhoto="1" Camera:BurstID="b7"
 xmlns:c="http://ns.google.com/photos/1.0/container/" dc:source="Graz _mdash;">
 <c:Directory><rdf:Seq><rdf:li c:Mime="video/mp4"/></rdf:Seq></c:Directory><mwg-rs:Regions rdf:parseType="Resource"><mwg-rs:RegionList><rdf:Bag>
 <rdf:li rdf:parseType="Resource"><mwg-rs:Area stArea:x="0.4" stArea:y="0.3" stArea:unit="normalized"/>
 <mwg-rs:Name>Anna</mwg-rs:Name></rdf:li></rdf:Bag></mwg-rs:RegionList></mwg-rs:Regions>
</rdf:Description></rdf:RDF></x:xmpmeta>)";
    QVERIFY(save(source));
    const auto file = Exiv2::ImageFactory::open(this->file(source).toStdString());
    file->readMetadata();
    const Exiv2::AsciiValue layers("Adobe Photoshop Document Data Block");
    file->exifData().add(Exiv2::ExifKey(0x935c, "Image"), &layers);
    file->exifData()["Exif.Photo.SubjectLocation"] = "20 30";
    Exiv2::DataValue damaged(Exiv2::TypeId(77)); // there is no such type
    damaged.read("1 2");
    file->exifData().add(Exiv2::ExifKey("Exif.Image.DocumentName"), &damaged);
    file->setXmpPacket(packet.toStdString());
    file->writeXmpFromPacket(true);
    file->writeMetadata();
    QByteArray written = TestPictures::read(this->file(source));
    QVERIFY(written.contains("Anna"));
    TestPictures::write(this->file(source), written.replace("Graz _mdash;", caption));

    const ImagePtr loaded = LoadFullImage(this->file(source).toStdString(), {}, nullptr);
    for (const char *name : {"b.jpg", "b.tif"}) {
        const std::string saved = this->file(name).toStdString();
        QVERIFY(loaded->SaveDeduceFormat(saved, {}, loaded->GetMetadata(), nullptr));
        const QByteArray bytes = TestPictures::read(this->file(name));
        QVERIFY(bytes.contains(caption));
        QVERIFY(bytes.contains("BurstID"));
        for (const char *untrue : {"MotionPhoto", "video/mp4", "Anna", "Document Data Block"})
            QVERIFY2(!bytes.contains(untrue), untrue);
        QCOMPARE(TestPictures::readTag(this->file(name), "Exif.Image.DocumentName"), QByteArray());
        QCOMPARE(TestPictures::readTag(this->file(name), "Exif.Photo.SubjectLocation"),
                 QByteArray());
    }
}

void TestImageSaving::rawTagsAreLeftOut()
{
    TestPictures::writeDng(file("raw.dng"), {64, 64});
    const ImagePtr raw = LoadFullImage(file("raw.dng").toStdString(), {}, nullptr);
    for (const char *name : {"saved.jpg", "saved.tif"}) {
        QVERIFY(raw->SaveDeduceFormat(file(name).toStdString(), {}, raw->GetMetadata(), nullptr));
        QCOMPARE(TestPictures::readTag(file(name), "Exif.Image.DNGVersion"), QByteArray());
        QCOMPARE(TestPictures::readTag(file(name), "Exif.Image.Model"), QByteArray("One"));
        const ImagePtr saved = LoadFullImage(file(name).toStdString(), {}, nullptr);
        QVERIFY(saved && saved->Size() == raw->Size());
    }
}

void TestImageSaving::previewsShowWhatWasSaved()
{
    // a camera's picture, with a preview in the maker's notes that is larger than the thumbnail
    QVERIFY(save("camera.jpg") && save("preview.jpg"));
    const QByteArray preview = TestPictures::read(file("preview.jpg"));
    const auto camera = Exiv2::ImageFactory::open(file("camera.jpg").toStdString());
    camera->readMetadata();
    Exiv2::ExifData &exif = camera->exifData();
    exif["Exif.Image.Make"] = "NIKON";
    exif["Exif.Nikon3.Quality"] = "FINE";
    exif["Exif.NikonPreview.JPEGInterchangeFormatLength"] = uint32_t(preview.size());
    Exiv2::Exifdatum &start = exif["Exif.NikonPreview.JPEGInterchangeFormat"];
    start = uint32_t(0);
    start.setDataArea(reinterpret_cast<const Exiv2::byte *>(preview.data()), preview.size());
    camera->setComment("Typed in a viewer");
    camera->writeMetadata();
    const ImagePtr before = LoadSmallImage(file("camera.jpg").toStdString(), nullptr);
    QCOMPARE(before->Size(), m_size);

    auto corrected = TestPictures::gradient({300, 300});
    std::memset(corrected->Buffer(), 200, 300 * 300 * 3);
    QVERIFY(SavePixelDataWithExifDeduceFormat(*corrected, before->GetMetadata(),
                                              file("camera.jpg").toStdString(), {}, nullptr));
    const ImagePtr after = LoadSmallImage(file("camera.jpg").toStdString(), nullptr);
    QCOMPARE(after->Size(), (Size{160, 160}));
    QCOMPARE(int(after->Pixels()->Row<uint8_t>(80)[240]), 200);
    QCOMPARE(TestPictures::readTag(file("camera.jpg"), "Exif.Nikon3.Quality"), QByteArray("FINE"));
    QVERIFY(TestPictures::read(file("camera.jpg")).contains("Typed in a viewer"));
}

void TestImageSaving::options()
{
    const auto sizeWith = [&](const char *name, const Dictionary &options) {
        return save(name, options) ? QFileInfo(file(name)).size() : 0;
    };
    const qint64 worst = sizeWith("a.jpg", {{kImageSaveOptionJPEGQuality, 1}});
    const qint64 best = sizeWith("a.jpg", {{kImageSaveOptionJPEGQuality, 100}});
    QVERIFY(worst < best);
    QCOMPARE(sizeWith("a.jpg", {{kImageSaveOptionJPEGQuality, -20}}), worst);
    QCOMPARE(sizeWith("a.jpg", {{kImageSaveOptionJPEGQuality, 1000}}), best);
    QVERIFY(2 * sizeWith("a.tif", {{kImageSaveOptionTIFFCompression, true}}) <
            sizeWith("b.tif", {}));

    const auto deep = TestPictures::gradient(m_size, SampleType::kUInt16);
    QVERIFY(SavePixelDataWithExifDeduceFormat(*deep, {}, file("c.tif").toStdString(),
                                              {{kImageSaveOptionTIFFForce8bits, true}}, nullptr));
    const ImagePtr saved = LoadFullImage(file("c.tif").toStdString(), {}, nullptr);
    QCOMPARE(saved->SampleType(), SampleType::kUInt8);
    QCOMPARE(TestPictures::difference(*saved->Pixels(), *TestPictures::gradient(m_size)), 0.0);
}

void TestImageSaving::jpegFilesAreAsGoodAsCodedInOneGo_data()
{
    QTest::addColumn<Size>("size");
    QTest::addColumn<int>("quality");
    for (const int quality : {75, 95}) {
        for (const Size size : {Size{1, 1}, {33, 128}, {301, 129}, {64, 1283}, {40000, 150}})
            QTest::addRow("%d x %d, quality %d", size.width, size.height, quality)
                << size << quality;
    }
}

void TestImageSaving::jpegFilesAreAsGoodAsCodedInOneGo()
{
    QFETCH(Size, size);
    QFETCH(int, quality);
    const auto pixels = TestPictures::gradient(size);
    for (int i = 0; i < size.width * size.height; ++i) // some detail, also from line to line
        pixels->Row<uint8_t>(i / size.width)[i % size.width * 3 + 2] = uint8_t(i * 37 % 200);
    writeInOneGo(*pixels, quality, file("plain.jpg").toStdString());
    QVERIFY(SavePixelDataWithExifDeduceFormat(
        *pixels, {}, file("strips.jpg").toStdString(),
        {{kImageSaveOptionJPEGQuality, quality}, {kImageSaveOptionEXIFData, false}}, nullptr));

    ImageStatus status;
    const ImagePtr plain = LoadFullImage(file("plain.jpg").toStdString(), {}, nullptr);
    const ImagePtr strips = LoadFullImage(file("strips.jpg").toStdString(), {}, &status);
    QVERIFY2(strips, status.message.c_str());
    QCOMPARE(TestPictures::difference(*strips->Pixels(), *plain->Pixels()), 0.0);
    const qint64 profile = ColorSpace::sRGB()->IccBytes().size() + 100;
    QVERIFY(QFileInfo(file("strips.jpg")).size() <
            1.01 * QFileInfo(file("plain.jpg")).size() + profile);
}

void TestImageSaving::tooManyPixelsForJpeg_data()
{
    QTest::addColumn<Size>("size");
    QTest::addColumn<bool>("fits");
    QTest::newRow("highest") << Size{8, 65500} << true;
    QTest::newRow("too high") << Size{8, 65501} << false;
    QTest::newRow("far too high") << Size{8, 66000} << false;
    QTest::newRow("too wide") << Size{65501, 8} << false;
}

void TestImageSaving::tooManyPixelsForJpeg()
{
    QFETCH(Size, size);
    QFETCH(bool, fits);
    QVERIFY(save("a.jpg"));
    const QByteArray before = TestPictures::read(file("a.jpg"));
    ImageStatus status;
    QCOMPARE(SavePixelDataWithExifDeduceFormat(*TestPictures::gradient(size), {},
                                               file("a.jpg").toStdString(), {}, &status),
             fits);
    if (!fits) {
        QCOMPARE(status.code, ImageStatusCode::CannotWrite);
        QCOMPARE(TestPictures::read(file("a.jpg")), before);
        return;
    }
    const ImagePtr saved = LoadFullImage(file("a.jpg").toStdString(), {}, nullptr);
    QVERIFY(saved && saved->Size() == size);
}

void TestImageSaving::tooMuchMetadataForJpeg()
{
    QVERIFY(save("a.tif"));
    const std::string history(100'000, 'h');
    const std::string notes(80'000, 'n');
    std::vector<std::string> versions; // each smaller than any text
    for (int i = 1; i <= 2000; ++i)
        versions.push_back("Xmp.xmpMM.Versions[" + std::to_string(i) + "]/stVer:version");
    std::vector<std::pair<const char *, const char *>> tags{
        {"Xmp.photoshop.History", history.c_str()},
        {"Xmp.dc.source", "a film"},
        {"Exif.Image.Make", "Lumen"},
        {"Exif.Photo.UserComment", notes.c_str()},
        {"Xmp.xmpMM.Versions", "type=Seq"}};
    for (const std::string &version : versions)
        tags.emplace_back(version.c_str(), "1.0");
    TestPictures::writeTags(file("a.tif"), tags);
    const ImagePtr image = LoadFullImage(file("a.tif").toStdString(), {}, nullptr);
    QVERIFY(
        image->SaveDeduceFormat(file("b.jpg").toStdString(), {}, image->GetMetadata(), nullptr));
    QVERIFY(LoadFullImage(file("b.jpg").toStdString(), {}, nullptr));
    QCOMPARE(TestPictures::readTag(file("b.jpg"), "Xmp.dc.source"), QByteArray("a film"));
    QCOMPARE(TestPictures::readTag(file("b.jpg"), "Exif.Image.Make"), QByteArray("Lumen"));
}

void TestImageSaving::fullDiskKeepsTheOldFile_data()
{
    QTest::addColumn<QString>("name");
    QTest::newRow("JPEG") << "a.jpg";
    QTest::newRow("TIFF") << "a.tif";
}

void TestImageSaving::fullDiskKeepsTheOldFile()
{
    QFETCH(QString, name);
    QVERIFY(save(name));
    const QByteArray before = TestPictures::read(file(name));
    ImageStatus status;
    for (const int bytes : {0, 1000, int(before.size()) - 1}) {
        const SmallDisk disk(bytes);
        QVERIFY(!save(name, {}, &status));
        QCOMPARE(status.code, ImageStatusCode::CannotWrite);
        QVERIFY(!status.message.empty());
    }
    QCOMPARE(TestPictures::read(file(name)), before);
    QCOMPARE(QDir(m_folder->path()).entryList(QDir::Files | QDir::Hidden), QStringList(name));
}

void TestImageSaving::fullShareIsNoticed()
{
    ImageStatus status;
    s_isShareFull = true;
    const bool isSaved = save("a.tif", {}, &status);
    s_isShareFull = false;
    QVERIFY(!isSaved);
    QCOMPARE(status.code, ImageStatusCode::DiskFull);
}

void TestImageSaving::readOnlyFolder()
{
    QVERIFY(save("open.jpg", {{kImageSaveOptionJPEGQuality, 50}}));
    QVERIFY(save("closed.jpg"));
    const QByteArray before = TestPictures::read(file("closed.jpg"));
    QFile::setPermissions(file("open.jpg"), QFile::Permissions(0x6666));
    QFile::setPermissions(file("closed.jpg"), QFile::Permissions(0x4444));
    QFile::setPermissions(m_folder->path(), QFile::Permissions(0x5555));
    {
        const OrdinaryUser user;
        QVERIFY(!save("new.jpg"));
        QVERIFY(!save("closed.jpg"));
        QVERIFY(save("open.jpg")); // written in place
        const SmallDisk disk(1000);
        QVERIFY(!save("open.jpg"));
    }
    QFile::setPermissions(m_folder->path(), QFile::Permissions(0x7700));
    QCOMPARE(TestPictures::read(file("closed.jpg")), before);
    QCOMPARE(TestPictures::read(file("open.jpg")), before);
}

void TestImageSaving::filesOfOthers()
{
    // in a folder where everybody may write, but nobody may replace what isn't his
    QVERIFY(save("shared.jpg", {{kImageSaveOptionJPEGQuality, 50}}));
    const QByteArray before = TestPictures::read(file("shared.jpg"));
    chmod(file("shared.jpg").toLocal8Bit(), 0666);
    chmod(m_folder->path().toLocal8Bit(), 01777);
    {
        const OrdinaryUser user;
        QVERIFY(save("shared.jpg"));
    }
    QVERIFY(TestPictures::read(file("shared.jpg")) != before);
    QCOMPARE(QFileInfo(file("shared.jpg")).ownerId(), getuid());

    if (getuid() != 0)
        return;
    QCOMPARE(chown(file("shared.jpg").toLocal8Bit(), 1234, 1234), 0);
    QVERIFY(save("shared.jpg"));
    QCOMPARE(QFileInfo(file("shared.jpg")).ownerId(), 1234u);
}

void TestImageSaving::sharesThatTakeFilesInOneGo_data()
{
    QTest::addColumn<QString>("name");
    QTest::addColumn<bool>("isFolderOpen");
    QTest::newRow("JPEG") << "a.jpg" << true;
    QTest::newRow("TIFF") << "a.tif" << true;
    QTest::newRow("in a protected folder") << "a.jpg" << false;
}

void TestImageSaving::sharesThatTakeFilesInOneGo()
{
    QFETCH(QString, name);
    QFETCH(bool, isFolderOpen);
    QVERIFY(save(name) && save("protected.jpg"));
    const QByteArray before = TestPictures::read(file(name));
    QFile::setPermissions(file(name), QFile::Permissions(0x6666));
    QFile::setPermissions(m_folder->path(), QFile::Permissions(isFolderOpen ? 0x7777 : 0x5555));
    const Dictionary options{{kImageSaveOptionTIFFCompression, true},
                             {kImageSaveOptionJPEGQuality, 50}};
    {
        const OrdinaryUser user;
        const Share share(m_folder->path());
        ImageStatus status;
        QVERIFY2(save(name, options, &status), status.message.c_str());
        QVERIFY(!save("protected.jpg", options));
        const SmallDisk disk(1000);
        QVERIFY(!save(name, options));
    }
    QFile::setPermissions(m_folder->path(), QFile::Permissions(0x7700));
    QVERIFY(TestPictures::read(file(name)).size() < before.size());
    QVERIFY(LoadFullImage(file(name).toStdString(), {}, nullptr));
    QCOMPARE(QDir(m_folder->path()).entryList(QDir::Files | QDir::Hidden),
             QStringList({name, "protected.jpg"}));
}

void TestImageSaving::whatWasWrittenIsTold()
{
    const auto isTold = [&] {
        FileStamp written;
        const std::string path = file("a.jpg").toStdString();
        return SavePixelDataWithExifDeduceFormat(*TestPictures::gradient(m_size), {}, path, {},
                                                 nullptr, nullptr, {}, &written) &&
               written.size > 0 && written == StampOf(path);
    };
    QVERIFY(isTold()); // a new file
    QVERIFY(isTold()); // one that is replaced
    QFile::setPermissions(file("a.jpg"), QFile::Permissions(0x6666));
    QFile::setPermissions(m_folder->path(), QFile::Permissions(0x5555));
    const OrdinaryUser user;
    QVERIFY(isTold()); // one that is written in place
}

void TestImageSaving::changesWithTheirTimePutBack()
{
    TestPictures::write(file("a.jpg"), "before");
    const FileStamp before = StampOf(file("a.jpg").toStdString());
    if (before.created == 0)
        QSKIP("This disk doesn't know when files were created");
    QVERIFY(QFile::setPermissions(file("a.jpg"), QFile::Permissions(0x6600)));
    QCOMPARE(link(file("a.jpg").toLocal8Bit(), file("backup.jpg").toLocal8Bit()), 0);
    QVERIFY(QFile::rename(file("a.jpg"), file("b.jpg")));
    QVERIFY(StampOf(file("b.jpg").toStdString()) == before);

    QTest::qSleep(20); // the disk's clock ticks every few milliseconds
    TestPictures::write(file("a.jpg"), "behind");
    using std::filesystem::last_write_time;
    last_write_time(file("a.jpg").toStdString(), last_write_time(file("b.jpg").toStdString()));
    const FileStamp changed = StampOf(file("a.jpg").toStdString());
    QCOMPARE(changed.modified, before.modified);
    QVERIFY(changed != before);
    QVERIFY(changed.StringRepr() != before.StringRepr());
}

void TestImageSaving::changesInPlaceWithTheirTimePutBack()
{
    QVERIFY(save("a.tif"));
    TestPictures::writeTags(file("a.tif"),
                            {{"Exif.Photo.DateTimeOriginal", "2024:05:17 18:30:12"}});
    const std::string path = file("a.tif").toStdString();
    const auto time = std::filesystem::last_write_time(path);
    const FileStamp before = StampOf(path);
    QByteArray bytes = TestPictures::read(file("a.tif"));
    QFile sameFile(file("a.tif"));
    QVERIFY(sameFile.open(QIODevice::ReadWrite));
    QVERIFY(sameFile.write(bytes.replace("2024:05:17", "2024:05:18")) == bytes.size());
    sameFile.close();
    std::filesystem::last_write_time(path, time);

    const FileStamp changed = StampOf(path);
    QCOMPARE(changed.size, before.size);
    QCOMPARE(changed.modified, before.modified);
    QVERIFY(changed != before);
    QVERIFY(changed.StringRepr() != before.StringRepr());
}

void TestImageSaving::newTimesAreNoNewContent()
{
    QVERIFY(save("a.jpg") && save("a.tif"));
    const std::string jpeg = file("a.jpg").toStdString();
    const std::string tiff = file("a.tif").toStdString();
    const FileStamp savedJpeg = StampOf(jpeg);
    const FileStamp savedTiff = StampOf(tiff);
    for (const std::string &path : {jpeg, tiff})
        std::filesystem::last_write_time(path, std::filesystem::file_time_type());
    QVERIFY(!HasNewContent(jpeg, savedJpeg));
    QVERIFY(HasNewContent(tiff, savedTiff)); // its middle may have changed

    TestPictures::writeTags(file("a.jpg"), {{"Exif.Image.Artist", "Ana"}});
    QVERIFY(HasNewContent(jpeg, savedJpeg));
    QVERIFY(HasNewContent(jpeg, {}));
    QFile::remove(file("a.jpg"));
    QVERIFY(!HasNewContent(jpeg, savedJpeg));
}

// Nobody can read them, so nobody may say either that they were changed.
void TestImageSaving::lockedFilesAreNotReplaced()
{
    QVERIFY(save("a.jpg"));
    const std::string path = file("a.jpg").toStdString();
    const FileStamp before = StampOf(path);
    QFile::setPermissions(file("a.jpg"), QFile::Permissions(0x2222));
    QFile::setPermissions(m_folder->path(), QFile::Permissions(0x7777));
    const OrdinaryUser user;
    QVERIFY(!HasNewContent(path, before));
    ImageStatus status;
    QVERIFY(!save("a.jpg", {{kImageSaveOptionReplacedStamp, before.StringRepr()}}, &status));
    QCOMPARE(status.code, ImageStatusCode::CannotWrite);
}

void TestImageSaving::linksStayLinks()
{
    QVERIFY(save("real.jpg"));
    QVERIFY(QFile::link(file("real.jpg"), file("link.jpg")));
    QVERIFY(save("link.jpg", {{kImageSaveOptionJPEGQuality, 20}}));
    QVERIFY(QFileInfo(file("link.jpg")).isSymLink());
    QCOMPARE(TestPictures::read(file("real.jpg")), TestPictures::read(file("link.jpg")));
}

void TestImageSaving::whatBelongsToTheFileStays()
{
    const auto touch = [this](const QString &name, const QDateTime &time) {
        QFile part(file(name));
        return part.open(QIODevice::WriteOnly) &&
               part.setFileTime(time, QFileDevice::FileModificationTime);
    };
    QVERIFY(touch(".juv-1.part", QDateTime::currentDateTime().addDays(-2)));
    QVERIFY(touch(".juv-2.part", QDateTime::currentDateTime()));
    QVERIFY(save("tagged.jpg"));
    const QByteArray path = file("tagged.jpg").toLocal8Bit();
    const bool hasTags = setxattr(path, "user.xdg.tags", "holiday", 7, 0) == 0;
    QVERIFY(save("tagged.jpg", {{kImageSaveOptionJPEGQuality, 20}}));
    char tags[8] = {};
    if (hasTags) { // not every disk can keep them
        QCOMPARE(getxattr(path, "user.xdg.tags", tags, sizeof tags), ssize_t(7));
        QCOMPARE(tags, "holiday");
    }
    QCOMPARE(QDir(m_folder->path()).entryList(QDir::Files | QDir::Hidden),
             QStringList({".juv-2.part", "tagged.jpg"})); // the other one may still be written
}

void TestImageSaving::otherFormatsAreRefused()
{
    for (const char *name : {"a.png", "a.dng", "a"}) {
        ImageStatus status;
        QVERIFY(!save(name, {}, &status));
        QCOMPARE(status.code, ImageStatusCode::UnsupportedOutput);
        QVERIFY(!QFile::exists(file(name)));
    }
}

TEST_CLASS(TestImageSaving)
#include "tst_imagesaving.moc"
