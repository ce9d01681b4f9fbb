#pragma once

#include "framework/filestamp.h"
#include "framework/image.h"
#include "imagecategory.h"

#include <QFlags>
#include <QObject>
#include <QSize>

#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

class CJuvImageWrapper;
using CJuvImageWrapperPtr = std::shared_ptr<CJuvImageWrapper>;
using CJuvImageWrapperWeakPtr = std::weak_ptr<CJuvImageWrapper>;

/// An opened picture: its pixels, the file it came from, and what else is often needed of it.
///
/// Shared between threads. Only the path and the attached metadata ever change.
class CJuvImageWrapper : public QObject
{
    Q_OBJECT

public:
    enum LoadFlag {
        LogFailures = 1,
        CheckSupport = 2, ///< check first whether the camera is supported
        AskEngine = 4,    ///< check whether the engine can process it; whole pictures only
    };
    Q_DECLARE_FLAGS(LoadFlags, LoadFlag)

    enum class LoadKind {
        Info = 0,            ///< size and metadata, no pixels
        InfoWithSidecar = 1, ///< also from the XMP file beside the picture
        Preview = 2,         ///< the small picture embedded in the file
        FullWithoutSidecar = 4,
        Full = 5,
    };

    /// Metadata taken from another file.
    struct AttachedMetadata
    {
        Juv::MetadataPtr metadata;
        QString filePath; ///< empty when a host application handed it over
    };

    /// Null on failure; then `reason`, when given, may hold a text for the user.
    ///
    /// With a `longerSide` above 0, for thumbnails, a whole picture may come with fewer pixels, but
    /// with no less than these on its longer side.
    static CJuvImageWrapperPtr createFromFile(const QString &path, LoadFlags flags, LoadKind kind,
                                              Juv::FileFormat format,
                                              Juv::Progress *progress = nullptr,
                                              QString *reason = nullptr, int longerSide = 0);
    /// A picture of packed RGB pixels, which it shares, with 8 or 16 bits per channel. Its metadata
    /// comes from the source file, or from the XMP text when there is no such file. Null on
    /// failure.
    static CJuvImageWrapperPtr fromBuffer(std::shared_ptr<void> pixels, QSize size,
                                          int bitsPerChannel, const std::string &xmp,
                                          const std::vector<char> &iccProfile,
                                          const QString &sourceFilePath);

    /// For the user, when a picture can't be loaded or shown.
    static QString outOfMemoryText();

    /// Null on failure, which is logged.
    static Juv::MetadataPtr loadMetadata(const QString &path);

    const Juv::ImagePtr &image() const { return m_image; }
    Juv::FileFormat fileFormat() const { return m_fileFormat; }
    ImageCategory imageCategory() const { return m_imageCategory; }
    /// Of the whole picture as stored, before it is turned for display.
    QSize actualSize() const { return m_actualSize; }

    /// Empty for a picture from a buffer.
    QString filePath() const;
    void setFilePath(const QString &path);
    /// The state of the file just before it was read.
    const Juv::FileStamp &fileStamp() const { return m_fileStamp; }

    /// The picture's own.
    Juv::MetadataPtr metadata() const { return m_image->GetMetadata(); }
    std::optional<AttachedMetadata> attachedMetadata() const;
    /// The attached metadata, else the picture's own.
    Juv::MetadataPtr effectiveMetadata() const;
    /// The file that the effective metadata comes from.
    QString metadataFilePath() const;

    /// Takes the metadata of another file; an empty path detaches. False when nothing changed.
    bool attachMetadataFromFile(const QString &path);
    bool detachMetadata();

signals:
    void beginChangeMetadata();
    void endChangeMetadata();

private:
    CJuvImageWrapper(Juv::ImagePtr image, Juv::FileFormat format, const QString &path,
                     const Juv::FileStamp &stamp, std::optional<AttachedMetadata> attached);
    void replaceAttachedMetadata(std::optional<AttachedMetadata> attached);

    const Juv::ImagePtr m_image;
    const Juv::FileFormat m_fileFormat;
    const ImageCategory m_imageCategory;
    const QSize m_actualSize;
    const Juv::FileStamp m_fileStamp;

    mutable std::mutex m_mutex; // guards what follows
    QString m_filePath;
    std::optional<AttachedMetadata> m_attached;
};
Q_DECLARE_OPERATORS_FOR_FLAGS(CJuvImageWrapper::LoadFlags)

namespace OTCEUtils {

/// Whether it makes sense to offer 16 bits when the picture is saved as TIFF.
bool is16BitTiffSaveOptionSupported(const CJuvImageWrapperPtr &picture);

} // namespace OTCEUtils
