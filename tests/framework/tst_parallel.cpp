#include "framework/imagejob.h"
#include "framework/parallel.h"
#include "framework/testpictures.h"
#include "support/testsuite.h"

#include <QCoreApplication>
#include <QProcess>
#include <QTest>

#include <atomic>

#include <sys/resource.h>
#include <unistd.h>

using namespace Juv;

class TestParallel : public QObject
{
    Q_OBJECT

private slots:
    void noMoreThreads();
};

// This program runs itself once more, where none was started yet.
void TestParallel::noMoreThreads()
{
#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
    QSKIP("Sanitizers need more addresses than there is memory");
#endif
    const char *const inside = "JUV_WITHOUT_THREADS";
    if (!qEnvironmentVariableIsSet(inside)) {
        qputenv(inside, "1");
        QCOMPARE(
            QProcess::execute(QCoreApplication::applicationFilePath(), {"TestParallel", __func__}),
            0);
        qunsetenv(inside);
        return;
    }
    StartWorkers();
    constexpr rlim_t kTooLittleForAThread = 4 << 20;
    const rlim_t pages = TestPictures::read("/proc/self/statm").split(' ').first().toULongLong();
    const rlim_t limit = pages * getpagesize() + kTooLittleForAThread;
    const rlimit limits{limit, limit};
    QCOMPARE(setrlimit(RLIMIT_AS, &limits), 0);

    std::atomic<int> done = 0;
    QVERIFY(RunInParallel(1000, [&](int) { ++done; }));
    QCOMPARE(done, 1000);
    Progress progress;
    QVERIFY(RunImageJob(&progress, [&](ImageJob &) { done = 0; }).IsOk());
    QCOMPARE(done, 0);
}

TEST_CLASS(TestParallel)
#include "tst_parallel.moc"
