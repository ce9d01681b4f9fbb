#pragma once

#include "browser/files/fileitem.h"
#include "processing/juvimageloadertask.h"

#include <QDateTime>
#include <QObject>
#include <QPixmap>

namespace DiskCache {
class CQImageDiskCache;
}

/// What a loader task needs of a file item. The item itself stays on the interface's thread.
struct ThumbnailSource
{
    QString key;
    QList<PreviewFile> files; ///< the first that exists is loaded
};

struct CImageLoaderResult
{
    QString key;
    QFileInfo fileInfo; ///< the file that it was made from, and cached under
    QPixmap pixmap;     ///< null when there is no preview
    QDateTime lastModified;
    QSize imageSize; ///< of the whole picture, when known
};
Q_DECLARE_METATYPE(CImageLoaderResult)

/// Loads a thumbnail, from the disk cache when it can. Its id is the key of the item.
class CImageLoaderTask : public QObject, public CJuvImageLoaderTask
{
    Q_OBJECT

public:
    /// The disk cache may be null, and outlives the task.
    CImageLoaderTask(ThumbnailSource source, DiskCache::CQImageDiskCache *diskCache);

signals:
    // Each task ends with one of these, sent from the pool's thread.
    void exifImageLoaded(const CImageLoaderResult &result);
    void hiResImageLoaded(const CImageLoaderResult &result);
    void imageLoadFatalError(const QFileInfo &file, const QString &error, const QString &key);
    void loadingCancelled(const QFileInfo &file, const QString &key);
};

/// The small preview inside the file.
class CExifImageLoaderTask;
/// A thumbnail rendered from the picture itself.
class CHiResImageLoaderTask;
