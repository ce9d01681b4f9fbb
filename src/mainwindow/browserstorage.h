#pragma once

#include <memory>

class CRecentFilesSortModel;
class CRecentItems;
class CThumbnailsView;

namespace DiskCache {
class CQImageDiskCache;
}

// What the browser remembers from one run of the program to the next.

/// Where the settings say, and as large. Null, which is told in the log, when no cache can be used.
std::unique_ptr<DiskCache::CQImageDiskCache> openThumbnailCache();

/// Shows the recent files in their order. Those that were deleted leave the list.
void syncRecentFilesView(CThumbnailsView &view, CRecentFilesSortModel &order,
                         CRecentItems &recentFiles);
