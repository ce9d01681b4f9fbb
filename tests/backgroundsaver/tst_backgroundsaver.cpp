#include "backgroundsaver/backgroundsaver.h"
#include "framework/memory.h"
#include "processing/opened.h"
#include "saver/savequeue.h"
#include "saver/sourcefiles.h"
#include "saverprocesses.h"
#include "support/testsuite.h"
#include "support/withshare.h"
#include "utils/applicationstate.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"
#include "utils/waiting.h"

#include <QDir>
#include <QRandomGenerator>
#include <QScopeGuard>

#include <filesystem>
#include <thread>

#include <sys/stat.h>
#include <sys/syscall.h>

static std::atomic<bool> s_hasWaitedForShare = false;
static const pid_t s_mainThread = getpid();

/// Replaces the system's function. The main thread must not close files on a share: if that keeps
/// silent, all copies would wait for it. Qt also calls this between `vfork` and `exec`, where
/// nothing but the system call is allowed: that process has another number.
extern "C" int close(int file)
{
    if (gettid() == s_mainThread && qEnvironmentVariableIsSet(kShare)) {
        std::error_code error;
        const auto path = std::filesystem::read_symlink(Juv::PathOf(file), error);
        if (path.string().starts_with(qgetenv(kShare).toStdString()))
            s_hasWaitedForShare = true;
    }
    return int(syscall(SYS_close, file));
}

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
    void failuresAreReported();
    void missingMemoryIsReported();
    void onlyOwnFilesAreReplaced();
    void anotherTryReplacesNothingNew();
    void waitingCopiesKeepTheirPicture_data();
    void waitingCopiesKeepTheirPicture();
    void pictureMayGetAnotherCreationTime();
    void pictureOfADiskThatIsBack();
    void copyOverAFileOfALowerLayer();
    void shareHoldsUpOnlyItsCopies_data();
    void shareHoldsUpOnlyItsCopies();
    void filesOfAShareAreClosedElsewhere();
    void tagsBesideAPictureOnASilentShare();
    void savesWithoutTheMainProgram_data();
    void savesWithoutTheMainProgram();
    void savesWithoutNetwork();
    void damagedCorrections();
    void killedWhilePicturesWait();
    void crash();
    void cancelAndSaveAgain();
    void cancelledWorkEndsWhileOthersWait();
    void idleSaverEnds();

    void settingsCannotBeWritten();
    void saverCannotBeReached();
    void killedAgainAndAgain();
    void hangingSaverIsLeft();
};

namespace {

CBackgroundSaver &saver()
{
    return CBackgroundSaver::instance();
}

/// Waits until nothing is left to do: true if every picture was saved.
bool allSaved()
{
    const QSignalSpy results(&saver(), &CBackgroundSaver::imageSaveCompleated);
    waitNonBlocking([] { return !saver().isProcessing(); }, true);
    return !results.contains(QVariantList{false});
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
    CStorageLocation::initializeFromPreferencesFile();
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
    }
    // At once, so that none is ready before the last is counted.
    for (size_t i = 0; i < pictures.size(); ++i)
        pictures[i]->engine.saveOpenedFile(pictures[i]->folder.filePath(cases[i].name), 90, true,
                                           false, &saver());
    QCOMPARE(saver().pendingFilesCount(), 3);
    QVERIFY(allSaved());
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

void TestBackgroundSaver::failuresAreReported()
{
    Opened opened;
    const Results results;
    const QString output = opened.folder.filePath("new.jpg");
    for (const QString &path : {opened.folder.filePath("nowhere/a.jpg"), output})
        QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = path}));
    QVERIFY(saver().process({.inputFileName = "/nowhere.jpg", .outputFileName = output}));
    const Juv::Dictionary automatic{{"DistortionActive", true}, {"DistortionType", "Auto"}};
    for (const QString &module : {opened.folder.filePath("missing.caf"), QString()})
        QVERIFY(saver().process({.inputFileName = opened.path,
                                 .outputFileName = opened.folder.filePath("lens.jpg"),
                                 .dictionary = automatic,
                                 .cafFileName = module}));
    QVERIFY(!allSaved());
    QCOMPARE(results.complete.count(), 2);
    QCOMPARE(results.errors.count(), 3);
    QCOMPARE(results.error(0), FolderNotFound);
    QCOMPARE(results.error(1), InputNotFound);
    QCOMPARE(results.error(2), ProcessingError);
}

// As in a container. This program runs itself once more, with a container's limits.
void TestBackgroundSaver::missingMemoryIsReported()
{
    const char *const inside = "JUV_IN_CONTAINER";
    const QByteArray groups = TestPictures::read("/proc/self/cgroup");
    const QString group = groups.mid(groups.indexOf("0::") + 3).split('\n').first();
    if (!qEnvironmentVariableIsSet(inside)) {
        const QTemporaryDir folder;
        QVERIFY(QDir().mkpath(folder.path() + group));
        const auto runInContainer = [&](const QStringList &command) {
            return QProcess::execute(
                "unshare",
                QStringList{"-rm", "sh", "-c", "mount --bind \"$0\" /sys/fs/cgroup && exec \"$@\"",
                            folder.path()} +
                    command);
        };
        if (!groups.contains("0::") || runInContainer({"true"}) != 0)
            QSKIP("The system lets nobody mount a folder");
        qputenv(inside, "1");
        QCOMPARE(runInContainer(
                     {QCoreApplication::applicationFilePath(), "TestBackgroundSaver", __func__}),
                 0);
        qunsetenv(inside);
        return;
    }
    Opened large(1, {6000, 4000}); // 72 MB
    Opened small;
    const auto limit = [&](const char *name, const char *text) {
        TestPictures::write("/sys/fs/cgroup" + group + '/' + name, text);
    };
    limit("memory.current", "90000000\n");
    limit("memory.stat", "anon 70000000\ninactive_file 10000000\nactive_file 10000000\n");
    limit("memory.max", "100000000\n");
    QCOMPARE(Juv::FreeMemory(), 30'000'000);

    const QSignalSpy notSaved(&large.engine, &IProcessEngine::fileNotSaved);
    const QString output = large.folder.filePath("a.tif");
    QVERIFY(!large.engine.processOpenedImageForPS());
    QVERIFY(!large.engine.saveOpenedFileSync(output, 0, false, true));
    QCOMPARE(notSaved.count(), 2);
    for (const QVariantList &failure : notSaved)
        QCOMPARE(failure[1].value<Juv::ImageStatusCode>(), Juv::ImageStatusCode::TooLarge);

    const Results results;
    for (const Opened *opened : {&large, &small})
        QVERIFY(saver().process({.inputFileName = opened->path,
                                 .outputFileName = opened->folder.filePath("copy.tif")}));
    QVERIFY(!allSaved());
    QCOMPARE(results.errors.count(), 1);
    QCOMPARE(results.error(0), NotEnoughMemory);
    QCOMPARE(results.complete.count(), 1);
}

void TestBackgroundSaver::onlyOwnFilesAreReplaced()
{
    Opened large(1, {6000, 4000});
    Opened opened;
    const Results results;
    const QString twice = opened.folder.filePath("twice.tif");
    const QString taken = opened.folder.filePath("taken.tif");
    const QString known = opened.folder.filePath("known.tif");
    const QString late = large.folder.filePath("first.tif");
    TestPictures::write(known, "old");
    connect(&saver(), &CBackgroundSaver::imageSaveStarted, &large.engine,
            [&](const QFileInfo &, const QFileInfo &output) {
                if (output.filePath() == late) // is being rendered
                    TestPictures::write(late, "of another program");
            });
    QVERIFY(saver().process({.inputFileName = large.path, .outputFileName = late}));
    QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = twice}));
    QVERIFY(saver().process(
        {.inputFileName = opened.path,
         .outputFileName = twice,
         .dictionary = Juv::Dictionary{{"CropActive", true},
                                       {"CropAuto", false},
                                       {"CropRect", Juv::ValueArray{0.0, 0.0, 0.5, 1.0}}}}));
    QVERIFY(saver().process({.inputFileName = large.path, .outputFileName = twice}));
    for (const QString &path : {taken, known}) {
        QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = path}));
        TestPictures::write(path, "of another program");
    }
    QVERIFY(!allSaved());
    QCOMPARE(results.errors.count(), 4);
    for (int i = 0; i < 4; ++i)
        QCOMPARE(results.error(i), SameNameExists);
    for (const QString &path : {taken, known, late})
        QCOMPARE(TestPictures::read(path), "of another program");
    QCOMPARE(Opened::load(twice)->actualSize(), QSize(600, 800)); // the newest of that picture
}

void TestBackgroundSaver::anotherTryReplacesNothingNew()
{
    QWidget window;
    saver().setProgressContainerWidget(&window);
    Opened opened;
    const Results results;
    const QString output = opened.folder.filePath("new/a.jpg");
    QList<qsizetype> failed;
    connect(&saver(), &CBackgroundSaver::imageSaveError, &window,
            [&] { failed << saver().failedFiles().size(); });
    for (int i = 0; i < 2; ++i)
        QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = output}));
    QVERIFY(!allSaved());
    QCOMPARE(results.error(0), FolderNotFound);
    QCOMPARE(failed, QList<qsizetype>({0, 1})); // only the newer one can be tried again

    QVERIFY(QDir().mkdir(opened.folder.filePath("new")));
    TestPictures::write(output, "of another program");
    saver().add(saver().failedFiles().first());
    QVERIFY(!allSaved());
    QCOMPARE(results.error(2), SameNameExists);
    QCOMPARE(TestPictures::read(output), "of another program");
}

void TestBackgroundSaver::waitingCopiesKeepTheirPicture_data()
{
    using Change = std::function<void(const QString &)>;
    QTest::addColumn<Change>("change");
    QTest::addColumn<bool>("saved");
    QTest::newRow("deleted") << Change([](const QString &path) { QFile::remove(path); }) << true;
    QTest::newRow("renamed") << Change([](const QString &path) {
        QFile::rename(path, path + ".old");
    }) << true;
    QTest::newRow("another file of the name") << Change([](const QString &path) {
        QFile::remove(path);
        QFile::copy(Opened(1, {300, 200}).path, path);
    }) << true;
    QTest::newRow("written into") << Change([](const QString &path) {
        TestPictures::write(path, TestPictures::read(Opened(1, {300, 200}).path));
    }) << false;
}

void TestBackgroundSaver::waitingCopiesKeepTheirPicture()
{
    QFETCH(std::function<void(const QString &)>, change);
    QFETCH(bool, saved);
    Opened opened;
    const Results results;
    const QString output = opened.folder.filePath("copy.tif");
    QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = output}));
    signalSavers(SIGSTOP);
    change(opened.path);
    signalSavers(SIGCONT);
    QCOMPARE(allSaved(), saved);
    if (saved)
        QCOMPARE(Opened::load(output)->actualSize(), QSize(1200, 800));
    else
        QCOMPARE(results.error(0), InputChanged);
    QCOMPARE(QFile::exists(output), saved);
}

// As on exFAT, when the picture is overwritten while its copy waits.
void TestBackgroundSaver::pictureMayGetAnotherCreationTime()
{
    Opened opened;
    Juv::FileStamp before = Juv::StampOf(opened.path.toStdString());
    --before.created;
    QVERIFY(saver().process({.inputFileName = opened.path,
                             .outputFileName = opened.folder.filePath("copy.tif"),
                             .inputStamp = before}));
    QVERIFY(allSaved());
}

void TestBackgroundSaver::pictureOfADiskThatIsBack()
{
    const Opened opened;
    CFileProcessCommand command = PendingFile({.inputFileName = opened.path}).command();
    // The file that was opened can't be read any more, which another one stands for.
    command.openedInput =
        std::make_shared<Juv::Descriptor>(Opened(1, {300, 200}).path.toStdString());
    QVERIFY(BackgroundProcessing::SourceFiles(command).isPictureUnchanged());
}

// As on a live system. This program runs itself once more, where it may mount an overlay.
void TestBackgroundSaver::copyOverAFileOfALowerLayer()
{
    Opened opened;
    if (const QString output = qEnvironmentVariable("JUV_IN_OVERLAY"); !output.isEmpty()) {
        QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = output}));
        QVERIFY(allSaved());
        QVERIFY(Opened::load(output));
        return;
    }
    const auto runInOverlay = [&](const QStringList &command) {
        const QString script =
            "cd \"$0\" && mkdir -p lower upper work both && echo old > lower/a.tif && "
            "mount -t overlay -o lowerdir=lower,upperdir=upper,workdir=work none both && "
            "JUV_IN_OVERLAY=\"$0/both/a.tif\" \"$@\" && umount both && rm -rf work";
        return QProcess::execute(
            "unshare", QStringList{"-rm", "sh", "-c", script, opened.folder.path()} + command);
    };
    if (runInOverlay({"true"}) != 0)
        QSKIP("The system lets nobody mount an overlay");
    QCOMPARE(
        runInOverlay({QCoreApplication::applicationFilePath(), "TestBackgroundSaver", __func__}),
        0);
}

void TestBackgroundSaver::shareHoldsUpOnlyItsCopies_data()
{
    QTest::addColumn<bool>("hasOriginal");
    QTest::newRow("written there") << false;
    QTest::newRow("its original is there") << true;
}

void TestBackgroundSaver::shareHoldsUpOnlyItsCopies()
{
    ONLY_WITH_SHARE(TestBackgroundSaver)
    QFETCH(bool, hasOriginal);
    Opened opened;
    const QTemporaryDir folder(qEnvironmentVariable(kShare) + "/XXXXXX");
    const QString share = folder.path();
    const QString own = opened.folder.filePath("own.tif");
    const QString first = hasOriginal ? opened.folder.filePath("a.tif") : share + "/a.tif";
    const QString module = share + "/module"; // opening it blocks until somebody writes there
    QCOMPARE(mkfifo(qPrintable(module), 0600), 0);
    const QScopeGuard end([] { signalSavers(SIGKILL); }); // one may still wait for it
    const Results results;
    QVERIFY(saver().process(
        {.inputFileName = opened.path,
         .outputFileName = first,
         .dictionary = Juv::Dictionary{{"DistortionActive", true}, {"DistortionType", "Auto"}},
         .cafFileName = module,
         .originalExifFileName = hasOriginal ? share + "/original.jpg" : QString()}));
    for (const QString &output : {share + "/b.tif", own})
        QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = output}));
    QTRY_COMPARE_WITH_TIMEOUT(saver().pendingFilesCount(), 2, 30000);
    TestPictures::write(module, "Juv calibration module 1\n[calibration]\nradial = 0\n");
    QVERIFY(allSaved());
    QStringList outputs;
    for (const QVariantList &saved : results.complete)
        outputs += saved[1].value<QFileInfo>().filePath();
    QCOMPARE(outputs, QStringList({own, first, share + "/b.tif"}));
}

void TestBackgroundSaver::filesOfAShareAreClosedElsewhere()
{
    ONLY_WITH_SHARE(TestBackgroundSaver)
    const Opened opened;
    const QString picture = qEnvironmentVariable(kShare) + "/a.tif";
    QVERIFY(QFile::copy(opened.path, picture));
    TestPictures::write(picture + ".xmp", "its tags");
    BackgroundProcessing::SaveQueue queue;
    for (const char *name : {"a.tif", "b.tif", "c.tif"})
        queue.addTask(
            PendingFile({.inputFileName = picture, .outputFileName = opened.folder.filePath(name)})
                .command());
    s_hasWaitedForShare = false; // until now, the share has just answered
    QTRY_VERIFY_WITH_TIMEOUT(queue.isIdle(), 30000);
    QVERIFY(Opened::load(opened.folder.filePath("c.tif")));
    QVERIFY(!s_hasWaitedForShare);
}

void TestBackgroundSaver::tagsBesideAPictureOnASilentShare()
{
    ONLY_WITH_SHARE(TestBackgroundSaver)
    const QString picture = qEnvironmentVariable(kShare) + "/a.tif";
    TestPictures::write(picture, "a picture");
    TestPictures::write(picture + ".xmp", "its tags");
    const PendingFile pending({.inputFileName = picture, .outputFileName = "b.tif"});
    const SilentShare silent;
    const BackgroundProcessing::SourceFiles files(pending.command());
    QVERIFY(files.picture() != picture);
    QCOMPARE(TestPictures::read(files.picture() + ".xmp"), "its tags");
}

void TestBackgroundSaver::savesWithoutTheMainProgram_data()
{
    QTest::addColumn<QStringList>("names");
    QTest::newRow("killed as the saver starts") << QStringList{"a.tif"};
    QTest::newRow("killed when the picture is gone") << QStringList{"a.tif", "b.tif"};
}

// This program runs itself once more, to be killed there.
void TestBackgroundSaver::savesWithoutTheMainProgram()
{
    QFETCH(QStringList, names);
    if (const QString folder = qEnvironmentVariable("JUV_KILLED_IN"); !folder.isEmpty()) {
        const QString input = folder + "/picture.tif";
        std::jthread killer;
        if (names.size() == 1)
            killer = std::jthread([] {
                while (saverProcesses().isEmpty()) {
                }
                kill(getpid(), SIGKILL);
            });
        for (const QString &name : names)
            saver().process({.inputFileName = input, .outputFileName = folder + '/' + name});
        QFile::remove(input);
        kill(getpid(), SIGKILL);
    }
    Opened opened;
    const QString function = QString("%1:%2").arg(__func__, QTest::currentDataTag());
    // Returns when the saver has ended, too, which writes to the same pipe.
    QProcess::execute("sh",
                      {"-c",
                       "JUV_KILLED_IN=\"$1\" TMPDIR=\"$1\" \"$0\" TestBackgroundSaver \"$2\" "
                       "2>&1 | cat >/dev/null",
                       QCoreApplication::applicationFilePath(), opened.folder.path(), function});
    for (const QString &name : names)
        QVERIFY(Opened::load(opened.folder.filePath(name)));
}

// Not even within the computer. This program runs itself once more, where it has no network.
void TestBackgroundSaver::savesWithoutNetwork()
{
    const char *const inside = "JUV_WITHOUT_NETWORK";
    if (!qEnvironmentVariableIsSet(inside)) {
        if (QProcess::execute("unshare", {"-rn", "true"}) != 0)
            QSKIP("The system lets nobody leave the network");
        qputenv(inside, "1");
        QCOMPARE(QProcess::execute("unshare", {"-rn", QCoreApplication::applicationFilePath(),
                                               "TestBackgroundSaver", __func__}),
                 0);
        qunsetenv(inside);
        return;
    }
    Opened opened;
    const QString output = opened.folder.filePath("a.tif");
    for (int i = 0; i < 2; ++i) {
        QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = output}));
        QVERIFY(allSaved());
        QVERIFY(Opened::load(output));
    }
}

void TestBackgroundSaver::damagedCorrections()
{
    Opened opened;
    const Results results;
    const QString output = opened.folder.filePath("a.jpg");
    QVERIFY(saver().process(
        {.inputFileName = opened.path, .outputFileName = output, .dictionary = std::nullopt}));
    QVERIFY(!allSaved());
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
    signalSavers(SIGKILL);
    QVERIFY(!allSaved());
    QCOMPARE(results.errors.count(), 2);
    QCOMPARE(results.error(0), ProcessingError);
    QCOMPARE(TestPictures::read(output), "old");
    QCOMPARE(abnormal.count(), 1);
    QCOMPARE(abnormal[0][0].toString(), "Hangout");

    QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = output}));
    QVERIFY(allSaved());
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
    QVERIFY(allSaved());
    QCOMPARE(results.errors.count(), 1);
    QCOMPARE(results.complete.count(), 1);
    QCOMPARE(Opened::load(output)->actualSize(), QSize(3000, 4000));
}

// Otherwise the saver would count as hanging, and another one would save its next pictures, too.
void TestBackgroundSaver::cancelledWorkEndsWhileOthersWait()
{
    const Opened opened;
    BackgroundProcessing::SaveQueue queue;
    const auto save = [&](const char *name) {
        queue.addTask(PendingFile({.inputFileName = opened.path,
                                   .outputFileName = opened.folder.filePath(name)})
                          .command());
    };
    std::vector<CApplicationCommand> reports;
    connect(&queue, &BackgroundProcessing::SaveQueue::reported, &queue,
            [&](const CApplicationCommand &report) {
                reports.push_back(report);
                if (reports.size() > 1)
                    return;
                queue.clear(); // the first has just begun
                save("b.tif");
            });
    save("a.tif");
    QTRY_VERIFY_WITH_TIMEOUT(reports.size() > 1, 30000);
    const auto *const end = std::get_if<CProcessingProgressCommand>(&reports[1]);
    QVERIFY(end && end->totalCount == 0);
}

void TestBackgroundSaver::idleSaverEnds()
{
    CSettings().setValue("imageSaverIdleTime", 100);
    Opened opened;
    const Results results;
    for (const char *name : {"a.jpg", "b.jpg"}) {
        QVERIFY(saver().process(
            {.inputFileName = opened.path, .outputFileName = opened.folder.filePath(name)}));
        QVERIFY(allSaved());
        QTRY_VERIFY(saverProcesses().isEmpty());
    }
    QCOMPARE(results.complete.count(), 2);
    QCOMPARE(results.errors.count(), 0);
    CSettings().remove("imageSaverIdleTime");
}

// As on a full disk: only the pictures have a place where they can be written.
void TestBackgroundSaver::settingsCannotBeWritten()
{
    QDir home = QDir::home();
    QVERIFY(home.mkpath("config") && home.rename("config", "away"));
    TestPictures::write(home.filePath("config"), "a file in the way");
    Opened opened;
    const Results results;
    QSignalSpy abnormal(&saver(), &CBackgroundSaver::daemonTerminatedAbnormally);
    constexpr int kSaves = 5;
    for (int i = 0; i < kSaves; ++i) {
        const QString output = opened.folder.filePath(QString("%1.jpg").arg(i));
        QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = output}));
        QVERIFY(allSaved());
        QCOMPARE(saverProcesses().size(), 1); // which did the work
        QVERIFY(QFileInfo(output).size() > 0);
        saver().closeDaemon();
    }
    QCOMPARE(results.complete.count(), kSaves);
    QCOMPARE(abnormal.count(), 0);
    QVERIFY(QFile::remove(home.filePath("config")));
    QVERIFY(home.rename("away", "config"));
}

void TestBackgroundSaver::saverCannotBeReached()
{
    Opened opened;
    const Results results;
    QSignalSpy started(&saver(), &CBackgroundSaver::imageSaveStarted);
    QSignalSpy progress(&saver(), &CBackgroundSaver::progressChanged);
    const QString output = opened.folder.filePath("a.jpg");
    for (const QString &path : {output, opened.folder.filePath("nowhere/a.jpg")})
        QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = path}));
    signalSavers(SIGKILL); // before it can report anything
    QVERIFY(!allSaved());
    QVERIFY(saverProcesses().isEmpty());
    QCOMPARE(started.count(), 1);
    QVERIFY(progress.count() >= 3);
    QCOMPARE(results.complete.count(), 1);
    QCOMPARE(results.errors.count(), 1);
    QCOMPARE(results.error(0), FolderNotFound);
    QVERIFY(QFileInfo(output).size() > 0);

    QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = output}));
    QCOMPARE(saverProcesses().size(), 1); // it gets another chance
    QVERIFY(allSaved());
}

// Each picture is saved in the end, perhaps after the user has tried again.
void TestBackgroundSaver::killedAgainAndAgain()
{
    QWidget window;
    saver().setProgressContainerWidget(&window);
    Opened opened(1, {3000, 2000});
    constexpr int kKills = 10;
    QStringList outputs;
    for (int i = 0; i < kKills; ++i) {
        outputs.append(opened.folder.filePath(QString("%1.tif").arg(i)));
        QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = outputs.last()}));
        QTest::qWait(QRandomGenerator::global()->bounded(500));
        signalSavers(SIGKILL);
        (void)allSaved();
        for (const PendingFile &failed : saver().failedFiles())
            saver().add(failed);
    }
    const Results results;
    (void)allSaved();
    for (int i = 0; i < results.errors.count(); ++i) // it was ready when the saver was killed
        QCOMPARE(results.error(i), SameNameExists);
    for (const QString &output : outputs) {
        const CJuvImageWrapperPtr picture = Opened::load(output);
        QVERIFY2(picture && picture->actualSize() == QSize(3000, 2000), qPrintable(output));
    }
}

void TestBackgroundSaver::hangingSaverIsLeft()
{
    Opened opened(1, {4000, 3000});
    const Results results;
    QSignalSpy started(&saver(), &CBackgroundSaver::imageSaveStarted);
    const QString output = opened.folder.filePath("a.tif");
    QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = output}));
    QVERIFY(started.wait(30000));
    const pid_t hanging = saverProcesses().first();
    kill(hanging, SIGSTOP);
    saver().cancelPendingTasks();
    QVERIFY(saver().process({.inputFileName = opened.path, .outputFileName = output}));
    QVERIFY(allSaved());
    QCOMPARE(results.complete.count(), 1);
    QVERIFY(Opened::load(output));

    kill(hanging, SIGCONT);
    QTRY_VERIFY(!saverProcesses().contains(hanging));
}

TEST_CLASS(TestBackgroundSaver)
#include "tst_backgroundsaver.moc"
