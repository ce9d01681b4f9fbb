#pragma once

#include <QByteArray>
#include <QHash>
#include <QList>
#include <QMap>
#include <QString>

class QDataStream;

namespace DiskCache {

/// One stored image.
struct IndexEntry
{
    qint64 offset = 0; ///< of its slot in the database file
    qint64 byteSize = 0;
    qint64 fileTime = 0;  ///< when the picture file was modified, in milliseconds since the epoch
    qint64 cacheTime = 0; ///< when the entry was made; no two have the same
    QByteArray userData;  ///< a `QVariant`, as a stream
    quint32 crc = 0;      ///< of the stored bytes
};

/// Which images the disk cache holds, and where. Opens no files.
///
/// The database is a run of equal slots. When all are taken, the oldest image is replaced.
class IndexData
{
public:
    /// An empty cache for so many images.
    explicit IndexData(int maxItemCount);

    /// The largest width and height of a stored image.
    int boundSize() const { return m_boundSize; }
    qint64 slotSize() const { return m_slotSize; }

    const IndexEntry *find(const QString &key) const;
    IndexEntry *find(const QString &key);
    /// A new entry that has a slot and a time. The key must not be in use.
    IndexEntry &insert(const QString &key);
    bool remove(const QString &key);
    /// Replaces what the new key held. False when there is nothing to rename.
    bool rename(const QString &oldKey, const QString &newKey);

    /// Returns false, and leaves the index as it is, when the stream holds no valid one.
    bool readFrom(QDataStream &stream);
    void writeTo(QDataStream &stream) const;

private:
    qint64 databaseSize() const { return m_maxItemCount * m_slotSize; }
    qint64 takeSlot();
    bool isSound() const;
    bool deriveAges();

    int m_maxItemCount;
    int m_boundSize = 700;
    qint64 m_slotSize = 192 << 10; // fits a JPEG of that size and quality 80
    qint64 m_endOffset = 0;        // slots from here on were never used
    QHash<QString, IndexEntry> m_entries;
    QMap<qint64, QString> m_ages; // keys by cacheTime
    QList<qint64> m_freeOffsets;
};

} // namespace DiskCache
