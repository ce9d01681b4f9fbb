#include "calibration/afmodulesmanager.h"
#include "calibration/modulefiles.h"
#include "calibration/originalpictures.h"
#include "framework/testpictures.h"
#include "support/testsuite.h"
#include "utils/storagelocation.h"

#include <QTemporaryDir>
#include <QTest>

#include <exiv2/exiv2.hpp>

using JUV_NAMESPACE::CStorageLocation;

namespace {

/// An entry of the maker's notes that has no name, as the camera writes it.
struct Note
{
    const char *key = nullptr;
    Exiv2::TypeId type = Exiv2::undefined;
    const char *text = "";

    void writeTo(const QString &path) const
    {
        const auto value = Exiv2::Value::create(type);
        value->read(text);
        const auto file = Exiv2::ImageFactory::open(path.toStdString());
        file->readMetadata();
        file->exifData().add(Exiv2::ExifKey(key), value.get());
        file->writeMetadata();
    }
};

} // namespace

class TestAFModulesManager : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();
    void findsTheMeasuredLens();
    void offersWhatTheCameraHasLeft_data();
    void offersWhatTheCameraHasLeft();
    void namesTheLensThatWasMeasured();
    void asksInDoubt();
    void userKnowsTheOriginal();
    void choiceSurvivesAnUndo();
    void undoKeepsTheMetadataOfARenamedPicture();
    void prefersNothingToAGuess_data();
    void prefersNothingToAGuess();
    void installsOnlyModules_data();
    void installsOnlyModules();
    void deletedModulesStayAway();
    void rawOriginals();

private:
    using Tags = std::vector<std::pair<const char *, const char *>>;
    void open(const Tags &tags, const QString &fileName = "picture.tif", const Note &note = {});

    std::unique_ptr<QTemporaryDir> m_folder;
    CJuvImageWrapperPtr m_picture;
    CAFModulesManager &m_manager = CAFModulesManager::instance();
};

namespace {

const QByteArray kModule = "Juv calibration module 1\n[calibration]\nbody = %1\nradial = -0.05\n";

} // namespace

void TestAFModulesManager::init()
{
    m_folder = std::make_unique<QTemporaryDir>();
    TestPictures::write(m_folder->filePath("Preferences.ini"), {});
    CStorageLocation::setPreferencesFilePath(m_folder->filePath("Preferences.ini"));
    CStorageLocation::setCafModulesPath(m_folder->filePath("Modules"));
}

void TestAFModulesManager::cleanup()
{
    m_manager.reset();
    m_picture.reset();
}

void TestAFModulesManager::open(const Tags &tags, const QString &fileName, const Note &note)
{
    const QString path = m_folder->filePath(fileName);
    Juv::ImageStatus status;
    Juv::SavePixelDataWithExifDeduceFormat(*TestPictures::gradient({60, 40}), nullptr,
                                           path.toStdString(), {}, &status);
    TestPictures::writeTags(path, {{"Exif.Photo.ExposureTime", "1/100"},
                                   {"Exif.Photo.MakerNote", "1 2 3 4"}}); // as cameras do
    TestPictures::writeTags(path, tags);
    if (note.key)
        note.writeTo(path);
    m_picture = CJuvImageWrapper::createFromFile(path, {}, CJuvImageWrapper::LoadKind::Full,
                                                 Juv::GetFileFormatFromPath(path.toStdString()));
    m_manager.setCurrentImage(m_picture);
}

void TestAFModulesManager::findsTheMeasuredLens()
{
    open({{"Exif.Image.Make", "Canon"},
          {"Exif.Image.Model", "Canon EOS 5D Mark III"},
          {"Exif.Photo.FocalLength", "24/1"},
          {"Exif.Photo.LensModel", "EF24-105mm f/4L IS USM"}});
    QVERIFY(m_manager.isCurrentImageOriginal());
    const QList<CalibrationChoice> choices = m_manager.choices();
    QCOMPARE(choices.size(), 1);
    QVERIFY(choices.first().lens.contains("24-105"));
    QVERIFY(m_manager.loadCalibrationModule(choices.first()));

    const auto exif = m_picture->metadata()->GetExifRepresentation();
    QVERIFY(m_manager.loadedModule()->ValidateImage(*exif, *m_picture->image()));
    QVERIFY(m_manager.loadedModule()->Description().find("Lensfun") != std::string::npos);
    QVERIFY(QFile::exists(m_manager.currentModulePath()));
    QCOMPARE(m_manager.choices().size(), 1); // not a second time as an installed one
}

void TestAFModulesManager::offersWhatTheCameraHasLeft_data()
{
    QTest::addColumn<QString>("fileName");
    QTest::addColumn<Tags>("tags");
    QTest::addColumn<Note>("note");
    QTest::addColumn<bool>("isOffered");
    const Tags canon{{"Exif.Image.Make", "Canon"},
                     {"Exif.Image.Model", "Canon EOS 5D Mark III"},
                     {"Exif.Photo.FocalLength", "24/1"},
                     {"Exif.Photo.LensModel", "EF24-105mm f/4L IS USM"}};
    const Tags nikon{{"Exif.Image.Make", "NIKON CORPORATION"},
                     {"Exif.Image.Model", "NIKON D90"},
                     {"Exif.Photo.FocalLength", "18/1"},
                     {"Exif.Photo.LensModel", "AF-S DX VR Zoom-Nikkor 18-55mm f/3.5-5.6G"}};
    const Tags sony{{"Exif.Image.Make", "SONY"},
                    {"Exif.Image.Model", "ILCE-6000"},
                    {"Exif.Photo.FocalLength", "16/1"},
                    {"Exif.Photo.LensModel", "E PZ 16-50mm F3.5-5.6 OSS"}};
    const auto inCanon = [](const char *numbers) {
        return Note{"Exif.Canon.0x4016", Exiv2::signedLong, numbers};
    };
    const auto inNikon = [](const char *numbers) {
        return Note{"Exif.Nikon3.0x002b", Exiv2::undefined, numbers};
    };
    const auto inSony = [](const char *number) {
        return Note{"Exif.Sony1.0x2013", Exiv2::unsignedLong, number};
    };
    QTest::newRow("reflex") << "a.jpg" << canon << Note() << true;
    QTest::newRow("Canon, off") << "a.jpg" << canon << inCanon("40 0 0 0 0 1 1 0 0 1") << true;
    QTest::newRow("Canon, on") << "a.jpg" << canon << inCanon("40 0 0 0 0 0 0 1 0 0") << false;
    QTest::newRow("Nikon, off") << "a.jpg" << nikon << inNikon("48 49 48 48 0 1") << true;
    QTest::newRow("Nikon, on") << "a.jpg" << nikon << inNikon("48 49 48 48 1 0") << false;
    QTest::newRow("mirrorless") << "a.jpg" << sony << Note() << false;
    QTest::newRow("its TIFF") << "a.tif" << sony << Note() << true;
    QTest::newRow("Sony, off") << "a.jpg" << sony << inSony("0") << true;
    QTest::newRow("Sony, no choice") << "a.jpg" << sony << inSony("4294967295") << false;
}

void TestAFModulesManager::offersWhatTheCameraHasLeft()
{
    QFETCH(QString, fileName);
    QFETCH(Tags, tags);
    QFETCH(Note, note);
    QFETCH(bool, isOffered);
    open(tags, fileName, note);
    QVERIFY(m_manager.isCurrentImageOriginal());
    QCOMPARE(!m_manager.choices().isEmpty(), isOffered);

    // What the user has chosen always counts.
    QVERIFY(ModuleFiles::install("mine", QByteArray(kModule).replace("body = %1", "")));
    QCOMPARE(m_manager.choices().size(), 1 + isOffered);
}

// Cameras have other names for some lenses.
void TestAFModulesManager::namesTheLensThatWasMeasured()
{
    open({{"Exif.Image.Make", "NIKON CORPORATION"},
          {"Exif.Image.Model", "NIKON D90"},
          {"Exif.Photo.FocalLength", "18/1"},
          {"Exif.Photo.LensModel", "AF-S DX VR Zoom-Nikkor 18-55mm f/3.5-5.6G"}});
    const QList<CalibrationChoice> choices = m_manager.choices();
    QVERIFY(!choices.isEmpty() && m_manager.loadCalibrationModule(choices.first()));
    const auto exif = m_picture->metadata()->GetExifRepresentation();
    QVERIFY(m_manager.loadedModule()->ValidateImage(*exif, *m_picture->image()));
    QCOMPARE(m_manager.loadedModule()->LensOf(exif.get()).lens,
             std::string("Nikkor AF-S 18-55mm f/3.5-5.6G DX VR"));
}

void TestAFModulesManager::asksInDoubt()
{
    const auto isCertain = [this](const char *lens) {
        open({{"Exif.Image.Make", "Canon"},
              {"Exif.Image.Model", "Canon EOS 80D"},
              {"Exif.Photo.FocalLength", "18/1"},
              {"Exif.Photo.LensModel", lens}});
        const QList<CalibrationChoice> choices = m_manager.choices();
        return choices.size() == 1 && choices.first().isCertain;
    };
    QVERIFY(isCertain("EF-S18-135mm f/3.5-5.6 IS"));
    QVERIFY(!isCertain("18-35mm F1.8 DC HSM | Art 013"));
    QCOMPARE(m_manager.choices().size(), 1);
    QVERIFY(!isCertain("18-200mm"));
    QVERIFY(m_manager.choices().last().lens.startsWith("Canon")); // which it would call by name
}

void TestAFModulesManager::userKnowsTheOriginal()
{
    open({}, "scan.tif");
    open({{"Exif.Image.Make", "Canon"},
          {"Exif.Image.Model", "Canon EOS 5D Mark III"},
          {"Exif.Photo.FocalLength", "24/1"},
          {"Exif.Photo.LensModel", "EF24-105mm f/4L IS USM"},
          {"Exif.Image.ProcessingSoftware", "Darkroom"}});
    QVERIFY(m_manager.choices().isEmpty());
    const QByteArray before = CAFModulesManagerData().serialize();
    QVERIFY(!m_manager.setOriginalFile(m_folder->filePath("scan.tif")));
    QVERIFY(m_manager.setOriginalFile(m_picture->filePath()));
    QCOMPARE(m_manager.choices().size(), 1);
    CAFModulesManagerData().deserialize(before, false, {});
    QVERIFY(m_manager.choices().isEmpty());
}

void TestAFModulesManager::choiceSurvivesAnUndo()
{
    open({{"Exif.Image.Make", "ACME"}, {"Exif.Image.Model", "A1"}});
    QVERIFY(ModuleFiles::install("mine", QByteArray(kModule).replace("%1", "A1")));
    QVERIFY(ModuleFiles::install("other", QByteArray(kModule).replace("%1", "A2")));
    const QList<CalibrationChoice> choices = m_manager.choices();
    QCOMPARE(choices.size(), 1);

    CAFModulesManagerData data;
    const QByteArray before = data.serialize();
    QVERIFY(m_manager.loadCalibrationModule(choices.first()));
    const QByteArray after = data.serialize();
    data.deserialize(before, false, {});
    QVERIFY(!m_manager.hasLoadedModule());
    data.deserialize(after, false, {});
    QCOMPARE(m_manager.currentModuleId(), "mine");
}

// Another one may have its name by now.
void TestAFModulesManager::undoKeepsTheMetadataOfARenamedPicture()
{
    open({{"Exif.Image.Model", "A1"}});
    const QByteArray before = CAFModulesManagerData().serialize();
    m_picture->setFilePath(m_folder->filePath("renamed.tif"));
    QCOMPARE(CAFModulesManagerData().serialize(), before);
    CAFModulesManagerData().deserialize(before, false, {});
    QVERIFY(!m_picture->attachedMetadata());
}

void TestAFModulesManager::prefersNothingToAGuess_data()
{
    QTest::addColumn<QByteArray>("camera");
    QTest::addColumn<QByteArray>("lens");
    QTest::newRow("unknown camera") << QByteArray("ACME A1") << QByteArray("50mm");
    QTest::newRow("lens not told") << QByteArray("Canon EOS 5D Mark III") << QByteArray();
    QTest::newRow("unknown lens") << QByteArray("Canon EOS 5D Mark III") << QByteArray("ACME 31mm");
}

void TestAFModulesManager::prefersNothingToAGuess()
{
    QFETCH(QByteArray, camera);
    QFETCH(QByteArray, lens);
    Tags tags{{"Exif.Image.Make", "Canon"}, {"Exif.Image.Model", camera.constData()}};
    if (!lens.isEmpty())
        tags.push_back({"Exif.Photo.LensModel", lens.constData()});
    open(tags);
    QVERIFY(m_manager.choices().isEmpty());
}

void TestAFModulesManager::installsOnlyModules_data()
{
    QTest::addColumn<QString>("id");
    QTest::addColumn<QByteArray>("content");
    QTest::addColumn<bool>("isInstalled");
    QTest::newRow("module") << "lens_1.2-a" << kModule << true;
    QTest::newRow("web page") << "lens" << QByteArray("<html>Not found</html>") << false;
    QTest::newRow("cut off") << "lens" << kModule.left(30) << false;
    QTest::newRow("way out") << "../lens" << kModule << false;
    QTest::newRow("dots") << "a..b" << kModule << false;
    QTest::newRow("line end") << "lens\n" << kModule << false;
    QTest::newRow("nothing") << QString() << kModule << false;
}

void TestAFModulesManager::installsOnlyModules()
{
    QFETCH(QString, id);
    QFETCH(QByteArray, content);
    QFETCH(bool, isInstalled);
    const QString old = "lens";
    QVERIFY(ModuleFiles::install(old, kModule + "# old"));
    QCOMPARE(ModuleFiles::install(id, content), isInstalled);
    QCOMPARE(ModuleFiles::installedIds().contains(id) && id != old, isInstalled);
    QCOMPARE(TestPictures::read(ModuleFiles::path(old)), kModule + "# old");
}

void TestAFModulesManager::deletedModulesStayAway()
{
    CStorageLocation::setCafDbFilePath(m_folder->filePath("Modules/CAFList.db"));
    ModuleFiles::installInitial();
    const QStringList initial = ModuleFiles::installedIds();
    QVERIFY(!initial.isEmpty());
    QVERIFY(QFile::remove(ModuleFiles::path(initial.first())));
    ModuleFiles::installInitial();
    QVERIFY(!ModuleFiles::installedIds().contains(initial.first()));

    // The list knows it all the same, and where there is a host it can be fetched again.
    TestPictures::write(m_folder->filePath("Preferences.ini"),
                        "[CAF]\nCafModuleHost=modules.example\n");
    open({{"Exif.Image.Make", "Juv Labs"}, {"Exif.Image.Model", "TC1"}});
    const QList<CalibrationChoice> choices = m_manager.choices();
    QCOMPARE(choices.size(), 1);
    QCOMPARE(choices.first().id, initial.first());
    QVERIFY(choices.first().isRemote);
}

void TestAFModulesManager::rawOriginals()
{
    QTemporaryDir folder;
    for (const char *name : {"a.b.jpg", "a.b.NEF", "a.b.dng", "a.b.txt", "a.nef", "c.nef"})
        TestPictures::write(folder.filePath(name), "x");
    QCOMPARE(getPossibleOriginalImagesForImage(folder.filePath("a.b.jpg")),
             (QStringList{folder.filePath("a.b.NEF"), folder.filePath("a.b.dng")}));
}

TEST_CLASS(TestAFModulesManager)
#include "tst_afmodulesmanager.moc"
