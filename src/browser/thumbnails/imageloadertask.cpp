#include "imageloadertask.h"

#include "bridge/enginekeys.h"
#include "memorybudget.h"
#include "qimagediskcache.h"

#include <QDataStream>
#include <QSize>

#include <algorithm>

/// Stored with each image in the disk cache.
struct CachedImageInfo
{
    bool isLowRes = true; ///< made from a preview
    QSize imageSize{};
    qint64 fileSize = 0; ///< 0 in caches of earlier versions
};
Q_DECLARE_METATYPE(CachedImageInfo)

static QDataStream &operator<<(QDataStream &stream, const CachedImageInfo &info)
{
    return stream << info.isLowRes << info.imageSize << info.fileSize;
}

static QDataStream &operator>>(QDataStream &stream, CachedImageInfo &info)
{
    return stream >> info.isLowRes >> info.imageSize >> info.fileSize;
}

void CImageLoaderTask::registerStoredTypes()
{
    qRegisterMetaType<CachedImageInfo>();
}

CImageLoaderTask::CImageLoaderTask(const ThumbnailSource &source, ThumbnailLoader &loader)
    : CJuvImageLoaderTask(source.key),
      m_candidates(source.files),
      m_loader(loader),
      m_diskCache(loader.diskCache())
{
}

void CImageLoaderTask::run(Juv::Progress &progress)
{
    const auto candidate =
        std::find_if(m_candidates.begin(), m_candidates.end(),
                     [](const PreviewFile &file) { return QFileInfo::exists(file.path); });
    if (candidate == m_candidates.end() || candidate->format == Juv::FileFormat::kNone) {
        loadingFatalError(true, "unsupported image format");
        return;
    }
    m_file = QFileInfo(candidate->path);
    m_format = candidate->format;
    m_fileTime = m_file.lastModified();
    if (sendFromDiskCache())
        return;
    const auto memory = isRendered() ? takeMemory(progress) : nullptr;
    if (memory || !isRendered())
        CJuvImageLoaderTask::run(progress);
    else if (progress.TestCancel())
        reportProcessingError(true, 0);
    else
        announce({}, true);
}

std::unique_ptr<MemoryShare> CImageLoaderTask::takeMemory(Juv::Progress &progress) const
{
    const qint64 picture = Juv::MemoryToLoad(m_file.filePath().toStdString(), longerSide());
    const qint64 reduced = picture / 3; // the steps on the way to the thumbnail's size
    return MemoryShare::take(picture + reduced, [&progress] { return progress.TestCancel(); });
}

bool CImageLoaderTask::sendFromDiskCache()
{
    if (!m_diskCache)
        return false;
    const auto [image, userData] = m_diskCache->find(m_file);
    const auto info = userData.value<CachedImageInfo>();
    const bool isOfOtherFile = info.fileSize > 0 && info.fileSize != m_file.size();
    if (image.isNull() || isOfOtherFile || (info.isLowRes && isRendered()))
        return false;
    announce(image, !info.isLowRes);
    return true;
}

void CImageLoaderTask::sendResult(const PixelDataPtr &pixels)
{
    const QFileInfo now(m_file.filePath());
    if (now.size() != m_file.size() || now.lastModified() != m_fileTime) {
        reportProcessingError(true, 0); // the old picture or the new one: it must be loaded again
        return;
    }
    const QImage image = pixels.qImageRef();
    announce(image, isRendered());
    store(image);
}

void CImageLoaderTask::announce(const QImage &image, bool rendered)
{
    // Converted here, so that the interface's thread gets a pixmap at no cost.
    const CImageLoaderResult result{id(), m_file, image.convertToFormat(QImage::Format_RGB32),
                                    m_fileTime};
    if (rendered)
        emit m_loader.hiResImageLoaded(result);
    else
        emit m_loader.exifImageLoaded(result);
}

void CImageLoaderTask::store(const QImage &image)
{
    if (!m_diskCache || !m_diskCache->isWritable())
        return;
    m_diskCache->remove(m_file);
    const CachedImageInfo info{.isLowRes = !isRendered(), .fileSize = m_file.size()};
    m_diskCache->put(image, m_file, QVariant::fromValue(info), m_fileTime);
}

CJuvImageWrapper::LoadFlags CImageLoaderTask::loadFlags() const
{
    return m_format == Juv::FileFormat::kJpeg
               ? CJuvImageWrapper::LogFailures
               : CJuvImageWrapper::LogFailures | CJuvImageWrapper::AskEngine;
}

PixelLayout CImageLoaderTask::pixelLayout() const
{
    return m_diskCache && m_diskCache->isValid() ? PixelLayout::Rgb24 : PixelLayout::Default;
}

void CImageLoaderTask::reportProcessingError(bool cancelled, int code)
{
    if (cancelled)
        emit m_loader.loadingCancelled(m_file, id());
    else
        emit m_loader.imageLoadFatalError(m_file, QString("Processing error code: %1").arg(code),
                                          id());
}

void CImageLoaderTask::loadingFatalError(bool unreadable, const QString &text)
{
    emit m_loader.imageLoadFatalError(m_file, text, id());
    CJuvImageLoaderTask::loadingFatalError(unreadable, text);
}

void CExifImageLoaderTask::loadingFatalError(bool unreadable, const QString &text)
{
    if (unreadable)
        CImageLoaderTask::loadingFatalError(unreadable, text);
    else
        announce({}, false);
}

int CHiResImageLoaderTask::longerSide() const
{
    constexpr int kUsualBound = 700;
    const int bound = diskCache() ? diskCache()->boundSize() : 0;
    return bound > 0 ? bound : kUsualBound;
}

Juv::Dictionary CHiResImageLoaderTask::inputDictionary() const
{
    const Juv::Size loaded = image()->image()->Size();
    Juv::Dictionary parameters = CJuvImageLoaderTask::inputDictionary();
    parameters.SetValueForKey(CeKeys::CropActive, true);
    parameters.SetValueForKey(CeKeys::CropRatio, 0);
    parameters.SetValueForKey(CeKeys::OutputSize,
                              std::min(longerSide(), std::max(loaded.width, loaded.height)));
    parameters.SetValueForKey(CeKeys::OutputSizeUnit, "px");
    parameters.SetValueForKey(CeKeys::OutputInterpolation, "Bilinear");

    const ProcessingFlags flags = CeUtils::processingFlags(
        image()->metadata(), image()->fileFormat(), image()->imageCategory());
    if (flags.testFlag(ProcessingFlag::NonUnitTagRatio)) {
        parameters.SetValueForKey(CeKeys::CropAuto, true);
        parameters.SetValueForKey(CeKeys::KeystoningKeepOriginalSize, false);
    }
    return parameters;
}
