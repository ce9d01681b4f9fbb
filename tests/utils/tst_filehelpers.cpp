#include "support/testsuite.h"
#include "utils/filehelpers.h"

#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QStorageInfo>
#include <QTemporaryDir>
#include <QTest>

#include <unistd.h>

using namespace JUV_NAMESPACE;

class TestFileHelpers : public QObject
{
    Q_OBJECT

private slots:
    void pathsOfOneFileHaveOneKey();
    void names_data();
    void names();
    void namesStayInTheirFolder();
    void validNames_data();
    void validNames();
    void emptyingAFolderStaysInside();
    void renameNeverReplaces();
    void trashGetsTheFile();
    void trashOnAnotherVolume_data();
    void trashOnAnotherVolume();
};

static void write(const QString &path, const QByteArray &text = "text")
{
    QDir().mkpath(QFileInfo(path).path());
    QFile file(path);
    QVERIFY(file.open(QIODevice::WriteOnly));
    file.write(text);
}

void TestFileHelpers::pathsOfOneFileHaveOneKey()
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("real/a.jpg");
    write(path);
    QVERIFY(QFile::link(folder.filePath("real"), folder.filePath("link")));
    const QString key = normalizedFilePath(path);
    QCOMPARE(normalizedFilePath(folder.filePath("link/../link//a.jpg")), key);
    QVERIFY(normalizedFilePath(folder.filePath("real/A.jpg")) != key);
    QVERIFY(QFile::remove(path));
    QCOMPARE(normalizedFilePath(folder.filePath("link/a.jpg")), key);
    QCOMPARE(normalizedFilePath(folder.filePath("link/gone/b.jpg")),
             normalizedFilePath(folder.filePath("real/gone/b.jpg")));

    const QString linked = folder.filePath("linked.jpg");
    write(path);
    QVERIFY(QFile::link(path, linked));
    const QString linkKey = normalizedFilePath(linked);
    QVERIFY(QFile::remove(linked));
    QCOMPARE(normalizedFilePath(linked), linkKey);
}

void TestFileHelpers::names_data()
{
    QTest::addColumn<FileCompareCondition>("condition");
    QTest::addColumn<QString>("first");
    QTest::addColumn<QString>("second");
    QTest::addColumn<bool>("equal");

    using Condition = FileCompareCondition;
    QTest::newRow("path") << Condition::FullPath << "/a/./b.jpg"
                          << "/a/b.jpg" << true;
    QTest::newRow("case") << Condition::FullPath << "/a/b.jpg"
                          << "/a/B.jpg" << false;
    QTest::newRow("stack") << Condition::PathAndBaseName << "/a/b.jpg"
                           << "/a/b.dng" << true;
    QTest::newRow("other folder") << Condition::PathAndBaseName << "/a/bc"
                                  << "/ab/c" << false;
    QTest::newRow("name") << Condition::FileName << "/a/b.jpg"
                          << "/c/b.jpg" << true;
    QTest::newRow("base name") << Condition::BaseName << "/a/x.tar.gz"
                               << "/b/x.tar.xz" << true;
}

void TestFileHelpers::names()
{
    QFETCH(FileCompareCondition, condition);
    QFETCH(QString, first);
    QFETCH(QString, second);
    QTEST(isEqualFileOrDirNames(QFileInfo(first), QFileInfo(second), condition), "equal");
}

void TestFileHelpers::namesStayInTheirFolder()
{
    for (const QString name : {"a", "..a", " ", "a:b"})
        QVERIFY2(isNameInFolder(name), qPrintable(name));
    for (const QString &name : {QString(), QString("."), QString(".."), QString("../a"),
                                QString("a/"), QString("a") + QChar::Null})
        QVERIFY2(!isNameInFolder(name), qPrintable(name));
}

void TestFileHelpers::validNames_data()
{
    QTest::addColumn<QString>("name");
    QTest::addColumn<bool>("isPath");
    QTest::addColumn<bool>("valid");

    QTest::newRow("plain") << "photo.jpg" << false << true;
    QTest::newRow("empty") << "" << false << false;
    QTest::newRow("colon") << "a:b" << false << false;
    QTest::newRow("slash") << "a/b" << false << false;
    QTest::newRow("device") << "con" << false << false;
    QTest::newRow("device with suffix") << "CON.txt" << false << true;
    QTest::newRow("parent") << "..\\x" << false << false;
    QTest::newRow("path") << "C:/Users/a/file.jpg" << true << true;
    QTest::newRow("path of a device") << "C:\\Users\\a\\NUL" << true << false;
    QTest::newRow("ends like a device") << "/a/falcon" << true << true;
    QTest::newRow("star") << "/a/*" << true << false;
    QTest::newRow("long part") << "/a/" + QString(261, 'x') << true << false;
    QTest::newRow("too many bytes") << QString(90, QChar(0x5bb6)) << false << false;
}

void TestFileHelpers::validNames()
{
    QFETCH(QString, name);
    QFETCH(bool, isPath);
    QTEST(validateFileName(name, isPath), "valid");
}

void TestFileHelpers::emptyingAFolderStaysInside()
{
    const QTemporaryDir folder;
    const QString kept = folder.filePath("kept/photo.jpg");
    const QDir target(folder.filePath("target"));
    write(kept);
    QVERIFY(!removeDirectoryContent(target));
    write(target.filePath(".hidden"));
    write(target.filePath("sub/b"));
    QVERIFY(target.mkdir("empty"));
    QVERIFY(QFile::link(folder.filePath("kept"), target.filePath("link")));

    QVERIFY(removeDirectoryContent(target));
    QVERIFY(QFile::exists(kept));
    QCOMPARE(target.entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot),
             QStringList({"empty", "sub"}));
    write(target.filePath("c"));
    QVERIFY(removeDirectoryContent(target)); // the folders of the last time don't matter
    QVERIFY(!target.exists("c"));
}

void TestFileHelpers::renameNeverReplaces()
{
    const QTemporaryDir folder;
    write(folder.filePath("a"), "a");
    write(folder.filePath("b"), "b");
    QVERIFY(!renameFile(folder.filePath("a"), folder.filePath("b")));
    QVERIFY(renameFile(folder.filePath("a"), folder.filePath("c")));
    QVERIFY(!QFile::exists(folder.filePath("a")));
    QCOMPARE(QFileInfo(folder.filePath("b")).size(), 1);
}

void TestFileHelpers::trashGetsTheFile()
{
    QCOMPARE(moveFileToTrash(QDir::home().filePath("missing")), ErrorCodes::Failed);
    const QString path = QDir::home().filePath("unwanted.jpg");
    write(path);
    QCOMPARE(moveFileToTrash(path), ErrorCodes::NoError);
    QVERIFY(!QFile::exists(path));
    const QDir trash(qEnvironmentVariable("XDG_DATA_HOME") + "/Trash/files");
    QVERIFY(trash.exists("unwanted.jpg"));
    const QString withLongName = QDir::home().filePath(QString(250, 'x') + ".jpg");
    write(withLongName);
    QCOMPARE(moveFileToTrash(withLongName), ErrorCodes::NoError);
    QVERIFY(!QFile::exists(withLongName));

    const QByteArray data = qgetenv("XDG_DATA_HOME");
    write(path);
    qputenv("XDG_DATA_HOME", path.toUtf8() + "/nowhere"); // below a file
    const ErrorCodes withoutTrash = moveFileToTrash(path);
    qputenv("XDG_DATA_HOME", data);
    QCOMPARE(withoutTrash, ErrorCodes::Failed);
    QVERIFY(QFile::exists(path));
}

void TestFileHelpers::trashOnAnotherVolume_data()
{
    QTest::addColumn<bool>("isLink");
    QTest::newRow("file") << false;
    QTest::newRow("link") << true;
}

void TestFileHelpers::trashOnAnotherVolume()
{
    QFETCH(bool, isLink);
    const QString path = QDir::home().filePath("far from its trash.jpg");
    const QString target = QDir::home().filePath("target.jpg");
    const QDateTime time = QDateTime::currentDateTime().addDays(-1);
    write(target);
    QVERIFY(isLink ? QFile::link(target, path) : QFile::copy(target, path));
    QFile file(path);
    QVERIFY(file.open(QIODevice::ReadWrite) && file.setFileTime(time, QFile::FileModificationTime));

    const QStorageInfo disk(QDir::homePath());
    const QTemporaryDir volume("/dev/shm/trash-XXXXXX");
    const QByteArray data = qgetenv("XDG_DATA_HOME");
    qputenv("XDG_DATA_HOME", volume.path().toUtf8());
    const ErrorCodes result = moveFileToTrash(path);
    qputenv("XDG_DATA_HOME", data);
    QCOMPARE(result, ErrorCodes::NoError);
    QVERIFY(!QFileInfo(path).isSymLink() && !QFile::exists(path));
    QVERIFY(QFile::exists(target));

    // Newer versions of Qt make a trash on a disk that has none, where they may.
    const QString ownTrash = QStringLiteral("%1/.Trash-%2/").arg(disk.rootPath()).arg(getuid());
    if (QFile::remove(ownTrash + "files/far from its trash.jpg")) {
        QFile::remove(ownTrash + "info/far from its trash.jpg.trashinfo");
        QSKIP("The disk has a trash of its own.");
    }

    const QFileInfo moved =
        QDir(volume.filePath("Trash/files")).entryInfoList(QDir::Files).value(0);
    QCOMPARE(moved.isSymLink(), isLink);
    QCOMPARE(moved.size(), 4);
    QCOMPARE(moved.lastModified(), time);
    QFile info(volume.filePath("Trash/info/" + moved.fileName() + ".trashinfo"));
    QVERIFY(info.open(QIODevice::ReadOnly));
    QVERIFY(info.readAll().contains("/far%20from%20its%20trash.jpg\n"));
}

TEST_CLASS(TestFileHelpers)
#include "tst_filehelpers.moc"
