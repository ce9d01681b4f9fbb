#pragma once

#include "thumbnailpixmap.h"

#include <QFileInfo>
#include <QObject>

#include <memory>

class CFileItem;
class CFilesCollectionList;

namespace DiskCache {
class CQImageDiskCache;
}

/// Gives the thumbnails of a view's pictures, loads the missing ones and keeps them in memory.
class CThumbnailsManager : public QObject
{
    Q_OBJECT

public:
    enum Permission { LowResLoading = 1, HiResLoading = 2 };
    Q_DECLARE_FLAGS(Permissions, Permission)

    /// By itself, a stop only drops what doesn't run yet.
    enum StopFlag { StopRunning = 1, WaitUntilStopped = 2 };
    Q_DECLARE_FLAGS(StopFlags, StopFlag)

    explicit CThumbnailsManager(const CFilesCollectionList &list);
    ~CThumbnailsManager() override;

    /// Null by default. Before the cache goes, stop all requests and wait.
    void setDiskCache(DiskCache::CQImageDiskCache *diskCache);
    DiskCache::CQImageDiskCache *diskCache() const;

    /// What there is to paint now. Asks for something better when there is.
    CFileBrowserThumbnailPixmap queryPixmap(const CFileItem &item);
    /// The same, but asks for nothing.
    CFileBrowserThumbnailPixmap getPixmapFromMemCache(const QString &key) const;

    /// What may be loaded. False when nothing changes.
    bool setProcessingPermissions(Permissions permissions, StopFlags flags = {});

    void clearAndStopRequests(const QStringList &keys, StopFlags flags);
    void clearAndStopAllRequests(bool eraseMemoryCache = false, bool waitUntilStopped = true);

    /// The item is no longer in the list.
    void forgetItem(const CFileItem &item, bool eraseFromDiskCache);
    /// The item's file changed. Its old thumbnail is shown until there is a new one.
    void invalidateItem(const CFileItem &item);

signals:
    void pixmapLoaded(qsizetype row);
    void processingPermissionsHasChanged();

private:
    struct Private;
    const std::unique_ptr<Private> d;
};

Q_DECLARE_OPERATORS_FOR_FLAGS(CThumbnailsManager::Permissions)
Q_DECLARE_OPERATORS_FOR_FLAGS(CThumbnailsManager::StopFlags)
