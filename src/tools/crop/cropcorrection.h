#pragma once

#include "corrections/basecorrectionmodule.h"
#include "cropstate.h"

#include <QPointer>

class CCropGraphicsRect;
class CCropOverlayRect;
class CCropSettings;
class QGraphicsItemGroup;

/// The arguments with which the user's actions come to the crop module. A number is a ratio.
namespace CropActions {
inline const QString ManualCrop = QStringLiteral("manualCrop");
inline const QString AutoCrop = QStringLiteral("autoCrop");
inline const QString NoneCrop = QStringLiteral("noneCrop");
inline const QString ConstrainToImage = QStringLiteral("constrainToImage");
inline const QString FreeToImage = QStringLiteral("freeToImage");
} // namespace CropActions

/// Crops the corrected picture.
///
/// Its tool shows the whole picture with the crop as a frame on it. Dragging beside the frame turns
/// the picture; the horizon module owns the angle, so connect the signals of that name to it.
class CCropCorrection : public CBaseCorrectionModule
{
    Q_OBJECT

public:
    CCropCorrection();

    CropType cropType() const { return m_state.type(); }
    bool isConstrainedToImage() const { return m_state.isConstrainedToImage; }
    /// Not while the correction of the lens bends the picture's border.
    bool canConstrainToImage() const;
    /// Whether a tool is open that changes the picture's shape, which leaves only the automatic
    /// crop.
    bool isShapeChanging() const;

    /// Width by height, as displayed; 0 stands for the picture's own, -1 for any. As the user chose
    /// it from the list, where one shape may have two names.
    double currentRatio() const;
    /// Whether two ratios are the same shape, upright or lying.
    bool isRatioEqual(double a, double b) const;
    /// As the user reads it.
    QString getAspectRatioInString() const;

    /// If the tool is open, the arrow keys move its frame from now on.
    void takeKeyboard();

    QString identifier() const override;
    QString title() const override { return tr("Crop"); }
    bool isToolBasedCorrection() const override { return true; }
    bool needsWholePicture() const override { return cropType() == CropType::Manual; }
    void setModuleEnabled(bool enabled, bool byUser) override;
    void activateCorrection(const QString &argument) override;
    void touchAdditionalControl(const QString &argument) override;
    void apply(bool *result = nullptr) override;
    void resetModule(bool all) override;
    void resetCurrentCorrection() override;
    void resetForNewImage() override;

    QByteArray serialize() const override;
    void deserialize(const QByteArray &state, bool reprocess, const QString &actionText) override;
    void restoreState(const QByteArray &state) override;

    CBaseCorrectionToolPane *createToolPaneWidget(QWidget *parent) override;
    CBaseCorrectionSettings *createSettingsWidget(QWidget *parent) override;

public slots:
    void onUpdateCropSizeLabelUnits();

signals:
    /// The user turns the picture, by so many degrees clockwise.
    void rotationAngleIncremented(double angle);
    void rotationAngleIncrementConfirmed();
    /// The picture goes back to an angle.
    void rotationAngleReverted(double angle);
    /// The tool's work was cancelled. The arguments say what turned the picture before.
    void turningCancelled(bool wasOn, bool wasAutomatic);

protected:
    void doInitialize() override;

private:
    Crop::Picture picture() const;
    void createItems(QGraphicsItemGroup *group);

    bool isToolOpen() const;
    bool isWholePictureNeeded() const;
    /// Brings the engine in line with the module.
    void updateParametersInCE();
    void updateItems(bool isPictureNew);
    void followCorrections();
    void onPictureChanged();
    void startNewImage();
    void applyAutomaticCrop();

    /// 0 to 1 across the whole corrected picture, as displayed.
    QRectF cropRect() const;

    void startTurning();
    void turnPicture(double angle);
    void cancelTurning();

    Crop::State m_state;
    bool m_newImagePending = false;

    Crop::ManualCrop m_cropBeforeDrag;
    struct Turning
    {
        QRectF rect;
        QSizeF frame;
        // To go back to
        double angle = 0;
        bool wasOn = false;
        bool wasAutomatic = false;
    } m_turning;

    QPointer<CCropGraphicsRect> m_items;
    QPointer<CCropOverlayRect> m_overlay;
    QPointer<CCropSettings> m_settingsPanel;
};
