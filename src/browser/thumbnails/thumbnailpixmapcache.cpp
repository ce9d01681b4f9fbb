#include "thumbnailpixmapcache.h"

#include <QDateTime>
#include <QGuiApplication>
#include <QScreen>

#include <cmath>
#include <utility>

namespace {

int bytesPerPixel()
{
    const QScreen *const screen = QGuiApplication::primaryScreen();
    const int bytes = screen ? screen->depth() / 8 : 0;
    return bytes > 0 ? bytes : 4;
}

double costOf(const QPixmap &pixmap)
{
    return std::round(double(pixmap.width()) * pixmap.height() / 1000);
}

} // namespace

CFileBrowserThumbnailPixmapCache::CFileBrowserThumbnailPixmapCache(qint64 bytes)
    : m_maximumCost(costFromBytesCount(bytes))
{
}

double CFileBrowserThumbnailPixmapCache::costFromBytesCount(qint64 bytes)
{
    return double(bytes) / bytesPerPixel() / 1000;
}

const CFileBrowserThumbnailPixmap *CFileBrowserThumbnailPixmapCache::find(const QString &key) const
{
    const auto entry = m_entries.constFind(key);
    return entry == m_entries.cend() ? nullptr : &entry->thumbnail;
}

void CFileBrowserThumbnailPixmapCache::insert(const QString &key,
                                              const CFileBrowserThumbnailPixmap &thumbnail)
{
    if (key.isEmpty())
        return;
    Entry fresh{.thumbnail = thumbnail, .cost = costOf(thumbnail.pixmap)};
    if (fresh.cost > m_maximumCost) {
        fresh.thumbnail.pixmap = {};
        fresh.cost = 0;
    }
    const auto old = m_entries.constFind(key);
    const bool hasAge = old != m_entries.cend() && old->cost > 0;
    const qint64 time = hasAge ? old->age->first : QDateTime::currentMSecsSinceEpoch();
    take(key); // before room is made, as it may be the oldest
    if (fresh.cost > 0) {
        makeRoom(fresh.cost);
        m_usedCost += fresh.cost;
        // Within the same millisecond, the newest is removed first.
        fresh.age = m_ages.emplace_hint(m_ages.lower_bound(time), time, key);
    }
    m_entries.insert(key, fresh);
}

void CFileBrowserThumbnailPixmapCache::makeRoom(double cost)
{
    for (auto age = m_ages.begin(); age != m_ages.end() && m_usedCost + cost > m_maximumCost;) {
        const QString key = (age++)->second;
        if (!m_kept.contains(key))
            take(key);
    }
}

void CFileBrowserThumbnailPixmapCache::setKept(const QSet<QString> &keys)
{
    m_kept = keys;
    makeRoom(0);
}

CFileBrowserThumbnailPixmap CFileBrowserThumbnailPixmapCache::take(const QString &key)
{
    const Entry entry = m_entries.take(key);
    if (entry.cost > 0) {
        m_usedCost -= entry.cost;
        m_ages.erase(entry.age);
    }
    return entry.thumbnail;
}

void CFileBrowserThumbnailPixmapCache::clear()
{
    m_entries.clear();
    m_ages.clear();
    m_usedCost = 0;
}
