#include "loopback.h"

#include <QFile>
#include <QList>

#include <unistd.h>

namespace {

// The columns of the kernel's table.
enum Column { LocalAddress = 1, RemoteAddress = 2, User = 7 };

quint16 portOf(const QByteArray &address)
{
    return address.mid(address.indexOf(':') + 1).toUShort(nullptr, 16);
}

} // namespace

bool isOwnLoopbackSocket(quint16 port, quint16 connectedTo)
{
    QFile table("/proc/net/tcp");
    if (!table.open(QIODevice::ReadOnly))
        return false;
    for (const QByteArray &line : table.readAll().split('\n')) {
        const QList<QByteArray> columns = line.simplified().split(' ');
        if (columns.size() > User && portOf(columns[LocalAddress]) == port &&
            portOf(columns[RemoteAddress]) == connectedTo)
            return columns[User].toUInt() == getuid();
    }
    return false;
}
