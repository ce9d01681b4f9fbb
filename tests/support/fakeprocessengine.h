#pragma once

#include "bridge/enginekeys.h"
#include "bridge/enginevalues.h"
#include "bridge/keystoningpoints.h"
#include "framework/luaserializer.h"
#include "processing/iprocessengine.h"

#include <QTransform>

/// A process engine for the tests of what uses one: no picture, no threads, no rendering.
///
/// Remembers parameters and requests. The correction is affine, so that any converted point can be
/// told in advance. Emit the signals of previews yourself.
class FakeProcessEngine : public IProcessEngine
{
public:
    QSize pictureSize{4000, 3000};
    /// From pixels of the stored picture, which is also the view before, to the corrected one.
    QTransform correction{0.5, 0, 0, 0.5, 100, 50};

    Juv::Dictionary parameters;
    Juv::Dictionary savedParameters;
    Juv::Dictionary baseline;
    ImageOrientation orientation;
    QVariant automaticValue; ///< the answer to every `getAutoValue`; invalid for none
    CJuvImageWrapperPtr picture;
    QString filePath = "/pictures/house.jpg";
    double displayScale = 1.0;
    bool active = false; ///< the answer of `isProcessingActive`

    /// The names of the operations that asked for a rendering or a file, in their order.
    QStringList requests;
    QRect lastHiResRect;
    QRectF lastLoupeRect;

    QByteArray serialize() const override
    {
        std::string text;
        Juv::LuaSerializer().Write("result", parameters, text);
        return QByteArray::fromStdString(text);
    }
    void deserialize(const QByteArray &state, bool reprocess, const QString &) override
    {
        if (const auto value = Juv::LuaSerializer().Read("result", state.toStdString()))
            parameters = value->AsDictionary();
        if (reprocess)
            forceProcessImage();
    }
    QString identifier() const override { return "ProcessEngine"; }

    void resetBeforeOpen() override
    {
        picture.reset();
        resetDictionaries();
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
    bool isFieldOfViewWellEstimated() const override { return true; }
    Juv::FileFormat inputFormat() const override { return Juv::FileFormat::kJpeg; }
    QString inputMegapixels() const override { return "12.0"; }
    ImageCategory imageKind() const override { return ImageCategory::Other; }
    ProcessingFlags imageProcessingFlags() const override { return {}; }
    QSize originalImageSize() const override { return pictureSize; }
    QSize getSizeOfProcessedInitialImage() const override { return pictureSize; }
    QSize getSizeOfProcessedResultImage() const override
    {
        const QSizeF whole = correctedSize();
        const QRectF crop = getActualCropRect();
        return crop.isEmpty() ? whole.toSize()
                              : QSizeF(whole.width() * crop.width(), whole.height() * crop.height())
                                    .toSize();
    }
    QSize cachedSizeOfProcessedResultImage() const override
    {
        return getSizeOfProcessedResultImage();
    }

    bool changeCEPropertyInt(CCEDualString key, int value) override { return set(key, value); }
    bool changeCEPropertyFloat(CCEDualString key, double value) override { return set(key, value); }
    bool changeCEPropertyString(CCEDualString key, CCEDualString value) override
    {
        return set(key, value);
    }
    bool changePropertyBool(CCEDualString key, bool value) override { return set(key, value); }
    bool changePropertyValueArray(CCEDualString key, const Juv::ValueArray &value) override
    {
        return set(key, value);
    }
    bool removeCEProperty(CCEDualString key) override
    {
        Juv::Dictionary changed = parameters;
        changed.RemoveValueForKey(key);
        return take(changed);
    }
    bool addCEDictionaryParameters(const Juv::Dictionary &added) override
    {
        Juv::Dictionary changed = parameters;
        changed.AddEntriesFromDictionary(added);
        return take(changed);
    }
    bool addCEDictionaryParametersFast(const Juv::Dictionary &added) override
    {
        const QSignalBlocker blocker(this);
        return addCEDictionaryParameters(added);
    }
    Juv::Value getCEParameter(CCEDualString key) const override
    {
        return parameters.GetValueForKey(key);
    }
    Juv::Dictionary afterDictionaryCopy() const override { return parameters; }
    Juv::Dictionary savedDictionaryCopy() const override { return savedParameters; }
    bool setNormalizedKeystoningPointsOnOriginalImage(const QList<QPointF> &points) override
    {
        return set(CeKeys::KeystoningPoints, CeUtils::keystoingPointsToArray(points));
    }
    QList<QPointF> getNormalizedKeystoningPointsOnOriginalImage() const override
    {
        return CeUtils::arrayToKeystoingPoints(
            getCEParameter(CeKeys::KeystoningPoints).AsValueArray());
    }
    QVariant getAutoValue(AutoValueType, bool *available) override
    {
        if (available)
            *available = automaticValue.isValid();
        return automaticValue;
    }
    void setCalibrationModule(const Juv::CalibrationModulePtr &) override {}
    void resetDictionaries() override { parameters = baseline = {}; }
    void resetAfterDictionary(bool) override { parameters = {}; }
    void addBaselineParameters(const Juv::Dictionary &added) override
    {
        baseline.AddEntriesFromDictionary(added);
    }
    bool differsFromBaseline(bool) const override { return !(parameters == baseline); }
    bool isPictureChanged() const override { return !(parameters == savedParameters); }
    void setCurrentDictionaryAsSaveDictionary() override { savedParameters = parameters; }
    bool isImageProcessingNeeded(const QByteArray &oldState,
                                 const QByteArray &newState) const override
    {
        return oldState != newState;
    }

    void setCropRect(const Juv::ValueArray &rect) override
    {
        set(CeKeys::CropRect, rect);
        requests << "processLoResResultImage";
    }
    void storeCropRect(const QRectF &rect) override
    {
        parameters.SetValueForKey(CeKeys::CropRect,
                                  Juv::ValueArray{rect.x(), rect.y(), rect.width(), rect.height()});
    }
    QRectF currentCropRect() const override
    {
        const Juv::Value crop = getCEParameter(CeKeys::CropRect);
        return crop.IsValid() ? CeUtils::juvCropToQRectF(crop.AsValueArray(), 10)
                              : QRectF(0, 0, 1, 1);
    }
    QRectF currentAutoCropRect(bool) override { return {0, 0, 1, 1}; }
    QRectF getActualCropRect() const override
    {
        return getCEParameter(CeKeys::CropActive).AsBool() ? currentCropRect() : QRectF();
    }
    ImageOrientation currentImageOrientation() const override { return orientation; }
    ImageOrientation initialImageCameraOrientation() const override { return {}; }
    void setImageOrientation(ImageOrientation turned, bool) override
    {
        orientation = turned;
        requests << "setImageOrientation";
    }
    void changeImageOrientationFromCurrentState(ImageOrientation::Action action,
                                                bool splitView) override
    {
        setImageOrientation(orientation.transformed(action), splitView);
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
    QPointF convertPointWithCE(const QPointF &point, ConversionDirection direction) const override
    {
        return convertPointsWithCE({point}, direction).first();
    }
    QPointF clampPointToImage(const QPointF &point) const override
    {
        const QPointF stored = correction.inverted().map(point);
        return correction.map(QPointF(qBound(0.0, stored.x(), double(pictureSize.width())),
                                      qBound(0.0, stored.y(), double(pictureSize.height()))));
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
    QList<QPointF> getDisplayWarpPoints() const override { return {}; }
    void applyWarpGrid() override {}

    void setDisplayScale(double scale) override { displayScale = scale; }
    void forceProcessImage() override { requests << "forceProcessImage"; }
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
    void enableAutoHiRes(bool enable) override { m_autoHiRes = enable; }
    bool isAutoHiResEnabled() const override { return m_autoHiRes; }
    bool isProcessingActive() const override { return active; }
    bool hasTasksForProcessing() const override { return active; }
    void deleteJob() override {}

    void saveOpenedFile(const QString &, int, bool, bool, IBackgroundSaver *) override
    {
        requests << "saveOpenedFile";
        savedParameters = parameters;
        emit fileSaveCompleted(true);
    }
    bool saveOpenedFileSync(const QString &path, int quality, bool compress, bool to8Bits) override
    {
        saveOpenedFile(path, quality, compress, to8Bits, nullptr);
        return true;
    }
    PixelDataPtr processOpenedImageForPS() override { return {}; }

private:
    QSizeF correctedSize() const { return correction.mapRect(QRectF({}, pictureSize)).size(); }

    bool set(CCEDualString key, const Juv::Value &value)
    {
        return !key.isEmpty() && addCEDictionaryParameters({{std::string(key.text()), value}});
    }
    bool take(const Juv::Dictionary &changed)
    {
        if (changed == parameters)
            return false;
        parameters = changed;
        emit ceParamsChanged();
        return true;
    }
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

    bool m_autoHiRes = true;
};
