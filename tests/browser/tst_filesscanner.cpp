#include "browser/files/filesscanner.h"
#include "photofolder.h"
#include "support/testsuite.h"

#include <QMutex>
#include <QSemaphore>
#include <QSignalSpy>
#include <QTest>

#include <atomic>

class TestFilesScanner : public QObject
{
    Q_OBJECT

private slots:
    void everyFileComesOnce();
    void stopDropsTheRest();
    void hangingFilesHoldNothingUp();
    void pausing();
    void changesWhileReadingAreNotLost();
    void unfinishedFilesHoldNothingUp();
};

namespace {

class Receiver : public IFileItemReceiverInterface
{
public:
    bool acceptsName(const QFileInfo &file) const override { return file.suffix() == "jpg"; }
    bool receiveFile(const QFileInfo &file, const std::stop_token &stopped) override
    {
        const bool waits = isSlow;
        started.release();
        if (waits)
            mayGoOn.acquire();
        const QMutexLocker lock(&mutex);
        if (!stopped.stop_requested())
            names << file.fileName();
        return true;
    }
    QStringList received()
    {
        const QMutexLocker lock(&mutex);
        return names;
    }

    QMutex mutex;
    QStringList names;
    std::atomic<bool> isSlow = false;
    QSemaphore started;
    QSemaphore mayGoOn;
};

std::unique_ptr<IFilesSource> list(const QStringList &paths)
{
    return std::make_unique<CFilesListSource>(paths);
}

} // namespace

void TestFilesScanner::everyFileComesOnce()
{
    const PhotoFolder folder({"a.jpg", "A.jpg", "b.png", ".hidden.jpg"});
    QDir(folder.path()).mkdir("folder.jpg");
    TestPictures::write(folder.path("empty.jpg"), {});
    QFile::link(folder.path("a.jpg"), folder.path("link.jpg"));

    Receiver receiver;
    CFilesScanner scanner(receiver);
    QSignalSpy started(&scanner, &CFilesScanner::scanningStarted);
    QSignalSpy finished(&scanner, &CFilesScanner::scanningFinished);
    scanner.addSource(std::make_unique<CDirFilesSource>(folder.path()));
    scanner.addSource(list({}));
    QVERIFY(scanner.isScanning());
    QVERIFY(finished.wait());
    QVERIFY(!scanner.isScanning());
    QCOMPARE(started.size(), 1);
    QCOMPARE(finished.size(), 1);
    receiver.names.sort();
    QCOMPARE(receiver.names, QStringList({"A.jpg", "a.jpg", "b.png", "link.jpg"}));

    scanner.addSource(list({folder.path("a.jpg")}));
    QVERIFY(finished.wait());
    QCOMPARE(receiver.names.size(), 5);
}

void TestFilesScanner::stopDropsTheRest()
{
    QStringList paths;
    const PhotoFolder folder;
    for (int i = 0; i < 200; ++i)
        paths << folder.add(QString("%1.jpg").arg(i));

    Receiver receiver;
    receiver.isSlow = true;
    CFilesScanner scanner(receiver);
    QSignalSpy finished(&scanner, &CFilesScanner::scanningFinished);
    scanner.addSource(list(paths));
    receiver.started.acquire();
    scanner.stop(); // while a worker is stuck
    QCOMPARE(finished.size(), 1);
    QVERIFY(!scanner.isFileScheduled(QFileInfo(paths.last())));

    receiver.mayGoOn.release(1000);
    scanner.addSource(list({paths.first()}));
    QVERIFY(finished.wait());
    QCOMPARE(receiver.received(), QStringList("0.jpg"));
}

void TestFilesScanner::hangingFilesHoldNothingUp()
{
    const PhotoFolder folder;
    QStringList paths;
    for (int i = 0; i < QThread::idealThreadCount(); ++i)
        paths << folder.add(QString("%1.jpg").arg(i));
    Receiver receiver;
    receiver.isSlow = true;
    CFilesScanner scanner(receiver);
    QSignalSpy finished(&scanner, &CFilesScanner::scanningFinished);
    scanner.addSource(list(paths));
    receiver.started.acquire(int(paths.size()));
    scanner.stop();

    receiver.isSlow = false;
    finished.clear();
    scanner.addSource(list({folder.add("other.jpg")}));
    const bool isFinished = finished.wait();
    receiver.mayGoOn.release(1000);
    QVERIFY(isFinished);
    QCOMPARE(receiver.received(), QStringList("other.jpg"));
}

void TestFilesScanner::pausing()
{
    const PhotoFolder folder({"a.jpg"});
    Receiver receiver;
    CFilesScanner scanner(receiver);
    QSignalSpy finished(&scanner, &CFilesScanner::scanningFinished);
    scanner.setPaused(true);
    scanner.addSource(list({folder.path("a.jpg")}));
    QVERIFY(!finished.wait(100));
    QCOMPARE(receiver.received(), QStringList());
    scanner.setPaused(false);
    QVERIFY(finished.wait());
    QCOMPARE(receiver.received(), QStringList("a.jpg"));
}

void TestFilesScanner::changesWhileReadingAreNotLost()
{
    const PhotoFolder folder({"a.jpg"});
    const QFileInfo file(folder.path("a.jpg"));
    Receiver receiver;
    receiver.isSlow = true;
    CFilesScanner scanner(receiver);
    QSignalSpy finished(&scanner, &CFilesScanner::scanningFinished);
    scanner.addSource(list({file.filePath()}));
    receiver.started.acquire();
    QVERIFY(scanner.isFileScheduled(file));
    // The second name tells when the scanner has seen the first one again.
    scanner.addSource(list({file.filePath(), folder.add("b.jpg")}));
    receiver.mayGoOn.release(3);
    QVERIFY(finished.wait());
    receiver.names.sort();
    QCOMPARE(receiver.names, QStringList({"a.jpg", "a.jpg", "b.jpg"}));
    QVERIFY(!scanner.isFileScheduled(file));
}

void TestFilesScanner::unfinishedFilesHoldNothingUp()
{
    const PhotoFolder folder;
    const QFileInfo file(folder.path("new.jpg"));
    TestPictures::write(file.filePath(), "beginning");
    Receiver receiver;
    CFilesScanner scanner(receiver);
    QSignalSpy finished(&scanner, &CFilesScanner::scanningFinished);
    scanner.addSource(list({file.filePath()}), WaitForCompleteFile);
    scanner.addSource(list({folder.path("gone.jpg"), folder.path("text.txt")}),
                      WaitForCompleteFile);
    QVERIFY(finished.wait());
    QVERIFY(scanner.isFileScheduled(file));
    QVERIFY(!scanner.isFileScheduled(QFileInfo(folder.path("gone.jpg"))));
    QCOMPARE(receiver.received(), QStringList());

    TestPictures::write(file.filePath(), QByteArray(1000, 'x'));
    QTRY_COMPARE(receiver.received(), QStringList("new.jpg"));
    QTRY_VERIFY(!scanner.isFileScheduled(file));

    TestPictures::write(file.filePath(), "shorter");
    scanner.addSource(list({file.filePath()}), WaitForCompleteFile);
    QVERIFY(finished.wait());
    scanner.forgetFile(file);
    QVERIFY(!scanner.isFileScheduled(file));
}

TEST_CLASS(TestFilesScanner)
#include "tst_filesscanner.moc"
