#include "bridge/enginestart.h"
#include "processing/opened.h"
#include "saving/backgroundsaver.h"
#include "support/testsuite.h"
#include "utils/applicationstate.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <csignal>

using namespace ApplicationCommand;
using namespace JUV_NAMESPACE;

/// Saves pictures in a real process.
class TestBackgroundSaver : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void cleanup();

    void filesEqualThoseOfTheEngine();
    void failuresAreTold();
    void damagedCorrections();
    void killedWhilePicturesWait();
    void crash();
    void cancelAndSaveAgain();
    void idleSaverEnds();
};

namespace {

CBackgroundSaver &saver()
{
    return CBackgroundSaver::instance();
}

// No other processes are started here.
QList<QByteArray> saverProcesses()
{
    const QByteArray id = QByteArray::number(getpid());
    const QByteArray ids = TestPictures::read("/proc/" + id + "/task/" + id + "/children");
    return ids.isEmpty() ? QList<QByteArray>() : ids.trimmed().split(' ');
}

struct Results
{
    QSignalSpy complete{&saver(), &CBackgroundSaver::imageSaveComplete};
    QSignalSpy errors{&saver(), &CBackgroundSaver::imageSaveError};

    SaveErrorCode error(int index) const { return errors[index][1].value<SaveErrorCode>(); }
};

} // namespace

void TestBackgroundSaver::initTestCase()
{
    CStorageLocation::initializeFromPreferencesFile(
        CStorageLocation::getDefaultPreferencesFilePath());
}

void TestBackgroundSaver::cleanup()
{
    saver().closeDaemon();
}

void TestBackgroundSaver::filesEqualThoseOfTheEngine()
{
    struct Case
    {
        const char *name;
        int orientation;
        Juv::Dictionary corrections;
    };
    const Case cases[] = {
        {"a.jpg", 1, {{"KeystoningActive", true}, {"KeystoningUpDown", 30}}},
        {"b.tif",
         1,
         {{"DistortionActive", true}, {"DistortionType", "Barrel"}, {"DistortionIntensity", 0.5}}},
        {"portrait.jpg",
         6,
         {{"CropActive", true},
          {"CropAuto", false},
          {"CropRect", Juv::ValueArray{0.0, 0.0, 0.5, 1.0}}}},
    };
    std::vector<std::unique_ptr<Opened>> pictures;
    QSignalSpy started(&saver(), &CBackgroundSaver::imageSaveStarted);
    QSignalSpy progress(&saver(), &CBackgroundSaver::progressChanged);
    const Results results;
    for (const Case &test : cases) {
        auto &opened = pictures.emplace_back(std::make_unique<Opened>(test.orientation));
        opened->engine.addCEDictionaryParametersFast(test.corrections);
        QVERIFY(opened->settle());
        opened->engine.saveOpenedFile(opened->folder.filePath(test.name), 90, true, false,
                                      &saver());
    }
    QCOMPARE(saver().pendingFilesCount(), 3);
    QVERIFY(saver().waitForPendingFiles());
    QCOMPARE(results.complete.count(), 3);
    QCOMPARE(started.count(), 3);
    QVERIFY(progress.count() >= 4);
    for (size_t i = 0; i < pictures.size(); ++i) {
        Opened &opened = *pictures[i];
        const QString own = opened.folder.filePath(QString("own") + cases[i].name);
        QVERIFY(opened.engine.saveOpenedFileSync(own, 90, true, false));
        const QByteArray bytes = TestPictures::read(opened.folder.filePath(cases[i].name));
        QVERIFY(!bytes.isEmpty());
        QVERIFY2(bytes == TestPictures::read(own), cases[i].name);
    }
}

void TestBackgroundSaver::failuresAreTold()
{
    Opened opened;
    const Results results;
    const QString taken = opened.folder.filePath("new.jpg");
    for (const QString &output : {opened.folder.filePath("nowhere/a.jpg"), taken, taken})
        QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = output}));
    QVERIFY(saver().process({.inputFileName = "/nowhere.jpg", .outputFileName = taken}));
    QVERIFY(!saver().waitForPendingFiles());
    QCOMPARE(results.complete.count(), 1);
    QCOMPARE(results.errors.count(), 3);
    QCOMPARE(results.error(0), FolderNotFound);
    QCOMPARE(results.error(1), SameNameExists);
    QCOMPARE(results.error(2), InputNotFound);
}

void TestBackgroundSaver::damagedCorrections()
{
    Opened opened;
    const Results results;
    const QString output = opened.folder.filePath("a.jpg");
    QVERIFY(saver().process(
        {.inputFileName = opened.path, .outputFileName = output, .dictionary = std::nullopt}));
    QVERIFY(!saver().waitForPendingFiles());
    QCOMPARE(results.error(0), ProcessingError);
    QVERIFY(!QFile::exists(output));
}

void TestBackgroundSaver::killedWhilePicturesWait()
{
    Opened opened(1, {6000, 4000});
    const QString output = opened.folder.filePath("a.tif");
    TestPictures::write(output, "old");
    const Results results;
    QSignalSpy abnormal(&saver(), &CBackgroundSaver::daemonTerminatedAbnormally);
    QSignalSpy started(&saver(), &CBackgroundSaver::imageSaveStarted);
    for (const QString &path : {output, opened.folder.filePath("b.tif")})
        QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = path}));
    QVERIFY(started.wait(30000));
    QCOMPARE(saverProcesses().size(), 1);
    kill(saverProcesses().first().toInt(), SIGKILL);
    QVERIFY(!saver().waitForPendingFiles());
    QCOMPARE(results.errors.count(), 2);
    QCOMPARE(results.error(0), ProcessingError);
    QCOMPARE(TestPictures::read(output), "old");
    QCOMPARE(abnormal.count(), 1);
    QCOMPARE(abnormal[0][0].toString(), "Hangout");

    QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = output}));
    QVERIFY(saver().waitForPendingFiles());
}

void TestBackgroundSaver::crash()
{
    QSignalSpy abnormal(&saver(), &CBackgroundSaver::daemonTerminatedAbnormally);
    saver().crashDaemon();
    QVERIFY(abnormal.wait(30000));
    QCOMPARE(abnormal[0][0].toString(), "Crashed");
    QVERIFY(TestPictures::read(CStorageLocation::crashTempFilesPath() + "OTCore.dmp")
                .contains("ortv5_saver"));
}

void TestBackgroundSaver::cancelAndSaveAgain()
{
    Opened opened(1, {6000, 4000});
    const QString output = opened.folder.filePath("a.tif");
    const Results results;
    QSignalSpy started(&saver(), &CBackgroundSaver::imageSaveStarted);
    CFileProcessCommand command{.inputFileName = opened.path, .outputFileName = output};
    QVERIFY(saver().process(command));
    QVERIFY(started.wait(30000));
    saver().cancelPendingTasks();
    QCOMPARE(results.error(0), Canceled);

    command.dictionary = Juv::Dictionary{{"CropActive", true},
                                         {"CropAuto", false},
                                         {"CropRect", Juv::ValueArray{0.0, 0.0, 0.5, 1.0}}};
    QVERIFY(saver().process(command));
    QVERIFY(saver().waitForPendingFiles());
    QCOMPARE(results.errors.count(), 1);
    QCOMPARE(results.complete.count(), 1);
    QCOMPARE(Opened::load(output)->actualSize(), QSize(3000, 4000));
}

void TestBackgroundSaver::idleSaverEnds()
{
    CSettings().setValue("imageSaverIdleTime", 100);
    Opened opened;
    const Results results;
    for (const char *name : {"a.jpg", "b.jpg"}) {
        QVERIFY(saver().process(
            {.inputFileName = opened.path, .outputFileName = opened.folder.filePath(name)}));
        QVERIFY(saver().waitForPendingFiles());
        QTRY_VERIFY(saverProcesses().isEmpty());
    }
    QCOMPARE(results.complete.count(), 2);
    QCOMPARE(results.errors.count(), 0);
    CSettings().remove("imageSaverIdleTime");
}

TEST_CLASS(TestBackgroundSaver)
#include "tst_backgroundsaver.moc"
