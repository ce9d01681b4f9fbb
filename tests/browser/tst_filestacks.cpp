#include "browser/files/filestacks.h"
#include "support/testsuite.h"

#include <QTest>

using Juv::FileFormat;

class TestFileStacks : public QObject
{
    Q_OBJECT

private slots:
    void partners_data();
    void partners();
    void betterPartnersAreTaken();
    void aLeaderShowsItsJpeg();
};

static CFileItemPtr item(const QString &path, FileFormat format)
{
    return CFileItemPtr::create(QFileInfo(path), format);
}

void TestFileStacks::partners_data()
{
    QTest::addColumn<QString>("path");
    QTest::addColumn<int>("format");
    QTest::addColumn<bool>("isStack");

    QTest::newRow("jpeg") << "/p/a.jpg" << int(FileFormat::kJpeg) << true;
    QTest::newRow("other case") << "/p/A.JPG" << int(FileFormat::kJpeg) << true;
    QTest::newRow("tiff") << "/p/a.tif" << int(FileFormat::kTiff) << false;
    QTest::newRow("raw") << "/p/a.cr2" << int(FileFormat::kCr2) << false;
    QTest::newRow("other name") << "/p/ab.jpg" << int(FileFormat::kJpeg) << false;
    QTest::newRow("other folder") << "/P/a.jpg" << int(FileFormat::kJpeg) << false;
}

void TestFileStacks::partners()
{
    QFETCH(QString, path);
    QFETCH(int, format);
    const CFileItemPtr raw = item("/p/a.nef", FileFormat::kNef);
    const CFileItemPtr other = item(path, FileFormat(format));
    for (const auto &[first, second] : {std::pair(raw, other), std::pair(other, raw)}) {
        FileStacks stacks;
        stacks.add(first);
        QVERIFY(stacks.pair(first).isEmpty());
        stacks.add(second);
        stacks.pair(second);
        QTEST(raw->buddy() == other, "isStack");
        QTEST(other->buddy() == raw, "isStack");
        stacks.remove(first);
        QVERIFY(!raw->buddy() && !other->buddy());
    }
}

void TestFileStacks::betterPartnersAreTaken()
{
    const QDateTime time(QDate(2026, 5, 1), QTime(12, 0));
    const CFileItemPtr nef = item("/p/a.nef", FileFormat::kNef);
    const CFileItemPtr jpeg = item("/p/a.jpg", FileFormat::kJpeg);
    const CFileItemPtr copy = item("/p/a.jpeg", FileFormat::kJpeg);
    for (const CFileItemPtr &shot : {nef, jpeg})
        shot->setAttribute(faShootDateTime, time);

    FileStacks stacks;
    stacks.add(nef);
    stacks.add(copy);
    stacks.pair(copy);
    QCOMPARE(nef->buddy(), copy);
    stacks.add(jpeg);
    const QList<CFileItemPtr> changed = stacks.pair(jpeg);
    QCOMPARE(nef->buddy(), jpeg);
    QVERIFY(!copy->buddy());
    for (const CFileItemPtr &item : {nef, jpeg, copy})
        QVERIFY(changed.contains(item));
    QVERIFY(stacks.pair(copy).isEmpty());

    QCOMPARE(stacks.remove(jpeg), nef);
    stacks.pair(nef);
    QCOMPARE(nef->buddy(), copy);
}

void TestFileStacks::aLeaderShowsItsJpeg()
{
    const CFileItemPtr raw = item("/p/a.nef", FileFormat::kNef);
    const CFileItemPtr jpeg = item("/p/a.jpg", FileFormat::kJpeg);
    raw->setBuddy(jpeg);
    jpeg->setBuddy(raw);
    QCOMPARE(raw->stackState(), StackState::Leader);
    QCOMPARE(jpeg->stackState(), StackState::Stacked);
    const QList<PreviewFile> files = raw->previewCandidates();
    QCOMPARE(files.size(), 2);
    QCOMPARE(files.first().path, "/p/a.jpg");
    QCOMPARE(jpeg->previewCandidates().size(), 1);
}

TEST_CLASS(TestFileStacks)
#include "tst_filestacks.moc"
