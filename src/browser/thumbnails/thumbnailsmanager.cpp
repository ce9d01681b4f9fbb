#include "thumbnailsmanager.h"

#include "browser/files/filescollectionlist.h"
#include "qimagediskcache.h"
#include "utils/log.h"
#include "utils/settings.h"

#include <algorithm>

using State = ThumbnailState;

namespace {

// The settings can only enlarge a cache.
qint64 cacheSize(const QString &key, qint64 smallest)
{
    return std::max(JUV_NAMESPACE::CSettings().value(key).toLongLong(), smallest);
}

bool isHiRes(State state)
{
    return state == State::HiResRequested || state == State::HiResLoaded ||
           state == State::Unsupported;
}

/// False when the file was changed or replaced, and its item isn't updated yet.
bool isSameState(const CFileItem &item, const QFileInfo &file)
{
    const auto matches = [&file](const CFileItem &item) {
        return item.attribute(faFileSize) == file.size() &&
               item.attribute(faLastModified) == file.lastModified();
    };
    const CFileItemPtr buddy = item.buddy();
    return matches(item) || (buddy && matches(*buddy));
}

} // namespace

CThumbnailsManager::CThumbnailsManager(const CFilesCollectionList &list)
    : m_list(list),
      m_lowRes(cacheSize("ExifImagesCacheSize", 64 << 20)),
      m_hiRes(cacheSize("HiResImagesCacheSize", 192 << 20))
{
    connect(&m_renderingPause, &QTimer::timeout, this,
            &CThumbnailsManager::processingPermissionsHasChanged);
    connect(&m_loader, &ThumbnailLoader::exifImageLoaded, this,
            &CThumbnailsManager::onExifImageLoaded);
    connect(&m_loader, &ThumbnailLoader::hiResImageLoaded, this,
            &CThumbnailsManager::onHiResImageLoaded);
    connect(&m_loader, &ThumbnailLoader::imageLoadFatalError, this,
            &CThumbnailsManager::onImageLoadFatalError);
    connect(&m_loader, &ThumbnailLoader::loadingCancelled, this,
            [this](const QFileInfo &, const QString &key) { onLoadingCancelled(key); });
}

void CThumbnailsManager::setDiskCache(DiskCache::CQImageDiskCache *diskCache)
{
    clearAndStopAllRequests();
    m_loader.setDiskCache(diskCache);
}

CFileBrowserThumbnailPixmap CThumbnailsManager::getPixmapFromMemCache(const QString &key) const
{
    for (const auto *const cache : {&m_hiRes, &m_lowRes}) {
        if (const CFileBrowserThumbnailPixmap *const thumbnail = cache->find(key))
            return *thumbnail;
    }
    return {};
}

void CThumbnailsManager::setInSight(const QSet<QString> &keys)
{
    m_lowRes.setKept(keys);
    m_hiRes.setKept(keys);
}

void CThumbnailsManager::store(const QString &key, const CFileBrowserThumbnailPixmap &thumbnail)
{
    const bool toHiRes = isHiRes(thumbnail.state);
    (toHiRes ? m_lowRes : m_hiRes).take(key);
    (toHiRes ? m_hiRes : m_lowRes).insert(key, thumbnail);
}

CFileBrowserThumbnailPixmap CThumbnailsManager::queryPixmap(const CFileItem &item)
{
    CFileBrowserThumbnailPixmap thumbnail = getPixmapFromMemCache(item.key());
    const bool isMissing =
        thumbnail.state == State::NotLoaded || thumbnail.state == State::OutOfDate;
    if (isMissing && m_permissions.testFlag(LowResLoading)) {
        if (!m_renderingPause.isActive())
            stopLoading(Level::RenderedLevel);
        m_renderingPause.start();
        thumbnail.state = State::LowResRequested;
        store(item.key(), thumbnail);
        request(item, Level::PreviewLevel);
    } else if (thumbnail.state == State::LowResLoaded && m_permissions.testFlag(HiResLoading) &&
               !m_renderingPause.isActive()) {
        thumbnail.state = State::HiResRequested;
        store(item.key(), thumbnail);
        request(item, Level::RenderedLevel);
    }
    return thumbnail;
}

void CThumbnailsManager::request(const CFileItem &item, Level level)
{
    m_loader.load({.key = item.key(), .files = item.previewCandidates()}, level);
}

void CThumbnailsManager::onExifImageLoaded(const CImageLoaderResult &result)
{
    const State state = getPixmapFromMemCache(result.key).state;
    // The error may have come late, from a request before this one.
    if (state == State::LowResRequested || state == State::NotLoaded || state == State::Unsupported)
        takeResult(result, State::LowResLoaded);
}

void CThumbnailsManager::onHiResImageLoaded(const CImageLoaderResult &result)
{
    if (getPixmapFromMemCache(result.key).state != State::OutOfDate)
        takeResult(result, State::HiResLoaded);
}

void CThumbnailsManager::takeResult(const CImageLoaderResult &result, State state)
{
    const CFileItemPtr item = m_list.itemByKey(result.key);
    if (!item)
        return;
    item->setAttribute(faPreviewFile, QVariant::fromValue(result.fileInfo));
    CFileBrowserThumbnailPixmap thumbnail = getPixmapFromMemCache(result.key);
    thumbnail.state = state;
    if (!result.image.isNull())
        thumbnail.pixmap = QPixmap::fromImage(result.image);
    store(result.key, thumbnail);
    announce(result.key);

    if (!isSameState(*item, result.fileInfo))
        emit fileIsOutOfDate(item->fileInfo());
}

void CThumbnailsManager::onImageLoadFatalError(const QFileInfo &file, const QString &error,
                                               const QString &key)
{
    JUV_NAMESPACE::writeLog(
        'D', "CThumbnailsManager::onImageLoadFatalError",
        QStringLiteral("Unable to load of %1: %2").arg(file.absoluteFilePath(), error));
    CFileBrowserThumbnailPixmap thumbnail = getPixmapFromMemCache(key);
    if (thumbnail.state != State::LowResRequested && thumbnail.state != State::HiResRequested)
        return;
    if (!QFileInfo::exists(file.filePath())) {
        revert(key); // without `announce`, or the view would request it again in vain
        return;
    }
    if (diskCache())
        diskCache()->remove(file);
    thumbnail.state = State::Unsupported;
    store(key, thumbnail);
    announce(key);
    const CFileItemPtr item = m_list.itemByKey(key);
    if (item && !isSameState(*item, QFileInfo(file.filePath()))) // it changed while it was read
        emit fileIsOutOfDate(item->fileInfo());
}

void CThumbnailsManager::onLoadingCancelled(const QString &key)
{
    revert(key);
    announce(key);
}

void CThumbnailsManager::revert(const QString &key)
{
    CFileBrowserThumbnailPixmap thumbnail = getPixmapFromMemCache(key);
    if (thumbnail.state == State::LowResRequested)
        thumbnail.state = State::NotLoaded;
    else if (thumbnail.state == State::HiResRequested)
        thumbnail.state = State::LowResLoaded;
    else
        return;
    store(key, thumbnail);
}

void CThumbnailsManager::announce(const QString &key)
{
    if (const CFileItemPtr item = m_list.itemByKey(key))
        emit pixmapLoaded(m_list.indexOf(item));
}

bool CThumbnailsManager::setProcessingPermissions(Permissions permissions)
{
    if (permissions == m_permissions)
        return false;
    m_renderingPause.stop();
    m_permissions = permissions;
    if (!permissions.testFlag(LowResLoading))
        stopLoading(Level::PreviewLevel);
    if (!permissions.testFlag(HiResLoading))
        stopLoading(Level::RenderedLevel);
    emit processingPermissionsHasChanged();
    return true;
}

void CThumbnailsManager::stopLoading(Level level, const ThumbnailLoader::KeyPredicate &selects)
{
    m_loader.cancelRunning(level, selects);
    for (const QString &key : m_loader.dropWaiting(level, selects))
        revert(key);
}

void CThumbnailsManager::clearAndStopRequests(const QStringList &keys)
{
    const auto selects = [&keys](const QString &key) { return keys.contains(key); };
    stopLoading(Level::PreviewLevel, selects);
    stopLoading(Level::RenderedLevel, selects);
}

void CThumbnailsManager::clearAndStopAllRequests(bool eraseMemoryCache, bool waitUntilStopped)
{
    stopLoading(Level::PreviewLevel);
    stopLoading(Level::RenderedLevel);
    if (waitUntilStopped)
        m_loader.stop();
    else
        m_loader.startAfresh();
    if (eraseMemoryCache) {
        m_lowRes.clear();
        m_hiRes.clear();
    }
}

void CThumbnailsManager::forgetItem(const CFileItem &item, bool eraseFromDiskCache)
{
    clearAndStopRequests({item.key()});
    m_lowRes.take(item.key());
    m_hiRes.take(item.key());
    const QVariant previewFile = item.attribute(faPreviewFile);
    if (eraseFromDiskCache && diskCache() && previewFile.isValid())
        diskCache()->remove(previewFile.value<QFileInfo>());
}

void CThumbnailsManager::invalidateItem(const CFileItem &item)
{
    const QStringList keys = item.stackKeys();
    clearAndStopRequests(keys);
    for (const PreviewFile &file : item.previewCandidates()) {
        if (diskCache())
            diskCache()->remove(QFileInfo(file.path));
    }
    for (const QString &key : keys) {
        CFileBrowserThumbnailPixmap thumbnail = getPixmapFromMemCache(key);
        if (thumbnail.state == State::NotLoaded)
            continue;
        thumbnail.state = State::OutOfDate;
        store(key, thumbnail);
    }
}
