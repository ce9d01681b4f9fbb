#pragma once

#include "thumbnailpixmap.h"

#include <QString>
#include <QStringList>

/// Thumbnails in memory, by the keys of their items. The oldest leave when room is needed.
class CFileBrowserThumbnailPixmapCache
{
public:
    explicit CFileBrowserThumbnailPixmapCache(qint64 bytes);

    /// Null when there is none.
    const CFileBrowserThumbnailPixmap *find(const QString &key) const;
    void insert(const QString &key, const CFileBrowserThumbnailPixmap &thumbnail);
    /// Removes it, and answers it.
    CFileBrowserThumbnailPixmap take(const QString &key);
    void clear();

    /// The keys of all thumbnails in that state.
    QStringList keysInState(ThumbnailState state) const;
};
