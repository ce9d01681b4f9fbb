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
    /// Null for none. Set it to null again before the cache is destroyed.
    void setDiskCache(DiskCache::CQImageDiskCache *diskCache);
    /// What an empty view shows.
    void setEmptyText(const QString &text);
    /// The text below the thumbnails when some pictures are missing because of their names.
    void setForeignNamesText(const QString &text);

    /// What the view does when the disk changes.
    enum FileEventReaction {
        AddNewFiles = 1,
        RemoveMissingFiles = 4,
        FollowRenamedFiles = 8,
    };
    Q_DECLARE_FLAGS(FileEventReactions, FileEventReaction)
    /// All by default.
    void setFileEventReactions(FileEventReactions reactions) { m_reactions = reactions; }

    // The size of the thumbnails follows from their number in a row, 2 to 10.
    void setVignetteSize(int columns);
    int vignetteSize() const;
    /// How many thumbnails of this size would fit in a row of a maximized window. It doesn't depend
    /// on the present width.
    double density() const { return m_density; }
    void setDensity(double columns);
    /// The width that the widgets beside the view usually take. The thumbnails keep their size when
    /// the user makes these wider or narrower.
    void setUsualWidthBeside(int width) { m_usualWidthBeside = width; }

public slots:
    /// An empty path shows nothing.
    void showFolder(const QString &folder);
    /// Shows exactly these files, and keeps the entries it already has. Waits for a running scan to
    /// end; only the newest list counts.
    void syncFiles(const QStringList &files);
    void clear();
    /// Compares what it shows with the disk, in the background. Not all changes are reported.
    void refresh() { m_watcher.checkFolders(); }
    /// During a pause no more pictures are read. It ends when the view shows another folder.
    void pauseReading(bool isPaused);
    /// Selects the file and scrolls to it, as soon as it is there. Selects nothing when the view
    /// doesn't show the file.
    void selectFile(const QString &path);

signals:
    void requestToOpenFile(const QString &path);
    void zoomFileBrowserView(int notches); ///< of the wheel, turned with Ctrl
    /// The number of thumbnails in a row may have changed.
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

    // Changes on disk
    struct FileOnDisk
    {
        QFileInfo file;
        bool exists; // `file` only caches this when it exists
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
    std::shared_ptr<const QSet<QString>> m_comparedFiles; // being compared; null when none are
    QSet<QString> m_leaving;                              // on their way to the trash
    SingleshotTimer m_comparison{100};
    FileEventReactions m_reactions{AddNewFiles | RemoveMissingFiles | FollowRenamedFiles};
    std::optional<QStringList> m_fileList; // to be shown after the scan that runs
    QList<QPersistentModelIndex> m_visible;
    QString m_wantedFile; // to be selected as soon as it is there
    QString m_emptyText;
    double m_density = 5;
    int m_usualWidthBeside = 0;
    WheelNotches m_notches;
};

Q_DECLARE_OPERATORS_FOR_FLAGS(CThumbnailsView::FileEventReactions)
