#include "saverlink/linkids.h"
#include "saverlink/publishedport.h"
#include "saverlink/transportgate.h"
#include "support/testsuite.h"

#include <QSignalSpy>
#include <QTest>

using namespace std::chrono_literals;
using namespace IPC;

/// Two ends of the link in one process.
class TestTransportGate : public QObject
{
    Q_OBJECT

private slots:
    void init();

    void messagesKeepTheirOrder();
    void portsThatAreTaken();
    void nobodyListens();
    void strangerAtThePort();
    void peerCloses();
};

void TestTransportGate::init()
{
    PublishedPort::remove(kMainProgramId);
    PublishedPort::remove(kSaverId);
}

void TestTransportGate::messagesKeepTheirOrder()
{
    CTransportGate program(kMainProgramId, kSaverId);
    CTransportGate saver(kSaverId, kMainProgramId);
    QSignalSpy received(&saver, &CTransportGate::incomingDataReceived);
    program.connectToPeer(60s); // the saver takes its time to publish its port
    for (const char *text : {"a", "b", "c"})
        program.sendData(text);
    QVERIFY(saver.startListening());
    QTRY_COMPARE(received.count(), 3);
    program.sendData("d");
    QTRY_COMPARE(received.count(), 4);
    QByteArray all;
    for (const QVariantList &message : received) {
        QCOMPARE(message[0].toString(), kMainProgramId);
        all += message[1].toByteArray();
    }
    QCOMPARE(all, "abcd");
}

void TestTransportGate::portsThatAreTaken()
{
    CTransportGate first(kSaverId, kMainProgramId);
    CTransportGate second(kSaverId, kMainProgramId);
    QVERIFY(first.startListening());
    const quint16 port = *PublishedPort::read(kSaverId);
    QVERIFY(second.startListening());
    QVERIFY(*PublishedPort::read(kSaverId) > port);

    // A failed search doesn't spoil later ones.
    PublishedPort::write(kSaverId, PublishedPort::kLast);
    CTransportGate third(kSaverId, kMainProgramId);
    CTransportGate fourth(kSaverId, kMainProgramId);
    if (third.startListening()) {
        QString error;
        QVERIFY(!fourth.startListening(&error));
        QVERIFY(!error.isEmpty());
    }
    PublishedPort::write(kSaverId, 80);
    QVERIFY(!PublishedPort::read(kSaverId));
}

void TestTransportGate::nobodyListens()
{
    CTransportGate program(kMainProgramId, kSaverId);
    QSignalSpy errors(&program, &CTransportGate::sendingErrorOccurred);
    program.sendData("a");
    program.connectToPeer(100ms);
    QVERIFY(errors.wait());

    quint16 stale = 0;
    {
        CTransportGate saver(kSaverId, kMainProgramId);
        QVERIFY(saver.startListening());
        stale = *PublishedPort::read(kSaverId);
    }
    CTransportGate another(kMainProgramId, kSaverId);
    QSignalSpy staleErrors(&another, &CTransportGate::sendingErrorOccurred);
    QCOMPARE(*PublishedPort::read(kSaverId), stale);
    another.connectToPeer(100ms);
    QVERIFY(staleErrors.wait());
}

// Garbage closes the connection, and the next one is served.
void TestTransportGate::strangerAtThePort()
{
    CTransportGate saver(kSaverId, kMainProgramId);
    QSignalSpy received(&saver, &CTransportGate::incomingDataReceived);
    QVERIFY(saver.startListening());
    QTcpSocket stranger;
    stranger.connectToHost(QHostAddress::LocalHost, *PublishedPort::read(kSaverId));
    QVERIFY(stranger.waitForConnected());
    stranger.write(QByteArray(100, '\xff'));
    QTRY_COMPARE(stranger.state(), QAbstractSocket::UnconnectedState);

    CTransportGate program(kMainProgramId, kSaverId);
    program.sendData("a");
    program.connectToPeer(60s);
    QTRY_COMPARE(received.count(), 1);
}

void TestTransportGate::peerCloses()
{
    CTransportGate saver(kSaverId, kMainProgramId);
    QVERIFY(saver.startListening());
    QSignalSpy closed(&saver, &CTransportGate::fatalError);
    auto program = std::make_unique<CTransportGate>(kMainProgramId, kSaverId);
    QSignalSpy connected(program.get(), &CTransportGate::connectedToPeer);
    program->connectToPeer(60s);
    QVERIFY(connected.wait());
    program.reset();
    QVERIFY(closed.wait());
    QCOMPARE(closed.count(), 1);
}

TEST_CLASS(TestTransportGate)
#include "tst_transportgate.moc"
