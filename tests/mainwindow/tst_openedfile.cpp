#include "mainwindow/openedfile.h"
#include "support/fakeprocessengine.h"
#include "support/testsuite.h"

#include <QDir>
#include <QImage>
#include <QProcess>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

/// What others do to the file of a picture, and where the program then looks for it.
class TestOpenedFile : public QObject
{
    Q_OBJECT

private slots:
    void follows_data();
    void follows();
};

void TestOpenedFile::follows_data()
{
    QTest::addColumn<QString>("command");
    QTest::addColumn<QString>("path");

    QTest::newRow("renamed") << "mv p/a.jpg p/c.jpg"
                             << "p/c.jpg";
    QTest::newRow("no picture any more") << "mv p/a.jpg p/a.jpg~"
                                         << "p/a.jpg";
    QTest::newRow("replaced, the old one kept") << "mv p/a.jpg p/old.jpg; mv p/new.tmp p/a.jpg"
                                                << "p/a.jpg";
    QTest::newRow("exchanged with another") << "mv p/a.jpg p/x; mv p/b.jpg p/a.jpg; mv p/x p/b.jpg"
                                            << "p/b.jpg";
    QTest::newRow("folder renamed") << "mv p q"
                                    << "q/a.jpg";
    QTest::newRow("renamed, and its folder before and after")
        << "mv p q; mv q/a.jpg q/c.jpg; mv q r"
        << "r/c.jpg";
    QTest::newRow("written while its folder moves on, with a copy where it was before")
        << "mv p q; sleep 1; cp -r q p; sleep 1; mv q r; touch r/a.jpg; mv r s"
        << "s/a.jpg";
    QTest::newRow("folder replaced, the old one kept") << "mv p old; cp -r old p"
                                                       << "p/a.jpg";
}

void TestOpenedFile::follows()
{
    const QTemporaryDir root;
    QVERIFY(QDir(root.path()).mkpath("p") && QDir(root.path()).mkpath("last"));
    for (const QString name : {"p/a.jpg", "p/b.jpg", "p/new.tmp"})
        QVERIFY(QImage(60, 40, QImage::Format_RGB32).save(root.filePath(name), "JPG"));
    const QString path = root.filePath("p/a.jpg");
    const auto picture = CJuvImageWrapper::createFromFile(
        path, {}, CJuvImageWrapper::LoadKind::Full, Juv::FileFormat::kJpeg);
    QVERIFY(picture);
    FakeProcessEngine engine;
    FakeProcessEngine engineForHost;
    const OpenedFile file(engine, false, nullptr);
    const OpenedFile fileForHost(engineForHost, true, nullptr);
    for (FakeProcessEngine *opening : {&engine, &engineForHost}) {
        opening->filePath = path;
        opening->openImage(picture, ApplicationMode::Standalone);
    }

    CFileWatcherObserver watcher; // reports this folder after all earlier changes
    watcher.setFolders({root.filePath("last")});
    QSignalSpy reported(&watcher, &CFileWatcherObserver::fileChanged);
    QFETCH(QString, command);
    QProcess shell;
    shell.setWorkingDirectory(root.path());
    shell.start("sh", {"-c", command + "; touch last/last"});
    QTRY_COMPARE_WITH_TIMEOUT(shell.state(), QProcess::NotRunning, 60000);
    QVERIFY(reported.wait(60000));
    QTEST(QDir(root.path()).relativeFilePath(file.path()), "path");
    QCOMPARE(fileForHost.path(), path);
}

TEST_CLASS(TestOpenedFile)
#include "tst_openedfile.moc"
