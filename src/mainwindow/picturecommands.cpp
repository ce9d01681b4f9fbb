#include "picturecommands.h"

#include "corrections/correctionids.h"
#include "corrections/correctionmodulehostinterface.h"
#include "editor/handtool.h"
#include "editor/undocontroller.h"
#include "processing/iprocessengine.h"
#include "ui_mainwindow.h"

using Orientation = ImageOrientation::Action;

PictureCommands::PictureCommands(const WindowContext &context)
    : QObject(&context.window), m_context(context)
{
    const Ui::MainWindow &ui = m_context.ui;
    CUndoController &undo = CUndoController::instance();
    connect(ui.actionUndo, &QAction::triggered, &undo, &CUndoController::undo);
    connect(ui.actionRedo, &QAction::triggered, &undo, &CUndoController::redo);
    connect(ui.actionCrop, &QAction::triggered, this, &PictureCommands::onCropTool);

    const auto connectOrientation = [this](QAction *action, Orientation change, const char *text) {
        connect(action, &QAction::triggered, this,
                [this, change, text] { rotateOrMirror(change, text); });
    };
    connectOrientation(ui.actionRotate_Left, Orientation::RotateLeft, "Image is rotated to Left");
    connectOrientation(ui.actionRotate_Right, Orientation::RotateRight,
                       "Image is rotated to Right");
    connectOrientation(ui.actionMirrorH, Orientation::FlipHorizontally,
                       "Image is mirrored horizontally");
    connectOrientation(ui.actionMirrorV, Orientation::FlipVertically,
                       "Image is mirrored vertically");
}

void PictureCommands::rotateOrMirror(Orientation action, const char *undoText)
{
    IProcessEngine &engine = m_context.engine;
    if (!engine.isPictureLoaded() || engine.isProcessingActive())
        return;
    engine.changeImageOrientationFromCurrentState(action,
                                                  m_context.ui.actionView_Double->isChecked());
    CUndoController::instance().createUndoCommand(undoText);
}

void PictureCommands::onCropTool()
{
    if (!m_context.engine.isPictureLoaded())
        return;
    ICorrectionModuleHost &corrections = m_context.corrections;
    if (corrections.currentCorrectionID() == CorrectionIds::Crop)
        corrections.makeAction(CorrectionIds::Crop, UserActions::CorrectionApplyed, {});
    else
        corrections.makeAction(CorrectionIds::Crop, UserActions::SpecificCorrectionActivated,
                               "manualCrop");
    CUndoController::instance().createUndoCommand("Activate crop tool");
}

void PictureCommands::onResetAll()
{
    m_context.corrections.makeAction(CorrectionIds::None, UserActions::ResetAll, {});
    CUndoController::instance().createUndoCommand("Reset All");
}

void PictureCommands::onApplyCorrectionByEnterKey()
{
    // While the space bar is held, the user drags the picture.
    if (CHandTool::instance().isOn())
        return;
    m_context.ui.actionGuideEdit->setChecked(false);
    m_context.corrections.applyCurrentCorrection();
}
