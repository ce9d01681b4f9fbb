#include "framework/replacementfile.h"
#include "support/ordinaryuser.h"
#include "support/testsuite.h"
#include "testpictures.h"

#include <QDeadlineTimer>
#include <QDir>
#include <QTemporaryDir>
#include <QTest>

#include <csignal>
#include <filesystem>
#include <random>

#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace Juv;

class TestSafetyCopy : public QObject
{
    Q_OBJECT

private slots:
    void everyMomentToDie_data();
    void everyMomentToDie();
    void killsLoseNothing();
    void killsLeaveNothingForLong();
    void damagedFilesAreMended_data();
    void damagedFilesAreMended();
    void onlyTheNewestCopyIsOffered();
    void lostFilesLeaveTheCopy_data();
    void lostFilesLeaveTheCopy();
    void lostFilesWhenTheOwnDiskIsFull();
    void serverGoesBeforeItCanReply();
    void cancelledSavesReplaceNothing();
    void privatePicturesStayPrivate();
};

/// How often the process may still change a file before it dies; below 0 for ever.
static int s_changesLeft = -1;
static bool s_isDeletedFirst = false; // the old file, as on some shares

static long change(long call, auto... arguments)
{
    if (s_changesLeft >= 0 && s_changesLeft-- == 0)
        _exit(1);
    return syscall(call, arguments...);
}

// These replace the system's functions.
extern "C" {
ssize_t write(int file, const void *bytes, size_t count)
{
    return change(SYS_write, file, bytes, count);
}
int ftruncate(int file, off_t size) noexcept
{
    return change(SYS_ftruncate, file, size);
}
int fdatasync(int file)
{
    return change(SYS_fdatasync, file);
}
int fsync(int file)
{
    return change(SYS_fsync, file);
}
int rename(const char *from, const char *to) noexcept
{
    if (s_isDeletedFirst)
        unlink(to);
    return change(SYS_renameat2, AT_FDCWD, from, AT_FDCWD, to, 0);
}
}

namespace {

/// Runs the work in a separate process, as a user who can't write everywhere.
template <typename Work>
pid_t startProcess(Work work)
{
    const pid_t child = fork();
    if (child != 0)
        return child;
    const OrdinaryUser user;
    for (;;)
        work();
}

bool isOverwriting(const std::string &safetyFolder)
{
    std::error_code error;
    const std::filesystem::directory_iterator copies(safetyFolder, error);
    return std::any_of(begin(copies), end(copies), [](const auto &copy) {
        return std::filesystem::is_symlink(copy.path() / "saved as") &&
               !std::filesystem::exists(copy.path() / "untouched");
    });
}

/// Some shares delete the old file, but then refuse to rename the new one; here its name is taken.
struct DeletingShare : Testable
{
    bool Test() const override // at the last moment before the file is replaced
    {
        std::filesystem::remove(picture);
        if (isKilling)
            _exit(0);
        return !std::filesystem::create_directory(picture);
    }

    std::string picture;
    bool isKilling = false;
};

void allowFilesOf(rlim_t bytes)
{
    signal(SIGXFSZ, SIG_IGN);
    const rlimit limit{bytes, RLIM_INFINITY};
    setrlimit(RLIMIT_FSIZE, &limit);
}

} // namespace

void TestSafetyCopy::everyMomentToDie_data()
{
    QTest::addColumn<int>("folderRights");
    QTest::addColumn<int>("fileRights");
    QTest::addColumn<bool>("isDeletedFirst");
    QTest::newRow("renamed") << 0777 << 0666 << false;
    QTest::newRow("renamed by a share that deletes the old file first") << 0777 << 0666 << true;
    QTest::newRow("overwritten in place") << 0555 << 0666 << false;
    QTest::newRow("overwritten in one go") << 0555 << 0222 << false;
}

void TestSafetyCopy::everyMomentToDie()
{
    QFETCH(int, folderRights);
    QFETCH(int, fileRights);
    QFETCH(bool, isDeletedFirst);
    const QByteArray before(1'100'000, 'a'); // more than is written at a time
    const QByteArray after(1'200'000, 'b');
    for (int changes = 0, result = 1; result != 0; ++changes) {
        const QTemporaryDir home;
        const QTemporaryDir folder;
        const QString picture = folder.filePath("a.jpg");
        const std::string safety = home.filePath("safety").toStdString();
        TestPictures::write(picture, before);
        chmod(picture.toLocal8Bit(), fileRights);
        chmod(folder.path().toLocal8Bit(), folderRights);
        chmod(home.path().toLocal8Bit(), 0777);
        if (const pid_t saver = fork(); saver == 0) {
            const OrdinaryUser user;
            allowFilesOf(isDeletedFirst ? 0 : RLIM_INFINITY); // such shares take them in one go
            ReplacementFile file(picture.toStdString(), safety);
            allowFilesOf(RLIM_INFINITY);
            TestPictures::write(QString::fromStdString(file.Path()), after);
            s_isDeletedFirst = isDeletedFirst;
            s_changesLeft = changes;
            file.Commit();
            _exit(0);
        } else {
            waitpid(saver, &result, 0);
        }
        chmod(picture.toLocal8Bit(), 0666);
        chmod(folder.path().toLocal8Bit(), 0777);
        const QByteArray found = TestPictures::read(picture);
        const std::vector<UnfinishedSave> unfinished = CleanSafetyFolder(safety);
        if (found == after)
            QVERIFY(unfinished.empty());
        else if (found != before)
            QCOMPARE(unfinished.size(), 1);
        for (const UnfinishedSave &save : unfinished) {
            ReplacementFile(save).Commit();
            QCOMPARE(TestPictures::read(picture), after);
        }
        QVERIFY(!QFile::exists(home.filePath("safety")) || QDir(home.filePath("safety")).isEmpty());
        QVERIFY(result != 0 || found == after);
    }
}

void TestSafetyCopy::killsLoseNothing()
{
    const int kills = qEnvironmentVariableIntValue("JUV_KILLS") ?: 5; // by hand many more
    const QTemporaryDir pictures;
    const QTemporaryDir home;
    const std::string path = pictures.filePath("a.tif").toStdString();
    const std::string safety = home.filePath("safety").toStdString();
    const Dictionary options{{kImageSaveOptionSafetyFolder, safety}};
    const auto contentOf = [](const std::string &file) {
        return TestPictures::read(QString::fromStdString(file));
    };
    QByteArrayList whole;
    std::vector<std::shared_ptr<PixelData>> versions;
    for (const int height : {1500, 1000}) {
        versions.push_back(TestPictures::gradient({3000, height}));
        QVERIFY(SavePixelDataWithExifDeduceFormat(*versions.back(), {}, path, options, nullptr));
        whole << contentOf(path);
    }
    chmod(path.c_str(), 0666);
    chmod(pictures.path().toLocal8Bit(), 0555); // so nothing can be replaced
    chmod(home.path().toLocal8Bit(), 0777);
    {
        const OrdinaryUser user;
        QVERIFY(!CanReplaceFile(path) && CanReplaceFile(home.filePath("a.tif").toStdString()));
    }

    std::mt19937 random(1);
    int damaged = 0;
    for (int i = 0; i < kills; ++i) {
        const auto &other = versions[contentOf(path) == whole.first() ? 1 : 0];
        const pid_t saver = startProcess(
            [&] { SavePixelDataWithExifDeduceFormat(*other, {}, path, options, nullptr); });
        for (QDeadlineTimer end(10'000); !isOverwriting(safety);)
            QVERIFY(!end.hasExpired());
        usleep(random() % 5000);
        kill(saver, SIGKILL);
        waitpid(saver, nullptr, 0);

        const bool isDamaged = !whole.contains(contentOf(path));
        damaged += isDamaged;
        const std::vector<UnfinishedSave> unfinished = CleanSafetyFolder(safety);
        QVERIFY(!isDamaged || unfinished.size() == 1);
        for (const UnfinishedSave &save : unfinished) {
            QVERIFY(whole.contains(contentOf(save.safetyCopy)));
            ReplacementFile(save).Commit();
            QVERIFY(whole.contains(contentOf(path)));
        }
        QVERIFY(CleanSafetyFolder(safety).empty());
    }
    chmod(pictures.path().toLocal8Bit(), 0777);
    qInfo("%d of %d kills damaged the file", damaged, kills);
}

void TestSafetyCopy::killsLeaveNothingForLong()
{
    const QTemporaryDir folder;
    const std::string path = folder.filePath("a.jpg").toStdString();
    const auto parts = [&] {
        return QDir(folder.path()).entryList({"*.part"}, QDir::Files | QDir::Hidden);
    };
    const ReplacementFile atWork(path, {});
    const QStringList partsAtWork = parts();
    if (const pid_t saver = fork(); saver == 0) {
        new ReplacementFile(path, {});
        new SafetyCopy(folder.filePath("safety").toStdString(), path);
        _exit(0);
    } else {
        waitpid(saver, nullptr, 0);
    }
    QCOMPARE(parts().size(), 2);
    ReplacementFile(path, {});
    QCOMPARE(parts(), partsAtWork);
    QVERIFY(CleanSafetyFolder(folder.filePath("safety").toStdString()).empty());
    QVERIFY(QDir(folder.filePath("safety")).isEmpty());
}

void TestSafetyCopy::damagedFilesAreMended_data()
{
    QTest::addColumn<QByteArray>("target");
    QTest::addColumn<bool>("isUntouched");
    QTest::addColumn<bool>("isUnfinished");
    QTest::newRow("half written") << QByteArray("ne") << false << true;
    QTest::newRow("half written, of the same size") << QByteArray("ned") << false << true;
    QTest::newRow("gone") << QByteArray() << true << true;
    QTest::newRow("only the end was missed") << QByteArray("new") << false << false;
    QTest::newRow("not replaced yet") << QByteArray("old") << true << false;
    QTest::newRow("renamed by copying") << QByteArray("ne") << true << true;
}

void TestSafetyCopy::damagedFilesAreMended()
{
    QFETCH(QByteArray, target);
    QFETCH(bool, isUntouched);
    QFETCH(bool, isUnfinished);
    const QTemporaryDir folder;
    const QString picture = folder.filePath("a.jpg");
    if (!target.isEmpty())
        TestPictures::write(picture, target);
    QVERIFY(QDir(folder.path()).mkpath("safety/1"));
    TestPictures::write(folder.filePath("safety/1/a.jpg"), "new");
    QVERIFY(QFile::link(picture, folder.filePath("safety/1/saved as")));
    if (isUntouched)
        TestPictures::write(folder.filePath("safety/1/untouched"), {});

    const std::string safety = folder.filePath("safety").toStdString();
    const std::vector<UnfinishedSave> unfinished = CleanSafetyFolder(safety);
    QCOMPARE(!unfinished.empty(), isUnfinished);
    if (isUnfinished)
        ReplacementFile(unfinished.front()).Commit();
    QCOMPARE(TestPictures::read(picture), isUnfinished ? QByteArray("new") : target);
    QVERIFY(QDir(folder.filePath("safety")).isEmpty());
}

void TestSafetyCopy::onlyTheNewestCopyIsOffered()
{
    const QTemporaryDir folder;
    const std::string safety = folder.filePath("safety").toStdString();
    for (const char *content : {"old", "new"}) {
        SafetyCopy copy(safety, folder.filePath("a.jpg").toStdString());
        TestPictures::write(QString::fromStdString(copy.Path()), content);
        copy.Secure();
    }
    const std::vector<UnfinishedSave> unfinished = CleanSafetyFolder(safety);
    QCOMPARE(unfinished.size(), 1);
    QCOMPARE(TestPictures::read(QString::fromStdString(unfinished.front().safetyCopy)), "new");
    ReplacementFile(unfinished.front()).Commit();
    QVERIFY(CleanSafetyFolder(safety).empty());
}

void TestSafetyCopy::lostFilesLeaveTheCopy_data()
{
    QTest::addColumn<bool>("takesChanges");
    QTest::addColumn<bool>("isKilled");
    QTest::newRow("refused") << true << false;
    QTest::newRow("refused by a share that takes files in one go") << false << false;
    QTest::newRow("killed meanwhile") << false << true;
}

void TestSafetyCopy::lostFilesLeaveTheCopy()
{
    QFETCH(bool, takesChanges);
    QFETCH(bool, isKilled);
    const QTemporaryDir folder;
    const QString picture = folder.filePath("a.jpg");
    const std::string safety = folder.filePath("safety").toStdString();
    TestPictures::write(picture, "old");
    const auto save = [&](const QByteArray &content, Progress *progress) {
        ReplacementFile file(picture.toStdString(), safety);
        allowFilesOf(RLIM_INFINITY);
        TestPictures::write(QString::fromStdString(file.Path()), content);
        file.Commit(ImageJob(progress));
    };
    if (const pid_t saver = fork(); saver == 0) {
        DeletingShare share;
        share.picture = picture.toStdString();
        share.isKilling = isKilled;
        Progress progress(&share);
        allowFilesOf(takesChanges ? RLIM_INFINITY : 0);
        RunImageJob(nullptr, [&](ImageJob &) { save("new", &progress); });
        _exit(0);
    } else {
        waitpid(saver, nullptr, 0);
    }
    QDir(folder.path()).rmdir("a.jpg");
    QVERIFY(!QFile::exists(picture));
    const std::vector<UnfinishedSave> unfinished = CleanSafetyFolder(safety);
    QCOMPARE(unfinished.size(), 1);
    QCOMPARE(TestPictures::read(QString::fromStdString(unfinished.front().safetyCopy)), "new");

    save("newer", nullptr);
    QVERIFY(CleanSafetyFolder(safety).empty());
}

// The new picture is all that is left then.
void TestSafetyCopy::lostFilesWhenTheOwnDiskIsFull()
{
    const QTemporaryDir folder;
    DeletingShare share;
    share.picture = folder.filePath("a.jpg").toStdString();
    TestPictures::write(folder.filePath("a.jpg"), "old");
    {
        ReplacementFile file(share.picture, "/dev/full");
        TestPictures::write(QString::fromStdString(file.Path()), "new");
        Progress progress(&share);
        QVERIFY_EXCEPTION_THROWN(file.Commit(ImageJob(&progress)), ImageError);
    }
    const QStringList pictures = QDir(folder.path()).entryList({"a*.jpg"}, QDir::Files);
    QCOMPARE(pictures.size(), 1);
    QCOMPARE(TestPictures::read(folder.filePath(pictures.first())), "new");
}

void TestSafetyCopy::serverGoesBeforeItCanReply()
{
    const QTemporaryDir folder;
    const std::string picture = folder.filePath("a.jpg").toStdString();
    TestPictures::write(QString::fromStdString(picture), "old");
    ReplacementFile file(picture, {});
    TestPictures::write(QString::fromStdString(file.Path()), "newer");
    struct : Testable
    {
        bool Test() const override { return rename(from.c_str(), to.c_str()) != 0; }
        std::string from, to;
    } server;
    server.from = file.Path();
    server.to = picture;
    Progress progress(&server);
    QCOMPARE(file.Commit(ImageJob(&progress)).size, 5);
}

void TestSafetyCopy::cancelledSavesReplaceNothing()
{
    const QTemporaryDir folder;
    const QString picture = folder.filePath("a.jpg");
    TestPictures::write(picture, "old");
    ReplacementFile file(picture.toStdString(), {});
    TestPictures::write(QString::fromStdString(file.Path()), "new");
    Progress progress;
    progress.Cancel();
    QVERIFY_EXCEPTION_THROWN(file.Commit(ImageJob(&progress)), ImageError);
    QCOMPARE(TestPictures::read(picture), "old");

    Progress late;
    file.Commit(ImageJob(&late));
    late.Cancel();
    QVERIFY(!late.TestCancel()); // nobody may say that it failed
}

void TestSafetyCopy::privatePicturesStayPrivate()
{
    const QTemporaryDir folder;
    const QByteArray path = folder.filePath("a.jpg").toLocal8Bit();
    const auto rightsOf = [](const char *path) {
        struct stat facts = {};
        return stat(path, &facts) == 0 ? int(facts.st_mode & 0777) : -1;
    };
    TestPictures::write(path, "old");
    chmod(path, 0640);
    ReplacementFile file(path.toStdString(), {});
    QCOMPARE(rightsOf(file.Path().c_str()), 0600);
    file.Commit();
    QCOMPARE(rightsOf(path), 0640);

    // Also when the file was lost, and is put back.
    if (getuid() == 0)
        QCOMPARE(chown(path, 0, 1234), 0);
    const uint group = QFileInfo(path).groupId();
    const std::string safety = folder.filePath("safety").toStdString();
    {
        SafetyCopy copy(safety, path.toStdString());
        copy.Secure();
        QFile::remove(path);
    }
    for (const UnfinishedSave &save : CleanSafetyFolder(safety))
        ReplacementFile(save).Commit();
    QCOMPARE(rightsOf(path), 0640);
    QCOMPARE(QFileInfo(path).groupId(), group);
}

TEST_CLASS(TestSafetyCopy)
#include "tst_safetycopy.moc"
