#include "browserstorage.h"

#include "browser/files/filedatamodelproxy.h"
#include "browser/thumbnails/qimagediskcache.h"
#include "browser/views/recentitems.h"
#include "browser/views/thumbnailsview.h"
#include "platform/silentshares.h"
#include "utils/log.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QDir>
#include <QFileInfo>

#include <algorithm>

using namespace JUV_NAMESPACE;

std::unique_ptr<DiskCache::CQImageDiskCache> openThumbnailCache()
{
    const CSettings settings;
    const int count = std::max(2, settings.value("diskCacheMaxItemsCount", 3000).toInt());
    const QDir folder(
        settings.value("diskCacheLocation", CStorageLocation::diskCacheLocation()).toString());
    auto cache = std::make_unique<DiskCache::CQImageDiskCache>();
    if (folder.isReadable() && cache->openOrCreateDiskCache(folder, count))
        return cache;
    writeLog('W', "openThumbnailCache", "disk cache is unavailable");
    return nullptr;
}

void syncRecentFilesView(CThumbnailsView &view, CRecentFilesSortModel &order,
                         CRecentItems &recentFiles)
{
    QStringList present = recentFiles.items();
    present.removeIf(
        [](const QString &path) { return !mayTouch(path) || !QFileInfo(path).isReadable(); });
    if (present.size() < recentFiles.items().size())
        recentFiles.removeMissingItems();
    view.syncFiles(present);
    order.setRecentFiles(present);
}
