#include "filewatcher.h"

#include "bridge/imageformats.h"
#include "folderwatches.h"
#include "platform/silentshares.h"
#include "platform/volumes.h"
#include "utils/background.h"
#include "utils/singleshottimer.h"

#include <QDateTime>
#include <QDirIterator>
#include <QElapsedTimer>
#include <QHash>
#include <QSet>
#include <QSocketNotifier>

#include <algorithm>
#include <deque>
#include <optional>
#include <utility>

#include <sys/inotify.h>

namespace {

/// The files of a folder, with the times of their last changes.
using Listing = QHash<QString, QDateTime>;

/// Nothing when the folder isn't there.
std::optional<Listing> listFolder(const QString &path)
{
    if (!isFolder(path))
        return {};
    Listing files;
    QDirIterator iterator(path, QDir::Files | QDir::Hidden | QDir::System);
    while (iterator.hasNext()) {
        const QFileInfo file = iterator.nextFileInfo();
        files.insert(file.fileName(), file.lastModified());
    }
    return files;
}

/// Whether there are files of the same names in the folder.
bool hasAnyOf(const Listing &files, const QString &folder)
{
    QDirIterator iterator(folder, QDir::Files | QDir::Hidden | QDir::System);
    while (iterator.hasNext()) {
        if (files.contains(iterator.nextFileInfo().fileName()))
            return true;
    }
    return false;
}

bool isPictureName(const QString &name)
{
    return CeUtils::fileFormatOf(QFileInfo(name), false) != Juv::FileFormat::kNone;
}

bool isSamePlace(const Inotify::Event &first, const Inotify::Event &second)
{
    return first.watch == second.watch && first.name == second.name;
}

/// Unknown on a share, which may fall silent at any moment. The next comparison reads it.
QDateTime lastChange(const QFileInfo &file)
{
    return shareOf(file.path()).isEmpty() ? file.lastModified() : QDateTime();
}

} // namespace

struct CFileWatcher::Private : QObject
{
    struct Folder
    {
        QString reportedPath; // differs from the real one while the folder keeps moving
        Listing files{};      // as last reported
        bool isListed = false;
        int users = 1;
    };

    struct Change
    {
        Inotify::Event event;
        qint64 time;
        bool movesPicture;
    };
    using Changes = std::deque<Change>;

    Private(CFileWatcher &watcher, int age);

    void readEvents();
    bool followPicture(const Inotify::Event &event);
    void reportDueChanges();
    using Arrival = std::optional<Inotify::Event>; // the second half of a move
    void handle(const Inotify::Event &event, const Arrival &arrival, const QString &folder);
    void handleFolder(const QString &folder, const QString &path, const Arrival &arrival);
    void handleFile(const Inotify::Event &event, const Arrival &arrival, const QString &folder);
    Arrival takeArrival(const Inotify::Event &departure);
    bool isReplaced(const Inotify::Event &departure) const;
    void hurryUntilGone(const Inotify::Event &arrival);
    void skipWrites(const Inotify::Event &event);

    bool isAboveWatched(const QString &path) const;
    bool isAboveWatched(const Inotify::Event &event) const;
    bool areFoldersReplaced(const QString &path) const;
    void renameFolders(const QString &oldPath, const QString &newPath);
    void replaceFolders(const QString &path);
    void updateWatches();
    void compare(const QString &folder);
    void takeListing(const QString &folder, Listing now);

    CFileWatcher &q;
    const int age; // milliseconds until a change is reported
    FolderWatches watches;
    QHash<QString, Folder> folders;   // the watched ones, by path
    QHash<QString, bool> comparisons; // running, by folder; true to compare once more after that
    Changes changes;
    // Pictures under names that aren't a picture's, by watch and name.
    QSet<std::pair<int, QString>> hiddenPictures;
    qint64 dueTime = 0; // changes up to this time are reported now
    QElapsedTimer clock;
    SingleshotTimer timer;
};

CFileWatcher::Private::Private(CFileWatcher &watcher, int age) : q(watcher), age(age)
{
    clock.start();
    connect(&timer, &QTimer::timeout, this, &Private::reportDueChanges);
    const int descriptor = watches.inotify().descriptor();
    if (descriptor < 0)
        return;
    auto *const notifier = new QSocketNotifier(descriptor, QSocketNotifier::Read, this);
    connect(notifier, &QSocketNotifier::activated, this, &Private::readEvents);
}

void CFileWatcher::Private::readEvents()
{
    for (const Inotify::Event &event : watches.inotify().read()) {
        if (!(event.mask & IN_IGNORED)) // the end of a watch
            changes.push_back({event, clock.elapsed(), followPicture(event)});
    }
    if (!timer.isActive() && !changes.empty())
        timer.start(age);
}

/// Returns whether a picture moves. Also remembers those that don't have a picture's name for a
/// moment, as while two swap theirs. Call it once for each event.
bool CFileWatcher::Private::followPicture(const Inotify::Event &event)
{
    const std::pair place(event.watch, event.name);
    const bool wasPicture = hiddenPictures.remove(place) || isPictureName(event.name);
    if (event.mask & IN_MOVED_FROM)
        return wasPicture;
    if (!(event.mask & IN_MOVED_TO))
        return false;
    const auto departure =
        std::find_if(changes.rbegin(), changes.rend(),
                     [&](const Change &change) { return change.event.cookie == event.cookie; });
    const bool isPicture = departure != changes.rend() && departure->movesPicture;
    if (isPicture && !isPictureName(event.name))
        hiddenPictures.insert(place);
    return isPicture;
}

void CFileWatcher::Private::reportDueChanges()
{
    readEvents(); // later changes may say more about earlier ones
    dueTime = clock.elapsed() - age;
    while (!changes.empty() && changes.front().time <= dueTime) {
        const Inotify::Event event = changes.front().event;
        changes.pop_front();
        if (event.mask & IN_Q_OVERFLOW)
            q.checkWatchingDirs();
        const Arrival arrival = takeArrival(event);
        if (arrival)
            hurryUntilGone(*arrival);
        for (const QString &folder : watches.pathsOf(event.watch)) {
            if (mayTouch(folder))
                handle(event, arrival, folder);
            else if (folders.contains(folder))
                compare(folder); // which finds the change once the share answers
        }
    }
    if (!changes.empty())
        timer.start(int(changes.front().time - dueTime));
}

void CFileWatcher::Private::handle(const Inotify::Event &event, const Arrival &arrival,
                                   const QString &folder)
{
    const QString path = joinedPath(folder, event.name);
    if (event.name.isEmpty()) { // the folder itself was deleted, moved or unmounted
        const QFileInfo link(folder);
        const bool isReportedAbove = watches.contains(link.path()) && !link.isSymLink();
        if (!(event.mask & IN_MOVE_SELF) || !isReportedAbove)
            replaceFolders(folder);
    } else if (isAboveWatched(path)) {
        handleFolder(folder, path, arrival);
    } else if (folders.contains(folder) && !(event.mask & IN_ISDIR)) {
        handleFile(event, arrival, folder);
    }
}

void CFileWatcher::Private::handleFolder(const QString &folder, const QString &path,
                                         const Arrival &arrival)
{
    const QStringList targets = arrival ? watches.pathsOf(arrival->watch) : QStringList();
    if (targets.isEmpty() || areFoldersReplaced(path))
        replaceFolders(path);
    else
        renameFolders(
            path, joinedPath(targets.contains(folder) ? folder : targets.first(), arrival->name));
}

void CFileWatcher::Private::handleFile(const Inotify::Event &event, const Arrival &arrival,
                                       const QString &folder)
{
    // While the folder keeps moving, observers know it, and so its files, by the reported path.
    const QString reportedFolder = folders[folder].reportedPath;
    Listing &known = folders[folder].files;
    const QFileInfo file(joinedPath(reportedFolder, event.name));
    if (event.mask & (IN_CREATE | IN_CLOSE_WRITE | IN_MOVED_TO)) {
        const bool isReplaced = event.mask & IN_MOVED_TO && known.contains(event.name);
        known.insert(event.name, lastChange(file));
        skipWrites(event);
        if (isReplaced || event.mask & IN_CLOSE_WRITE)
            emit q.fileDirModified(file);
        else
            emit q.fileDirAdded(file);
        return;
    }

    known.remove(event.name);
    if (!arrival) {
        emit q.fileDirRemoved(file);
        return;
    }
    const QFileInfo newFile(joinedPath(reportedFolder, arrival->name));
    const bool isReplaced = known.contains(newFile.fileName());
    known.insert(newFile.fileName(), lastChange(newFile));
    emit q.fileDirRenamed(file, newFile);
    if (isReplaced)
        emit q.fileDirModified(newFile);
}

/// Takes the second half of a move, if both are reported as one renaming. A file that moves to
/// another folder, or is replaced, is reported as removed and added.
CFileWatcher::Private::Arrival CFileWatcher::Private::takeArrival(const Inotify::Event &departure)
{
    if (!(departure.mask & IN_MOVED_FROM))
        return {};
    const auto found = std::find_if(changes.begin(), changes.end(), [&](const Change &change) {
        return change.event.mask & IN_MOVED_TO && change.event.cookie == departure.cookie;
    });
    if (found == changes.end())
        return {};
    const Inotify::Event arrival = found->event;
    const bool isRenamed = arrival.watch == departure.watch && !isReplaced(departure);
    if (!isRenamed && !isAboveWatched(departure))
        return {};
    changes.erase(found);
    return arrival;
}

/// If a renamed file has moved on already, nobody finds it under the reported name. So the changes
/// up to that are reported now, too.
void CFileWatcher::Private::hurryUntilGone(const Inotify::Event &arrival)
{
    const auto next = std::find_if(changes.begin(), changes.end(), [&](const Change &change) {
        return change.event.mask & (IN_DELETE | IN_MOVED_FROM) &&
               isSamePlace(change.event, arrival);
    });
    if (next != changes.end())
        dueTime = std::max(dueTime, next->time);
}

/// Whether a new file has taken the name, as with programs that keep the old file as a backup. If
/// another picture has taken it, several are being renamed.
bool CFileWatcher::Private::isReplaced(const Inotify::Event &departure) const
{
    const Change *successor = nullptr;
    for (const Change &change : changes) {
        if (!isSamePlace(change.event, departure))
            continue;
        if (change.event.mask & (IN_DELETE | IN_MOVED_FROM))
            successor = nullptr;
        else if (!successor)
            successor = &change;
    }
    return successor && !successor->movesPicture;
}

/// Drops the writes that are still to be reported: whoever reads the file now finds them all.
void CFileWatcher::Private::skipWrites(const Inotify::Event &event)
{
    std::erase_if(changes, [&](const Change &change) {
        return change.event.mask & IN_CLOSE_WRITE && isSamePlace(change.event, event);
    });
}

bool CFileWatcher::Private::isAboveWatched(const QString &path) const
{
    return std::any_of(folders.keyBegin(), folders.keyEnd(),
                       [&](const QString &folder) { return isSameOrBelow(folder, path); });
}

bool CFileWatcher::Private::isAboveWatched(const Inotify::Event &event) const
{
    const QStringList paths = watches.pathsOf(event.watch);
    return std::any_of(paths.begin(), paths.end(), [&](const QString &folder) {
        return isAboveWatched(joinedPath(folder, event.name));
    });
}

/// Whether watched folders were replaced by others with the same files. New ones without these
/// files, as for the next pictures, don't count.
bool CFileWatcher::Private::areFoldersReplaced(const QString &path) const
{
    return std::any_of(folders.keyValueBegin(), folders.keyValueEnd(), [&](const auto &entry) {
        return isSameOrBelow(entry.first, path) && hasAnyOf(entry.second.files, entry.first);
    });
}

void CFileWatcher::Private::renameFolders(const QString &oldPath, const QString &newPath)
{
    watches.rename(oldPath, newPath);
    QStringList renamed;
    for (const QString &folder : folders.keys()) {
        if (!isSameOrBelow(folder, oldPath))
            continue;
        renamed += newPath + folder.mid(oldPath.size());
        folders.insert(renamed.last(), folders.take(folder));
    }
    updateWatches();
    for (const QString &folder : renamed) {
        if (!isFolder(folder) || !folders.contains(folder))
            continue; // it has moved on, which is reported next
        const QString reportedPath = std::exchange(folders[folder].reportedPath, folder);
        if (reportedPath != folder)
            emit q.watchingDirRenamed(QFileInfo(reportedPath), QFileInfo(folder));
    }
}

/// The folder is gone. If another has taken its place by now, that one is watched.
void CFileWatcher::Private::replaceFolders(const QString &path)
{
    watches.forget(path);
    QStringList removed;
    for (const QString &folder : folders.keys()) {
        if (isSameOrBelow(folder, path) && !isFolder(folder))
            removed += folders.take(folder).reportedPath;
    }
    updateWatches();
    for (const QString &folder : removed)
        emit q.watchingDirRemoved(QFileInfo(folder));
}

void CFileWatcher::Private::updateWatches()
{
    for (const QString &folder : watches.setFolders(folders.keys()))
        compare(folder);
}

void CFileWatcher::Private::compare(const QString &folder)
{
    // A share may never answer: one thread that waits for it is enough.
    if (const auto running = comparisons.find(folder); running != comparisons.end()) {
        *running = true;
        return;
    }
    comparisons.insert(folder, false);
    const auto take = [this, folder](const std::optional<Listing> &now) {
        if (comparisons.take(folder) && folders.contains(folder))
            compare(folder);
        if (now && folders.contains(folder))
            takeListing(folder, *now);
        else if (!now)
            replaceFolders(folder);
    };
    runInBackground(
        this, [folder] { return listFolder(folder); }, take);
}

void CFileWatcher::Private::takeListing(const QString &folder, Listing now)
{
    Folder &known = folders[folder];
    const Listing before = known.files;
    if (!std::exchange(known.isListed, true)) {
        known.files = now;
        return;
    }
    // What the kernel has reported is handled in its turn, with more detail.
    readEvents();
    for (const Change &change : changes) {
        const QString &name = change.event.name;
        if (!watches.pathsOf(change.event.watch).contains(folder))
            continue;
        now.remove(name);
        if (before.contains(name))
            now.insert(name, before[name]);
    }
    known.files = now;
    for (const QString &name : before.keys()) {
        const QFileInfo file(joinedPath(folder, name));
        if (!now.contains(name) && !file.exists())
            emit q.fileDirRemoved(file);
    }
    for (auto entry = now.cbegin(); entry != now.cend(); ++entry) {
        const QFileInfo file(joinedPath(folder, entry.key()));
        const auto old = before.constFind(entry.key());
        if (old == before.cend())
            emit q.fileDirAdded(file);
        else if (*old != *entry)
            emit q.fileDirModified(file);
    }
}

CFileWatcher::CFileWatcher(int milliseconds) : d(std::make_unique<Private>(*this, milliseconds)) {}

CFileWatcher::~CFileWatcher() = default;

bool CFileWatcher::addWatchingDir(const QString &path)
{
    const QString folder = QDir::cleanPath(path);
    if (const auto known = d->folders.find(folder); known != d->folders.end()) {
        ++known->users;
        return true;
    }
    if (!QDir::isAbsolutePath(folder))
        return false;
    d->folders.insert(folder, {.reportedPath = folder});
    d->updateWatches();
    if (d->watches.contains(folder))
        return true;
    if (!isFolder(folder)) {
        removeWatchingDir(folder);
        return false;
    }
    d->compare(folder);
    return true;
}

bool CFileWatcher::removeWatchingDir(const QString &path)
{
    const auto folder = d->folders.find(QDir::cleanPath(path));
    if (folder == d->folders.end())
        return false;
    if (--folder->users == 0) {
        d->folders.erase(folder);
        d->updateWatches();
    }
    return true;
}

qsizetype CFileWatcher::watchingDirsCount() const
{
    return d->folders.size();
}

void CFileWatcher::checkWatchingDirs()
{
    d->updateWatches(); // there may be free ones now
    for (const QString &folder : d->folders.keys())
        d->compare(folder);
}
