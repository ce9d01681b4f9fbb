#pragma once

#include <QFileInfo>
#include <QObject>

#include <memory>

/// Tells what happens to the files of watched folders, and to these folders themselves.
///
/// Changes are told in their order, and some time after they happened: by then most of what
/// programs do in several steps is complete. Paths come without a separator at their end.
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

    /// Looks for changes in the background that the system doesn't tell of: those that others make
    /// on a network drive, and all when other programs have taken its watches.
    void checkWatchingDirs();

signals:
    void fileDirAdded(const QFileInfo &file);
    void fileDirModified(const QFileInfo &file); ///< also when another file took its name
    void fileDirRemoved(const QFileInfo &file);
    void fileDirRenamed(const QFileInfo &oldFile, const QFileInfo &newFile);
    /// The folder is gone, moved out of sight, or its volume was unmounted. It isn't watched now.
    void watchingDirRemoved(const QFileInfo &folder);
    /// The folder, or one above it, got a new name. It stays watched.
    void watchingDirRenamed(const QFileInfo &oldFolder, const QFileInfo &newFolder);
    // Before a volume goes, and when it stays after all. This system asks nobody, so only tests
    // tell.
    void volumeQueryRemove(const QFileInfo &volume);
    void volumeQueryRemoveFailed(const QFileInfo &volume);

private:
    struct Private;
    const std::unique_ptr<Private> d;
};
