#include "singleinstance.h"

#include "utils/log.h"

#include <QDir>
#include <QFile>
#include <QLocalSocket>
#include <QRegularExpression>
#include <QStandardPaths>

#include <cerrno>
#include <csignal>

#include <unistd.h>

namespace {

constexpr qint64 kLongestMessage = 1024 * 1024;
constexpr char kEnd = '\n'; // of a message, and the answer to it

/// Where the program shows its windows. The usual display has no name: in a session of Wayland it
/// has two, and some starts know only one of them.
QString displayName()
{
    static const QRegularExpression s_screen("\\.\\d+$"); // which only some launchers add
    QString name = qEnvironmentVariable("DISPLAY").remove(s_screen);
    if (name.isEmpty())
        name = qEnvironmentVariable("WAYLAND_DISPLAY");
    name = name.section('/', -1); // it may be a path
    return name == ":0" || name == "wayland-0" ? QString() : name;
}

/// Users who work remotely can't see the windows at home, so each display has a program of its own.
QString pathFor(const QString &id)
{
    const QDir folder(QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation));
    return folder.filePath(QStringLiteral("%1-%2%3").arg(id).arg(getuid()).arg(displayName()));
}

/// Also true of a killed program whose threads still wait for a silent share. Until that answers,
/// the system keeps the process and its files.
bool isGone(pid_t process)
{
    if (kill(process, 0) != 0)
        return errno == ESRCH;
    QFile file(QStringLiteral("/proc/%1/status").arg(process));
    const QByteArray facts = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    constexpr char kPending[] = "\nSigPnd:\t"; // signals, as bits
    const auto pendingAt = facts.indexOf(kPending);
    if (pendingAt < 0)
        return false;
    const quint64 pending = facts.mid(pendingAt + qstrlen(kPending), 16).toULongLong(nullptr, 16);
    const bool hasMemory = facts.contains("\nVmSize:"); // which goes first
    return !hasMemory || (pending >> (SIGKILL - 1)) % 2 == 1;
}

/// Whether a program that was killed has left it behind.
bool isAbandoned(const QLockFile &lock)
{
    qint64 owner = 0;
    QString host, program;
    return lock.getLockInfo(&owner, &host, &program) && isGone(pid_t(owner));
}

/// Qt removes no lock while the system keeps its owner.
void removeAbandoned(const QLockFile &lock)
{
    constexpr int kPatience = 500;                  // another start may be doing the same
    QLockFile removal(lock.fileName() + ".rmlock"); // by which Qt, too, lets only one do it
    if (removal.tryLock(kPatience) && isAbandoned(lock))
        QFile::remove(lock.fileName());
}

} // namespace

SingleInstance::SingleInstance(const QString &id) : m_path(pathFor(id)), m_lock(m_path + ".lock")
{
    m_lock.setStaleLockTime(0); // it may run for days
    if (isAbandoned(m_lock))
        removeAbandoned(m_lock);
    const bool isLocked = m_lock.tryLock(0);
    m_isOtherRunning = m_lock.error() == QLockFile::LockFailedError && !isAbandoned(m_lock);
    if (m_isOtherRunning)
        return;
    // Without a place for the lock nothing is shared, and the program runs all the same.
    if (!isLocked)
        JUV_NAMESPACE::writeLog('W', "SingleInstance", "No lock can be made at " + m_path);
    QLocalServer::removeServer(m_path); // left behind by one that was killed
    m_server.setSocketOptions(QLocalServer::UserAccessOption);
    connect(&m_server, &QLocalServer::newConnection, this, &SingleInstance::onConnected);
    CHECK("SingleInstance", m_server.listen(m_path), m_server.errorString());
}

SingleInstance::~SingleInstance() = default;

bool SingleInstance::sendMessage(const QString &message, std::chrono::milliseconds timeout) const
{
    QLocalSocket socket;
    socket.connectToServer(m_path);
    if (!socket.waitForConnected(int(timeout.count())))
        return false;
    socket.write(message.toUtf8() + kEnd);
    return socket.waitForReadyRead(int(timeout.count()));
}

void SingleInstance::release()
{
    m_server.close();
    for (QLocalSocket *socket : m_server.findChildren<QLocalSocket *>())
        socket->abort(); // those who wait for an answer get none
    m_lock.unlock();
}

void SingleInstance::onConnected()
{
    QLocalSocket *socket = m_server.nextPendingConnection();
    connect(socket, &QLocalSocket::disconnected, socket, &QObject::deleteLater);
    connect(socket, &QLocalSocket::readyRead, this, [this, socket] {
        if (socket->bytesAvailable() > kLongestMessage)
            return socket->abort();
        if (!socket->canReadLine())
            return;
        const QByteArray message = socket->readLine().chopped(1);
        socket->write(&kEnd, 1); // before the user is asked what becomes of the present picture
        socket->flush();
        socket->deleteLater();
        emit messageReceived(QString::fromUtf8(message));
    });
}
