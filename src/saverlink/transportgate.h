#pragma once

#include "frames.h"

#include <QDeadlineTimer>
#include <QList>
#include <QObject>
#include <QPointer>
#include <QTcpServer>
#include <QTcpSocket>

#include <chrono>

namespace IPC {

/// One end of the link between two programs of a user.
///
/// Each end listens at a port of its own, and writes only on the connection that it opened itself.
/// Programs of other users are turned away.
class CTransportGate : public QObject
{
    Q_OBJECT

public:
    /// The ids name this end and the other one.
    CTransportGate(const QString &id, const QString &peerId, QObject *parent = nullptr);
    ~CTransportGate() override;

    /// Takes the next free port and publishes it; false when there is none.
    bool startListening(QString *error = nullptr);
    /// Connects to the other end as soon as that has published its port.
    void connectToPeer(std::chrono::milliseconds patience);

    bool isConnected() const { return m_connected; }

    /// Waits here until there is a connection.
    void sendData(const QByteArray &payload);
    /// Delivers what has arrived, for when the other program has ended and nothing will follow.
    void readRest();

signals:
    void connectedToPeer();
    void incomingDataReceived(const QString &senderId, const QByteArray &data);
    /// Nothing can be sent any more.
    void sendingErrorOccurred(const QString &error);
    void readingErrorOccurred(const QString &error);
    /// The other program has closed its connection.
    void fatalError();

private:
    void acceptConnection();
    void readFrames();
    void onInputClosed();
    void tryToConnect();
    void onConnected();
    void writeQueue();

    const QString m_id;
    const QString m_peerId;
    QTcpServer m_server;
    QPointer<QTcpSocket> m_input; // belongs to the server
    FrameReader m_reader;

    QTcpSocket m_output;
    std::optional<quint16> m_peerPort;
    QDeadlineTimer m_patience;
    bool m_connected = false;
    QList<QByteArray> m_queue;
};

} // namespace IPC
