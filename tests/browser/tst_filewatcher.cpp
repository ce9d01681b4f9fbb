#include "browser/watching/filewatcher.h"
#include "browser/watching/volumewatcher.h"
#include "platform/volumes.h"
#include "support/testsuite.h"
#include "utils/background.h"

#include <QDir>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>

#include <sys/resource.h>

/// Changes real folders, and checks what is reported about them.
class TestFileWatcher : public QObject
{
    Q_OBJECT

private slots:
    void init();

    void files_data();
    void files();
    void comparedAtOnce_data() { files_data(); }
    void comparedAtOnce();
    void folders_data();
    void folders();
    void countsItsUsers();
    void comparesWhatCannotBeWatched();
    void volumes();
    void mountedVolumes();
    void openedShares();

private:
    QString path(const QString &name) const { return m_root->filePath(name); }
    QString nameOf(const QFileInfo &file) const
    {
        return QDir(m_root->path()).relativeFilePath(file.filePath());
    }
    bool write(const QString &name) const;
    bool run(const QString &command) const;
    /// Waits until all changes so far were reported.
    void settle();
    void makeWatcher();

    std::unique_ptr<QTemporaryDir> m_root;
    std::unique_ptr<CFileWatcher> m_watcher;
    QStringList m_reported;
};

bool TestFileWatcher::write(const QString &name) const
{
    QFile file(path(name));
    return file.open(QIODevice::WriteOnly) && file.write("some bytes") > 0;
}

/// A shell's line, run in the root.
bool TestFileWatcher::run(const QString &command) const
{
    QProcess shell;
    shell.setWorkingDirectory(m_root->path());
    shell.start("sh", {"-c", command});
    return shell.waitForFinished(-1) && shell.exitCode() == 0;
}

static void finishListings()
{
    backgroundThreads()->waitForDone();
    QCoreApplication::processEvents();
}

void TestFileWatcher::settle()
{
    finishListings();
    // Changes are reported in order, so this comes last.
    QVERIFY(m_watcher->addWatchingDir(path("last")));
    QVERIFY(write("last/last"));
    QTRY_VERIFY_WITH_TIMEOUT(m_reported.contains("added last/last"), 60000);
    QVERIFY(run("rm last/last"));
    QTRY_VERIFY_WITH_TIMEOUT(m_reported.contains("removed last/last"), 60000);
    m_reported.removeIf([](const QString &text) { return text.endsWith("last/last"); });
    finishListings();
}

void TestFileWatcher::init()
{
    m_root = std::make_unique<QTemporaryDir>();
    QVERIFY(run("mkdir -p p/2019 p/20 other last"));
    for (const char *name : {"p/2019/a.jpg", "p/2019/b.jpg", "p/2019/.b.tmp", "other/far.jpg"})
        QVERIFY(write(name));

    makeWatcher();
    QVERIFY(!m_watcher->addWatchingDir(path("missing")));
    QVERIFY(m_watcher->addWatchingDir(path("p/2019/")));
    settle();
    m_reported.clear();
}

void TestFileWatcher::makeWatcher()
{
    m_watcher = std::make_unique<CFileWatcher>(20);
    using Watcher = CFileWatcher;
    const auto report = [this](const QString &what) {
        return [this, what](const QFileInfo &file) { m_reported += what + nameOf(file); };
    };
    const auto reportRename = [this](const QFileInfo &from, const QFileInfo &to) {
        m_reported += nameOf(from) + " -> " + nameOf(to);
    };
    connect(m_watcher.get(), &Watcher::fileDirAdded, this, report("added "));
    connect(m_watcher.get(), &Watcher::fileDirModified, this, report("modified "));
    connect(m_watcher.get(), &Watcher::fileDirRemoved, this, report("removed "));
    connect(m_watcher.get(), &Watcher::fileDirRenamed, this, reportRename);
    connect(m_watcher.get(), &Watcher::watchingDirRemoved, this, report("gone "));
    connect(m_watcher.get(), &Watcher::watchingDirRenamed, this, reportRename);
}

void TestFileWatcher::files_data()
{
    QTest::addColumn<QString>("command");
    QTest::addColumn<QStringList>("reported");

    const QString b = "p/2019/b.jpg";
    QTest::newRow("new") << "echo 1 > p/2019/c.jpg" << QStringList{"added p/2019/c.jpg"};
    QTest::newRow("written") << "echo 1 > " + b << QStringList{"modified " + b};
    QTest::newRow("deleted") << "rm " + b << QStringList{"removed " + b};
    QTest::newRow("renamed") << "mv p/2019/b.jpg p/2019/B.jpg"
                             << QStringList{b + " -> p/2019/B.jpg"};
    QTest::newRow("replaced by a safe save")
        << "mv p/2019/.b.tmp p/2019/b.jpg" << QStringList{"p/2019/.b.tmp -> " + b, "modified " + b};
    QTest::newRow("replaced, the old one moved away first")
        << "cd p/2019; mv b.jpg b.jpg~; cp a.jpg b.jpg; rm b.jpg~"
        << QStringList{"removed " + b, "added " + b + '~', "added " + b, "removed " + b + '~'};
    QTest::newRow("replaced, the old one kept")
        << "cd p/2019; mv b.jpg old.jpg; cp a.jpg b.jpg"
        << QStringList{"removed " + b, "added p/2019/old.jpg", "added " + b};
    QTest::newRow("replaced by a temporary file, the old one kept")
        << "cd p/2019; mv b.jpg old.jpg; mv .b.tmp b.jpg"
        << QStringList{"removed " + b, "added p/2019/old.jpg", "p/2019/.b.tmp -> " + b};
    QTest::newRow("replaced from elsewhere, the old one kept")
        << "cd p/2019; mv b.jpg old.jpg; mv ../../other/far.jpg b.jpg"
        << QStringList{"removed " + b, "added p/2019/old.jpg", "added " + b};
    QTest::newRow("deleted and written anew")
        << "cd p/2019; rm b.jpg; cp a.jpg b.jpg" << QStringList{"removed " + b, "added " + b};
    QTest::newRow("renamed in a row")
        << "cd p/2019; mv b.jpg c.jpg; mv a.jpg b.jpg; mv .b.tmp b.jpg"
        << QStringList{b + " -> p/2019/c.jpg", "p/2019/a.jpg -> " + b, "p/2019/.b.tmp -> " + b,
                       "modified " + b};
    QTest::newRow("exchanged") << "cd p/2019; mv a.jpg x; mv b.jpg a.jpg; mv x b.jpg"
                               << QStringList{"p/2019/a.jpg -> p/2019/x", b + " -> p/2019/a.jpg",
                                              "p/2019/x -> " + b};
    QTest::newRow("exchanged, both out of the way first")
        << "cd p/2019; mv a.jpg x; mv b.jpg y; mv y a.jpg; mv x b.jpg"
        << QStringList{"p/2019/a.jpg -> p/2019/x", b + " -> p/2019/y", "p/2019/y -> p/2019/a.jpg",
                       "p/2019/x -> " + b};
    QTest::newRow("renamed, the old name in use for a moment")
        << "cd p/2019; mv b.jpg c.jpg; touch b.jpg; rm b.jpg"
        << QStringList{b + " -> p/2019/c.jpg", "added " + b, "removed " + b};
    QTest::newRow("moved in") << "mv other/far.jpg p/2019" << QStringList{"added p/2019/far.jpg"};
    QTest::newRow("moved in, onto another")
        << "mv other/far.jpg " + b << QStringList{"modified " + b};
    QTest::newRow("moved out") << "mv p/2019/b.jpg other" << QStringList{"removed " + b};
    QTest::newRow("elsewhere") << "echo 1 > other/x.jpg; mkdir p/2019/sub; echo 1 > p/2019/sub/y"
                               << QStringList();
}

void TestFileWatcher::files()
{
    QFETCH(QString, command);
    QVERIFY(run(command));
    settle();
    QTEST(m_reported, "reported");
}

/// The same as without the comparison.
void TestFileWatcher::comparedAtOnce()
{
    QFETCH(QString, command);
    QVERIFY(run(command));
    m_watcher->checkWatchingDirs();
    settle();
    QTEST(m_reported, "reported");
}

void TestFileWatcher::folders_data()
{
    QTest::addColumn<QString>("command");
    QTest::addColumn<QStringList>("reported");
    QTest::addColumn<QString>("nowAt"); // empty when nothing is watched any more

    QTest::newRow("renamed") << "mv p/2019 p/new" << QStringList{"p/2019 -> p/new"} << "p/new";
    QTest::newRow("one above renamed") << "mv p q" << QStringList{"p/2019 -> q/2019"} << "q/2019";
    QTest::newRow("renamed twice")
        << "mv p/2019 p/x; mv p/x p/y" << QStringList{"p/2019 -> p/y"} << "p/y";
    QTest::newRow("deleted") << "rm p/2019/.b.tmp p/2019/*; rmdir p/2019"
                             << QStringList{"removed p/2019/.b.tmp", "removed p/2019/a.jpg",
                                            "removed p/2019/b.jpg", "gone p/2019"}
                             << "";
    QTest::newRow("a sibling deleted whose name it begins with")
        << "rmdir p/20" << QStringList() << "p/2019";
    QTest::newRow("another in its place")
        << "mv p/2019 other/aside; mkdir p/2019; cp -p other/aside/* p/2019"
        << QStringList{"removed p/2019/.b.tmp"} << "p/2019";
    QTest::newRow("another in its place, the old one beside it")
        << "mv p/2019 p/old; mkdir p/2019; cp -p p/old/* p/2019"
        << QStringList{"removed p/2019/.b.tmp"} << "p/2019";
    QTest::newRow("an empty one in its place")
        << "mv p/2019 p/old; mkdir p/2019" << QStringList{"p/2019 -> p/old"} << "p/old";
}

void TestFileWatcher::folders()
{
    QFETCH(QString, nowAt);
    QFETCH(QString, command);
    QVERIFY(run(command));
    settle();
    QTEST(m_reported, "reported");

    m_reported.clear();
    if (nowAt.isEmpty())
        return;
    QVERIFY(write(nowAt + "/new.jpg"));
    settle();
    QCOMPARE(m_reported, QStringList("added " + nowAt + "/new.jpg"));
}

void TestFileWatcher::countsItsUsers()
{
    QVERIFY(m_watcher->addWatchingDir(path("p/2019")));
    QVERIFY(m_watcher->removeWatchingDir(path("p/2019")));
    QVERIFY(write("p/2019/a.jpg"));
    settle();
    QCOMPARE(m_reported.size(), 1);
    QVERIFY(m_watcher->removeWatchingDir(path("p/2019/")));
    QVERIFY(!m_watcher->removeWatchingDir(path("p/2019")));
    QVERIFY(write("p/2019/a.jpg"));
    settle();
    QCOMPARE(m_reported.size(), 1);
}

void TestFileWatcher::comparesWhatCannotBeWatched()
{
    rlimit usual;
    QCOMPARE(getrlimit(RLIMIT_NOFILE, &usual), 0);
    const rlimit none{0, usual.rlim_max};
    QCOMPARE(setrlimit(RLIMIT_NOFILE, &none), 0); // as when others have taken all there is
    makeWatcher();
    QCOMPARE(setrlimit(RLIMIT_NOFILE, &usual), 0);
    QVERIFY(m_watcher->addWatchingDir(path("p/2019")));
    finishListings();
    QVERIFY(run("rm p/2019/a.jpg"));
    m_watcher->checkWatchingDirs();
    finishListings();
    QCOMPARE(m_reported, QStringList("removed p/2019/a.jpg"));
}

void TestFileWatcher::volumes()
{
    QStringList mounted{"/", "/media/stick"};
    QStringList shares;
    VolumeWatcher watcher([&] { return mounted; }, [&](const QStringList &) { return shares; });
    QStringList reported;
    connect(&watcher, &VolumeWatcher::volumeMounted, this,
            [&](const QString &path) { reported += "+" + path; });
    connect(&watcher, &VolumeWatcher::volumeUnmounted, this,
            [&](const QString &path) { reported += "-" + path; });
    mounted = {"/", "/media/card"};
    watcher.compareVolumes();
    watcher.compareVolumes();
    QCOMPARE(reported, QStringList({"-/media/stick", "+/media/card"}));

    finishListings();
    shares += "/run/user/1/gvfs/nas";
    watcher.compareVolumes();
    QTRY_COMPARE(reported.value(2), "+/run/user/1/gvfs/nas");
    QCOMPARE(watcher.volumes(), QStringList({"/", "/media/card", "/run/user/1/gvfs/nas"}));
}

void TestFileWatcher::mountedVolumes()
{
    const QByteArray mounts = R"(22 1 8:1 / / rw shared:1 - ext4 /dev/sda1 rw
23 22 0:5 / /proc rw - proc proc rw
24 22 7:0 / /snap/core/1 ro - squashfs /dev/loop0 ro
25 22 7:1 / /media/me/disc.iso ro - iso9660 /dev/loop1 ro
26 22 8:2 / /boot/efi rw - vfat /dev/sda2 rw
27 22 8:17 / /media/me/My\040card rw shared:2 master:1 - vfat /dev/sdb1 rw
28 22 0:50 / /home/me/nas rw - nfs4 nas:/photos rw
29 22 8:33 / /mnt rw - fuseblk /dev/sdc1 rw
30 22 0:51 / /home/me/cloud rw - fuse.rclone cloud:photos rw
31 22 0:52 / /home/me/dav rw - fuse https://nas/photos/ rw
nonsense
)";
    QCOMPARE(::mountedVolumes(mounts), QStringList({"/", "/media/me/My card", "/home/me/nas",
                                                    "/mnt", "/home/me/cloud", "/home/me/dav"}));
}

void TestFileWatcher::openedShares()
{
    QVERIFY(run("cd other; mkdir -p gvfs/smb-share:server=nas,share=photos kio/smb/nas/photos "
                "kio/smb/nas/films kio/sftp/me@host/home kio/trash/photos"));
    const QByteArray mounts = QByteArray("30 22 0:51 / GVFS rw - fuse.gvfsd-fuse gvfsd-fuse rw\n"
                                         "31 22 0:52 / KIO rw - fuse.kio-fuse kio-fuse rw")
                                  .replace("GVFS", path("other/gvfs").toUtf8())
                                  .replace("KIO", path("other/kio").toUtf8());
    QStringList shares = ::openedShares(mounts, {});
    shares.sort();
    QCOMPARE(shares, QStringList({path("other/gvfs/smb-share:server=nas,share=photos"),
                                  path("other/kio/sftp/me@host"), path("other/kio/smb/nas/films"),
                                  path("other/kio/smb/nas/photos")}));

    QVERIFY(run("rmdir other/gvfs/* other/kio/smb/nas/films"));
    QStringList now = ::openedShares(mounts, shares);
    now.sort();
    QCOMPARE(now, shares.mid(1)); // the server wasn't asked again
}

TEST_CLASS(TestFileWatcher)
#include "tst_filewatcher.moc"
