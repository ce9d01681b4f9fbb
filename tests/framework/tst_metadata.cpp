#include "framework/metadatatags.h"
#include "support/testsuite.h"
#include "testpictures.h"

#include <QTemporaryDir>
#include <QTest>

using namespace Juv;

class TestMetadata : public QObject
{
    Q_OBJECT

private slots:
    void tagItems();
    void fieldOfView_data();
    void fieldOfView();
    void originals_data();
    void originals();
    void histories_data();
    void histories();
    void lensByNumber_data();
    void lensByNumber();
    void updatedCopies();
    void exifValues();
    void fromXmp();
    void unreadableFiles();
    void shortenedWhileRead();
};

namespace {

using Tag = Metadata::TagId;
using Notes = std::vector<std::pair<const char *, const char *>>;

MetadataPtr metadataWith(const std::vector<std::pair<const char *, Exif::Item>> &entries)
{
    Exif exif;
    for (const auto &[key, value] : entries)
        exif.SetValue(key, value);
    return Metadata::CreateMetadata_Legacy(exif);
}

} // namespace

void TestMetadata::tagItems()
{
    const MetadataPtr metadata = metadataWith({
        {"Exif.Photo.ISOSpeedRatings", 400},
        {"Exif.Photo.FNumber", 2.8},
        {"Exif.Photo.ExposureTime", 0.004},
        {"Exif.Photo.DateTimeOriginal", "2024:05:17 18:30:12"},
        {"Exif.Photo.SubSecTimeOriginal", "25"},
        {"Exif.Photo.OffsetTimeOriginal", "-05:30"},
        {"Exif.Image.Make", "Lumen "},
    });
    QCOMPARE(std::get<int>(*metadata->GetTagItem(5)), 400);
    QCOMPARE(std::get<double>(*metadata->GetTagItem(6)), 2.8);
    QCOMPARE(std::get<double>(*metadata->GetTagItem(7)), 0.004);
    const auto time = std::get<Metadata::DateTime>(*metadata->GetTagItem(11));
    QCOMPARE(QDateTime({time.year, time.month, time.day},
                       {time.hour, time.minute, time.second, time.millisecond}),
             QDateTime({2024, 5, 17}, {18, 30, 12, 250}));
    const Metadata::TimeZoneOffset zone = time.timeZoneOffset;
    QVERIFY(zone.present && zone.sign == 1 && zone.hours == 5 && zone.minutes == 30);
    QCOMPARE(std::get<std::string>(*metadata->GetTagItem(14)), std::string("Lumen"));
    QVERIFY(!metadata->GetTagItem(17));
    QVERIFY(!metadata->GetTagItem(66));
    QCOMPARE(metadata->ImageKind(), 4);

    const MetadataPtr coded = metadataWith({{"Exif.CanonSi.ISOSpeed", 160}});
    QCOMPARE(std::get<int>(*coded->GetTagItem(Tag::kIsoSpeed)), 100);
    QCOMPARE(metadataWith({{"Exif.Image.Make", "Scanner"}})->ImageKind(), 0);
    QVERIFY(!Metadata().GetExifRepresentation());
}

void TestMetadata::fieldOfView_data()
{
    QTest::addColumn<double>("stated");
    QTest::addColumn<double>("focalLength");
    QTest::addColumn<double>("pixelsPerInch"); // on the sensor
    QTest::addColumn<double>("expected");      // 0 for none

    QTest::newRow("stated") << 24.0 << 16.0 << 0.0 << 24.0;
    QTest::newRow("from the sensor") << 0.0 << 16.0 << 6000 / (23.5 / 25.4) << 24.5;
    QTest::newRow("focal length alone") << 0.0 << 16.0 << 0.0 << 0.0;
    QTest::newRow("absurd sensor") << 0.0 << 16.0 << 72.0 << 0.0;
    QTest::newRow("absurd length") << 60000.0 << 0.0 << 0.0 << 0.0;
}

void TestMetadata::fieldOfView()
{
    QFETCH(double, stated);
    QFETCH(double, focalLength);
    QFETCH(double, pixelsPerInch);
    QFETCH(double, expected);
    const MetadataPtr metadata = metadataWith({
        {"Exif.Photo.FocalLengthIn35mmFilm", int(stated)},
        {"Exif.Photo.FocalLength", focalLength},
        {"Exif.Photo.FocalPlaneXResolution", pixelsPerInch},
        {"Exif.Photo.PixelXDimension", 6000},
        {"Exif.Photo.PixelYDimension", 4000},
    });
    QCOMPARE(metadata->IsFieldOfViewWellEstimated(), expected > 0);
    QVERIFY(std::abs(metadata->FocalLength35mm().value_or(0) - expected) < 0.1);
}

void TestMetadata::originals_data()
{
    QTest::addColumn<double>("focalLength");
    QTest::addColumn<QByteArray>("alsoHas");
    QTest::addColumn<bool>("isOriginal");
    const QByteArray none = "Exif.Photo.FNumber";
    QTest::newRow("camera") << 24.0 << QByteArray("Exif.Photo.MakerNote") << true;
    QTest::newRow("camera, without its notes") << 24.0 << none << false;
    QTest::newRow("small camera, without them")
        << 4.3 << QByteArray("Exif.Photo.FileSource") << false;
    QTest::newRow("telephone") << 4.3 << none << true;
    QTest::newRow("telephone, edited")
        << 4.3 << QByteArray("Exif.Image.ProcessingSoftware") << false;
    QTest::newRow("telephone, as TIFF") << 4.3 << QByteArray("Exif.Image.StripOffsets") << false;
}

void TestMetadata::originals()
{
    QFETCH(double, focalLength);
    QFETCH(QByteArray, alsoHas);
    const MetadataPtr metadata = metadataWith({
        {"Exif.Image.Make", "Lumen"},
        {"Exif.Photo.DateTimeOriginal", "2024:05:17 18:30:12"},
        {"Exif.Photo.ExposureTime", 0.004},
        {"Exif.Photo.FocalLength", focalLength},
        {alsoHas.constData(), "3"},
    });
    QTEST(metadata->IsOriginalFromCamera(), "isOriginal");
}

void TestMetadata::histories_data()
{
    QTest::addColumn<QByteArray>("changed");
    QTest::addColumn<QByteArray>("source");
    QTest::addColumn<bool>("isBeside"); // in a file of its own
    QTest::addColumn<bool>("isOriginal");
    const QByteArray exported = "xmpMM:DerivedFrom='a'";
    QTest::newRow("rated") << QByteArray("/metadata") << QByteArray() << false << true;
    QTest::newRow("edited") << QByteArray("/") << QByteArray() << false << false;
    QTest::newRow("exported") << QByteArray("/metadata") << exported << false << false;
    QTest::newRow("opened in a raw developer") << QByteArray("/") << exported << true << true;
}

void TestMetadata::histories()
{
    QFETCH(QByteArray, changed);
    QFETCH(QByteArray, source);
    QFETCH(bool, isBeside);
    const QByteArray xmp =
        "<x:xmpmeta xmlns:x='adobe:ns:meta/'>"
        "<rdf:RDF xmlns:rdf='http://www.w3.org/1999/02/22-rdf-syntax-ns#'>"
        "<rdf:Description xmlns:xmpMM='http://ns.adobe.com/xap/1.0/mm/'"
        " xmlns:stEvt='http://ns.adobe.com/xap/1.0/sType/ResourceEvent#' " +
        source + "><xmpMM:History><rdf:Seq><rdf:li stEvt:action='saved' stEvt:changed='" + changed +
        "'/></rdf:Seq></xmpMM:History></rdf:Description></rdf:RDF></x:xmpmeta>";
    const QTemporaryDir folder;
    const std::string path = folder.filePath("a.jpg").toStdString();
    QVERIFY(SavePixelDataWithExifDeduceFormat(*TestPictures::gradient({60, 40}), nullptr, path, {},
                                              nullptr));
    TestPictures::writeTags(folder.filePath("a.jpg"), {{"Exif.Image.Make", "Lumen"},
                                                       {"Exif.Photo.MakerNote", "1 2 3 4"},
                                                       {"Exif.Photo.ExposureTime", "1/250"}});
    if (isBeside) {
        TestPictures::write(folder.filePath("a.jpg.xmp"), xmp);
    } else {
        const auto file = Exiv2::ImageFactory::open(path);
        file->readMetadata();
        file->setXmpPacket(xmp.toStdString());
        file->writeMetadata();
    }
    QTEST(Metadata::LoadMetadata(path)->IsOriginalFromCamera(), "isOriginal");
}

void TestMetadata::lensByNumber_data()
{
    QTest::addColumn<Notes>("notes");
    QTest::addColumn<std::string>("written");
    QTest::addColumn<std::string>("name");
    QTest::addColumn<bool>("isUnique");
    const auto row = [](const char *what, const Notes &notes, std::string written, std::string name,
                        bool isUnique) {
        QTest::newRow(what) << notes << written << name << isUnique;
    };
    const auto canon = [](const char *number, const char *range, const char *aperture) {
        return Notes{{"Exif.CanonCs.LensType", number},
                     {"Exif.CanonCs.Lens", range},
                     {"Exif.CanonCs.MaxAperture", aperture}};
    };
    const Notes zoom = canon("237", "105 24 1", "128");
    row("Canon", zoom, "", "Canon EF 24-105mm f/4L IS USM", true);
    row("borrowed", zoom, "24-105mm", "", false);
    row("shared", canon("137", "35 18 1", "56"), "18-35mm", "Sigma 18-35mm f/1.8 DC HSM | A",
        false);
    row("versions", canon("251", "200 70 1", "96"), "", "Canon EF 70-200mm f/2.8L IS II USM", true);
    row("unknown", canon("9999", "35 18 1", "56"), "", "", false);
    row("Nikon",
        {{"Exif.Nikon3.LensType", "14"},
         {"Exif.NikonLd3.LensIDNumber", "139"},
         {"Exif.NikonLd3.LensFStops", "64"},
         {"Exif.NikonLd3.MinFocalLength", "45"},
         {"Exif.NikonLd3.MaxFocalLength", "128"},
         {"Exif.NikonLd3.MaxApertureAtMinFocal", "44"},
         {"Exif.NikonLd3.MaxApertureAtMaxFocal", "60"},
         {"Exif.NikonLd3.MCUVersion", "141"}},
        "18.0-200.0 mm f/3.5-5.6", "Nikon AF-S DX VR Zoom-Nikkor 18-200mm f/3.5-5.6G IF-ED", true);
    row("only the number", {{"Exif.Sony2.LensID", "12345"}}, "", "", false);
    row("no number", {}, "EF24-105mm f/4L IS USM", "", false);
}

void TestMetadata::lensByNumber()
{
    QFETCH(Notes, notes);
    QFETCH(std::string, written);
    Exif exif;
    exif.SetValue("Exif.Photo.LensModel", written);
    for (const auto &[key, text] : notes) {
        const Exiv2::ExifKey name(key);
        const bool isNikon = name.groupName().starts_with("Nikon");
        const auto value =
            Exiv2::Value::create(isNikon ? Exiv2::unsignedByte : Exiv2::unsignedShort);
        value->read(text);
        MetadataAccess::Entries(exif).add(name, value.get());
    }
    const Exif::NumberedLens lens = exif.LensByNumber();
    QTEST(lens.name, "name");
    QTEST(lens.isUnique, "isUnique");
}

void TestMetadata::updatedCopies()
{
    const MetadataPtr original =
        metadataWith({{Exif::kMetaDataOrientationKey, 6}, {"Exif.Image.Make", "Lumen"}});
    const MetadataPtr upright =
        original->CreateUpdatedMetadata({{Tag::kOrientation, "Horizontal"}});
    QCOMPARE(*upright->GetOutputOrientation(), std::string("None"));
    QCOMPARE(std::get<std::string>(*upright->GetTagItem(Tag::kMaker)), std::string("Lumen"));
    QCOMPARE(*original->GetOutputOrientation(), std::string("90CW"));
    QVERIFY(!original->CreateUpdatedMetadata({{Tag::kOrientation, "Sideways"}}));
    QVERIFY(!original->CreateUpdatedMetadata({{Tag::kTagRatio, "1"}}));
}

void TestMetadata::exifValues()
{
    Exif exif;
    exif.SetValue(Exif::kMetaDataExposureProgramKey, 3);
    exif.SetValue("Exif.No.Such", 1);
    const Exif copy = exif;
    exif.SetValue(Exif::kMetaDataExposureProgramKey, 4);
    QCOMPARE(std::get<int>(*copy.GetValue(Exif::kMetaDataExposureProgramKey)), 3);
    QVERIFY(!copy.GetValue(Exif::kMetaDataExifSceneCaptureTypeKey));
    QVERIFY(!copy.GetValue("Exif.No.Such"));
}

void TestMetadata::fromXmp()
{
    const std::string xmp = "<x:xmpmeta xmlns:x='adobe:ns:meta/'>"
                            "<rdf:RDF xmlns:rdf='http://www.w3.org/1999/02/22-rdf-syntax-ns#'>"
                            "<rdf:Description xmlns:tiff='http://ns.adobe.com/tiff/1.0/'"
                            " xmlns:exif='http://ns.adobe.com/exif/1.0/' tiff:Make='Lumen'"
                            " exif:FocalLengthIn35mmFilm='28'/></rdf:RDF></x:xmpmeta>";
    Exif exif;
    QVERIFY(
        XmpHelpers::CreateFakeExifFromBuffer(xmp.data(), xmp.size(), nullptr, 0, 600, 400, exif));
    const MetadataPtr metadata = Metadata::CreateMetadata_Legacy(exif);
    QCOMPARE(std::get<std::string>(*metadata->GetTagItem(Tag::kMaker)), std::string("Lumen"));
    QCOMPARE(metadata->FocalLength35mm(), std::optional(28.0));
    QCOMPARE(metadata->GetRGBImageSize(), (Size{600, 400}));
    QVERIFY(!XmpHelpers::CreateFakeExifFromBuffer("<x:xmp", 6, nullptr, 0, 600, 400, exif));
}

void TestMetadata::unreadableFiles()
{
    const QTemporaryDir folder;
    const std::string path = folder.filePath("text.jpg").toStdString();
    ExifStatus status;
    QVERIFY(!Metadata::LoadMetadata(path, &status));
    QCOMPARE(status.code, ExifStatusCode::CannotOpen);
    TestPictures::write(folder.filePath("text.jpg"), "This is a text.");
    QVERIFY(!Metadata::LoadMetadata(path, &status));
    QCOMPARE(status.code, ExifStatusCode::Damaged);
}

void TestMetadata::shortenedWhileRead()
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("a.tif");
    QVERIFY(SavePixelDataWithExifDeduceFormat(*TestPictures::gradient({600, 400}), nullptr,
                                              path.toStdString(), {}, nullptr));
    const auto file = OpenToRead(path.toStdString());
    const Exiv2::byte *const bytes = file->io().mmap();
    constexpr int kOnePage = 4096;
    QVERIFY(QFile::resize(path, kOnePage));
    QCOMPARE(int(bytes[2 * kOnePage]), 0);
}

TEST_CLASS(TestMetadata)
#include "tst_metadata.moc"
