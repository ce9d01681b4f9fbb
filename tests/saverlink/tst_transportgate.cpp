#include "saverlink/dataexchange.h"
#include "saverlink/linkids.h"
#include "support/testsuite.h"

#include <QSignalSpy>
#include <QTest>

#include <unistd.h>

using namespace IPC;

/// Two ends of the link in one process.
class TestTransportGate : public QObject
{
    Q_OBJECT

private slots:
    void messagesKeepTheirOrder();
    void nobodyListens();
    void otherProgramsAreRefused();
    void garbage();
    void peerCloses();
    void commandsOfNobody();
};

void TestTransportGate::messagesKeepTheirOrder()
{
    CTransportGate program(kMainProgramId);
    CTransportGate saver(kSaverId);
    QSignalSpy received(&saver, &CTransportGate::incomingDataReceived);
    for (const char *text : {"a", "b", "c"})
        program.sendData(text);
    QVERIFY(program.startListening(getpid()));
    QVERIFY(saver.startListening(getpid()));
    program.connectToPeer(saver.port());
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

void TestTransportGate::nobodyListens()
{
    quint16 stale = 0;
    {
        CTransportGate saver(kSaverId);
        QVERIFY(saver.startListening(getpid()));
        stale = saver.port();
    }
    CTransportGate program(kMainProgramId);
    QSignalSpy errors(&program, &CTransportGate::sendingErrorOccurred);
    program.connectToPeer(stale);
    QVERIFY(errors.wait());
}

// Neither what connects to a port nor what listens there is trusted.
void TestTransportGate::otherProgramsAreRefused()
{
    CTransportGate program(kMainProgramId);
    CTransportGate stranger(kSaverId);
    QVERIFY(program.startListening(getppid()));
    QVERIFY(stranger.startListening(getpid()));
    QSignalSpy received(&program, &CTransportGate::incomingDataReceived);
    QSignalSpy refused(&stranger, &CTransportGate::sendingErrorOccurred);
    stranger.sendData("a");
    stranger.connectToPeer(program.port());
    QVERIFY(refused.wait());

    QSignalSpy errors(&program, &CTransportGate::sendingErrorOccurred);
    program.sendData("a");
    program.connectToPeer(stranger.port());
    QVERIFY(errors.wait());
    QVERIFY(!program.isConnected());
    QCOMPARE(received.count(), 0);
}

// It closes the connection, and the next one is served.
void TestTransportGate::garbage()
{
    CTransportGate saver(kSaverId);
    QSignalSpy received(&saver, &CTransportGate::incomingDataReceived);
    QVERIFY(saver.startListening(getpid()));
    QTcpSocket broken;
    broken.connectToHost(QHostAddress::LocalHost, saver.port());
    QVERIFY(broken.waitForConnected());
    broken.write(QByteArray(100, '\xff'));
    QTRY_COMPARE(broken.state(), QAbstractSocket::UnconnectedState);

    CTransportGate program(kMainProgramId);
    QVERIFY(program.startListening(getpid()));
    program.sendData("a");
    program.connectToPeer(saver.port());
    QTRY_COMPARE(received.count(), 1);
}

void TestTransportGate::peerCloses()
{
    CTransportGate saver(kSaverId);
    QVERIFY(saver.startListening(getpid()));
    QSignalSpy closed(&saver, &CTransportGate::fatalError);
    auto program = std::make_unique<CTransportGate>(kMainProgramId);
    QVERIFY(program->startListening(getpid()));
    QSignalSpy connected(program.get(), &CTransportGate::connectedToPeer);
    program->connectToPeer(saver.port());
    QVERIFY(connected.wait());
    program.reset();
    QVERIFY(closed.wait());
    QCOMPARE(closed.count(), 1);
}

void TestTransportGate::commandsOfNobody()
{
    Juv_IPC_Protocol::CDataExchange saver(kSaverId, kMainProgramId);
    int received = 0;
    connect(&saver, &Juv_IPC_Protocol::CDataExchange::newCommandRecieved, [&] { ++received; });
    const QByteArray quit =
        ApplicationCommand::toProtocolData(ApplicationCommand::CQuitCommand()).toByteArray();
    emit saver.incomingDataReceived({}, quit);
    QCOMPARE(received, 0);
    emit saver.incomingDataReceived(kMainProgramId, quit);
    QCOMPARE(received, 1);
}

TEST_CLASS(TestTransportGate)
#include "tst_transportgate.moc"
