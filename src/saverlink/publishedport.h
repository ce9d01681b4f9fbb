#pragma once

#include <QString>

#include <optional>

/// The ports at which the programs of the link listen, by the names of their ends. Each program
/// tells its own through the settings that they share.
namespace IPC::PublishedPort {

constexpr quint16 kFirst = 1024;
constexpr quint16 kLast = 32767;

/// None when nothing sensible was published.
std::optional<quint16> read(const QString &id);
void write(const QString &id, quint16 port);
void remove(const QString &id);

/// Where to begin the search for a free one.
quint16 defaultFor(const QString &id);

} // namespace IPC::PublishedPort
