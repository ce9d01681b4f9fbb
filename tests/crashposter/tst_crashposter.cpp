#include "crash/crashwatcher.h"
#include "crashposter/crashpostdialog.h"
#include "support/testsuite.h"
#include "utils/applicationstate.h"
#include "utils/compress.h"
#include "utils/storagelocation.h"

#include <QDir>
#include <QPushButton>
#include <QSettings>
#include <QTemporaryDir>
#include <QTest>

#include <csignal>

#include <pthread.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace JUV_NAMESPACE;

class TestCrashPoster : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void comesAfterACrash();
    void reportSaysWhoAndWhere();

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

void TestCrashPoster::comesAfterACrash()
{
    prctl(PR_SET_CHILD_SUBREAPER, 1); // so that it becomes our child
    const pid_t crashing = fork();
    if (crashing == 0) {
        CCrashWatcher watcher("test");
        watcher.startWatch("key");
        CCrashWatcher::updateReportSender();
        pthread_atfork([] { pause(); }, nullptr, nullptr); // for a lock of what has crashed
        raise(SIGSEGV);
    }
    QCOMPARE(waitpid(crashing, nullptr, 0), crashing);
    QTRY_COMPARE(crashCounterForPlugin("PS"), 1);
    QVERIFY(QFileInfo(CStorageLocation::loggerFilesPath() + "CrashPoster.txt").size() > 0);

    QFile children(QStringLiteral("/proc/self/task/%1/children").arg(getpid()));
    QVERIFY(children.open(QIODevice::ReadOnly));
    const pid_t poster = children.readAll().trimmed().toInt();
    const QString streams = QStringLiteral("/proc/%1/fd/%2").arg(poster);
    const QString output = QFile::symLinkTarget(streams.arg(STDOUT_FILENO));
    const QString errors = QFile::symLinkTarget(streams.arg(STDERR_FILENO));
    QVERIFY(poster > 0 && kill(poster, SIGKILL) == 0);
    QCOMPARE(waitpid(poster, nullptr, 0), poster);
    QCOMPARE(output, "/dev/null"); // whoever started the program may wait until its own is closed
    QCOMPARE(errors, "/dev/null");
}

void TestCrashPoster::reportSaysWhoAndWhere()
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
