#include "loopback.h"

#include <QFile>
#include <QList>

#include <filesystem>

#include <arpa/inet.h>

namespace {

// The columns of the kernel's table.
enum Column { LocalAddress = 1, RemoteAddress = 2, Inode = 9 };

QByteArray tableAddress(in_addr_t address, quint16 port)
{
    return QString::asprintf("%08X:%04X", address, port).toLatin1();
}

/// Empty when there is no such socket.
QByteArray inodeOf(const QByteArray &local, const QByteArray &remote)
{
    QFile table("/proc/net/tcp");
    if (!table.open(QIODevice::ReadOnly))
        return {};
    for (const QByteArray &line : table.readAll().split('\n')) {
        const QList<QByteArray> columns = line.simplified().split(' ');
        if (columns.size() > Inode && columns[LocalAddress] == local &&
            columns[RemoteAddress] == remote)
            return columns[Inode];
    }
    return {};
}

} // namespace

bool hasLoopbackSocket(qint64 process, quint16 port, quint16 connectedTo)
{
    const in_addr_t home = htonl(INADDR_LOOPBACK);
    const QByteArray inode =
        inodeOf(tableAddress(home, port),
                connectedTo == 0 ? tableAddress(INADDR_ANY, 0) : tableAddress(home, connectedTo));
    if (inode.isEmpty())
        return false;
    const std::string socket = "socket:[" + inode.toStdString() + ']';
    std::error_code error; // files may be closed while we look
    for (const auto &file : std::filesystem::directory_iterator(
             QString("/proc/%1/fd").arg(process).toStdString(), error)) {
        if (std::filesystem::read_symlink(file, error) == socket)
            return true;
    }
    return false;
}
