#include "support/testsuite.h"
#include "utils/compress.h"

#include <QDateTime>
#include <QDir>
#include <QDirIterator>
#include <QTemporaryDir>
#include <QTest>

#include <zip.h>

using namespace JUV_NAMESPACE;

class TestCompress : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void packsUnpacksAndRepacks();
    void failureKeepsTheOldArchive();
    void hostileArchives_data();
    void hostileArchives();
    void damagedArchiveFails();

private:
    void write(const QString &name, const QByteArray &text);
    QByteArray read(const QString &name) const;
    QStringList files(const QString &folder) const;
    QFileInfo archive() const { return QFileInfo(m_root->filePath("packed/old.zip")); }
    QDir packed() const { return m_root->filePath("packed"); }
    QDir unpacked() const { return m_root->filePath("new/unpacked"); }

    std::unique_ptr<QTemporaryDir> m_root;
};

void TestCompress::init()
{
    m_root = std::make_unique<QTemporaryDir>();
    write("outside/secret", "secret");
}

void TestCompress::write(const QString &name, const QByteArray &text)
{
    const QString path = m_root->filePath(name);
    QDir().mkpath(QFileInfo(path).path());
    QFile file(path);
    QVERIFY(file.open(QIODevice::WriteOnly));
    file.write(text);
}

QByteArray TestCompress::read(const QString &name) const
{
    QFile file(m_root->filePath(name));
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

QStringList TestCompress::files(const QString &folder) const
{
    const QDir root(m_root->filePath(folder));
    QStringList names;
    QDirIterator entry(root.path(), QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
    while (entry.hasNext())
        names += root.relativeFilePath(entry.next());
    names.sort();
    return names;
}

void TestCompress::packsUnpacksAndRepacks()
{
    const QByteArray large(100000, 'x');
    const QString umlaut = QString::fromUtf8("a/b/c/Größe 写真.txt");
    write("packed/report.txt", "report");
    write("packed/" + umlaut, large);
    write("packed/old.zip", "an archive of last time");
    QVERIFY(QFile::link(m_root->filePath("outside"), m_root->filePath("packed/link")));
    const QDateTime written(QDate(2020, 2, 29), QTime(12, 30, 10));
    QFile report(m_root->filePath("packed/report.txt"));
    QVERIFY(report.open(QIODevice::ReadWrite));
    QVERIFY(report.setFileTime(written, QFile::FileModificationTime));
    report.close();

    QVERIFY(CompressDirAndClearContent(packed(), archive()));
    QCOMPARE(files("packed"), QStringList("old.zip"));
    QCOMPARE(files("outside"), QStringList("secret"));

    QVERIFY(DecompressFiles(archive(), unpacked()));
    QCOMPARE(files("new/unpacked"), QStringList({umlaut, "report.txt"}));
    QCOMPARE(read("new/unpacked/" + umlaut), large);
    QCOMPARE(QFileInfo(unpacked(), "report.txt").lastModified(), written);

    write("new/unpacked/report.txt", "rewritten");
    QVERIFY(CompressDir(unpacked(), archive()));
    QVERIFY(DecompressFiles(archive(), packed()));
    QCOMPARE(read("packed/report.txt"), "rewritten");
}

void TestCompress::failureKeepsTheOldArchive()
{
    write("packed/old.zip", "an archive of last time");
    QVERIFY(!CompressDirAndClearContent(packed(), archive())); // nothing else is there
    QVERIFY(!CompressDir(packed(), QFileInfo(m_root->filePath("missing/new.zip"))));
    QCOMPARE(read("packed/old.zip"), "an archive of last time");
    QCOMPARE(files("packed"), QStringList("old.zip"));
}

void TestCompress::hostileArchives_data()
{
    QTest::addColumn<QByteArray>("name");

    QTest::newRow("above") << QByteArray("../x");
    QTest::newRow("above, hidden") << QByteArray("a/../../x");
    QTest::newRow("absolute") << m_root->filePath("x").toUtf8();
    QTest::newRow("backslash") << QByteArray("..\\x");
}

void TestCompress::hostileArchives()
{
    QFETCH(QByteArray, name);
    const QByteArray path = QFile::encodeName(m_root->filePath("hostile.zip"));
    const zipFile zip = zipOpen64(path.constData(), APPEND_STATUS_CREATE);
    zipOpenNewFileInZip(zip, name, nullptr, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED, 1);
    zipWriteInFileInZip(zip, "x", 1);
    zipCloseFileInZip(zip);
    zipClose(zip, nullptr);

    QVERIFY(!DecompressFiles(QFileInfo(QFile::decodeName(path)), unpacked()));
    QCOMPARE(files("."), QStringList({"hostile.zip", "outside/secret"}));
}

void TestCompress::damagedArchiveFails()
{
    write("packed/a", QByteArray(1000, 'a'));
    QVERIFY(CompressDir(packed(), archive()));
    QByteArray bytes = read("packed/old.zip");
    bytes[35] = char(bytes[35] ^ 0x55); // inside the data of the only file
    write("packed/old.zip", bytes);
    QVERIFY(!DecompressFiles(archive(), unpacked()));
    write("packed/old.zip", "no archive");
    QVERIFY(!DecompressFiles(archive(), unpacked()));
}

TEST_CLASS(TestCompress)
#include "tst_compress.moc"
