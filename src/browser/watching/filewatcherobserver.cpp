#include "filewatcherobserver.h"

#include "filewatcher.h"
#include "utils/log.h"

#include <QDir>

#include <utility>

using namespace JUV_NAMESPACE;

/// Lives as long as any view.
static std::shared_ptr<CFileWatcher> sharedWatcher()
{
    static std::weak_ptr<CFileWatcher> s_watcher;
    auto watcher = s_watcher.lock();
    if (!watcher)
        s_watcher = watcher = std::make_shared<CFileWatcher>();
    return watcher;
}

CFileWatcherObserver::CFileWatcherObserver() : m_watcher(sharedWatcher())
{
    using Watcher = CFileWatcher;
    using Self = CFileWatcherObserver;
    connect(m_watcher.get(), &Watcher::fileDirAdded, this, &Self::onFileAdded);
    connect(m_watcher.get(), &Watcher::fileDirModified, this, &Self::onFileModified);
    connect(m_watcher.get(), &Watcher::fileDirRemoved, this, &Self::onFileRemoved);
    connect(m_watcher.get(), &Watcher::fileDirRenamed, this, &Self::onFileRenamed);
    connect(m_watcher.get(), &Watcher::watchingDirRenamed, this, &Self::onFolderRenamed);
    connect(m_watcher.get(), &Watcher::watchingDirRemoved, this, &Self::onFolderRemoved);
    connect(m_watcher.get(), &Watcher::volumeQueryRemove, this, &Self::volumeQueryRemove);
    connect(m_watcher.get(), &Watcher::volumeQueryRemoveFailed, this,
            &Self::volumeQueryRemoveFailed);
    connect(&m_removalTimer, &QTimer::timeout, this, &Self::tellRemovals);
}

CFileWatcherObserver::~CFileWatcherObserver()
{
    setFolders({});
}

void CFileWatcherObserver::setFolders(const QStringList &folders)
{
    QSet<QString> wanted;
    for (const QString &folder : folders)
        wanted.insert(QDir::cleanPath(folder));
    for (const QString &folder : m_folders - wanted)
        m_watcher->removeWatchingDir(folder);
    m_folders.intersect(wanted);
    for (const QString &folder : wanted - m_folders) {
        if (m_watcher->addWatchingDir(folder))
            m_folders.insert(folder);
        else
            writeLog('W', "CFileWatcherObserver::setFolders",
                     "Cannot add folder to file watcher: " + folder);
    }
}

void CFileWatcherObserver::checkFolders()
{
    m_watcher->checkWatchingDirs();
}

bool CFileWatcherObserver::isWatched(const QFileInfo &file) const
{
    return m_folders.contains(file.absolutePath());
}

void CFileWatcherObserver::tellRemovals()
{
    m_removalTimer.stop();
    for (const QFileInfo &file : std::exchange(m_removed, {}))
        emit fileRemoved(file);
}

void CFileWatcherObserver::onFileAdded(const QFileInfo &file)
{
    if (!isWatched(file))
        return;
    m_removed.removeAll(file);
    emit fileAdded(file);
}

void CFileWatcherObserver::onFileModified(const QFileInfo &file)
{
    if (isWatched(file))
        emit fileModified(file);
}

void CFileWatcherObserver::onFileRemoved(const QFileInfo &file)
{
    if (!isWatched(file))
        return;
    m_removed += file;
    if (!m_removalTimer.isActive())
        m_removalTimer.start();
}

void CFileWatcherObserver::onFileRenamed(const QFileInfo &oldFile, const QFileInfo &newFile)
{
    if (!isWatched(newFile))
        return;
    tellRemovals(); // the new name may be that of a file that was removed
    emit fileRenamed(oldFile, newFile);
}

void CFileWatcherObserver::onFolderRenamed(const QFileInfo &oldFolder, const QFileInfo &newFolder)
{
    if (!m_folders.remove(oldFolder.filePath()))
        return;
    tellRemovals();
    m_folders.insert(newFolder.filePath());
    emit folderWasRenamed(oldFolder, newFolder);
}

void CFileWatcherObserver::onFolderRemoved(const QFileInfo &folder)
{
    if (!m_folders.remove(folder.filePath()))
        return;
    tellRemovals();
    emit folderWasRemoved(folder);
}
