#include "singleinstance.h"

#include "utils/log.h"

#include <QDeadlineTimer>
#include <QDir>
#include <QLocalSocket>
#include <QStandardPaths>
#include <QThread>

#include <unistd.h>

namespace {

constexpr qint64 kLongestMessage = 1024 * 1024;

QString pathFor(const QString &id)
{
    const QDir folder(QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation));
    return folder.filePath(QStringLiteral("%1-%2").arg(id).arg(getuid()));
}

} // namespace

SingleInstance::SingleInstance(const QString &id) : m_path(pathFor(id)), m_lock(m_path + ".lock")
{
    m_lock.setStaleLockTime(0); // it may run for days
    if (!m_lock.tryLock()) {
        if (m_lock.error() == QLockFile::LockFailedError)
            return;
        // Without a place for the lock nothing is shared, and the program runs all the same.
        JUV_NAMESPACE::writeLog('W', "SingleInstance", "No lock can be made at " + m_path);
    }
    QLocalServer::removeServer(m_path); // left behind by one that was killed
    m_server.setSocketOptions(QLocalServer::UserAccessOption);
    connect(&m_server, &QLocalServer::newConnection, this, &SingleInstance::onConnected);
    CHECK("SingleInstance", m_server.listen(m_path), m_server.errorString());
}

SingleInstance::~SingleInstance() = default;

bool SingleInstance::sendMessage(const QString &message, std::chrono::milliseconds timeout) const
{
    const QDeadlineTimer deadline(timeout);
    while (!deadline.hasExpired()) {
        QLocalSocket socket;
        socket.connectToServer(m_path, QIODevice::WriteOnly);
        if (socket.waitForConnected(int(deadline.remainingTime()))) {
            socket.write(message.toUtf8());
            socket.disconnectFromServer();
            return socket.state() == QLocalSocket::UnconnectedState ||
                   socket.waitForDisconnected(int(deadline.remainingTime()));
        }
        QThread::msleep(50); // it is just starting
    }
    return false;
}

void SingleInstance::release()
{
    m_server.close();
    m_lock.unlock();
}

void SingleInstance::onConnected()
{
    QLocalSocket *socket = m_server.nextPendingConnection();
    const auto finish = [this, socket] {
        const QString message = QString::fromUtf8(socket->readAll());
        socket->deleteLater();
        if (!message.isEmpty())
            emit messageReceived(message);
    };
    connect(socket, &QLocalSocket::readyRead, socket, [socket] {
        if (socket->bytesAvailable() > kLongestMessage)
            socket->abort();
    });
    if (socket->state() == QLocalSocket::UnconnectedState)
        finish();
    else
        connect(socket, &QLocalSocket::disconnected, this, finish);
}
