#pragma once

#include "frames.h"

#include <QList>
#include <QObject>
#include <QPointer>
#include <QTcpServer>
#include <QTcpSocket>

namespace IPC {

/// One end of the link between the program and the saver that it started.
///
/// Each end listens at a port of its own, and writes only on the connection that it opened itself.
/// They exchange their ports when the saver starts. All other processes are turned away.
class CTransportGate : public QObject
{
    Q_OBJECT

public:
    explicit CTransportGate(const QString &id, QObject *parent = nullptr);
    ~CTransportGate() override;

    /// Takes any free port, for one process to connect to; false when there is none. The process is
    /// 0 when it has yet to start.
    bool startListening(qint64 peerProcess, QString *error = nullptr);
    void setPeerProcess(qint64 process) { m_peerProcess = process; }
    quint16 port() const { return m_server.serverPort(); }
    /// Connects to the port at which that process listens.
    void connectToPeer(quint16 port);

    bool isConnected() const { return m_connected; }

    /// Queued until there is a connection.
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
    void onConnected();
    void writeQueue();

    const QString m_id;
    qint64 m_peerProcess = 0;
    QTcpServer m_server;
    QPointer<QTcpSocket> m_input; // belongs to the server
    FrameReader m_reader;

    QTcpSocket m_output;
    bool m_connected = false;
    QList<QByteArray> m_queue;
};

} // namespace IPC
