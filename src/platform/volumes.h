#pragma once

#include <QStringList>

/// Whether a volume is reached over the network. True also for a root that isn't there.
bool isRemoteVolume(const QString &rootPath);

/// Where the volumes are mounted that people look for files on: "/", disks that were plugged in,
/// and network drives. Asks none of them, for that may take long.
QStringList mountedVolumes();
/// The same, from a text such as that of /proc/self/mountinfo.
QStringList mountedVolumes(const QByteArray &mountInfo);
