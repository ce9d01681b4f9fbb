#include "app/launch.h"
#include "app/session.h"
#include "app/sessionend.h"
#include "exchange/hostrequest.h"
#include "exchange/photoshopdatastructure.h"
#include "framework/testpictures.h"
#include "kit/modaldialog.h"
#include "onboarding/onboardingdialog.h"
#include "support/testsuite.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QAbstractButton>
#include <QAction>
#include <QFile>
#include <QLabel>
#include <QProcess>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

using namespace JUV_NAMESPACE;

namespace {

/// Turns the picture in the next window and saves it, after which a host's window closes.
void turnAndSave()
{
    auto *timer = new QTimer(qApp);
    QObject::connect(timer, &QTimer::timeout, timer, [timer, isTurned = false]() mutable {
        for (const QWidget *window : QApplication::topLevelWidgets()) {
            const auto *needsPicture = window->findChild<QAction *>("actionCrop");
            if (!needsPicture || !needsPicture->isEnabled())
                continue;
            auto *save = window->findChild<QAbstractButton *>("saveButton");
            if (!std::exchange(isTurned, true)) {
                window->findChild<QAction *>("actionRotate_Left")->trigger();
            } else if (save->isEnabled()) {
                timer->stop();
                timer->deleteLater();
                save->click();
            }
        }
    });
    timer->start(10);
}

} // namespace

class TestSession : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void aboutBoxAloneIsNoFailure();
    void quittingAtTheWarningSavesNothing();
    void missingPictureShowsNoWindow();
    void editorGetsItsPicture();
    void libraryGetsItsPicture();
    void filesThatCanNotBeOpened_data();
    void filesThatCanNotBeOpened();
    void programOpensItsPictureAndEnds();
    void secondStartLeavesTheLogAlone();
    void secondStartTakesTheFreePlace();

private:
    QByteArray exitCode() const { return TestPictures::read(m_exitCodeFile); }
    QString newPicture(const QString &name) const;

    QTemporaryDir m_folder;
    const QString m_exitCodeFile = m_folder.filePath("code");
};

void TestSession::initTestCase()
{
    CStorageLocation::initializeFromPreferencesFile();
    CSettings().setValue("kOnboardingShowFrequencyKey", COnboardingDialog::Never);
}

QString TestSession::newPicture(const QString &name) const
{
    QImage picture(600, 400, QImage::Format_RGB32);
    picture.fill(Qt::darkGreen);
    const QString path = m_folder.filePath(name);
    picture.save(path, "JPG");
    return path;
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
    QVERIFY(request.writeAnswer(pixels.data(), 64, 64, 8));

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

void TestSession::editorGetsItsPicture()
{
    const QString path = m_folder.filePath("request");
    const auto waiting = quint64(QCoreApplication::applicationPid());
    TestPictures::write(path, HostRequest::request(60, 40, 8, waiting));
    TestPictures::write(path + "-image", QByteArray(60 * 40 * 3, 100));
    turnAndSave();
    Session session({{{"plugin-name", "photoshop"}, {"process-image", path}}, {}});
    QCOMPARE(session.run(), int(SomethingSaved));

    PhotoshopDataStructure answer(path);
    QVERIFY(answer.read());
    QCOMPARE(answer.intValue("exitCode", -1), int(PhotoshopDataStructure::Saved));
    QCOMPARE(answer.intValue("height"), 60);
    QVERIFY(answer.readPixels().samples);
}

void TestSession::libraryGetsItsPicture()
{
    const QString path = newPicture("a.jpg");
    const QString result = m_folder.filePath("result.xml");
    turnAndSave();
    Session session({{{"plugin-name", "lightroom"}, {"app-result-xml-file-path", result}}, {path}});
    QCOMPARE(session.run(), int(SomethingSaved));
    QCOMPARE(QImage(path).size(), QSize(400, 600));
    QCOMPARE(TestPictures::read(result), "<?xml version=\"1.0\" encoding=\"UTF-8\" ?>"
                                         "<root><exitCode>0</exitCode></root>");
}

void TestSession::filesThatCanNotBeOpened_data()
{
    QTest::addColumn<QStringList>("names");
    QTest::addColumn<QString>("message");
    QTest::addColumn<int>("result");
    QTest::newRow("no picture") << QStringList{"a.txt"} << "this file type is not supported"
                                << int(SessionFailed);
    QTest::newRow("no pictures") << QStringList{"a.txt", "b.txt"}
                                 << "type of these files are not supported" << int(SessionFailed);
    QTest::newRow("several pictures")
        << QStringList{"a.jpg", "b.jpg"} << "doesn't support opening multiply images"
        << int(NothingSaved);
}

void TestSession::filesThatCanNotBeOpened()
{
    QFETCH(QStringList, names);
    for (QString &name : names) {
        const QString path = m_folder.filePath(name);
        TestPictures::write(path, "text");
        name = name.endsWith("jpg") ? newPicture(name) : path;
    }
    QString text;
    onModalDialog([&](QDialog &dialog) {
        text = dialog.findChild<QLabel *>("textLabel")->text();
        dialog.accept();
        if (QWidget *window = dialog.parentWidget())
            QTimer::singleShot(0, window, &QWidget::close);
    });
    QTEST(Session({{}, names}).run(), "result");
    QFETCH(QString, message);
    QVERIFY2(text.contains(message), qPrintable(text));
}

void TestSession::programOpensItsPictureAndEnds()
{
    constexpr int kPatience = 30000;
    const QString path = newPicture("a.jpg");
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
    QTRY_COMPARE(second.state(), QProcess::NotRunning); // `waitForFinished` fails once it has ended
    QCOMPARE(second.exitCode(), 0);
    QCOMPARE(QFileInfo(log.fileName()).size(), log.size());
}

// The first one takes no messages any more, and ends.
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
