#pragma once

#include "browser/watching/filewatcherobserver.h"
#include "controls/wheelnotches.h"
#include "utils/singleshottimer.h"

#include <QListView>

class CFileDataModel;
class QLabel;
class ThumbnailsDelegate;

namespace DiskCache {
class CQImageDiskCache;
}

/// The thumbnails of a folder, or of a list of files. It follows what happens to them on disk.
///
/// The view has a model of its own. `setModel` puts a sorting proxy before that.
class CThumbnailsView : public QListView
{
    Q_OBJECT

public:
    explicit CThumbnailsView(QWidget *parent = nullptr);
    ~CThumbnailsView() override;

    void setModel(QAbstractItemModel *proxy) override;
    /// Null for none. Set it to null again before the cache goes.
    void setDiskCache(DiskCache::CQImageDiskCache *diskCache);
    /// What an empty view shows.
    void setEmptyText(const QString &text);
    /// What stands below the thumbnails when some pictures have names that can't be shown.
    void setForeignNamesText(const QString &text);

    /// What the view does when the disk changes.
    enum FileEventReaction {
        AddNewFiles = 1,
        RemoveMissingFiles = 4,
        FollowRenamedFiles = 8,
    };
    Q_DECLARE_FLAGS(FileEventReactions, FileEventReaction)
    /// By default it does all of it.
    void setFileEventReactions(FileEventReactions reactions) { m_reactions = reactions; }

    // The size of the thumbnails follows from their number in a row, 2 to 10.
    void setVignetteSize(int columns);
    int vignetteSize() const;
    /// How many of this size would stand in a row of a maximized window. It is the same in windows
    /// of all widths.
    double density() const { return m_density; }
    void setDensity(double columns);
    /// How much of its parent the view usually leaves to others. The thumbnails keep their size
    /// when the user gives these more, or less.
    void setUsualWidthBeside(int width) { m_usualWidthBeside = width; }

public slots:
    /// An empty path shows nothing.
    void showFolder(const QString &folder);
    /// Shows exactly these files, and keeps what it already has of them. While a scan runs, it
    /// waits for its end; only the newest list counts.
    void syncFiles(const QStringList &files);
    void clear();
    /// Compares what it shows with the disk, in the background. Not all changes tell themselves.
    void refresh() { m_watcher.checkFolders(); }
    /// For the time of a pause no more pictures are read. It ends when the view turns to others.
    void pauseReading(bool isPaused);
    /// Selects the file and brings it into view, as soon as it is there. Of the files that the view
    /// doesn't show, none is selected.
    void selectFile(const QString &path);

signals:
    void requestToOpenFile(const QString &path);
    void zoomFileBrowserView(int notches); ///< of the wheel, turned with Ctrl
    /// Another number of thumbnails may stand in a row now.
    void gridAdjusted();
    void updateSelection();
    void fileWasRenamed(const QFileInfo &oldFile, const QFileInfo &newFile);
    void fileWillBeRemoved(const QFileInfo &file);
    void fileWasRemoved(const QFileInfo &file);
    void folderWasRenamed(const QFileInfo &oldFolder, const QFileInfo &newFolder);
    void folderWasRemoved(const QFileInfo &folder);

protected:
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void contextMenuEvent(QContextMenuEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    void selectionChanged(const QItemSelection &selected,
                          const QItemSelection &deselected) override;
    void updateGeometries() override;
    QModelIndex moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers) override;

private:
    void connectModel();
    void connectWatcher();

    int availableViewportWidth() const;
    int widthInMaximizedWindow() const;
    int cellWidth() const;
    void adjustGrid();
    void showNotice(bool isShown);
    void updateVisible();

    // Commands
    void openFile(const QModelIndex &index);
    void deleteSelection();
    void deleteFiles(const QModelIndex &index);
    void showInFileManager(const QModelIndex &index);

    // What the disk tells
    struct FileOnDisk
    {
        QFileInfo file;
        bool exists; // the other remembers only what there is
    };

    void applyFileList();
    void lookForForeignNames();
    void selectWantedFile();
    void compareLater(const QFileInfo &file);
    void compareWithDisk();
    void takeFromDisk(const FileOnDisk &found);
    void onFileRenamed(const QFileInfo &oldFile, const QFileInfo &newFile);
    void onFolderRenamed(const QFileInfo &oldFolder, const QFileInfo &newFolder);
    void onFolderRemoved(const QFileInfo &folder);
    void onVolumeQueryRemove(const QFileInfo &volume);
    QFileInfoList filesIn(const QString &folder) const;

    CFileDataModel *const m_files;
    ThumbnailsDelegate *const m_delegate;
    QLabel *const m_notice;
    CFileWatcherObserver m_watcher;
    QString m_folder;                                     // empty while a list of files is shown
    QSet<QString> m_changedFiles;                         // to be compared
    std::shared_ptr<const QSet<QString>> m_comparedFiles; // just now; null when none are
    QSet<QString> m_leaving;                              // on their way to the trash
    SingleshotTimer m_comparison{100};
    FileEventReactions m_reactions{AddNewFiles | RemoveMissingFiles | FollowRenamedFiles};
    std::optional<QStringList> m_fileList; // to be shown after the scan that runs
    QList<QPersistentModelIndex> m_visible;
    QString m_wantedFile; // to be selected, while files come in
    QString m_emptyText;
    double m_density = 5;
    int m_usualWidthBeside = 0;
    WheelNotches m_notches;
};

Q_DECLARE_OPERATORS_FOR_FLAGS(CThumbnailsView::FileEventReactions)
