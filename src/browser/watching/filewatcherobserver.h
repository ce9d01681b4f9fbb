#pragma once

#include <QFileInfo>
#include <QObject>
#include <QSet>

#include <memory>

class CFileWatcher;

/// Reports to one view what happens in the folders that it shows. All views share one file watcher.
class CFileWatcherObserver : public QObject
{
    Q_OBJECT

public:
    CFileWatcherObserver();
    ~CFileWatcherObserver() override;

    /// Watches these and no others.
    void setFolders(const QStringList &folders);
    /// Call it when the user returns to the view: the system doesn't report all changes.
    void checkFolders();

signals:
    /// It was created, deleted or written. Look at the disk for what is there now.
    void fileChanged(const QFileInfo &file);
    void fileRenamed(const QFileInfo &oldFile, const QFileInfo &newFile);
    void folderWasRenamed(const QFileInfo &oldFolder, const QFileInfo &newFolder);
    void folderWasRemoved(const QFileInfo &folder);
    void volumeQueryRemove(const QFileInfo &volume);
    void volumeQueryRemoveFailed(const QFileInfo &volume);

private:
    bool isWatched(const QFileInfo &file) const;
    void onFileChanged(const QFileInfo &file);
    void onFileRenamed(const QFileInfo &oldFile, const QFileInfo &newFile);
    void onFolderRenamed(const QFileInfo &oldFolder, const QFileInfo &newFolder);
    void onFolderRemoved(const QFileInfo &folder);

    const std::shared_ptr<CFileWatcher> m_watcher;
    QSet<QString> m_folders;
};
