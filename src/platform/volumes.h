#pragma once

#include <QStringList>

/// Whether a volume is reached over the network. True also for a root that isn't there.
bool isRemoteVolume(const QString &rootPath);

/// Where the volumes are mounted that people look for files on: "/", disks that were plugged in,
/// and network drives. Touches none of them, as that may take long.
QStringList mountedVolumes();
/// The same, from a text such as that of /proc/self/mountinfo.
QStringList mountedVolumes(const QByteArray &mountInfo);

/// The shares, cameras and phones that the user opened in a file manager. Asks for them, which may
/// take long, unless they were known before.
QStringList openedShares(const QStringList &known);
/// The same, from a text such as that of /proc/self/mountinfo.
QStringList openedShares(const QByteArray &mountInfo, const QStringList &known);

/// The first folder of the path that lies on the same volume as its end: where a disk or a share
/// is mounted, or a link to one. Empty when there is nothing at the path.
QString volumeOf(const QString &path);

/// Where the share is mounted on which the path lies, links followed. Empty for own disks. Touches
/// nothing on the share, which may keep silent.
QString shareOf(const QString &path);
/// The same, with a text such as that of /proc/self/mountinfo.
QString shareOf(const QString &path, const QByteArray &mountInfo);

/// Where shares are mounted.
QStringList mountedShares();
