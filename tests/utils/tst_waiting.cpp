#include "support/testsuite.h"
#include "utils/excludeuserinput.h"
#include "utils/operationcompletionwaiter.h"
#include "utils/singleshottimer.h"
#include "utils/waiting.h"

#include <QDialog>
#include <QPushButton>
#include <QSignalSpy>
#include <QTest>

#include <thread>

using namespace JUV_NAMESPACE;

class TestWaiting : public QObject
{
    Q_OBJECT

signals:
    void done(bool success);

private slots:
    void waitsForAnotherThread();
    void whatWasPostedBeforeComes();
    void loopHasFourWaysToEnd();
    void oldTimeoutLeavesTheNextRunAlone();
    void inputIsDroppedDuringTheLoop();
    void dialogsDuringTheWaitCanBeAnswered();
    void callsWaitForTheInput();
    void waiterKeepsTheResult();
    void waiterEndsWithItsSender();
};

void TestWaiting::waitsForAnotherThread()
{
    QAtomicInt value = 0;
    std::thread other([&] {
        QThread::msleep(20);
        value = 7;
    });
    bool timerFired = false;
    QTimer::singleShot(0, this, [&] { timerFired = true; });
    waitNonBlockingAtomicIntValue(value, 7, true);
    other.join();
    QCOMPARE(value.loadRelaxed(), 7);
    QVERIFY(timerFired);
    waitBlockingAtomicIntValue(value, 7);
}

// Of two events that are due, the first one waits for the second.
void TestWaiting::whatWasPostedBeforeComes()
{
    QObject receiver;
    const auto post = [&](auto event) {
        QMetaObject::invokeMethod(&receiver, event, Qt::QueuedConnection);
    };
    QElapsedTimer clock;
    bool hasCome = false;
    post([&] {
        clock.start();
        waitNonBlocking([&] { return hasCome || clock.hasExpired(2000); }, true);
    });
    post([&] { hasCome = true; });
    QCoreApplication::processEvents();
    QVERIFY(!clock.hasExpired(2000));

    CExcludeUserInpuEventLoop loop;
    int result = -1;
    post([&] { result = loop.exec(2000); });
    post([&] { loop.failedQuit(); });
    QCoreApplication::processEvents();
    QCOMPARE(result, 1);
}

void TestWaiting::loopHasFourWaysToEnd()
{
    CExcludeUserInpuEventLoop loop;
    QCOMPARE(loop.exec(1), 0);
    QTimer::singleShot(0, &loop, &CExcludeUserInpuEventLoop::quit);
    QCOMPARE(loop.exec(), 0);
    QTimer::singleShot(0, &loop, &CExcludeUserInpuEventLoop::failedQuit);
    QCOMPARE(loop.exec(), 1);
    QTimer::singleShot(0, &loop, [&] {
        QCOMPARE(loop.exec(), -1); // runs already
        loop.exit(5);
    });
    QCOMPARE(loop.exec(), 5);
    QVERIFY(!loop.isRunning());
}

void TestWaiting::oldTimeoutLeavesTheNextRunAlone()
{
    CExcludeUserInpuEventLoop loop;
    QTimer::singleShot(0, &loop, &CExcludeUserInpuEventLoop::failedQuit);
    QCOMPARE(loop.exec(20), 1);
    QTimer::singleShot(60, &loop, &CExcludeUserInpuEventLoop::failedQuit);
    QCOMPARE(loop.exec(), 1);
}

void TestWaiting::inputIsDroppedDuringTheLoop()
{
    QPushButton button;
    const QSignalSpy clicks(&button, &QPushButton::clicked);
    CExcludeUserInpuEventLoop loop;
    QTimer::singleShot(0, &loop, [&] {
        QTest::mouseClick(&button, Qt::LeftButton);
        loop.quit();
    });
    loop.exec();
    QCOMPARE(clicks.count(), 0);
    QTest::mouseClick(&button, Qt::LeftButton);
    QCOMPARE(clicks.count(), 1);
}

void TestWaiting::dialogsDuringTheWaitCanBeAnswered()
{
    QDialog dialog;
    QPushButton button(&dialog);
    connect(&button, &QPushButton::clicked, &dialog, &QDialog::accept);
    int answer = -1;
    QTimer::singleShot(0, &dialog, [&] {
        QTimer::singleShot(0, &dialog, [&] { QTest::mouseClick(&button, Qt::LeftButton); });
        answer = dialog.exec();
    });
    waitNonBlocking([&] { return answer >= 0; }, true);
    QCOMPARE(answer, int(QDialog::Accepted));
}

void TestWaiting::callsWaitForTheInput()
{
    QStringList calls;
    auto gone = std::make_unique<QObject>();
    {
        const CExcludeUserInpuEventsFilter outer(QCoreApplication::instance());
        whenInputReturns(this, [&] { calls << "first"; });
        whenInputReturns(gone.get(), [&] { calls << "gone"; });
        waitNonBlocking([] { return true; }, true);
        QCoreApplication::processEvents();
        QVERIFY(calls.isEmpty());
        gone.reset();
    }
    whenInputReturns(this, [&] { calls << "second"; });
    waitNonBlocking([clock = QDeadlineTimer(20)] { return clock.hasExpired(); }, true);
    QVERIFY(calls.isEmpty());
    QCoreApplication::processEvents();
    calls.sort();
    QCOMPARE(calls, QStringList({"first", "second"}));
}

void TestWaiting::waiterKeepsTheResult()
{
    for (const bool success : {false, true}) {
        COperationCompletionWaiterWithResult early(this, SIGNAL(done(bool)));
        emit done(success);
        early.startWaiting(); // returns at once
        QCOMPARE(early.isOperationSuccess(), success);

        COperationCompletionWaiterWithResult late(this, SIGNAL(done(bool)));
        QTimer::singleShot(0, this, [&] { emit done(success); });
        late.startWaiting();
        QCOMPARE(late.isOperationSuccess(), success);
    }
}

void TestWaiting::waiterEndsWithItsSender()
{
    auto *const timer = new SingleshotTimer(1000000);
    COperationCompletionWaiter waiter(timer, SIGNAL(timeout()));
    timer->deleteLater();
    waiter.startWaiting();
}

TEST_CLASS(TestWaiting)
#include "tst_waiting.moc"
