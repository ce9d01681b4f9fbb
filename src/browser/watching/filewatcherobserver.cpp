#include "filewatcherobserver.h"

#include "filewatcher.h"
#include "utils/log.h"

#include <QDir>

using namespace JUV_NAMESPACE;

namespace {

/// Lives as long as any view.
std::shared_ptr<CFileWatcher> sharedWatcher()
{
    static std::weak_ptr<CFileWatcher> s_watcher;
    auto watcher = s_watcher.lock();
    if (!watcher)
        s_watcher = watcher = std::make_shared<CFileWatcher>();
    return watcher;
}

} // namespace

CFileWatcherObserver::CFileWatcherObserver() : m_watcher(sharedWatcher())
{
    using Watcher = CFileWatcher;
    using Self = CFileWatcherObserver;
    for (const auto signal :
         {&Watcher::fileDirAdded, &Watcher::fileDirModified, &Watcher::fileDirRemoved})
        connect(m_watcher.get(), signal, this, &Self::onFileChanged);
    connect(m_watcher.get(), &Watcher::fileDirRenamed, this, &Self::onFileRenamed);
    connect(m_watcher.get(), &Watcher::watchingDirRenamed, this, &Self::onFolderRenamed);
    connect(m_watcher.get(), &Watcher::watchingDirRemoved, this, &Self::onFolderRemoved);
    connect(m_watcher.get(), &Watcher::volumeQueryRemove, this, &Self::volumeQueryRemove);
    connect(m_watcher.get(), &Watcher::volumeQueryRemoveFailed, this,
            &Self::volumeQueryRemoveFailed);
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

void CFileWatcherObserver::onFileChanged(const QFileInfo &file)
{
    if (isWatched(file))
        emit fileChanged(file);
}

void CFileWatcherObserver::onFileRenamed(const QFileInfo &oldFile, const QFileInfo &newFile)
{
    if (isWatched(newFile))
        emit fileRenamed(oldFile, newFile);
}

void CFileWatcherObserver::onFolderRenamed(const QFileInfo &oldFolder, const QFileInfo &newFolder)
{
    if (!m_folders.remove(oldFolder.filePath()))
        return;
    m_folders.insert(newFolder.filePath());
    emit folderWasRenamed(oldFolder, newFolder);
}

void CFileWatcherObserver::onFolderRemoved(const QFileInfo &folder)
{
    if (!m_folders.remove(folder.filePath()))
        return;
    emit folderWasRemoved(folder);
}
