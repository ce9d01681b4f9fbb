#include "transportgate.h"

#include "platform/loopback.h"
#include "publishedport.h"
#include "utils/log.h"

#include <QNetworkProxy>
#include <QTimer>

using namespace JUV_NAMESPACE;
using namespace std::chrono_literals;

namespace IPC {

CTransportGate::CTransportGate(const QString &id, const QString &peerId, QObject *parent)
    : QObject(parent), m_id(id), m_peerId(peerId)
{
    m_server.setProxy(QNetworkProxy::NoProxy);
    m_output.setProxy(QNetworkProxy::NoProxy);
    connect(&m_server, &QTcpServer::newConnection, this, &CTransportGate::acceptConnection);
    connect(&m_output, &QTcpSocket::connected, this, &CTransportGate::onConnected);
    connect(&m_output, &QTcpSocket::errorOccurred, this, [this] {
        if (m_connected)
            emit sendingErrorOccurred(m_output.errorString());
        else
            QTimer::singleShot(50ms, this, &CTransportGate::tryToConnect);
    });
}

CTransportGate::~CTransportGate()
{
    m_output.disconnect(this); // the sockets still tell that they close
    if (m_input)
        m_input->disconnect(this);
}

bool CTransportGate::startListening(QString *error)
{
    constexpr int kStep = 2; // even ports are the saver's, odd ones the main program's
    int port = PublishedPort::read(m_id).value_or(PublishedPort::defaultFor(m_id));
    while (!m_server.listen(QHostAddress::LocalHost, quint16(port))) {
        port += kStep;
        if (port > PublishedPort::kLast) {
            if (error)
                *error = m_server.errorString();
            return false;
        }
    }
    PublishedPort::write(m_id, m_server.serverPort());
    return true;
}

void CTransportGate::acceptConnection()
{
    while (QTcpSocket *const socket = m_server.nextPendingConnection()) {
        const bool isOwn = isOwnLoopbackSocket(socket->peerPort(), m_server.serverPort());
        if (!isOwn || m_input) {
            writeLog('W', "IPC::CTransportGate::acceptConnection",
                     isOwn ? "A second connection is refused"
                           : "A connection of another user is refused");
            socket->abort();
            socket->deleteLater();
            continue;
        }
        m_input = socket;
        connect(socket, &QTcpSocket::readyRead, this, &CTransportGate::readFrames);
        connect(socket, &QTcpSocket::disconnected, this, &CTransportGate::onInputClosed);
        readFrames();
    }
}

void CTransportGate::readFrames()
{
    m_reader.append(m_input->readAll());
    const QPointer self(this); // may go while others hear of a message
    while (const auto message = m_reader.takeMessage()) {
        if (message->payload.isEmpty())
            emit readingErrorOccurred({});
        else
            emit incomingDataReceived(message->sender, message->payload);
        if (!self)
            return;
    }
    if (m_reader.isBroken()) {
        writeLog('E', "IPC::CTransportGate::readFrames", "A frame of impossible length");
        m_input->abort();
    }
}

void CTransportGate::onInputClosed()
{
    const bool wasPeer = !m_reader.isBroken();
    m_reader = {};
    m_input->deleteLater();
    m_input.clear(); // another may connect
    if (wasPeer)
        emit fatalError();
}

void CTransportGate::readRest()
{
    constexpr int kNoWaiting = 0;
    if (!m_input)
        m_server.waitForNewConnection(kNoWaiting); // which it may have made just before its end
    while (m_input && m_input->waitForReadyRead(kNoWaiting)) {
    }
}

void CTransportGate::connectToPeer(std::chrono::milliseconds patience)
{
    m_patience = QDeadlineTimer(patience);
    tryToConnect();
}

void CTransportGate::tryToConnect()
{
    if (!m_peerPort)
        m_peerPort = PublishedPort::read(m_peerId);
    if (m_patience.hasExpired())
        emit sendingErrorOccurred(m_peerPort ? m_output.errorString() : "no port was published");
    else if (m_peerPort)
        m_output.connectToHost(QHostAddress::LocalHost, *m_peerPort);
    else
        QTimer::singleShot(50ms, this, &CTransportGate::tryToConnect);
}

void CTransportGate::onConnected()
{
    if (!isOwnLoopbackSocket(*m_peerPort)) {
        m_output.abort();
        emit sendingErrorOccurred("the port belongs to another user");
        return;
    }
    m_connected = true;
    emit connectedToPeer();
    writeQueue();
}

void CTransportGate::sendData(const QByteArray &payload)
{
    m_queue.append(payload);
    if (m_connected)
        writeQueue();
}

void CTransportGate::writeQueue()
{
    while (!m_queue.isEmpty())
        m_output.write(toFrame({m_id, m_queue.takeFirst()}));
    m_output.flush();
}

} // namespace IPC
