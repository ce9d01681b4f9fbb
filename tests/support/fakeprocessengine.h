#pragma once

#include "bridge/enginekeys.h"
#include "processing/baseprocessengine.h"

#include <QTransform>

/// A process engine for the tests of what uses one: no picture, no threads, no rendering.
///
/// Keeps corrections as the real one does, and remembers requests. The correction is affine, so
/// that any converted point can be told in advance. Emit the signals of previews yourself.
class FakeProcessEngine : public CBaseProcessEngine
{
public:
    FakeProcessEngine()
    {
        facts = {.size = {4000, 3000},
                 .cameraOrientation = {},
                 .category = ImageCategory::Other,
                 .flags = {},
                 .format = Juv::FileFormat::kJpeg,
                 .isFieldOfViewWellEstimated = true};
    }

    Processing::PictureFacts &facts = m_corrections.picture;
    QSize &pictureSize = facts.size;
    /// From pixels of the stored picture, which is also the view before, to the corrected one.
    QTransform correction{0.5, 0, 0, 0.5, 100, 50};

    Juv::Dictionary &parameters = m_corrections.parameters;
    ImageOrientation &orientation = m_corrections.orientation;
    QVariant automaticValue; ///< the answer to every `getAutoValue`; invalid for none
    QRectF automaticCrop{0, 0, 1, 1};
    CJuvImageWrapperPtr picture;
    QString filePath = "/pictures/house.jpg";
    double displayScale = 1.0;
    bool active = false; ///< the answer of `isProcessingActive`

    /// The names of the operations that asked for a rendering or a file, in their order.
    QStringList requests;
    QRect lastHiResRect;
    QRectF lastLoupeRect;

    void resetBeforeOpen() override
    {
        picture.reset();
        const Processing::PictureFacts kept = facts;
        m_corrections = {};
        facts = kept;
    }
    bool openImage(const CJuvImageWrapperPtr &image, ApplicationMode) override
    {
        picture = image;
        emit fileOpenCompleted(image != nullptr);
        return image != nullptr;
    }
    CJuvImageWrapperPtr image() const override { return picture; }
    bool isPictureLoaded() const override { return true; }
    QString currentFilePath() const override { return filePath; }
    void setCurrentFilePath(const QString &path) override { filePath = path; }
    QString metadataSourcePath() const override { return filePath; }
    QString getInitialImageMetadataTagValue(Juv::Metadata::TagId) const override { return {}; }
    QSize getSizeOfProcessedInitialImage() const override { return pictureSize; }
    QSize getSizeOfProcessedResultImage() const override
    {
        const QSizeF whole = correctedSize();
        const QRectF crop = getActualCropRect();
        return crop.isEmpty()
                   ? whole.toSize()
                   : QSizeF(whole.width() * crop.width(), whole.height() * crop.height()).toSize();
    }

    QVariant getAutoValue(AutoValueType, bool *available) override
    {
        if (available)
            *available = automaticValue.isValid();
        return automaticValue;
    }
    void setCalibrationModule(const Juv::CalibrationModulePtr &) override {}

    QRectF currentAutoCropRect(bool) override { return automaticCrop; }
    QRectF getActualCropRect() const override
    {
        return getCEParameter(CeKeys::CropActive).AsBool() ? currentCropRect() : QRectF();
    }
    void setImageOrientation(ImageOrientation turned, bool) override
    {
        m_corrections.turn(turned);
        requests << "setImageOrientation";
    }

    QList<QPointF> convertPointsWithCE(const QList<QPointF> &points,
                                       ConversionDirection direction) const override
    {
        switch (direction) {
        case ConversionDirection::BeforeToAfter:
        case ConversionDirection::InitialToAfter:
            return mapped(points, correction);
        case ConversionDirection::AfterToBefore:
        case ConversionDirection::AfterToInitial:
            return mapped(points, correction.inverted());
        default:
            return points;
        }
    }
    QList<QPointF> mapToCorrectedPoints(const QList<QPointF> &points, bool normalized,
                                        bool) const override
    {
        return mapped(points, normalized ? normalizedCorrection() : correction);
    }
    QList<QPointF> mapToInputImagePoints(const QList<QPointF> &points, bool normalized,
                                         bool) const override
    {
        return mapped(points, (normalized ? normalizedCorrection() : correction).inverted());
    }

    void setDisplayScale(double scale) override { displayScale = scale; }
    void processLoResInitialImage() override { requests << "processLoResInitialImage"; }
    void processLoResResultImage(bool) override { requests << "processLoResResultImage"; }
    void processHiResImage(bool, const QString &, const QRect &rect) override
    {
        requests << "processHiResImage";
        lastHiResRect = rect;
    }
    void processLoupeRect(const QRectF &rect, bool, bool *startedInBackground) override
    {
        requests << "processLoupeRect";
        lastLoupeRect = rect;
        if (startedInBackground)
            *startedInBackground = true;
    }
    bool isProcessingActive() const override { return active; }
    bool hasTasksForProcessing() const override { return active; }
    void deleteJob() override {}

    void saveOpenedFile(const QString &, int, bool, bool, IBackgroundSaver *,
                        const std::optional<Juv::FileStamp> & = {}) override
    {
        requests << "saveOpenedFile";
        setCurrentDictionaryAsSaveDictionary();
        emit fileSaveCompleted(true);
    }
    bool saveOpenedFileSync(const QString &path, int quality, bool compress, bool to8Bits) override
    {
        saveOpenedFile(path, quality, compress, to8Bits, nullptr);
        return true;
    }
    void cancelSaves() override {}
    PixelDataPtr processOpenedImageForPS() override { return {}; }

protected:
    void onCorrectionsChanged() override {}
    void renderSoon() override {}
    void renderWaiting() override {}

private:
    QSizeF correctedSize() const { return correction.mapRect(QRectF({}, pictureSize)).size(); }
    static QList<QPointF> mapped(QList<QPointF> points, const QTransform &transform)
    {
        for (QPointF &point : points)
            point = transform.map(point);
        return points;
    }
    QTransform normalizedCorrection() const
    {
        const QSizeF corrected = correctedSize();
        return QTransform::fromScale(pictureSize.width(), pictureSize.height()) * correction *
               QTransform::fromScale(1.0 / corrected.width(), 1.0 / corrected.height());
    }
};
