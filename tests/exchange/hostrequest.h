#pragma once

#include <QByteArray>
#include <QtEndian>

/// Requests as a host application writes them.
namespace HostRequest {

template <typename T>
QByteArray number(T value)
{
    value = qToLittleEndian(value);
    return QByteArray(reinterpret_cast<const char *>(&value), sizeof value);
}

inline QByteArray sized(const QByteArray &bytes)
{
    return number<qint32>(4) + number(quint64(bytes.size())) + bytes;
}

inline QByteArray entry(const QByteArray &key, qint32 type, const QByteArray &value)
{
    return number<qint32>(7) + sized(key) + number(type) + value;
}

/// The server is the process that waits for the answer.
inline QByteArray request(int width, int height, int depth, quint64 server = 0)
{
    return number<qint32>(4) + number<quint64>(6) + entry("width", 1, number<qint32>(width)) +
           entry("height", 1, number<qint32>(height)) + entry("depth", 1, number<qint32>(depth)) +
           entry("exitCode", 1, number<qint32>(3)) + entry("serverPID", 4, number(server)) +
           entry("HostAppName", 7, sized("A host"));
}

} // namespace HostRequest
