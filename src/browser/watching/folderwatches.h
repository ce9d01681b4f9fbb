#pragma once

#include "platform/inotify.h"

#include <QHash>
#include <QStringList>

/// Whether a path is the folder's own, or one of something in it.
bool isSameOrBelow(const QString &path, const QString &folder);
QString joinedPath(const QString &folder, const QString &name);

/// Keeps the kernel watching folders, and knows these by their paths.
class FolderWatches
{
public:
    Inotify &inotify() { return m_inotify; }

    /// Watches these and those above them, which tell where they go, and no others. Returns those
    /// that are newly watched.
    QStringList setFolders(const QStringList &folders);
    /// False when nothing is new, or the folder is gone or not ours to see.
    bool watch(const QString &path, Inotify::Interest interest);
    /// Whether the path is watched indeed: it may be gone, or not ours to see.
    bool contains(const QString &path) const { return m_watches.value(path).number >= 0; }
    /// What a number in an event stands for.
    QStringList pathsOf(int watch) const;

    /// The folder, and with it all below, was given a new path.
    void rename(const QString &oldPath, const QString &newPath);
    /// The folder and all below aren't watched any more. Returns which were. Another folder may be
    /// there by now, which is watched when it is asked for next.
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
