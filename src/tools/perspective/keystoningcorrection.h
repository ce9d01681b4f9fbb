#pragma once

#include "perspectiveparameters.h"
#include "tools/common/basekeystoningcorrection.h"

#include <memory>

class CKeystoningToolsDelayShow;

/// Corrects the perspective of a picture: lines that the user draws, or that the engine finds,
/// become plumb and level.
class CKeystoningCorrection : public CBaseKeystoningCorrection
{
    Q_OBJECT

public:
    CKeystoningCorrection();
    ~CKeystoningCorrection() override;

    QString identifier() const override;
    QString title() const override;

    /// As seen, so it changes when the picture is turned.
    Keystoning::Mode displayedMode() const;
    /// Asks the engine, and changes nothing.
    bool isAutoCorrectionAvalable(Keystoning::Mode displayedMode) const;

    QByteArray serialize() const override;
    void deserialize(const QByteArray &state, bool reprocess, const QString &actionText) override;
    void restoreState(const QByteArray &state) override;

    void setModuleEnabled(bool enabled, bool byUser) override;
    void activateCorrection(const QString &mode) override;
    void touchAdditionalControl(const QString &parameter) override;
    void apply(bool *applied = nullptr) override;
    void resetModule(bool all) override;
    void resetCurrentCorrection() override;

    CBaseCorrectionSettings *createSettingsWidget(QWidget *parent) override;

public slots:
    void setToolColor(const QColor &color) override;
    /// The eight-point tool has a second colour, for its plumb lines.
    void setVertical8ptLinesColor(const QColor &color);

protected:
    void doInitialize() override;
    LineToolPane *newToolPane(QWidget *parent) override;
    void updateToolPane(LineToolPane &pane) override;
    void onPreviewClicked() override;
    void onNodeOrEdgePosChanged(QGraphicsObject *item, bool applyNow) override;
    void transformOutParamsChanged() override;

private:
    Keystoning::PictureShape pictureShape() const;

    void activateAutomatic(Keystoning::Mode mode);
    void activateTool(Keystoning::Mode mode);
    void convertPointsFromOneToolModeToAnotherIfNeeded(Keystoning::Mode newMode);
    void resetPointsToDefaultPositions();

    CCorrectionItems *items() const;
    void showLinesOfMode();
    void showToolItems();
    void hideToolItems();
    void updateColors();

    /// Writes the correction to the engine, and returns whether anything changed.
    bool applyHelper(Juv::Dictionary more = {});
    /// Whether a preview is due, as both lines of a pair have been moved.
    bool handlePointReleaseAfterMove(QGraphicsObject *item);

    Keystoning::Mode m_mode = Keystoning::Mode::None;
    Keystoning::Sliders m_sliders; // while the module is off
    bool m_firstActivation = true;
    bool m_toolInUse = false;
    bool m_changedByTool = false;
    QStringList m_movedEdges;
    ImageOrientation m_shownOrientation;

    CCorrectionItems *m_corners = nullptr; // both belong to the scene
    CCorrectionItems *m_eightPoints = nullptr;
    std::unique_ptr<CKeystoningToolsDelayShow> m_delayedShow;
};
