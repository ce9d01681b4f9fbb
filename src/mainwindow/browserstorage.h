#pragma once

#include <memory>

class CRecentFilesSortModel;
class CRecentItems;
class CThumbnailsView;

namespace DiskCache {
class CQImageDiskCache;
}

// Thumbnails and recent files are kept from one run of the program to the next.

/// Place and size come from the settings. Null, which is logged, when no cache can be used.
std::unique_ptr<DiskCache::CQImageDiskCache> openThumbnailCache();

/// Shows the recent files in their order. Those that were deleted are removed from the list.
void syncRecentFilesView(CThumbnailsView &view, CRecentFilesSortModel &order,
                         CRecentItems &recentFiles);
