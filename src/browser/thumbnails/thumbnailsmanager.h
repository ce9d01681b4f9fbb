#pragma once

#include "thumbnailloader.h"
#include "thumbnailpixmapcache.h"
#include "utils/singleshottimer.h"

#include <QObject>

class CFilesCollectionList;

/// Provides the thumbnails of a view's pictures: loads missing ones, and keeps them.
///
/// Each picture comes in two steps: first the small preview in its file, then a rendered thumbnail.
/// While previews are requested, as during scrolling, nothing is rendered.
class CThumbnailsManager : public QObject
{
    Q_OBJECT

public:
    enum Permission { LowResLoading = 1, HiResLoading = 2 };
    Q_DECLARE_FLAGS(Permissions, Permission)

    explicit CThumbnailsManager(const CFilesCollectionList &list);

    /// Null by default. Waits for the tasks that use the old one, which may be deleted then.
    void setDiskCache(DiskCache::CQImageDiskCache *diskCache);
    DiskCache::CQImageDiskCache *diskCache() const { return m_loader.diskCache(); }

    /// The best thumbnail there is now. Starts loading a better one if needed.
    CFileBrowserThumbnailPixmap queryPixmap(const CFileItem &item);
    /// The same, but loads nothing.
    CFileBrowserThumbnailPixmap getPixmapFromMemCache(const QString &key) const;
    /// The thumbnails with these keys are in sight. They stay in memory together, or loading them
    /// would never end.
    void setInSight(const QSet<QString> &keys);

    /// Sets what may be loaded, and stops what no longer may. False when nothing changes.
    bool setProcessingPermissions(Permissions permissions);

    void clearAndStopRequests(const QStringList &keys);
    void clearAndStopAllRequests(bool eraseMemoryCache = false, bool waitUntilStopped = true);

    /// The item is removed from the list.
    void forgetItem(const CFileItem &item, bool eraseFromDiskCache);
    /// The item's file changed. Its old thumbnail is shown until there is a new one.
    void invalidateItem(const CFileItem &item);

signals:
    void pixmapLoaded(qsizetype row);
    /// The file has changed since its item was read.
    void fileIsOutOfDate(const QFileInfo &file);
    /// The view should repaint, to request what may be loaded now.
    void processingPermissionsHasChanged();

private:
    using Level = ThumbnailLoader::Level;

    void onExifImageLoaded(const CImageLoaderResult &result);
    void onHiResImageLoaded(const CImageLoaderResult &result);
    void onImageLoadFatalError(const QFileInfo &file, const QString &error, const QString &key);
    void onLoadingCancelled(const QString &key);

    void takeResult(const CImageLoaderResult &result, ThumbnailState state);

    void request(const CFileItem &item, Level level);
    void stopLoading(Level level, const ThumbnailLoader::KeyPredicate &selects = {});
    /// A request was dropped: the next one starts over.
    void revert(const QString &key);
    void store(const QString &key, const CFileBrowserThumbnailPixmap &thumbnail);
    void announce(const QString &key);

    const CFilesCollectionList &m_list;
    Permissions m_permissions = {LowResLoading | HiResLoading};
    SingleshotTimer m_renderingPause{200};
    // A thumbnail is in one of them, by its state.
    CFileBrowserThumbnailPixmapCache m_lowRes;
    CFileBrowserThumbnailPixmapCache m_hiRes;
    ThumbnailLoader m_loader;
};

Q_DECLARE_OPERATORS_FOR_FLAGS(CThumbnailsManager::Permissions)
