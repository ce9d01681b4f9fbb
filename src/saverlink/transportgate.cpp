#include "transportgate.h"

#include "platform/loopback.h"
#include "utils/log.h"

#include <QNetworkProxy>

using namespace JUV_NAMESPACE;

namespace IPC {

CTransportGate::CTransportGate(const QString &id, QObject *parent) : QObject(parent), m_id(id)
{
    m_server.setProxy(QNetworkProxy::NoProxy);
    m_output.setProxy(QNetworkProxy::NoProxy);
    connect(&m_server, &QTcpServer::newConnection, this, &CTransportGate::acceptConnection);
    connect(&m_output, &QTcpSocket::connected, this, &CTransportGate::onConnected);
    connect(&m_output, &QTcpSocket::errorOccurred, this,
            [this] { emit sendingErrorOccurred(m_output.errorString()); });
}

CTransportGate::~CTransportGate()
{
    m_output.disconnect(this); // the sockets still signal that they close
    if (m_input)
        m_input->disconnect(this);
}

bool CTransportGate::startListening(qint64 peerProcess, QString *error)
{
    m_peerProcess = peerProcess;
    const bool isListening = m_server.listen(QHostAddress::LocalHost);
    if (!isListening && error)
        *error = m_server.errorString();
    return isListening;
}

void CTransportGate::acceptConnection()
{
    while (QTcpSocket *const socket = m_server.nextPendingConnection()) {
        const bool isPeer = hasLoopbackSocket(m_peerProcess, socket->peerPort(), port());
        if (!isPeer || m_input) {
            writeLog('W', "IPC::CTransportGate::acceptConnection",
                     isPeer ? "A second connection is refused"
                            : "A connection of another program is refused");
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
    const QPointer self(this); // a receiver of the signals may delete it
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

void CTransportGate::connectToPeer(quint16 port)
{
    m_output.connectToHost(QHostAddress::LocalHost, port);
}

void CTransportGate::onConnected()
{
    if (!hasLoopbackSocket(m_peerProcess, m_output.peerPort())) {
        m_output.abort();
        emit sendingErrorOccurred("the port belongs to another program");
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
