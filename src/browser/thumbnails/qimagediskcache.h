#pragma once

#include <QDateTime>
#include <QImage>
#include <QVariant>

#include <memory>

class QDir;
class QFileInfo;

namespace DiskCache {

/// Keeps thumbnails on disk from one run of the program to the next. Thread-safe.
///
/// Images are stored as JPEG, in two files. The next run finds all of them if the cache was closed,
/// as its destructor does, and most of them otherwise.
class CQImageDiskCache
{
public:
    /// A closed cache, which holds nothing and takes nothing.
    CQImageDiskCache();
    virtual ~CQImageDiskCache();

    /// Uses the files of the folder, or makes new ones for so many images. Files that can't be
    /// written are still read. False when there is nothing to use.
    bool openOrCreateDiskCache(const QDir &folder, int maxItemCount);
    bool openExistingDiskCacheReadOnly(const QDir &folder);
    void close();

    bool isValid() const; ///< whether it is open
    bool isWritable() const;
    /// The largest width and height of a stored image, 0 while closed.
    int boundSize() const;

    /// Stores the image of a file, with anything that belongs to it. The time is that of the file
    /// when the image was made. For an unchanged file only the user data is replaced.
    bool put(const QImage &image, const QFileInfo &file, const QVariant &userData,
             const QDateTime &fileTime);

    struct StoredImage
    {
        QImage image;
        QVariant userData;
    };
    /// The image is null when there is none, when it is damaged, or when the file has changed.
    StoredImage find(const QFileInfo &file);

    bool remove(const QFileInfo &file);
    /// The file was renamed.
    bool rename(const QFileInfo &from, const QFileInfo &to);

private:
    struct Private;
    std::unique_ptr<Private> d;
};

} // namespace DiskCache
