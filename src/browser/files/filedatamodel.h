#pragma once

#include "bridge/imageformats.h"
#include "browser/thumbnails/thumbnailsmanager.h"
#include "filescollectionlist.h"
#include "filesscanner.h"
#include "utils/singleshottimer.h"

#include <QAbstractListModel>

/// The pictures of a folder or a list, as rows for a view. It fills in the background.
class CFileDataModel : public QAbstractListModel
{
    Q_OBJECT

public:
    enum DataRole {
        SourcePathRole = Qt::UserRole + 1,
        BuddyOrSourcePathRole, ///< of the file that opens: the JPEG file of a raw picture
        StackedSourcePathRole, ///< its own path, when it belongs to a stack
        PreviewFilePathRole,
        FileFormatRole,
        FileTypeLabelRole,
        IsStackedRole,
        LastModifiedRole = IsStackedRole + 2,
        FileItemRole,       ///< a `CFileItemPtr`
        ThumbnailStateRole, ///< a `ThumbnailState`, as int
        DateRole = ThumbnailStateRole + 2,
        ShootDateTextRole,
        IsoRole,
        IsoTextRole,
        ExposureTimeRole,
        ExposureTimeTextRole,
        ApertureRole,
        ApertureTextRole,
        FileSizesRole, ///< a QList<qlonglong>, of all files of the stack
        ItemKeyRole,
        ThumbnailRequestRole, ///< written only: false stops the loading of a thumbnail
    };

    /// By default it shows what the program can open. If raw formats are accepted, raw pictures and
    /// their JPEG files form stacks.
    explicit CFileDataModel(
        QObject *parent = nullptr,
        const QList<Juv::FileFormat> &acceptedFormats = CeUtils::editableFileFormats());

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role = Qt::DisplayRole) const override;
    /// Editing the name renames the file, and with it the other one of its stack.
    bool setData(const QModelIndex &index, const QVariant &value, int role = Qt::EditRole) override;
    bool removeRows(int row, int count, const QModelIndex &parent = {}) override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;
    // Pictures can be dragged to other programs.
    QStringList mimeTypes() const override;
    QMimeData *mimeData(const QModelIndexList &indexes) const override;

    /// To show a folder, add a source to it.
    CFilesScanner &scanner() { return m_scanner; }
    CThumbnailsManager &thumbnailsManager() { return m_thumbnails; }

    /// Adds a file, or reads it again.
    void addEntry(const QFileInfo &file, FilesScannerOptions options = {});
    bool removeEntryBySourcePath(const QFileInfo &file, bool eraseFromDiskCache = true);
    /// Returns how many were removed.
    qsizetype removeEntriesBySourcePath(const QFileInfoList &files, bool eraseFromDiskCache = true);
    /// Stops scanning. False when there was nothing to clear.
    bool clear();

    enum class EntryUpdate {
        Followed,
        Unknown, ///< there is no entry for the old file
        Removed, ///< the new name isn't that of a picture, or that picture has an entry already
    };
    /// A file was renamed on disk.
    EntryUpdate updateEntryPath(const QFileInfo &oldFile, const QFileInfo &newFile);

    /// Whether there is an entry for the file, or may soon be.
    bool hasEntry(const QFileInfo &file) const;
    /// Whether the entry shows the file as it is now.
    bool isUpToDate(const QFileInfo &file) const;

    void clearAndStopThumbnailRequests(const QFileInfoList &files);

signals:
    void scanningWasStarted();
    void scanningWasFinished();
    void thumbnailProcessingPermissionsHasChanged();
    /// Also emitted when there is no entry for it: quick changes may have removed that.
    void fileWasRenamed(const QFileInfo &oldFile, const QFileInfo &newFile);
    void fileWillBeRemoved(const QFileInfo &file);
    void fileWasRemoved(const QFileInfo &file);
    /// A file can't be given the name that the user typed. The text is for the user.
    void renameRefused(const QString &text);

private:
    void takeReceivedFiles();
    void onBeginRemoveItems(qsizetype first, qsizetype last, bool eraseFromDiskCache);
    void onEndRemoveItems();
    void onItemAttributeChanged(qsizetype row, FileItemAttribute attribute);
    void emitRowChanged(qsizetype row, const QList<int> &roles = {});
    bool renameStack(const CFileItemPtr &item, const QString &typedName);

    CFilesCollectionList m_list;
    mutable CThumbnailsManager m_thumbnails; // painting requests thumbnails
    CFilesScanner m_scanner;
    SingleshotTimer m_pause{100}; // after each batch of new rows
    QFileInfoList m_removed;
};
