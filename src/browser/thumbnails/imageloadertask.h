#pragma once

#include "processing/juvimageloadertask.h"
#include "thumbnailloader.h"

class MemoryShare;

/// Loads one thumbnail, from the disk cache if possible, and reports by the signals of its loader.
class CImageLoaderTask : public CJuvImageLoaderTask
{
public:
    CImageLoaderTask(const ThumbnailSource &source, ThumbnailLoader &loader);

    void run(Juv::Progress &progress) override;

    /// Lets the disk cache read what tasks have stored with their images.
    static void registerStoredTypes();

protected:
    QFileInfo sourceFileInfo() override { return m_file; }
    Juv::FileFormat sourceFormat() const override { return m_format; }
    CJuvImageWrapper::LoadFlags loadFlags() const override;
    PixelLayout pixelLayout() const override;
    void reportProcessingError(bool cancelled, int code) override;
    void loadingFatalError(bool unreadable, const QString &text) override;

    const DiskCache::CQImageDiskCache *diskCache() const { return m_diskCache; }
    bool isRendered() const { return taskType() == kRendered; }
    void sendResult(const PixelDataPtr &pixels) override;
    void announce(const QImage &image, bool rendered);

    static constexpr unsigned kPreview = 900;
    static constexpr unsigned kRendered = 905;

private:
    bool sendFromDiskCache();
    std::unique_ptr<MemoryShare> takeMemory(Juv::Progress &progress) const;
    void store(const QImage &image);

    const QList<PreviewFile> m_candidates;
    ThumbnailLoader &m_loader;
    DiskCache::CQImageDiskCache *const m_diskCache;
    QFileInfo m_file;
    Juv::FileFormat m_format = Juv::FileFormat::kNone;
    QDateTime m_fileTime; // before the file was read: it may be written meanwhile
};

/// The small preview inside the file, or whatever the disk cache has.
class CExifImageLoaderTask : public CImageLoaderTask
{
public:
    using CImageLoaderTask::CImageLoaderTask;
    unsigned taskType() const override { return kPreview; }

protected:
    CJuvImageWrapper::LoadKind loadKind() const override
    {
        return CJuvImageWrapper::LoadKind::Preview;
    }
    /// A file without preview is no error: its picture is rendered next.
    void loadingFatalError(bool unreadable, const QString &text) override;
};

/// A thumbnail rendered from the picture itself.
class CHiResImageLoaderTask : public CImageLoaderTask
{
public:
    using CImageLoaderTask::CImageLoaderTask;
    unsigned taskType() const override { return kRendered; }

protected:
    CJuvImageWrapper::LoadKind loadKind() const override
    {
        return CJuvImageWrapper::LoadKind::Full;
    }
    int longerSide() const override;
    Juv::Dictionary inputDictionary() const override;
};
