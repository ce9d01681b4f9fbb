#include "crashposter/crashpostdialog.h"
#include "support/testsuite.h"
#include "utils/applicationstate.h"
#include "utils/compress.h"
#include "utils/storagelocation.h"

#include <QDir>
#include <QProcess>
#include <QPushButton>
#include <QSettings>
#include <QTemporaryDir>
#include <QTest>

using namespace JUV_NAMESPACE;

class TestCrashPoster : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void countsAndLogs();
    void reportTellsWhoAndWhere();

private:
    QTemporaryDir m_folder;
};

void TestCrashPoster::initTestCase()
{
    QSettings preferences(m_folder.filePath("preferences.ini"), QSettings::IniFormat);
    preferences.setValue("CrashReport/Url", "http://127.0.0.1:1/"); // where nobody listens
    preferences.sync();
    CStorageLocation::initializeFromPreferencesFile(preferences.fileName());
    setLastLaunchMode("PS");
}

void TestCrashPoster::countsAndLogs()
{
    QProcess program;
    program.start(QCoreApplication::applicationDirPath() + "/CrashPoster", QStringList());
    QTRY_COMPARE(crashCounterForPlugin("PS"), 1);
    QVERIFY(QFileInfo(CStorageLocation::loggerFilesPath() + "CrashPoster.txt").size() > 0);
    program.kill();
    QVERIFY(program.waitForFinished());
}

void TestCrashPoster::reportTellsWhoAndWhere()
{
    CrashPostDialog dialog;
    dialog.findChild<QPushButton *>("sendButton")->click();
    const QDir reports(CStorageLocation::crashFilesPath(), "*.zip");
    QCOMPARE(reports.count(), 1u);
    QVERIFY(DecompressFiles(QFileInfo(reports.filePath(reports[0])), QDir(m_folder.path())));
    QFile description(m_folder.filePath("report.xml"));
    QVERIFY(description.open(QIODevice::ReadOnly));
    const QString text = description.readAll();
    QVERIFY2(text.contains("<user>" + getUserID() + "</user>"), qPrintable(text));
    QVERIFY2(text.contains("<mode>PS</mode>"), qPrintable(text));
}

TEST_CLASS(TestCrashPoster)
#include "tst_crashposter.moc"
