#include "app/launch.h"
#include "app/session.h"
#include "exchange/photoshopdatastructure.h"
#include "kit/modaldialog.h"
#include "support/testsuite.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QFile>
#include <QProcess>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

using namespace JUV_NAMESPACE;

class TestSession : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void aboutBoxAloneIsNoFailure();
    void quittingAtTheWarningSavesNothing();
    void missingPictureShowsNoWindow();
    void programOpensItsPictureAndEnds();
    void secondStartLeavesTheLogAlone();
    void secondStartTakesTheFreePlace();

private:
    QByteArray exitCode() const;

    QTemporaryDir m_folder;
    const QString m_exitCodeFile = m_folder.filePath("code");
};

void TestSession::initTestCase()
{
    CStorageLocation::initializeFromPreferencesFile();
}

QByteArray TestSession::exitCode() const
{
    QFile file(m_exitCodeFile);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

void TestSession::aboutBoxAloneIsNoFailure()
{
    answerModalDialog({});
    QCOMPARE(Session({{{"show-about", "1"}, {"exit-code-file", m_exitCodeFile}}, {}}).run(), 0);
    QCOMPARE(exitCode(), "0");
}

void TestSession::quittingAtTheWarningSavesNothing()
{
    const QString path = m_folder.filePath("request");
    const QByteArray pixels(64 * 64 * 3, 100);
    PhotoshopDataStructure request(path);
    request.setIntValue("isAutomationPluginReady", 1);
    QVERIFY(request.writeAnswer(
        {std::shared_ptr<void>(const_cast<char *>(pixels.data()), [](void *) {}), 64, 64, 8}));

    answerModalDialog("quitButton");
    Session session({{{"plugin-name", "photoshop"},
                      {"process-image", path},
                      {"exit-code-file", m_exitCodeFile}},
                     {}});
    QCOMPARE(session.run(), 3);
    QCOMPARE(exitCode(), "3");
    PhotoshopDataStructure answer(path);
    QVERIFY(answer.read());
    QCOMPARE(answer.intValue("exitCode", -1), 3);
}

void TestSession::missingPictureShowsNoWindow()
{
    bool alone = false;
    onModalDialog([&](QDialog &dialog) {
        QTest::qWait(600); // long enough for a window to show that a picture loads
        alone = true;
        for (const QWidget *widget : QApplication::topLevelWidgets())
            alone = alone && (widget == &dialog || widget->isHidden());
        dialog.accept();
    });
    Session session({{{"plugin-name", "lightroom"}, {"process-image", "/missing.jpg"}}, {}});
    QCOMPARE(session.run(), -1);
    QVERIFY(alone);
}

void TestSession::programOpensItsPictureAndEnds()
{
    constexpr int kPatience = 30000;
    const QString path = m_folder.filePath("a.jpg");
    QImage picture(600, 400, QImage::Format_RGB32);
    picture.fill(Qt::darkGreen);
    QVERIFY(picture.save(path));

    QProcess program;
    program.start(QCoreApplication::applicationDirPath() + "/ortv5", {path});
    QTRY_COMPARE_WITH_TIMEOUT(CSettings().value("recent-files").toString(), path, kPatience);
    QVERIFY(!program.waitForFinished(200));
    program.terminate();
    QVERIFY(program.waitForFinished(kPatience));
    QCOMPARE(program.exitStatus(), QProcess::NormalExit);
    QCOMPARE(program.exitCode(), int(NothingSaved));
}

void TestSession::secondStartLeavesTheLogAlone()
{
    const SingleInstance first(instanceId(ApplicationMode::Standalone));
    const QSignalSpy messages(&first, &SingleInstance::messageReceived);
    QFile log(CStorageLocation::loggerFilesPath() + "ortv5.txt");
    QVERIFY(log.open(QIODevice::ReadWrite) && log.write("of the first") > 0 && log.flush());

    QProcess second;
    second.start(QCoreApplication::applicationDirPath() + "/ortv5", {"/a.jpg"});
    QTRY_COMPARE(messages, (QList<QVariantList>{{messageForFiles({"/a.jpg"})}}));
    QVERIFY(second.waitForFinished());
    QCOMPARE(second.exitCode(), 0);
    QCOMPARE(QFileInfo(log.fileName()).size(), log.size());
}

// The first one has no ear for it any more, and ends.
void TestSession::secondStartTakesTheFreePlace()
{
    const QString id = instanceId(ApplicationMode::Standalone);
    SingleInstance first(id);
    QProcess second;
    second.start(QCoreApplication::applicationDirPath() + "/ortv5", QStringList());
    QVERIFY(!second.waitForFinished(500));
    first.release();
    QTRY_VERIFY(SingleInstance(id).isOtherRunning());
    second.kill();
    QVERIFY(second.waitForFinished());
}

TEST_CLASS(TestSession)
#include "tst_session.moc"
