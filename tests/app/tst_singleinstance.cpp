#include "app/singleinstance.h"
#include "support/testsuite.h"

#include <QFile>
#include <QSignalSpy>
#include <QStandardPaths>
#include <QTest>

#include <thread>

#include <unistd.h>

using namespace std::chrono_literals;

class TestSingleInstance : public QObject
{
    Q_OBJECT

private slots:
    void secondOneTalksToTheFirst();
    void nobodyListens();
};

void TestSingleInstance::secondOneTalksToTheFirst()
{
    SingleInstance first("test-one");
    QVERIFY(!first.isOtherRunning());
    const QSignalSpy messages(&first, &SingleInstance::messageReceived);
    std::thread([] {
        const SingleInstance second("test-one");
        QVERIFY(second.isOtherRunning());
        QVERIFY(second.sendMessage("a, b.jpg", 5s)); // while the first one is busy
    }).join();
    QTRY_COMPARE(messages, (QList<QVariantList>{{"a, b.jpg"}}));
    QVERIFY(!SingleInstance("test-other").isOtherRunning());
}

void TestSingleInstance::nobodyListens()
{
    { // Killed programs leave their socket behind.
        QFile socket(QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation) +
                     QString("/test-two-%1").arg(getuid()));
        QVERIFY(socket.open(QIODevice::WriteOnly));
    }
    SingleInstance instance("test-two");
    QVERIFY(!instance.isOtherRunning());
    const QSignalSpy messages(&instance, &SingleInstance::messageReceived);
    QVERIFY(instance.sendMessage("x", 5s));
    QTRY_COMPARE(messages.count(), 1);
}

TEST_CLASS(TestSingleInstance)
#include "tst_singleinstance.moc"
