#pragma once

#include "enginestate.h"
#include "iprocessengine.h"
#include "mailbox.h"
#include "picturestate.h"
#include "saving.h"
#include "utils/singleshottimer.h"

#include <memory>

namespace Processing {
class Previews;
enum class Projection;
struct OpenedPicture;
struct ProjectionOptions;
} // namespace Processing

/// The process engine of the program: one object for all pictures, one after the other.
///
/// Decides what is rendered when; the work itself is in `Processing`.
class CProcessEngine : public IProcessEngine
{
    Q_OBJECT

public:
    CProcessEngine();
    ~CProcessEngine() override;

    QByteArray serialize() const override;
    void deserialize(const QByteArray &bytes, bool reprocess, const QString &actionText) override;
    QString identifier() const override { return "ProcessEngine"; }

    void resetBeforeOpen() override;
    bool openImage(const CJuvImageWrapperPtr &image, ApplicationMode mode) override;
    CJuvImageWrapperPtr image() const override;
    bool isPictureLoaded() const override;
    QString currentFilePath() const override;
    void setCurrentFilePath(const QString &path) override;
    QString metadataSourcePath() const override;
    QString getInitialImageMetadataTagValue(Juv::Metadata::TagId tag) const override;
    bool isFieldOfViewWellEstimated() const override;
    Juv::FileFormat inputFormat() const override;
    QString inputMegapixels() const override;
    ImageCategory imageKind() const override;
    ProcessingFlags imageProcessingFlags() const override;
    QSize originalImageSize() const override;
    QSize getSizeOfProcessedInitialImage() const override;
    QSize getSizeOfProcessedResultImage() const override;
    QSize cachedSizeOfProcessedResultImage() const override;

    bool changeCEPropertyInt(CCEDualString key, int value) override;
    bool changeCEPropertyFloat(CCEDualString key, double value) override;
    bool changeCEPropertyString(CCEDualString key, CCEDualString value) override;
    bool changePropertyBool(CCEDualString key, bool value) override;
    bool changePropertyValueArray(CCEDualString key, const Juv::ValueArray &value) override;
    bool removeCEProperty(CCEDualString key) override;
    bool addCEDictionaryParameters(const Juv::Dictionary &parameters) override;
    bool addCEDictionaryParametersFast(const Juv::Dictionary &parameters) override;
    Juv::Value getCEParameter(CCEDualString key) const override;
    Juv::Dictionary afterDictionaryCopy() const override;
    Juv::Dictionary savedDictionaryCopy() const override;
    bool setNormalizedKeystoningPointsOnOriginalImage(const QList<QPointF> &points) override;
    QList<QPointF> getNormalizedKeystoningPointsOnOriginalImage() const override;
    QVariant getAutoValue(AutoValueType type, bool *available) override;
    void setCalibrationModule(const Juv::CalibrationModulePtr &module) override;
    void resetDictionaries() override;
    void resetAfterDictionary(bool dropCrop) override;
    void addBaselineParameters(const Juv::Dictionary &parameters) override;
    bool differsFromBaseline(bool ignoreOrientation) const override;
    bool isPictureChanged() const override;
    void setCurrentDictionaryAsSaveDictionary() override;
    bool isImageProcessingNeeded(const QByteArray &oldState,
                                 const QByteArray &newState) const override;

    void setCropRect(const Juv::ValueArray &rect) override;
    void storeCropRect(const QRectF &rect) override;
    QRectF currentCropRect() const override;
    QRectF currentAutoCropRect(bool recompute) override;
    QRectF getActualCropRect() const override;
    ImageOrientation currentImageOrientation() const override;
    ImageOrientation initialImageCameraOrientation() const override;
    void setImageOrientation(ImageOrientation orientation, bool splitView) override;
    void changeImageOrientationFromCurrentState(ImageOrientation::Action action,
                                                bool splitView) override;

    QList<QPointF> convertPointsWithCE(const QList<QPointF> &points,
                                       ConversionDirection direction) const override;
    QPointF convertPointWithCE(const QPointF &point, ConversionDirection direction) const override;
    QPointF clampPointToImage(const QPointF &point) const override;
    QList<QPointF> mapToCorrectedPoints(const QList<QPointF> &points, bool normalized,
                                        bool skipWarp) const override;
    QList<QPointF> mapToInputImagePoints(const QList<QPointF> &points, bool normalized,
                                         bool skipWarp) const override;
    QList<QPointF> getDisplayWarpPoints() const override;
    void applyWarpGrid() override;

    void setDisplayScale(double scale) override;
    void forceProcessImage() override;
    void processLoResInitialImage() override;
    void processLoResResultImage(bool fast) override;
    void processHiResImage(bool isInitial, const QString &viewId, const QRect &rect) override;
    void processLoupeRect(const QRectF &rect, bool forceInBackground,
                          bool *startedInBackground) override;
    void enableAutoHiRes(bool enable) override;
    bool isAutoHiResEnabled() const override;
    bool isProcessingActive() const override;
    bool hasTasksForProcessing() const override;
    void deleteJob() override;

    void saveOpenedFile(const QString &path, int jpegQuality, bool tiffCompress, bool tiffTo8Bits,
                        IBackgroundSaver *externalSaver) override;
    bool saveOpenedFileSync(const QString &path, int jpegQuality, bool tiffCompress,
                            bool tiffTo8Bits) override;
    PixelDataPtr processOpenedImageForPS() override;

private:
    using Parameters = Juv::Dictionary;

    // Opening
    void createProcessingForImage(const CJuvImageWrapperPtr &image, ApplicationMode mode);
    std::shared_ptr<Processing::Previews> previews() const;
    void onBeginChangeMetadata();
    void onEndChangeMetadata();

    // Corrections
    enum class Render { Soon, Now };
    bool changeProperty(CCEDualString key, const Juv::Value &value);
    bool addParameters(const Parameters &parameters, Render when);
    void setAfter(const Parameters &after);
    void setOrientation(ImageOrientation orientation);
    void publishState();
    void renderChange(Render when);
    Parameters withoutNeutral(Parameters parameters) const;
    /// What of these parameters the user chose.
    Parameters userCorrections(const Parameters &after) const;
    QList<QPointF> mapPoints(const QList<QPointF> &points, Processing::Projection projection,
                             Processing::ProjectionOptions options) const;

    // Saving
    Processing::SaveOrder saveOrder() const;
    void save(const Processing::FileOptions &options, std::function<void(bool)> done);
    bool saveExternally(const Processing::FileOptions &options, IBackgroundSaver &saver);
    void onExternalFailure(const QString &inputFileName);
    void onSaved(const Parameters &after, ImageOrientation orientation);

    Processing::PictureState m_state;
    Processing::SharedPictureState m_sharedState; // what renderings see of it
    Processing::WarpGrid m_warp;
    Parameters m_baseline;
    Parameters m_saved; // the corrections that a file has
    ImageOrientation m_savedOrientation;
    bool m_isSaved = true; // until a saver tells that it isn't
    bool m_autoHiRes = true;
    SingleshotTimer m_reprocessTimer{200};

    // In this order: pictures and files go first, and those who work on them, then their mailbox.
    Processing::Mailbox m_mailbox;
    Processing::Saving m_saving{m_mailbox};
    std::unique_ptr<Processing::OpenedPicture> m_picture;
};
