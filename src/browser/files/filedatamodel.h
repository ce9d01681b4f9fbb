#pragma once

#include "filesscanner.h"

#include <QAbstractListModel>
#include <QDir>

#include <memory>

class CFilesCollectionList;
class CThumbnailsManager;

/// The pictures of a folder or a list, as rows for a view. It fills in the background.
class CFileDataModel : public QAbstractListModel
{
    Q_OBJECT

public:
    enum DataRole {
        SourcePathRole = Qt::UserRole + 1,
        BuddyOrSourcePathRole, ///< of the file to open: of a stack, the stacked one
        StackedSourcePathRole, ///< its own path, when it belongs to a stack
        PreviewFilePathRole,
        FileFormatRole,
        FileTypeLabelRole,
        IsStackedRole,
        ImageSizeRole,
        LastModifiedRole,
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
        FileSizesRole, ///< QList<qlonglong>
        ItemKeyRole,
        ThumbnailRequestRole, ///< written only: false cancels the loading of a thumbnail
    };

    explicit CFileDataModel(QObject *parent = nullptr);
    ~CFileDataModel() override;

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role = Qt::DisplayRole) const override;
    bool setData(const QModelIndex &index, const QVariant &value, int role) override;
    bool removeRows(int row, int count, const QModelIndex &parent = {}) override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;

    /// Show a folder by adding a source to it.
    CFilesScanner &scanner() const;
    CThumbnailsManager &thumbnailsManager() const;

    void addEntry(const QFileInfo &file, FilesScannerOptions options = {});
    bool removeEntryBySourcePath(const QFileInfo &file, bool eraseFromDiskCache = true);
    /// Gives how many were removed.
    qsizetype removeEntriesBySourcePath(const QFileInfoList &files, bool eraseFromDiskCache = true);
    /// False when there was nothing to clear.
    bool clear();

    enum class EntryUpdate {
        Followed,
        Unknown, ///< there is no entry for the old file
        Removed, ///< the new name isn't that of a picture
    };
    /// A file got another name on disk.
    EntryUpdate updateEntryPath(const QFileInfo &oldFile, const QFileInfo &newFile);

    /// Whether there is an entry for the file, or will be.
    bool hasEntry(const QFileInfo &file) const;
    bool hasEntriesInFolder(const QDir &folder) const;

    void clearAndStopAllThumbnailRequests(bool waitUntilStopped = false);
    void clearAndStopThumbnailRequests(const QFileInfoList &files, bool waitUntilStopped = false);

signals:
    void scanningWasStarted();
    void scanningWasFinished();
    void thumbnailProcessingPermissionsHasChanged();
    void fileWasRenamed(const QFileInfo &oldFile, const QFileInfo &newFile);
    void fileWillBeRemoved(const QFileInfo &file);
    void fileWasRemoved(const QFileInfo &file);
    /// The name that the user typed can't be given. The text is for the user.
    void renameRefused(const QString &text);

private:
    struct Private;
    const std::unique_ptr<Private> d;
};
