#include "folderwatches.h"

#include "platform/silentshares.h"

#include <QFileInfo>

#include <utility>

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
            wanted.insert(above, Interest::Departures);
            above = QFileInfo(above).path();
        }
        wanted.insert("/", Interest::Departures);
    }
    for (const QString &folder : folders)
        wanted.insert(folder, Interest::Files);

    for (const QString &path : m_watches.keys()) {
        if (!wanted.contains(path))
            remove(path);
    }
    QStringList added;
    for (auto [path, interest] : wanted.asKeyValueRange()) {
        if (watch(path, interest) && interest == Interest::Files)
            added += path;
    }
    return added;
}

bool FolderWatches::watch(const QString &path, Interest interest)
{
    const auto known = m_watches.constFind(path);
    if (known != m_watches.cend() && known->interest >= interest)
        return false;
    if (!mayTouch(path))
        return false;
    const int number = m_inotify.watch(path, interest);
    if (number < 0)
        return false;
    m_watches.insert(path, {number, interest});
    return true;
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

QStringList FolderWatches::forget(const QString &path)
{
    QStringList forgotten = m_watches.keys();
    forgotten.removeIf([&](const QString &watched) { return !isSameOrBelow(watched, path); });
    for (const QString &watched : std::as_const(forgotten))
        remove(watched);
    return forgotten;
}

void FolderWatches::remove(const QString &path)
{
    const int number = m_watches.take(path).number;
    if (number >= 0 && pathsOf(number).isEmpty())
        m_inotify.unwatch(number);
}
