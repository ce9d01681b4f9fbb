#include "bridge/foreignnames.h"
#include "bridge/imageformats.h"
#include "support/testsuite.h"

#include <QTemporaryDir>
#include <QTest>

using Juv::FileFormat;

class TestImageFormats : public QObject
{
    Q_OBJECT

private slots:
    void editableFormatOfFiles_data();
    void editableFormatOfFiles();
    void extensionsOfAllFormats();
    void dialogFilters();
    void foreignNames();
};

void TestImageFormats::editableFormatOfFiles_data()
{
    QTest::addColumn<QString>("name");
    QTest::addColumn<QByteArray>("content");
    QTest::addColumn<FileFormat>("byName");
    QTest::addColumn<FileFormat>("byContent");

    const QByteArray jpeg("\xff\xd8\xff\xe0");
    const QByteArray tiff("II*\0\x08", 5);
    const FileFormat none = FileFormat::kNone;
    QTest::newRow("suffix in capitals")
        << "a.JPG" << jpeg << FileFormat::kJpeg << FileFormat::kJpeg;
    QTest::newRow("wrong suffix") << "a.tif" << jpeg << FileFormat::kTiff << FileFormat::kJpeg;
    QTest::newRow("no picture") << "a.jpg" << QByteArray("text") << FileFormat::kJpeg << none;
    QTest::newRow("raw") << "a.dng" << tiff << none << none;
    QTest::newRow("hidden") << ".a.jpg" << jpeg << none << none;
    QTest::newRow("without suffix") << "jpg" << jpeg << none << none;
}

void TestImageFormats::editableFormatOfFiles()
{
    QFETCH(QString, name);
    QFETCH(QByteArray, content);
    const QTemporaryDir folder;
    QFile file(folder.filePath(name));
    QVERIFY(file.open(QIODevice::WriteOnly));
    file.write(content);
    file.close();
    QTEST(CeUtils::fileFormatOf(QFileInfo(file), false), "byName");
    QTEST(CeUtils::fileFormatOf(QFileInfo(file), true), "byContent");
}

void TestImageFormats::extensionsOfAllFormats()
{
    QCOMPARE(CeUtils::extensionsForFormats(CeUtils::allFileFormats()).join(' '),
             ".jpg .jpeg .jpe .tiff .tif .dng .cr2 .cr3 .3fr .crw .nef .mrw .arw .raf .pef .orf "
             ".ori .rw2 .nrw .srw .juv .rwl .iiq");
}

void TestImageFormats::dialogFilters()
{
    QCOMPARE(FileDialogUtils::saveFilesFilter(),
             "JPEG Image files (*.jpg *.jpeg *.jpe);;TIFF Image files (*.tiff *.tif)");
    QCOMPARE(FileDialogUtils::filterForSuffix(".TIF"), "TIFF Image files (*.tiff *.tif)");
    QCOMPARE(FileDialogUtils::filterForSuffix("png"), QString());
    QCOMPARE(FileDialogUtils::filterForSuffix(""), QString());
}

void TestImageFormats::foreignNames()
{
    const QTemporaryDir folder;
    const QString lost = QFile::decodeName("caf\xe9.jpg");
    QVERIFY(foreignNameText(folder.filePath(lost)).contains(lost));
    QVERIFY(foreignNameText(folder.filePath("missing.jpg")).isEmpty());
    QVERIFY(QFile(folder.filePath(lost)).open(QIODevice::WriteOnly)); // the sign itself is a letter
    QVERIFY(foreignNameText(folder.filePath(lost)).isEmpty());
}

TEST_CLASS(TestImageFormats)
#include "tst_imageformats.moc"
