#include "crash/crashwatcher.h"
#include "support/testsuite.h"
#include "utils/applicationstate.h"
#include "utils/storagelocation.h"

#include <QFile>
#include <QTest>

#include <csignal>

#include <sys/wait.h>
#include <unistd.h>

using namespace JUV_NAMESPACE;

class TestCrashWatcher : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void ends_data();
    void ends();
};

void TestCrashWatcher::initTestCase()
{
    CStorageLocation::initializeFromPreferencesFile();
}

void TestCrashWatcher::ends_data()
{
    QTest::addColumn<int>("signal");
    QTest::addColumn<QString>("state");
    QTest::newRow("well") << 0 << CrashFlags::Finished;
    QTest::newRow("fault") << SIGSEGV << CrashFlags::Crashed;
    QTest::newRow("abort") << SIGABRT << CrashFlags::Crashed;
    QTest::newRow("killed") << SIGKILL << CrashFlags::Started;
}

void TestCrashWatcher::ends()
{
    QFETCH(int, signal);
    const pid_t child = fork();
    if (child == 0) {
        {
            CCrashWatcher watcher("test");
            watcher.startWatch("key");
            if (signal != 0)
                raise(signal);
        }
        _exit(0);
    }
    int status = 0;
    QCOMPARE(waitpid(child, &status, 0), child);
    QCOMPARE(WIFSIGNALED(status) ? WTERMSIG(status) : 0, signal); // ends as it would have

    QTEST(CCrashWatcher::takeStateOf("key"), "state");
    QCOMPARE(CCrashWatcher::takeStateOf("key"), QString());
    QFile report(CStorageLocation::crashTempFilesPath() + "test.dmp");
    const bool hasCrashed = signal == SIGSEGV || signal == SIGABRT;
    QCOMPARE(report.open(QIODevice::ReadOnly), hasCrashed);
    if (hasCrashed) {
        QVERIFY(report.readLine().startsWith("Signal " +
                                             QByteArray::number(signal).rightJustified(2, '0')));
        QVERIFY(report.readAll().contains("tst_crash"));
        QVERIFY(report.remove());
    }
}

TEST_CLASS(TestCrashWatcher)
#include "tst_crashwatcher.moc"
