#include "publishedport.h"

#include "linkids.h"
#include "utils/settings.h"

using namespace JUV_NAMESPACE;

namespace IPC::PublishedPort {

namespace {

constexpr bool kPersistentOnly = true; // temporary settings are those of one process

QString keyOf(const QString &id)
{
    return "server_port_" + id;
}

} // namespace

std::optional<quint16> read(const QString &id)
{
    const int port = CSettings(nullptr, kPersistentOnly).value(keyOf(id)).toInt();
    return port >= kFirst && port <= kLast ? std::optional(quint16(port)) : std::nullopt;
}

void write(const QString &id, quint16 port)
{
    if (read(id) != port) // each change waits for the disk
        CSettings(nullptr, kPersistentOnly).setValue(keyOf(id), int(port));
}

void remove(const QString &id)
{
    CSettings(nullptr, kPersistentOnly).remove(keyOf(id));
}

quint16 defaultFor(const QString &id)
{
    return id == kMainProgramId ? 10505 : 10506;
}

} // namespace IPC::PublishedPort
