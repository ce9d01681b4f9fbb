#pragma once

#include "horizonangle.h"
#include "tools/common/basekeystoningcorrection.h"

#include <optional>

class QGraphicsSceneMouseEvent;

/// The arguments of `activateCorrection`.
namespace HorizonActions {
inline const QString LevelLine = QStringLiteral("HorizontalCorrection");
inline const QString PlumbLine = QStringLiteral("VerticalCorrection");
inline const QString Automatic = QStringLiteral("AutoCorrection");
inline const QString None = QStringLiteral("EmptyCorrection");
} // namespace HorizonActions

/// Levels a picture: it owns the angle that the picture is turned by.
///
/// The user draws a line that should be level or plumb, sets the angle, or lets the engine find it.
/// Angles are degrees clockwise as seen, between -90 and 90.
class CHorizonCorrection : public CBaseKeystoningCorrection
{
    Q_OBJECT

public:
    CHorizonCorrection();

    QString identifier() const override;
    QString title() const override;

    Horizon::Tool tool() const { return m_tool; }
    double rotationAngle() const { return asSeen(m_angle); }
    /// The angle that the line asks for, before it is applied.
    double intermediateRotationAngle() const { return asSeen(m_proposedAngle); }
    bool isAutoAngleAvailable() const { return automaticAngle().has_value(); }

    QByteArray serialize() const override;
    void deserialize(const QByteArray &state, bool reprocess, const QString &actionText) override;

    void setModuleEnabled(bool enabled, bool byUser) override;
    void activateCorrection(const QString &tool) override;
    void touchAdditionalControl(const QString &parameter) override;
    void apply(bool *applied = nullptr) override;
    void resetModule(bool all) override;
    void resetCurrentCorrection() override;

    CBaseCorrectionSettings *createSettingsWidget(QWidget *parent) override;

public slots:
    void setToolColor(const QColor &color) override;
    /// Turns the picture at once. The correction must be on.
    void setRotationAngle(double angle);

    // The crop tool turns the picture: step by step, then for good. Switches the correction on.
    void rotationAngleIncremented(double delta);
    void rotationAngleIncrementConfirmed();
    /// Goes back to an angle that the crop tool remembers.
    void rotationAngleReverted(double angle);
    /// The crop tool was cancelled. Restores whether the correction was on, and whether it was
    /// automatic.
    void turningCancelled(bool wasOn, bool wasAutomatic);

signals:
    /// Also emitted for an angle that is only proposed. Rounded to one decimal.
    void onRotationAngleWasChanged(double angle);

protected:
    void doInitialize() override;
    LineToolPane *newToolPane(QWidget *parent) override;
    void updateToolPane(LineToolPane &pane) override;
    void onPreviewClicked() override;
    void onNodeOrEdgePosChanged(QGraphicsObject *item, bool applyNow) override;
    void transformOutParamsChanged() override;

private:
    bool isLineToolOpen() const;
    void startToolUsage(Horizon::Tool tool);
    void stopToolUsage();
    void placeLine();

    // A new line, drawn on the picture itself
    void onSceneMousePressEvent(QGraphicsSceneMouseEvent *event);
    void onSceneMouseMoveEventWithButtonsPressed(QGraphicsSceneMouseEvent *event);
    void cancelDrawing();

    std::optional<double> automaticAngle() const;
    double asSeen(double storedAngle) const;
    void setAngle(double angle);
    void proposeAngle(double angle);
    void announceAngle();
    void turnByHand(double angle);
    Juv::Dictionary engineParameters();
    bool applyHorizonToEngine();

    enum class Drawing { No, Pressed, Line };

    Horizon::Tool m_tool = Horizon::Tool::None;
    double m_angle = 0; // of the stored picture, both
    double m_proposedAngle = 0;
    bool m_firstActivation = true;
    bool m_changedByTool = false;
    Drawing m_drawing = Drawing::No;
    QList<QPointF> m_lineBefore; // the one that the drawn line replaces, as the items store it
    ImageOrientation m_shownOrientation;
    CCorrectionItems *m_line = nullptr; // belongs to the scene
};
