#include "folderwatches.h"

#include <QFileInfo>

#include <algorithm>

using Interest = Inotify::Interest;

QString joinedPath(const QString &folder, const QString &name)
{
    return folder.endsWith('/') ? folder + name : folder + '/' + name;
}

bool isSameOrBelow(const QString &path, const QString &folder)
{
    return path == folder || path.startsWith(joinedPath(folder, {}));
}

QStringList FolderWatches::setFolders(const QStringList &folders)
{
    QHash<QString, Interest> wanted;
    for (const QString &folder : folders) {
        for (QString above = folder; above != "/" && !wanted.contains(above);) {
            wanted.insert(above, Interest::Folders);
            above = QFileInfo(above).path();
        }
        wanted.insert("/", Interest::Folders);
    }
    for (const QString &folder : folders)
        wanted.insert(folder, Interest::Files);

    for (const QString &path : m_watches.keys()) {
        if (!wanted.contains(path))
            remove(path);
    }
    QStringList added;
    for (auto [path, interest] : wanted.asKeyValueRange()) {
        Watch &watch = m_watches[path];
        if (watch.number >= 0 && watch.interest >= interest)
            continue;
        watch = {m_inotify.watch(path, interest), interest};
        if (watch.number >= 0 && interest == Interest::Files)
            added += path;
    }
    return added;
}

QStringList FolderWatches::pathsOf(int watch) const
{
    QStringList paths;
    for (auto entry = m_watches.cbegin(); entry != m_watches.cend(); ++entry) {
        if (entry->number == watch)
            paths += entry.key();
    }
    return paths;
}

void FolderWatches::rename(const QString &oldPath, const QString &newPath)
{
    for (const QString &path : m_watches.keys()) {
        if (isSameOrBelow(path, oldPath))
            m_watches.insert(newPath + path.mid(oldPath.size()), m_watches.take(path));
    }
}

void FolderWatches::forget(const QString &path)
{
    for (const QString &watched : m_watches.keys()) {
        if (isSameOrBelow(watched, path))
            remove(watched);
    }
}

void FolderWatches::remove(const QString &path)
{
    const int number = m_watches.take(path).number;
    if (number >= 0 && pathsOf(number).isEmpty())
        m_inotify.unwatch(number);
}
