#pragma once

#include <QFileInfo>
#include <QObject>

#include <memory>

/// Reports what happens to the files of watched folders, and to these folders themselves.
///
/// Changes are reported in order, some time after they happened: by then most of what programs do
/// in several steps is complete. Paths have no separator at the end.
class CFileWatcher : public QObject
{
    Q_OBJECT

public:
    explicit CFileWatcher(int milliseconds = 500);
    ~CFileWatcher() override;

    /// False when the folder isn't there. What was added twice has to be removed twice.
    bool addWatchingDir(const QString &path);
    bool removeWatchingDir(const QString &path);
    qsizetype watchingDirsCount() const;

    /// Looks in the background for changes that the system doesn't report: those that others make
    /// on a network drive, and all changes when other programs have used up the system's watches.
    void checkWatchingDirs();

signals:
    void fileDirAdded(const QFileInfo &file);
    void fileDirModified(const QFileInfo &file); ///< also when another file took its name
    void fileDirRemoved(const QFileInfo &file);
    void fileDirRenamed(const QFileInfo &oldFile, const QFileInfo &newFile);
    /// The folder is gone, moved out of sight, or its volume was unmounted. It isn't watched now.
    void watchingDirRemoved(const QFileInfo &folder);
    /// The folder, or one above it, was renamed. It stays watched.
    void watchingDirRenamed(const QFileInfo &oldFolder, const QFileInfo &newFolder);
    // Before a volume is unmounted, and when it stays after all. This system doesn't ask programs,
    // so only tests emit them.
    void volumeQueryRemove(const QFileInfo &volume);
    void volumeQueryRemoveFailed(const QFileInfo &volume);

private:
    struct Private;
    const std::unique_ptr<Private> d;
};
