#pragma once

#include <QPixmap>

/// How far the loading of a thumbnail has come. Each level is requested after the one before.
enum class ThumbnailState {
    NotLoaded = 1,
    LowResRequested, ///< the small preview inside the file
    HiResRequested,  ///< the rendered picture; the preview is shown meanwhile
    LowResLoaded,
    HiResLoaded, ///< or too large for the memory, and then only the preview or nothing
    Unsupported, ///< there is a file, but it can't be read
    OutOfDate,   ///< the file changed; the old thumbnail is shown meanwhile
};

struct CFileBrowserThumbnailPixmap
{
    QPixmap pixmap; ///< may be null in every state
    ThumbnailState state = ThumbnailState::NotLoaded;
};
