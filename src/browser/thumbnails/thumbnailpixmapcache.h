#pragma once

#include "thumbnailpixmap.h"

#include <QHash>
#include <QSet>
#include <QString>

#include <map>

/// Thumbnails in memory, by the keys of their items. The oldest are removed when room is needed.
class CFileBrowserThumbnailPixmapCache
{
public:
    explicit CFileBrowserThumbnailPixmapCache(qint64 bytes);

    /// Null when there is none.
    const CFileBrowserThumbnailPixmap *find(const QString &key) const;
    /// Replaces the thumbnail of that key, which keeps its age. Of one too large for the whole
    /// cache, only the state is kept.
    void insert(const QString &key, const CFileBrowserThumbnailPixmap &thumbnail);
    /// Removes and returns it.
    CFileBrowserThumbnailPixmap take(const QString &key);
    void clear();
    /// These are never removed, even when they need more room than there is.
    void setKept(const QSet<QString> &keys);

    /// How many thousand pixels fit into so many bytes.
    static double costFromBytesCount(qint64 bytes);

private:
    using Ages = std::multimap<qint64, QString>;

    struct Entry
    {
        CFileBrowserThumbnailPixmap thumbnail;
        double cost = 0;      // thousands of pixels
        Ages::iterator age{}; // only of those that cost something
    };

    void makeRoom(double cost);

    const double m_maximumCost;
    double m_usedCost = 0;
    QHash<QString, Entry> m_entries;
    Ages m_ages; // keys by the time in milliseconds, oldest first
    QSet<QString> m_kept;
};
