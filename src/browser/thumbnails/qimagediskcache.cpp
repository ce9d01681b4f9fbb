#include "qimagediskcache.h"

#include "diskcacheindex.h"
#include "utils/filehelpers.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QDataStream>
#include <QDebug>
#include <QDir>
#include <QReadWriteLock>
#include <QSaveFile>

#include <unistd.h>
#include <zlib.h>

using JUV_NAMESPACE::normalizedFilePath;

namespace DiskCache {

namespace {

constexpr int kQuality = 80;
constexpr int kSavedTogether = 100; // images that may be lost when the program is killed
constexpr auto kStreamVersion = QDataStream::Qt_6_0;
constexpr auto kPermissions = QFileDevice::ReadOwner | QFileDevice::WriteOwner;

QString filePath(const QDir &folder, const char *suffix)
{
    const QString name = QCoreApplication::applicationName();
    return name.isEmpty() ? QString()
                          : folder.absoluteFilePath(QString::number(qHash(name, 0)) + suffix);
}

bool openForWriting(QFile &file)
{
    if (file.exists() && !file.setPermissions(kPermissions))
        return false;
    return file.open(QIODevice::ReadWrite | QIODevice::Unbuffered) &&
           file.setPermissions(kPermissions);
}

/// No larger than the bound, and without transparency.
QImage prepared(const QImage &image, int bound)
{
    const bool isTooLarge = image.width() > bound || image.height() > bound;
    return (isTooLarge ? image.scaled(bound, bound, Qt::KeepAspectRatio, Qt::SmoothTransformation)
                       : image)
        .convertToFormat(QImage::Format_RGB888);
}

QByteArray encoded(const QImage &image)
{
    QByteArray bytes;
    QBuffer buffer(&bytes);
    return buffer.open(QIODevice::WriteOnly) && image.save(&buffer, "JPG", kQuality) ? bytes
                                                                                     : QByteArray();
}

quint32 crcOf(const QByteArray &bytes)
{
    return quint32(crc32(0, reinterpret_cast<const Bytef *>(bytes.constData()), bytes.size()));
}

QByteArray toBytes(const QVariant &value)
{
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    stream.setVersion(kStreamVersion);
    stream << value;
    return bytes;
}

QVariant fromBytes(const QByteArray &bytes)
{
    QVariant value;
    QDataStream stream(bytes);
    stream.setVersion(kStreamVersion);
    stream >> value;
    return value;
}

} // namespace

struct CQImageDiskCache::Private
{
    Private(const QDir &folder, int maxItemCount)
        : indexPath(filePath(folder, ".idx")),
          database(filePath(folder, ".idb")),
          index(maxItemCount)
    {
    }

    bool readIndex();
    void writeIndex();
    QByteArray read(const IndexEntry &entry) const;
    bool write(qint64 offset, const QByteArray &bytes);

    const QString indexPath;
    bool isWritable = false;
    mutable QReadWriteLock lock; // guards what follows
    QFile database;
    IndexData index;
    int unsavedImages = 0; // since the index was written
};

bool CQImageDiskCache::Private::readIndex()
{
    QFile file(indexPath);
    if (database.size() == 0 || !file.open(QIODevice::ReadOnly))
        return false;
    QDataStream stream(&file);
    stream.setVersion(kStreamVersion);
    return index.readFrom(stream);
}

void CQImageDiskCache::Private::writeIndex()
{
    unsavedImages = 0;
    QSaveFile file(indexPath);
    file.setDirectWriteFallback(true);
    if (!file.open(QIODevice::WriteOnly))
        return;
    QDataStream stream(&file);
    stream.setVersion(kStreamVersion);
    index.writeTo(stream);
    file.commit();
}

/// Several threads may read at once, so the file's own position can't be used.
QByteArray CQImageDiskCache::Private::read(const IndexEntry &entry) const
{
    QByteArray bytes(entry.byteSize, Qt::Uninitialized);
    const ssize_t count = pread(database.handle(), bytes.data(), bytes.size(), entry.offset);
    return count == bytes.size() ? bytes : QByteArray();
}

bool CQImageDiskCache::Private::write(qint64 offset, const QByteArray &bytes)
{
    return database.seek(offset) && database.write(bytes) == bytes.size();
}

CQImageDiskCache::CQImageDiskCache() = default;

CQImageDiskCache::~CQImageDiskCache()
{
    close();
}

bool CQImageDiskCache::openOrCreateDiskCache(const QDir &folder, int maxItemCount)
{
    close();
    folder.mkpath(".");
    auto opened = std::make_unique<Private>(folder, maxItemCount);
    QFile index(opened->indexPath);
    if (opened->indexPath.isEmpty() || !openForWriting(index) || !openForWriting(opened->database))
        return openExistingDiskCacheReadOnly(folder);
    opened->isWritable = true;
    opened->readIndex();
    d = std::move(opened);
    return true;
}

bool CQImageDiskCache::openExistingDiskCacheReadOnly(const QDir &folder)
{
    close();
    auto opened = std::make_unique<Private>(folder, 1);
    if (!opened->database.open(QIODevice::ReadOnly | QIODevice::Unbuffered) || !opened->readIndex())
        return false;
    d = std::move(opened);
    return true;
}

void CQImageDiskCache::close()
{
    if (d && d->isWritable)
        d->writeIndex();
    d.reset();
}

bool CQImageDiskCache::isValid() const
{
    return bool(d);
}

bool CQImageDiskCache::isWritable() const
{
    return d && d->isWritable;
}

int CQImageDiskCache::boundSize() const
{
    return d ? d->index.boundSize() : 0;
}

bool CQImageDiskCache::put(const QImage &image, const QFileInfo &file, const QVariant &userData,
                           const QDateTime &fileTime)
{
    const QString key = normalizedFilePath(file.filePath());
    if (!isWritable() || image.isNull() || key.isEmpty())
        return false;
    const int bound = boundSize();
    const QImage stored = prepared(image, bound);
    if (stored.size() != image.size() || stored.format() != image.format()) {
        qWarning().noquote() << "disk cache warning: image" << key
                             << QString("was re-sampled (bound size = %1, image size = %2 x %3)!")
                                    .arg(QString::number(bound), QString::number(image.width()),
                                         QString::number(image.height()));
    }
    const QByteArray bytes = encoded(stored);
    const qint64 time = fileTime.toMSecsSinceEpoch();

    const QWriteLocker locker(&d->lock);
    IndexEntry *entry = d->index.find(key);
    if (entry && entry->fileTime == time) {
        entry->userData = toBytes(userData);
        return true;
    }
    if (bytes.isEmpty() || bytes.size() > d->index.slotSize())
        return false;
    if (!entry)
        entry = &d->index.insert(key);
    if (!d->write(entry->offset, bytes)) {
        d->index.remove(key);
        return false;
    }
    entry->byteSize = bytes.size();
    entry->fileTime = time;
    entry->userData = toBytes(userData);
    entry->crc = crcOf(bytes);
    if (++d->unsavedImages >= kSavedTogether)
        d->writeIndex();
    return true;
}

CQImageDiskCache::StoredImage CQImageDiskCache::find(const QFileInfo &file)
{
    const QString key = normalizedFilePath(file.filePath());
    if (!d || key.isEmpty())
        return {};
    const qint64 time = file.lastModified().toMSecsSinceEpoch();
    IndexEntry entry;
    QByteArray bytes;
    {
        const QReadLocker locker(&d->lock);
        const IndexEntry *const found = std::as_const(d->index).find(key);
        if (!found || found->fileTime != time)
            return {};
        entry = *found;
        bytes = d->read(entry);
    }
    if (crcOf(bytes) == entry.crc)
        return {QImage::fromData(bytes, "JPG"), fromBytes(entry.userData)};

    const QWriteLocker locker(&d->lock);
    const IndexEntry *const damaged = d->index.find(key); // unless it was replaced meanwhile
    if (damaged && crcOf(d->read(*damaged)) != damaged->crc)
        d->index.remove(key);
    return {};
}

bool CQImageDiskCache::remove(const QFileInfo &file)
{
    if (!isWritable())
        return false;
    const QString key = normalizedFilePath(file.filePath());
    const QWriteLocker locker(&d->lock);
    return d->index.remove(key);
}

bool CQImageDiskCache::rename(const QFileInfo &from, const QFileInfo &to)
{
    if (!isWritable())
        return false;
    const QString oldKey = normalizedFilePath(from.filePath());
    const QString newKey = normalizedFilePath(to.filePath());
    const QWriteLocker locker(&d->lock);
    return d->index.rename(oldKey, newKey);
}

} // namespace DiskCache
