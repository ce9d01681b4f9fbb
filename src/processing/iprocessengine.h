#pragma once

#include "applicationmode.h"
#include "bridge/cedualstring.h"
#include "bridge/imageorientation.h"
#include "bridge/juvimagewrapper.h"
#include "bridge/pixeldataptr.h"
#include "engine/calibrationmodule.h"
#include "framework/filestamp.h"
#include "framework/status.h"
#include "picturefacts.h"
#include "utils/serializableinterface.h"

#include <QList>
#include <QObject>
#include <QPixmap>
#include <QPointF>
#include <QRectF>
#include <QVariant>

#include <optional>

class IBackgroundSaver;

/// A preview, and the size of the whole processed picture that it shows or is a part of.
struct CProcessedImagePixmap
{
    QPixmap pixmap;
    QSize pictureSize;
};

/// The pictures between which points are converted: "initial" is the stored picture, "before" the
/// view without corrections, "after" the corrected one. The last two are turned upright.
enum class ConversionDirection {
    BeforeToAfter = 0,
    AfterToBefore = 1,
    BeforeToInitial = 2,
    InitialToBefore = 3,
    AfterToInitial = 4,
    InitialToAfter = 5,
};

/// What the engine can find out by itself.
enum class AutoValueType {
    Perspective = 1,           ///< eight points, as a `QList<QPointF>`
    HorizontalPerspective = 2, ///< the same
    VerticalPerspective = 3,   ///< the same
    Horizon = 4,               ///< an angle in degrees
};

/// The opened picture and its corrections: all tools, views and panels work through it.
///
/// Corrections are engine parameters. Each change that matters renders the previews anew; they
/// arrive by signal. Everything here belongs to the thread of the user interface.
class IProcessEngine : public QObject, public ISerializableInterface
{
    Q_OBJECT
    Q_INTERFACES(ISerializableInterface)

public:
    // ---- The opened picture

    /// Forgets the picture and all that belongs to it. Call it before opening the next one. Waits
    /// for files that are being saved; events other than user input are handled meanwhile.
    virtual void resetBeforeOpen() = 0;
    /// Starts the first previews. `fileOpenCompleted` also reports the result.
    virtual bool openImage(const CJuvImageWrapperPtr &image, ApplicationMode mode) = 0;
    /// Null when none is open.
    virtual CJuvImageWrapperPtr image() const = 0;
    /// Whether a preview of the opened picture has arrived.
    virtual bool isPictureLoaded() const = 0;

    virtual QString currentFilePath() const = 0;
    virtual void setCurrentFilePath(const QString &path) = 0;
    /// The file that the picture's metadata comes from, mostly its own.
    virtual QString metadataSourcePath() const = 0;
    virtual QString getInitialImageMetadataTagValue(Juv::Metadata::TagId tag) const = 0;

    bool isFieldOfViewWellEstimated() const { return facts().isFieldOfViewWellEstimated; }
    Juv::FileFormat inputFormat() const { return facts().format; }
    /// With one decimal, for example "24.0"; empty without a picture.
    virtual QString inputMegapixels() const = 0;
    ImageCategory imageKind() const { return facts().category; }
    ProcessingFlags imageProcessingFlags() const { return facts().flags; }

    /// Of the stored picture; 0 by 0 without one.
    QSize originalImageSize() const { return facts().size; }
    virtual QSize getSizeOfProcessedInitialImage() const = 0;
    virtual QSize getSizeOfProcessedResultImage() const = 0;
    /// The same. All sizes are cheap to get.
    QSize cachedSizeOfProcessedResultImage() const { return getSizeOfProcessedResultImage(); }

    // ---- Corrections. Changes return whether anything changed.

    bool changeCEPropertyInt(CCEDualString key, int value) { return change(key, value); }
    bool changeCEPropertyFloat(CCEDualString key, double value) { return change(key, value); }
    bool changeCEPropertyString(CCEDualString key, CCEDualString value)
    {
        return change(key, value);
    }
    bool changePropertyBool(CCEDualString key, bool value) { return change(key, value); }
    bool changePropertyValueArray(CCEDualString key, const Juv::ValueArray &value)
    {
        return change(key, value);
    }
    virtual bool removeCEProperty(CCEDualString key) = 0;
    virtual bool addCEDictionaryParameters(const Juv::Dictionary &parameters) = 0;
    /// For gestures such as dragging a slider: renders at once, where the others wait for the end
    /// of quick changes, and emits no `ceParamsChanged`. Values that were just written by the
    /// others are rendered at once, too.
    virtual bool addCEDictionaryParametersFast(const Juv::Dictionary &parameters) = 0;
    /// For values that change nothing in the present picture: the next rendering takes them along.
    virtual void rememberParameters(const Juv::Dictionary &parameters) = 0;
    /// An invalid value when the parameter is absent.
    virtual Juv::Value getCEParameter(CCEDualString key) const = 0;
    virtual Juv::Dictionary afterDictionaryCopy() const = 0;
    /// Empty as long as no file has the corrections.
    virtual Juv::Dictionary savedDictionaryCopy() const = 0;

    /// The perspective points, 0 to 1 across the stored picture.
    virtual bool setNormalizedKeystoningPointsOnOriginalImage(const QList<QPointF> &points) = 0;
    virtual QList<QPointF> getNormalizedKeystoningPointsOnOriginalImage() const = 0;
    /// Invalid when the engine finds nothing.
    virtual QVariant getAutoValue(AutoValueType type, bool *available = nullptr) = 0;
    /// The lens calibration to correct with; null for none.
    virtual void setCalibrationModule(const Juv::CalibrationModulePtr &module) = 0;

    /// Both resets keep the orientation, and leave it to the caller to render.
    virtual void resetDictionaries() = 0;
    virtual void resetAfterDictionary(bool dropCrop) = 0;
    /// Adds to the parameters that the picture has before the user changes anything.
    virtual void addBaselineParameters(const Juv::Dictionary &parameters) = 0;
    virtual bool differsFromBaseline(bool ignoreOrientation) const = 0;
    /// Whether there are corrections that are neither saved nor being saved.
    virtual bool isPictureChanged() const = 0;
    virtual void setCurrentDictionaryAsSaveDictionary() = 0;
    /// Whether two serialized states of the engine look different.
    virtual bool isImageProcessingNeeded(const QByteArray &oldState,
                                         const QByteArray &newState) const = 0;

    // ---- Crop and orientation. Rectangles are 0 to 1 across the corrected picture, upright.

    /// Four numbers for the engine, which doesn't turn the picture; all of it means no crop.
    virtual void setCropRect(const Juv::ValueArray &rect) = 0;
    /// Only remembers the crop, without rendering.
    virtual void storeCropRect(const QRectF &rect) = 0;
    /// As stored, whether cropping is on or off; all of the picture when there is none.
    virtual QRectF currentCropRect() const = 0;
    /// The engine's automatic crop; that of the last preview unless it is recomputed.
    virtual QRectF currentAutoCropRect(bool recompute) = 0;
    /// The crop that the corrected preview shows; empty when cropping is off.
    virtual QRectF getActualCropRect() const = 0;

    virtual ImageOrientation currentImageOrientation() const = 0;
    /// As the camera stored it.
    ImageOrientation initialImageCameraOrientation() const { return facts().cameraOrientation; }
    virtual void setImageOrientation(ImageOrientation orientation, bool splitView) = 0;
    virtual void changeImageOrientationFromCurrentState(ImageOrientation::Action action,
                                                        bool splitView) = 0;

    // ---- Points. Lists come back complete, or empty when the corrections yield no picture. The
    // crop has no effect: points are those of the whole corrected picture.

    /// In pixels, without the free warp. Without a picture they come back as given.
    virtual QList<QPointF> convertPointsWithCE(const QList<QPointF> &points,
                                               ConversionDirection direction) const = 0;
    /// The point itself where a list would come back empty.
    virtual QPointF convertPointWithCE(const QPointF &point,
                                       ConversionDirection direction) const = 0;
    /// Moves a point of the corrected picture to where the stored picture has pixels.
    virtual QPointF clampPointToImage(const QPointF &point) const = 0;

    /// From the stored to the corrected picture; 0 to 1 across them when normalized.
    virtual QList<QPointF> mapToCorrectedPoints(const QList<QPointF> &points,
                                                bool normalized = true,
                                                bool skipWarp = true) const = 0;
    virtual QList<QPointF> mapToInputImagePoints(const QList<QPointF> &points,
                                                 bool normalized = true,
                                                 bool skipWarp = true) const = 0;
    virtual QList<QPointF> getDisplayWarpPoints() const = 0;
    virtual void applyWarpGrid() = 0;

    // ---- Previews

    /// The scale at which the active view shows the picture, 1 for one pixel a pixel of the screen.
    virtual void setDisplayScale(double scale) = 0;
    virtual void forceProcessImage() = 0;
    virtual void processLoResInitialImage() = 0;
    /// The fast form leaves other work alone; a waiting request then shows the newest corrections.
    virtual void processLoResResultImage(bool fast) = 0;
    /// A region of the whole picture, sharp. The view may have any name.
    virtual void processHiResImage(bool isInitial, const QString &viewId, const QRect &rect) = 0;
    /// Renders at once when nothing else is going on, unless forced to work in the background.
    virtual void processLoupeRect(const QRectF &rect, bool forceInBackground,
                                  bool *startedInBackground = nullptr) = 0;

    /// Whether views ask for sharp regions by themselves.
    virtual void enableAutoHiRes(bool enable) = 0;
    virtual bool isAutoHiResEnabled() const = 0;

    virtual bool isProcessingActive() const = 0;
    virtual bool hasTasksForProcessing() const = 0;
    /// Gives up all work on the picture, which stays open but can't be rendered any more.
    virtual void deleteJob() = 0;

    // ---- Saving

    /// Emits exactly one `fileSaveCompleted`. After `Unanswered` a second one reports how it really
    /// ended, if the picture is still open then. Without a saver the program itself writes the
    /// file. With a stamp, which may be that of no file, only the file that has it is replaced, or
    /// what we have written there since, but nothing from others.
    virtual void saveOpenedFile(const QString &path, int jpegQuality, bool tiffCompress,
                                bool tiffTo8Bits, IBackgroundSaver *externalSaver = nullptr,
                                const std::optional<Juv::FileStamp> &replaced = {}) = 0;
    /// Waits for the file; events are handled meanwhile.
    virtual bool saveOpenedFileSync(const QString &path, int jpegQuality, bool tiffCompress,
                                    bool tiffTo8Bits) = 0;
    /// Gives up all files that aren't written yet, except one that is being replaced already.
    virtual void cancelSaves() = 0;
    /// The corrected picture at full size, null on failure. Waits for it without user input.
    virtual PixelDataPtr processOpenedImageForPS() = 0;

signals:
    void fileOpenCompleted(bool success);
    /// With a saver, true may only mean that the picture was handed over to it.
    void fileSaveCompleted(bool success);
    /// The program itself has written this file, which others may have changed since. Before
    /// `fileSaveCompleted`.
    void fileWritten(const QString &path, const Juv::FileStamp &file);
    /// Why a file was not saved, or the picture for a host, which has no path. Emitted before the
    /// result.
    void fileNotSaved(const QString &path, Juv::ImageStatusCode reason);

    /// The corrections have changed, but no preview shows it yet: the crop can still follow.
    void correctionsChanging();
    /// After every accepted change of the corrections, except the fast ones.
    void ceParamsChanged();
    /// The geometry of the corrected picture may have changed, as the last preview shows it.
    void transformOutParamsChanged();

    void processingStarted();
    void processingFinished();
    /// A `Processing::ProcessingError`, or a code of the engine itself.
    void processingError(int errorCode);
    void outOfProcessingMemory();

    void initialImageSizeChanged(QSize processedImageSize);
    void resultImageSizeChanged(QSize processedImageSize);
    void loResInitialImageProcessed(const CProcessedImagePixmap &image);
    void loResResultImageProcessed(const CProcessedImagePixmap &image);
    /// The rectangle is the part of the whole picture that the pixmap covers. An empty pixmap means
    /// that the low resolution is sharp enough.
    void hiResInitialImageProcessed(const CProcessedImagePixmap &image, QRect rect,
                                    bool isWholeArea);
    void hiResResultImageProcessed(const CProcessedImagePixmap &image, QRect rect,
                                   bool isWholeArea);
    void loupeResultImageProcessed(const QPixmap &pixmap, QRectF rect);

private:
    virtual const Processing::PictureFacts &facts() const = 0;
    virtual bool change(CCEDualString key, const Juv::Value &value) = 0;
};

Q_DECLARE_METATYPE(CProcessedImagePixmap)
