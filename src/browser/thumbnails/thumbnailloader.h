#pragma once

#include "browser/files/fileitem.h"

#include <QDateTime>
#include <QFileInfo>
#include <QImage>
#include <QObject>
#include <QStringList>
#include <QThreadPool>

#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

class CImageLoaderTask;

namespace DiskCache {
class CQImageDiskCache;
}

/// What a loader needs from a file item. The item itself stays on the interface's thread.
struct ThumbnailSource
{
    QString key;
    QList<PreviewFile> files; ///< the first that exists is loaded
};

/// A thumbnail that was loaded.
struct CImageLoaderResult
{
    QString key;
    QFileInfo fileInfo;     ///< the file that it was made from, and cached under
    QImage image;           ///< ready for the screen; null when the file has no preview, or when
                            ///< the picture is too large for the memory
    QDateTime lastModified; ///< of the file, before it was read
};
Q_DECLARE_METATYPE(CImageLoaderResult)

/// Loads thumbnails in the background: several at once, and previews before rendered ones.
///
/// Every request ends with a signal, unless it is dropped while it waits.
class ThumbnailLoader : public QObject
{
    Q_OBJECT

public:
    enum Level {
        PreviewLevel,  ///< the small picture inside the file, or a better one from the disk cache
        RenderedLevel, ///< made from the picture itself
    };
    /// Selects requests by their keys; an empty one selects all.
    using KeyPredicate = std::function<bool(const QString &key)>;

    ThumbnailLoader();
    /// Calls `stop`.
    ~ThumbnailLoader() override;

    /// Null for none. Call `stop` before the cache is deleted.
    void setDiskCache(DiskCache::CQImageDiskCache *diskCache) { m_diskCache = diskCache; }
    DiskCache::CQImageDiskCache *diskCache() const { return m_diskCache; }

    void load(const ThumbnailSource &source, Level level);
    /// Drops the waiting requests, and returns their keys.
    QStringList dropWaiting(Level level, const KeyPredicate &selects = {});
    /// Running requests end soon, most of them with `loadingCancelled`.
    void cancelRunning(Level level, const KeyPredicate &selects = {});
    /// Drops and cancels all. New requests don't wait for running ones, which may hang for as long
    /// as their disk is gone.
    void startAfresh();
    /// Drops and cancels all, and waits for running requests to end.
    void stop();

signals:
    // Emitted on other threads.
    void exifImageLoaded(const CImageLoaderResult &result);
    void hiResImageLoaded(const CImageLoaderResult &result);
    void imageLoadFatalError(const QFileInfo &file, const QString &error, const QString &key);
    void loadingCancelled(const QFileInfo &file, const QString &key);

private:
    void runTasks(int generation);

    DiskCache::CQImageDiskCache *m_diskCache = nullptr;
    mutable std::mutex m_mutex; // guards what follows
    std::deque<std::unique_ptr<CImageLoaderTask>> m_waiting[2];
    std::vector<CImageLoaderTask *> m_running[2];
    int m_workers = 0;    // of this generation
    int m_generation = 0; // of workers; older ones end when they can

    QThreadPool m_threads;
};
