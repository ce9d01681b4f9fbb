#include "diskcacheindex.h"

#include <QDataStream>
#include <QDateTime>
#include <QSet>

#include <algorithm>
#include <utility>

namespace DiskCache {

namespace {

constexpr char kFormat[] = "JPG";
constexpr int kSmallestBound = 32;
constexpr int kLargestBound = 4096;
constexpr qint64 kLargestSlot = 64 << 20;
constexpr qint64 kLatestTime = 1ll << 60;

} // namespace

static QDataStream &operator<<(QDataStream &stream, const IndexEntry &entry)
{
    return stream << entry.offset << entry.byteSize << entry.fileTime << entry.cacheTime
                  << entry.userData << qint32(entry.crc);
}

static QDataStream &operator>>(QDataStream &stream, IndexEntry &entry)
{
    qint32 crc = 0;
    stream >> entry.offset >> entry.byteSize >> entry.fileTime >> entry.cacheTime >>
        entry.userData >> crc;
    entry.crc = quint32(crc);
    return stream;
}

IndexData::IndexData(int maxItemCount) : m_maxItemCount(std::max(1, maxItemCount)) {}

const IndexEntry *IndexData::find(const QString &key) const
{
    const auto entry = m_entries.constFind(key);
    return entry == m_entries.cend() ? nullptr : &*entry;
}

IndexEntry *IndexData::find(const QString &key)
{
    const auto entry = m_entries.find(key);
    return entry == m_entries.end() ? nullptr : &*entry;
}

IndexEntry &IndexData::insert(const QString &key)
{
    IndexEntry entry;
    entry.offset = takeSlot();
    entry.cacheTime =
        std::max(QDateTime::currentMSecsSinceEpoch(), m_ages.isEmpty() ? 0 : m_ages.lastKey() + 1);
    m_ages.insert(entry.cacheTime, key);
    return *m_entries.insert(key, entry);
}

qint64 IndexData::takeSlot()
{
    if (m_freeOffsets.isEmpty() && m_endOffset + m_slotSize > databaseSize())
        remove(QString(m_ages.first()));
    if (!m_freeOffsets.isEmpty())
        return m_freeOffsets.takeFirst();
    return std::exchange(m_endOffset, m_endOffset + m_slotSize);
}

bool IndexData::remove(const QString &key)
{
    const auto entry = m_entries.constFind(key);
    if (entry == m_entries.cend())
        return false;
    m_freeOffsets.append(entry->offset);
    m_ages.remove(entry->cacheTime);
    m_entries.erase(entry);
    if (m_entries.isEmpty()) {
        m_freeOffsets.clear();
        m_endOffset = 0;
    }
    return true;
}

bool IndexData::rename(const QString &oldKey, const QString &newKey)
{
    if (newKey.isEmpty() || newKey == oldKey || !find(oldKey))
        return false;
    remove(newKey);
    const IndexEntry entry = m_entries.take(oldKey);
    m_ages.insert(entry.cacheTime, newKey);
    m_entries.insert(newKey, entry);
    return true;
}

void IndexData::writeTo(QDataStream &stream) const
{
    stream << QByteArray(kFormat) << m_endOffset << qint32(m_maxItemCount) << qint32(m_boundSize)
           << m_entries << m_ages << m_freeOffsets << m_slotSize;
}

bool IndexData::readFrom(QDataStream &stream)
{
    IndexData read(1);
    QByteArray format;
    qint32 maxItemCount = 0;
    qint32 boundSize = 0;
    stream >> format >> read.m_endOffset >> maxItemCount >> boundSize >> read.m_entries >>
        read.m_ages >> read.m_freeOffsets >> read.m_slotSize;
    read.m_maxItemCount = std::max(1, maxItemCount);
    read.m_boundSize = std::max(kSmallestBound, boundSize);
    if (read.m_slotSize <= 0)
        read.m_slotSize = qint64(read.m_boundSize) * read.m_boundSize * 3 + 100;
    if (stream.status() != QDataStream::Ok || format != kFormat || !read.isSound() ||
        !read.deriveAges())
        return false;
    *this = std::move(read);
    return true;
}

/// The file may be damaged, or made to do harm: its numbers decide where we read and write.
bool IndexData::isSound() const
{
    if (m_boundSize > kLargestBound || m_slotSize > kLargestSlot || m_endOffset < 0 ||
        m_endOffset > databaseSize() || m_endOffset % m_slotSize != 0)
        return false;
    QSet<qint64> taken;
    const auto takes = [&](qint64 offset) {
        const bool isFree = offset >= 0 && offset < m_endOffset && offset % m_slotSize == 0 &&
                            !taken.contains(offset);
        taken.insert(offset);
        return isFree;
    };
    return std::all_of(m_entries.cbegin(), m_entries.cend(),
                       [&](const IndexEntry &entry) {
                           return takes(entry.offset) && entry.byteSize > 0 &&
                                  entry.byteSize <= m_slotSize && entry.cacheTime < kLatestTime;
                       }) &&
           std::all_of(m_freeOffsets.cbegin(), m_freeOffsets.cend(), takes) &&
           taken.size() * m_slotSize == m_endOffset;
}

/// Built from the entries, so that each of them can be replaced some day.
bool IndexData::deriveAges()
{
    m_ages.clear();
    for (auto entry = m_entries.cbegin(); entry != m_entries.cend(); ++entry)
        m_ages.insert(entry->cacheTime, entry.key());
    return m_ages.size() == m_entries.size();
}

} // namespace DiskCache
