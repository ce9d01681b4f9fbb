#include "browser/files/filescollectionlist.h"
#include "photofolder.h"
#include "support/testsuite.h"

#include <QSignalSpy>
#include <QTest>

class TestFilesCollectionList : public QObject
{
    Q_OBJECT

private slots:
    void filesComeInTheirOrder();
    void unwantedFilesStayOut();
};

void TestFilesCollectionList::filesComeInTheirOrder()
{
    const PhotoFolder folder({"a.jpg", "b.jpg"});
    const QFileInfo a(folder.path("a.jpg"));
    const QFileInfo b(folder.path("b.jpg"));
    CFilesCollectionList list({Juv::FileFormat::kJpeg});
    QSignalSpy received(&list, &CFilesCollectionList::filesReceived);
    QVERIFY(list.receiveFile(a, {}));
    QVERIFY(list.receiveFile(b, {}));
    QCOMPARE(received.size(), 1);
    QCOMPARE(list.size(), 0);

    // All of this is taken at once: a file that is replaced, and one that goes.
    folder.add("a.jpg", Qt::blue, {400, 300});
    QVERIFY(list.receiveFile(a, {}));
    TestPictures::write(b.filePath(), "no picture any more");
    QVERIFY(!list.receiveFile(b, {}));
    QVERIFY(list.approvePending());
    QVERIFY(!list.approvePending());
    QCOMPARE(list.size(), 1);
    QCOMPARE(list.itemBySourcePath(a), list.at(0));
    QCOMPARE(list.at(0)->attribute(faFileSize).toLongLong(), QFileInfo(a.filePath()).size());
}

void TestFilesCollectionList::unwantedFilesStayOut()
{
    const PhotoFolder folder({"a.jpg"});
    const QFileInfo file(folder.path("a.jpg"));
    CFilesCollectionList list({Juv::FileFormat::kJpeg});
    std::stop_source scan;
    list.receiveFile(file, scan.get_token());
    QVERIFY(list.removeBySourcePath(file));
    list.receiveFile(file, scan.get_token());
    list.clear();
    scan.request_stop();
    list.receiveFile(file, scan.get_token());
    list.approvePending();
    QCOMPARE(list.size(), 0);
}

TEST_CLASS(TestFilesCollectionList)
#include "tst_filescollectionlist.moc"
