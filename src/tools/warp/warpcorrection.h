#pragma once

#include "abstractwarpgridoptionswidget.h"
#include "corrections/basecorrectionmodule.h"
#include "gridsize.h"
#include "utils/singleshottimer.h"

#include <QPointer>

class CUndoCommand;
class CWarpGrid;
class CWarpSettings;
class CWarpToolPane;
class WarpPerspectiveTool;

/// Bends the picture freely, by a lattice of points that its tool lays over it.
class CWarpCorrection : public CBaseCorrectionModule
{
    Q_OBJECT

public:
    CWarpCorrection();

    QString identifier() const override;
    QString title() const override { return tr("ReShape"); }
    bool isToolBasedCorrection() const override { return true; }
    bool needsWholePicture() const override { return true; }
    void setModuleEnabled(bool enabled, bool byUser) override;
    void activateCorrection(const QString &argument) override;
    void apply(bool *result = nullptr) override;
    void resetModule(bool all) override;
    void resetCurrentCorrection() override;
    void resetForNewImage() override;

    QByteArray serialize() const override;
    void deserialize(const QByteArray &state, bool reprocess, const QString &actionText) override;

    CBaseCorrectionToolPane *createToolPaneWidget(QWidget *parent) override;
    void updateToolIcon() override;
    CBaseCorrectionSettings *createSettingsWidget(QWidget *parent) override;

protected:
    void doInitialize() override;

private:
    using EditMode = AbstractWarpGridOptionsWidget::EditMode;

    void connectGrid();
    void connectToolPane();
    void disconnectToolPane();
    void connectOptions(AbstractWarpGridOptionsWidget &options);

    bool isToolOpen() const { return m_preset.isValid(); }
    void openTool(Warp::GridSize size);
    void closeTool();
    /// The lattice that bends the picture; none when it doesn't.
    Warp::GridSize appliedSize() const;
    bool confirmDensity(Warp::GridSize size) const;
    void onWarpGridStateChangedByUI(Warp::GridSize size);

    void onEditModeChanged(EditMode mode);
    void onOptionsChanged();
    void updateItems();
    void showOpenChange();
    void placeOptions();
    void showWarning(const QString &text);
    void onTransformOutputParamsChanged();

    /// Brings the engine in line with the lattice. While the user drags, it renders at once.
    void sendToCE(bool isDragging = false);
    void pushStep(CUndoCommand *command);
    void pushStep(const char *text);

    Warp::GridSize m_preset; // of the open tool
    bool m_linked = false;
    SingleshotTimer m_applicationTimer{20};

    // They belong to the scene, which may go first.
    QPointer<CWarpGrid> m_grid;
    QPointer<WarpPerspectiveTool> m_perspective;
    QPointer<CWarpSettings> m_settings;
    QPointer<CWarpToolPane> m_toolPane;
};
