#pragma once

#include "baseprocessengine.h"
#include "mailbox.h"
#include "picturestate.h"
#include "saveorders.h"
#include "utils/singleshottimer.h"

#include <chrono>
#include <memory>

namespace ApplicationCommand {
struct CFileProcessCommand;
}

namespace Processing {
class Previews;
enum class Projection;
struct OpenedPicture;
struct ProjectionOptions;
} // namespace Processing

/// The process engine of the program: one object for all pictures, one after the other.
///
/// Decides what is rendered when; the work itself is in `Processing`.
class CProcessEngine : public CBaseProcessEngine
{
    Q_OBJECT

public:
    /// A save fails when its share keeps silent for longer than the patience.
    explicit CProcessEngine(std::chrono::milliseconds patience = std::chrono::seconds(30));
    ~CProcessEngine() override;

    void resetBeforeOpen() override;
    bool openImage(const CJuvImageWrapperPtr &image, ApplicationMode mode) override;
    CJuvImageWrapperPtr image() const override;
    bool isPictureLoaded() const override;
    QString currentFilePath() const override;
    void setCurrentFilePath(const QString &path) override;
    QString metadataSourcePath() const override;
    QString getInitialImageMetadataTagValue(Juv::Metadata::TagId tag) const override;
    QSize getSizeOfProcessedInitialImage() const override;
    QSize getSizeOfProcessedResultImage() const override;
    bool isPictureChanged() const override;

    QVariant getAutoValue(AutoValueType type, bool *available) override;
    void setCalibrationModule(const Juv::CalibrationModulePtr &module) override;
    QRectF currentAutoCropRect(bool recompute) override;
    QRectF getActualCropRect() const override;
    void setImageOrientation(ImageOrientation orientation, bool splitView) override;

    QList<QPointF> convertPointsWithCE(const QList<QPointF> &points,
                                       ConversionDirection direction) const override;
    QList<QPointF> mapToCorrectedPoints(const QList<QPointF> &points, bool normalized,
                                        bool skipWarp) const override;
    QList<QPointF> mapToInputImagePoints(const QList<QPointF> &points, bool normalized,
                                         bool skipWarp) const override;

    void setDisplayScale(double scale) override;
    void processLoResInitialImage() override;
    void processLoResResultImage(bool fast) override;
    void processHiResImage(bool isInitial, const QString &viewId, const QRect &rect) override;
    void processLoupeRect(const QRectF &rect, bool forceInBackground,
                          bool *startedInBackground) override;
    bool isProcessingActive() const override;
    bool hasTasksForProcessing() const override;
    void deleteJob() override;

    void saveOpenedFile(const QString &path, int jpegQuality, bool tiffCompress, bool tiffTo8Bits,
                        IBackgroundSaver *externalSaver,
                        const std::optional<Juv::FileStamp> &replaced = {}) override;
    bool saveOpenedFileSync(const QString &path, int jpegQuality, bool tiffCompress,
                            bool tiffTo8Bits) override;
    void cancelSaves() override { m_saveOrders.cancel(); }
    PixelDataPtr processOpenedImageForPS() override;

protected:
    void onCorrectionsChanged() override;
    void renderSoon() override;
    void renderWaiting() override;

private:
    // Opening
    void createProcessingForImage(const CJuvImageWrapperPtr &image, ApplicationMode mode);
    std::shared_ptr<Processing::Previews> previews() const;
    void onBeginChangeMetadata();
    void onEndChangeMetadata();

    /// With the newest corrections, which previews may not know yet.
    Processing::PictureState presentState() const;
    /// Call it when the corrected picture looks different from now on.
    void outdatePreviews(Processing::PictureState state);
    QList<QPointF> mapPoints(const QList<QPointF> &points, Processing::Projection projection,
                             Processing::ProjectionOptions options) const;

    /// Whether an automatic crop, or having none, shows more or less than what is saved.
    bool isCropChanged() const;

    // Saving
    Processing::SaveOrder saveOrder() const;
    void save(const Processing::FileOptions &options, std::function<void(bool)> done,
              std::function<bool()> mayBegin = {});
    bool saveExternally(const Processing::FileOptions &options, IBackgroundSaver &saver);
    void onProcessedExternally(const ApplicationCommand::CFileProcessCommand &command,
                               bool success);

    Processing::SharedPictureState m_state; // what is rendered now
    SingleshotTimer m_reprocessTimer{200};

    // In this order: the picture and the saves are destroyed first, then the mailbox that they use.
    Processing::Mailbox m_mailbox;
    Processing::SaveOrders m_saveOrders;
    std::unique_ptr<Processing::OpenedPicture> m_picture;
};
