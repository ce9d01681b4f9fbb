#pragma once

#include "platform/inotify.h"

#include <QHash>
#include <QStringList>

/// Whether the path is the folder itself or something in it.
bool isSameOrBelow(const QString &path, const QString &folder);
QString joinedPath(const QString &folder, const QString &name);

/// Lets the kernel watch folders, and keeps the paths that its watches stand for.
class FolderWatches
{
public:
    Inotify &inotify() { return m_inotify; }

    /// Watches only these folders, and those above them to see where they are moved. Returns the
    /// newly watched ones.
    QStringList setFolders(const QStringList &folders);
    /// False when the folder was watched already, is gone, or can't be read.
    bool watch(const QString &path, Inotify::Interest interest);
    /// False also for a folder that should be watched, but is gone or can't be read.
    bool contains(const QString &path) const { return m_watches.value(path).number >= 0; }
    /// The paths that the watch number of an event stands for.
    QStringList pathsOf(int watch) const;

    /// The folder was renamed or moved, and with it all below.
    void rename(const QString &oldPath, const QString &newPath);
    /// Stops watching the folder and all below. Returns which were watched. If a new folder is
    /// there now, call `setFolders` or `watch` again for it.
    QStringList forget(const QString &path);

private:
    struct Watch
    {
        int number = -1;
        Inotify::Interest interest = Inotify::Interest::Departures;
    };

    void remove(const QString &path);

    Inotify m_inotify;
    QHash<QString, Watch> m_watches; // by path
};
