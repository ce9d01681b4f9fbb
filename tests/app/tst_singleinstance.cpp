#include "app/singleinstance.h"
#include "support/testsuite.h"

#include <QFile>
#include <QLockFile>
#include <QSignalSpy>
#include <QStandardPaths>
#include <QTest>

#include <future>

#include <sys/wait.h>
#include <unistd.h>

using namespace std::chrono_literals;

class TestSingleInstance : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void secondOneTalksToTheFirst();
    void eachDisplayHasItsOwn_data();
    void eachDisplayHasItsOwn();
    void endingOneLeavesItsPlace();
    void nobodyListens();
    void withoutALockEachRuns();
    void abandonedLockStopsNobody();
    void killedOneThatTheSystemKeeps();
};

namespace {

/// Of the socket. The lock lies beside it.
QString pathOf(const QString &id)
{
    return QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation) +
           QString("/%1-%2").arg(id).arg(getuid());
}

/// From another start of the program. True once the first one has answered.
std::future<bool> send(const QString &id, const QString &message)
{
    return std::async(std::launch::async, [=] {
        const SingleInstance second(id);
        return second.isOtherRunning() && second.sendMessage(message, 5s);
    });
}

void setDisplay(const QByteArray &x11, const QByteArray &wayland)
{
    qputenv("DISPLAY", x11);
    qputenv("WAYLAND_DISPLAY", wayland);
}

} // namespace

void TestSingleInstance::init()
{
    setDisplay(":0", {});
}

void TestSingleInstance::secondOneTalksToTheFirst()
{
    SingleInstance first("test-one");
    QVERIFY(!first.isOtherRunning());
    const QSignalSpy messages(&first, &SingleInstance::messageReceived);
    std::future<bool> answered = send("test-one", "a, b.jpg");
    QTRY_COMPARE(messages, (QList<QVariantList>{{"a, b.jpg"}}));
    QVERIFY(answered.get());
    QVERIFY(!SingleInstance("test-other").isOtherRunning());
}

void TestSingleInstance::eachDisplayHasItsOwn_data()
{
    QTest::addColumn<QByteArray>("x11");
    QTest::addColumn<QByteArray>("wayland");
    QTest::addColumn<bool>("isHome");
    QTest::newRow("with its screen") << QByteArray(":0.0") << QByteArray() << true;
    QTest::newRow("Wayland") << QByteArray(":0") << QByteArray("wayland-0") << true;
    QTest::newRow("Wayland alone") << QByteArray() << QByteArray("/run/user/1/wayland-0") << true;
    QTest::newRow("unknown") << QByteArray() << QByteArray() << true;
    QTest::newRow("remote desktop") << QByteArray(":10.0") << QByteArray() << false;
    QTest::newRow("ssh") << QByteArray("localhost:10.0") << QByteArray() << false;
    QTest::newRow("Wayland from afar") << QByteArray() << QByteArray("wayland-x7") << false;
}

void TestSingleInstance::eachDisplayHasItsOwn()
{
    QFETCH(QByteArray, x11);
    QFETCH(QByteArray, wayland);
    const SingleInstance home("test-one");
    setDisplay(x11, wayland);
    const SingleInstance there("test-one");
    QTEST(there.isOtherRunning(), "isHome");
    QVERIFY(SingleInstance("test-one").isOtherRunning());
}

// The last message isn't lost unnoticed: its sender gets no answer.
void TestSingleInstance::endingOneLeavesItsPlace()
{
    SingleInstance first("test-one");
    const QSignalSpy messages(&first, &SingleInstance::messageReceived);
    std::future<bool> answered = send("test-one", "a.jpg");
    QCOMPARE(answered.wait_for(200ms), std::future_status::timeout);
    first.release();
    QVERIFY(!answered.get());
    QCoreApplication::processEvents();
    QVERIFY(messages.isEmpty());
    QVERIFY(!SingleInstance("test-one").isOtherRunning());
}

void TestSingleInstance::nobodyListens()
{
    { // Killed programs leave their socket behind.
        QFile socket(pathOf("test-two"));
        QVERIFY(socket.open(QIODevice::WriteOnly));
    }
    SingleInstance instance("test-two");
    QVERIFY(!instance.isOtherRunning());
    const QSignalSpy messages(&instance, &SingleInstance::messageReceived);
    std::future<bool> answered = send("test-two", "x");
    QTRY_COMPARE(messages.count(), 1);
    QVERIFY(answered.get());
}

void TestSingleInstance::withoutALockEachRuns()
{
    const QString id = "missing-folder/test";
    const SingleInstance first(id);
    QVERIFY(!first.isOtherRunning());
    QVERIFY(!SingleInstance(id).isOtherRunning());
}

// Killed programs leave their lock, too. On a full disk nobody can remove it.
void TestSingleInstance::abandonedLockStopsNobody()
{
    const QString path = pathOf("test-three") + ".lock";
    QFile lock(path);
    QVERIFY(lock.open(QIODevice::WriteOnly) && lock.write("99999999\nortv5\nhost\n") > 0);
    lock.close();
    QLockFile removal(path + ".rmlock"); // which others wait for
    QVERIFY(removal.tryLock());
    QVERIFY(!SingleInstance("test-three").isOtherRunning());
}

// As it does while a thread of the program waits for a share that keeps silent.
void TestSingleInstance::killedOneThatTheSystemKeeps()
{
    const pid_t killed = fork();
    if (killed == 0)
        _exit(0);
    siginfo_t end;
    QCOMPARE(waitid(P_PID, id_t(killed), &end, WEXITED | WNOWAIT), 0);
    const auto forget = qScopeGuard([&] { waitpid(killed, nullptr, 0); });

    QFile lock(pathOf("test-four") + ".lock");
    const QByteArray owner = QByteArray::number(killed) + "\nortv5\n";
    QVERIFY(lock.open(QIODevice::WriteOnly) && lock.write(owner + "host\n") > 0);
    lock.close();
    const SingleInstance next("test-four");
    QVERIFY(!next.isOtherRunning());
    QVERIFY(SingleInstance("test-four").isOtherRunning());
}

TEST_CLASS(TestSingleInstance)
#include "tst_singleinstance.moc"
