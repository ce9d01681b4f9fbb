#include "framework/fileformat.h"
#include "support/testsuite.h"
#include "testpictures.h"

#include <QTemporaryDir>
#include <QTest>

using namespace Juv;

class TestFileFormat : public QObject
{
    Q_OBJECT

private slots:
    void nameAndContent_data();
    void nameAndContent();
    void rawTiff();
};

void TestFileFormat::nameAndContent_data()
{
    QTest::addColumn<QByteArray>("content");
    QTest::addColumn<int>("byName");
    QTest::addColumn<int>("byContent");

    const QByteArray jpeg("\xff\xd8\xff\xe1", 4);
    const QByteArray tiff("II*\0\x08\0\0\0", 8);
    QTest::newRow("a.JPG") << jpeg << 0 << 0;
    QTest::newRow("a.b.tiff") << tiff << 1 << 1;
    QTest::newRow("wrong.tif") << jpeg << 1 << 0;
    QTest::newRow("a.NEF") << tiff << 8 << 8;
    QTest::newRow("a.jpe") << QByteArray("text") << 0 << -1;
    QTest::newRow("a.iiq") << QByteArray() << 27 << -1;
    QTest::newRow("folder.jpg/a") << tiff << -1 << 1;
}

void TestFileFormat::nameAndContent()
{
    QFETCH(QByteArray, content);
    const QTemporaryDir folder;
    QVERIFY(QDir(folder.path()).mkdir("folder.jpg"));
    const QString path = folder.filePath(QTest::currentDataTag());
    TestPictures::write(path, content);
    QTEST(int(GetFileFormatFromPath(path.toStdString())), "byName");
    QTEST(int(GetFileFormat(path.toStdString())), "byContent");
}

void TestFileFormat::rawTiff()
{
    const QTemporaryDir folder;
    TestPictures::writeDng(folder.filePath("raw.tif"), {64, 64});
    const std::string path = folder.filePath("raw.tif").toStdString();
    QCOMPARE(GetFileFormat(path), FileFormat::kRawTiff); // must not be saved over as a TIFF
    QCOMPARE(LoadInfoImage(path, {}, nullptr)->GetMetadata()->ImageKind(), 2);
}

TEST_CLASS(TestFileFormat)
#include "tst_fileformat.moc"
