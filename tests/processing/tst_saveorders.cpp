#include "bridge/enginekeys.h"
#include "opened.h"
#include "processing/ibackgroundsaver.h"
#include "support/testsuite.h"
#include "support/withshare.h"

#include <mutex>

#include <fcntl.h>

using namespace std::chrono_literals;

static std::mutex s_replacing; // locked as long as the share doesn't replace files

/// Replaces the system's function.
extern "C" int rename(const char *from, const char *to) noexcept
{
    std::unique_lock lock(s_replacing, std::defer_lock);
    if (qEnvironmentVariableIsSet(kShare) && QByteArray(to).startsWith(qgetenv(kShare)))
        lock.lock();
    return renameat(AT_FDCWD, from, AT_FDCWD, to);
}

class TestSaveOrders : public QObject
{
    Q_OBJECT

private slots:
    void twoFilesAtOnce();
    void whatWasAskedForIsSaved();
    void nothingIsLostWhenThePictureGoes();
    void cancelledFilesStay();
    void openingWhileOthersWait();
    void failuresAreReported();
    void lateResults();
    void onlyKnownFilesAreReplaced();
    void twiceOverTheSourceCorrectsOnce();
    void copiesOfOneNameComeInOrder();
    void calibrationStaysAsItWasSeen();
    void sampleTypes_data();
    void sampleTypes();
    void pixelsForTheHost();
    void externalSaver();
    void newestCorrectionsDecide();
    void failedCopyWithoutTheCrop();
    void otherProcessNeedsTheFileThatWasRead();
};

namespace {

Juv::Dictionary halved()
{
    return {{"CropActive", true},
            {"CropAuto", false},
            {"CropRect", Juv::ValueArray{0.0, 0.0, 0.5, 1.0}}};
}

class FakeSaver : public IBackgroundSaver
{
public:
    bool process(const ApplicationCommand::CFileProcessCommand &command) override
    {
        if (canStart)
            commands << command;
        return canStart;
    }
    bool isReading(const QString &) const override { return false; }
    bool isWriting(const QString &path) const override { return path == written; }

    bool canStart = true;
    QList<ApplicationCommand::CFileProcessCommand> commands;
    QString written;
};

} // namespace

void TestSaveOrders::twoFilesAtOnce()
{
    Opened opened;
    QSignalSpy completed(&opened.engine, &CProcessEngine::fileSaveCompleted);
    const QStringList files{opened.folder.filePath("a.jpg"), opened.folder.filePath("b.jpg")};
    for (const QString &file : files)
        opened.engine.saveOpenedFile(file, 90, false, false, nullptr);
    QTRY_COMPARE(completed.count(), 2);
    for (const QString &file : files)
        QVERIFY(Opened::load(file));
}

void TestSaveOrders::whatWasAskedForIsSaved()
{
    Opened opened;
    CProcessEngine &engine = opened.engine;
    engine.addCEDictionaryParametersFast(halved());
    const QString file = opened.folder.filePath("a.tif");
    engine.saveOpenedFile(file, 0, true, true, nullptr);
    // All of this happens while the file is still being written.
    engine.changeCEPropertyInt(CeKeys::KeystoningUpDown, 5);
    engine.changePropertyBool(CeKeys::KeystoningActive, true);
    engine.changeImageOrientationFromCurrentState(ImageOrientation::Action::RotateLeft, false);
    engine.image()->attachMetadataFromFile(file);
    QSignalSpy completed(&engine, &CProcessEngine::fileSaveCompleted);
    QVERIFY(completed.wait());
    QVERIFY(completed.first().first().toBool());
    QCOMPARE(Opened::load(file)->actualSize(), QSize(600, 800));
    QVERIFY(engine.isPictureChanged());
    QVERIFY(!engine.savedDictionaryCopy().GetValueForKey("KeystoningUpDown").IsValid());
}

void TestSaveOrders::nothingIsLostWhenThePictureGoes()
{
    Opened opened;
    QSignalSpy completed(&opened.engine, &CProcessEngine::fileSaveCompleted);
    const QString file = opened.folder.filePath("a.jpg");
    opened.engine.saveOpenedFile(file, 90, false, false, nullptr);
    opened.open();
    QCOMPARE(completed.count(), 1);
    QVERIFY(Opened::load(file));

    const QString last = opened.folder.filePath("last.jpg");
    {
        CProcessEngine engine;
        engine.openImage(Opened::load(opened.path), ApplicationMode::Standalone);
        engine.saveOpenedFile(last, 90, false, false, nullptr);
    }
    QVERIFY(Opened::load(last));
}

void TestSaveOrders::cancelledFilesStay()
{
    Opened opened;
    const QByteArray before = TestPictures::read(opened.path);
    {
        CProcessEngine engine;
        engine.openImage(Opened::load(opened.path), ApplicationMode::Standalone);
        engine.saveOpenedFile(opened.path, 90, false, false, nullptr);
        engine.cancelSaves();
    }
    QVERIFY(TestPictures::read(opened.path) == before);
}

// Another picture is opened by events while the engine waits for a file, and again by a slot when
// the first of several files is done.
void TestSaveOrders::openingWhileOthersWait()
{
    Opened opened;
    CProcessEngine &engine = opened.engine;
    const auto openAnother = [&] {
        engine.resetBeforeOpen();
        engine.openImage(Opened::load(opened.path), ApplicationMode::Standalone);
    };
    QSignalSpy completed(&engine, &CProcessEngine::fileSaveCompleted);
    QTimer::singleShot(0, &engine, openAnother);
    QVERIFY(engine.saveOpenedFileSync(opened.folder.filePath("a.tif"), 0, false, true));
    QTimer::singleShot(0, &engine, openAnother);
    QVERIFY(engine.processOpenedImageForPS());
    QCOMPARE(completed.count(), 1);

    connect(&engine, &CProcessEngine::fileSaveCompleted, this, openAnother);
    for (const char *name : {"b.tif", "c.tif", "nowhere/d.tif"})
        engine.saveOpenedFile(opened.folder.filePath(name), 0, false, true, nullptr);
    QTRY_COMPARE(completed.count(), 4);
    QVERIFY(opened.settle());
    QVERIFY(engine.isPictureLoaded() && !engine.isPictureChanged());
}

void TestSaveOrders::failuresAreReported()
{
    Opened opened;
    CProcessEngine &engine = opened.engine;
    engine.addCEDictionaryParametersFast(halved());
    QVERIFY(opened.settle());
    QSignalSpy completed(&engine, &CProcessEngine::fileSaveCompleted);
    QSignalSpy written(&engine, &CProcessEngine::fileWritten);
    for (const char *name : {"nowhere/a.jpg", "a.unknown", ""})
        QVERIFY(!engine.saveOpenedFileSync(opened.folder.filePath(name), 90, false, false));
    QCOMPARE(completed.count(), 3);
    QVERIFY(written.isEmpty());
    QVERIFY(engine.isPictureChanged());
}

// The share falls silent while it replaces the file. How that ends doesn't matter any more once
// another picture is open.
void TestSaveOrders::lateResults()
{
    ONLY_WITH_SHARE(TestSaveOrders)
    const Opened opened;
    const QString file = qEnvironmentVariable(kShare) + "/a.tif";
    for (const bool goesOn : {false, true}) {
        CProcessEngine engine(10ms);
        engine.openImage(Opened::load(opened.path), ApplicationMode::Standalone);
        const QSignalSpy notSaved(&engine, &CProcessEngine::fileNotSaved);
        const QSignalSpy completed(&engine, &CProcessEngine::fileSaveCompleted);
        std::unique_lock silence(s_replacing);
        engine.saveOpenedFile(file, 0, false, true, nullptr);
        SilentShare share;
        QTRY_COMPARE_WITH_TIMEOUT(completed.count(), 1, 30000);
        QCOMPARE(notSaved[0][1].value<Juv::ImageStatusCode>(), Juv::ImageStatusCode::Unanswered);

        if (goesOn) {
            engine.resetBeforeOpen();
            engine.openImage(Opened::load(opened.path), ApplicationMode::Standalone);
        }
        silence.unlock();
        share.answer();
        QVERIFY(engine.saveOpenedFileSync(file, 0, false, true)); // after that
        const QVariantList saved{true};
        const QVariantList unknown{false};
        QCOMPARE(completed, goesOn ? QList({unknown, saved}) : QList({unknown, saved, saved}));
    }
}

void TestSaveOrders::onlyKnownFilesAreReplaced()
{
    Opened opened;
    CProcessEngine &engine = opened.engine;
    const QSignalSpy written(&engine, &CProcessEngine::fileWritten);
    const QSignalSpy notSaved(&engine, &CProcessEngine::fileNotSaved);
    const QString file = opened.folder.filePath("a.tif");
    const Juv::FileStamp none;
    // When the second is requested there is no file yet, but the user wants the newest.
    for (int i = 0; i < 2; ++i)
        engine.saveOpenedFile(file, 0, false, true, nullptr, none);
    QTRY_COMPARE(written.count(), 2);

    // Another picture is to replace a file that an older copy replaces meanwhile.
    const Juv::FileStamp old = Juv::StampOf(file.toStdString());
    engine.saveOpenedFile(file, 0, false, true, nullptr, old);
    engine.setCurrentFilePath(opened.folder.filePath("other.tif"));
    engine.saveOpenedFile(file, 0, false, true, nullptr, old);
    QTRY_COMPARE(written.count(), 4);

    TestPictures::write(file, "of another program");
    engine.saveOpenedFile(file, 0, false, true, nullptr, none);
    QTRY_COMPARE(notSaved.count(), 1);
    QCOMPARE(notSaved[0][1].value<Juv::ImageStatusCode>(), Juv::ImageStatusCode::ChangedByOthers);
    QCOMPARE(TestPictures::read(file), "of another program");
}

void TestSaveOrders::twiceOverTheSourceCorrectsOnce()
{
    Opened opened;
    opened.engine.addCEDictionaryParametersFast(halved());
    FakeSaver saver;
    QSignalSpy completed(&opened.engine, &CProcessEngine::fileSaveCompleted);
    QSignalSpy written(&opened.engine, &CProcessEngine::fileWritten);
    for (int i = 1; i <= 2; ++i) {
        opened.engine.saveOpenedFile(opened.path, 0, false, true, &saver);
        QTRY_COMPARE(completed.count(), i);
        QCOMPARE(Opened::load(opened.path)->actualSize(), QSize(600, 800));
    }
    // The file has changed since it was opened: no other process can use it.
    opened.engine.saveOpenedFile(opened.folder.filePath("copy.tif"), 0, false, true, &saver);
    QTRY_COMPARE(completed.count(), 3);
    QCOMPARE(written.count(), 3);
    QVERIFY(saver.commands.isEmpty());
}

// Otherwise the older copy could replace the newer one.
void TestSaveOrders::copiesOfOneNameComeInOrder()
{
    Opened opened;
    opened.engine.addCEDictionaryParametersFast(halved());
    FakeSaver saver;
    saver.canStart = false;
    const QString file = opened.folder.filePath("a.tif");
    saver.written = file;
    QSignalSpy completed(&opened.engine, &CProcessEngine::fileSaveCompleted);
    opened.engine.saveOpenedFile(file, 0, false, true, &saver);
    QVERIFY(!opened.engine.isPictureChanged()); // the save counts from now on
    QVERIFY(opened.engine.isProcessingActive());
    emit saver.processed({}, true); // another file
    QVERIFY(!completed.wait(100));

    saver.written.clear();
    emit saver.processed({}, false);
    QTRY_COMPARE(completed.count(), 1);
    QVERIFY(QFile::exists(file));
}

void TestSaveOrders::calibrationStaysAsItWasSeen()
{
    Opened opened;
    CProcessEngine &engine = opened.engine;
    const QString lens = opened.folder.filePath("lens.caf");
    TestPictures::write(lens, "Juv calibration module 1\n[calibration]\nradial = -0.06 0.01\n");
    const auto module = std::make_shared<Juv::CalibrationModule>(lens.toStdString());
    QVERIFY(module->Load());
    engine.addCEDictionaryParametersFast({{"DistortionActive", true}, {"DistortionType", "Auto"}});
    engine.setCalibrationModule(module);
    const auto pathOf = [&](const char *name) { return opened.folder.filePath(name); };
    QVERIFY(engine.saveOpenedFileSync(pathOf("calibrated.tif"), 0, false, true));
    QSignalSpy completed(&engine, &CProcessEngine::fileSaveCompleted);
    engine.saveOpenedFile(pathOf("a.tif"), 0, false, true, nullptr);
    engine.setCalibrationModule(nullptr);
    QVERIFY(engine.isPictureChanged());
    QVERIFY(completed.isEmpty());
    QVERIFY(engine.saveOpenedFileSync(pathOf("plain.tif"), 0, false, true));
    QCOMPARE(TestPictures::read(pathOf("a.tif")), TestPictures::read(pathOf("calibrated.tif")));
    QVERIFY(TestPictures::read(pathOf("a.tif")) != TestPictures::read(pathOf("plain.tif")));
}

void TestSaveOrders::sampleTypes_data()
{
    QTest::addColumn<Juv::SampleType>("source");
    QTest::addColumn<bool>("to8Bits");
    QTest::addColumn<Juv::SampleType>("saved");
    using enum Juv::SampleType;
    QTest::newRow("8 bits") << kUInt8 << false << kUInt8;
    QTest::newRow("16 bits") << kUInt16 << false << kUInt16;
    QTest::newRow("16 bits to 8") << kUInt16 << true << kUInt8;
}

void TestSaveOrders::sampleTypes()
{
    QFETCH(Juv::SampleType, source);
    QFETCH(bool, to8Bits);
    Opened opened(1, *TestPictures::gradient({120, 80}, source));
    const QString file = opened.folder.filePath("a.tif");
    QVERIFY(opened.engine.saveOpenedFileSync(file, 0, true, to8Bits));
    QTEST(Opened::load(file)->image()->SampleType(), "saved");
}

void TestSaveOrders::pixelsForTheHost()
{
    Opened opened;
    opened.engine.addCEDictionaryParametersFast(halved());
    const PixelDataPtr pixels = opened.engine.processOpenedImageForPS();
    QVERIFY(pixels);
    QCOMPARE(QSize(pixels->Width(), pixels->Height()), QSize(600, 800));
    QCOMPARE(pixels->Layout(), Juv::SampleLayout::kRgb);
}

void TestSaveOrders::externalSaver()
{
    Opened opened;
    CProcessEngine &engine = opened.engine;
    engine.addCEDictionaryParametersFast(halved());
    QVERIFY(opened.settle());
    FakeSaver saver;
    QSignalSpy completed(&engine, &CProcessEngine::fileSaveCompleted);
    const QString file = opened.folder.filePath("a.tif");

    engine.saveOpenedFile(file, 0, true, false, &saver);
    QCOMPARE(completed.count(), 1);
    QVERIFY(!engine.isPictureChanged());
    QCOMPARE(saver.commands.size(), 1);
    const ApplicationCommand::CFileProcessCommand &command = saver.commands.first();
    QCOMPARE(command.inputFileName, opened.path);
    QCOMPARE(command.outputFileName, file);
    QVERIFY(command.tiffCompression && !command.tiff8Bit);
    QCOMPARE(command.dictionary->GetValueForKey("OutputICCProfile"), Juv::Value("Original"));
    // Without it the other process would turn the picture as the camera says.
    QCOMPARE(command.dictionary->GetValueForKey("OutputOrientation"), Juv::Value("None"));
    QVERIFY(!QFile::exists(file));

    saver.canStart = false;
    engine.saveOpenedFile(file, 0, true, false, &saver);
    QTRY_COMPARE(completed.count(), 2);
    QVERIFY(QFile::exists(file));
    QVERIFY(!engine.isPictureChanged());
}

// The results of older ones don't matter for the picture as it is now.
void TestSaveOrders::newestCorrectionsDecide()
{
    Opened opened;
    CProcessEngine &engine = opened.engine;
    FakeSaver saver;
    const QString file = opened.folder.filePath("a.tif");
    engine.addCEDictionaryParametersFast(halved());
    QVERIFY(opened.settle());
    engine.saveOpenedFile(file, 0, true, false, &saver);
    engine.changeImageOrientationFromCurrentState(ImageOrientation::Action::RotateLeft, false);
    QVERIFY(opened.settle());
    engine.saveOpenedFile(file, 0, true, false, &saver);
    QCOMPARE(saver.commands.size(), 2);

    emit saver.processed(saver.commands[0], false);
    QVERIFY(!engine.isPictureChanged());
    emit saver.processed(saver.commands[1], false);
    QVERIFY(engine.isPictureChanged());
    emit saver.processed(saver.commands[0], true);
    QVERIFY(engine.isPictureChanged());
    emit saver.processed(saver.commands[1], true); // when the user tried again
    QVERIFY(!engine.isPictureChanged());
}

void TestSaveOrders::failedCopyWithoutTheCrop()
{
    Opened opened;
    CProcessEngine &engine = opened.engine;
    FakeSaver saver;
    const QString file = opened.folder.filePath("a.tif");
    engine.addCEDictionaryParametersFast({{"KeystoningActive", true},
                                          {"KeystoningHorizonActive", true},
                                          {"KeystoningHorizon", 5.0},
                                          {"CropActive", true}});
    engine.saveOpenedFile(file, 0, true, false, &saver);
    emit saver.processed(saver.commands[0], true);
    engine.addCEDictionaryParametersFast({{"CropActive", false}});
    engine.saveOpenedFile(file, 0, true, false, &saver);
    QVERIFY(!engine.isPictureChanged());
    emit saver.processed(saver.commands[1], false);
    QVERIFY(engine.isPictureChanged());
}

// The file may change before the picture that was read from it is shown.
void TestSaveOrders::otherProcessNeedsTheFileThatWasRead()
{
    Opened opened;
    const CJuvImageWrapperPtr picture = Opened::load(opened.path);
    TestPictures::writeTags(opened.path, {{"Iptc.Application2.City", "Graz"}});
    opened.engine.resetBeforeOpen();
    opened.engine.openImage(picture, ApplicationMode::Standalone);
    QVERIFY(opened.settle());
    FakeSaver saver;
    const QSignalSpy completed(&opened.engine, &CProcessEngine::fileSaveCompleted);
    opened.engine.saveOpenedFile(opened.folder.filePath("copy.tif"), 0, false, true, &saver);
    QTRY_COMPARE(completed.count(), 1);
    QVERIFY(saver.commands.isEmpty());
}

TEST_CLASS(TestSaveOrders)
#include "tst_saveorders.moc"
