#include "saver/filechecks.h"
#include "support/ordinaryuser.h"
#include "support/testsuite.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <QTest>

using namespace ApplicationCommand;

class TestFileChecks : public QObject
{
    Q_OBJECT

private slots:
    void check_data();
    void check();
};

namespace {

void write(const QString &path, QFile::Permissions permissions)
{
    QFile file(path);
    QVERIFY(file.open(QIODevice::WriteOnly));
    file.write("text");
    file.setPermissions(permissions);
}

constexpr QFile::Permissions kAll(0x6666);
constexpr QFile::Permissions kRead(0x4444);
constexpr QFile::Permissions kOpenFolder(0x7777);
constexpr QFile::Permissions kClosedFolder(0x5555);

} // namespace

void TestFileChecks::check_data()
{
    QTest::addColumn<QString>("input");
    QTest::addColumn<QString>("output");
    QTest::addColumn<bool>("known");
    QTest::addColumn<SaveErrorCode>("error");
    QTest::newRow("new file") << "in"
                              << "new" << false << NoError;
    QTest::newRow("replaced file") << "in"
                                   << "old" << true << NoError;
    QTest::newRow("file that appeared or changed") << "in"
                                                   << "old" << false << SameNameExists;
    QTest::newRow("file that went") << "in"
                                    << "new" << true << NoError;
    QTest::newRow("no input") << "none"
                              << "new" << false << InputNotFound;
    QTest::newRow("secret input") << "secret"
                                  << "new" << false << InputNotFound;
    QTest::newRow("no folder") << "in"
                               << "none/new" << false << FolderNotFound;
    QTest::newRow("protected file") << "in"
                                    << "locked" << true << WriteProtected;
    QTest::newRow("protected folder") << "in"
                                      << "folder/new" << false << WriteProtected;
    QTest::newRow("file in a protected folder") << "in"
                                                << "folder/old" << true << NoError;
}

void TestFileChecks::check()
{
    const QTemporaryDir folder;
    const auto path = [&](const QString &name) { return folder.filePath(name); };
    QFile::setPermissions(folder.path(), kOpenFolder);
    QVERIFY(QDir(folder.path()).mkdir("folder"));
    write(path("in"), kAll);
    write(path("old"), kAll);
    write(path("folder/old"), kAll);
    write(path("locked"), kRead);
    write(path("secret"), {});
    QFile::setPermissions(path("folder"), kClosedFolder);

    QFETCH(QString, input);
    QFETCH(QString, output);
    QFETCH(bool, known);
    const Juv::FileStamp replaced =
        known ? Juv::StampOf(path(output).toStdString()) : Juv::FileStamp();
    {
        const OrdinaryUser user;
        QTEST(BackgroundProcessing::checkFiles(path(input), path(output), replaced), "error");
    }
    QVERIFY(!QFile::exists(path("new"))); // nothing is left or lost
    QCOMPARE(QFileInfo(path("old")).size(), 4);
    QFile::setPermissions(path("folder"), kOpenFolder);
}

TEST_CLASS(TestFileChecks)
#include "tst_filechecks.moc"
