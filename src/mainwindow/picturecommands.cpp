#include "picturecommands.h"

#include "corrections/correctionids.h"
#include "corrections/correctionmodulehostinterface.h"
#include "editor/undocontroller.h"
#include "picturepage.h"
#include "processing/iprocessengine.h"
#include "tools/crop/cropcorrection.h"

#include <QAction>

PictureCommands::PictureCommands(IProcessEngine &engine, ICorrectionModuleHost &corrections,
                                 const PicturePage &page, const Actions &actions, QObject *parent)
    : QObject(parent), m_engine(engine), m_corrections(corrections), m_page(page)
{
    CUndoController &undo = CUndoController::instance();
    connect(actions.undo, &QAction::triggered, &undo, &CUndoController::undo);
    connect(actions.redo, &QAction::triggered, &undo, &CUndoController::redo);
    connect(actions.crop, &QAction::triggered, this, &PictureCommands::onCropTool);

    using Turn = ImageOrientation::Action;
    const auto connectTurn = [this](const QAction *command, Turn turn, const char *undoText) {
        connect(command, &QAction::triggered, this, [=, this] { rotateOrMirror(turn, undoText); });
    };
    connectTurn(actions.rotateLeft, Turn::RotateLeft, "Image is rotated to Left");
    connectTurn(actions.rotateRight, Turn::RotateRight, "Image is rotated to Right");
    connectTurn(actions.mirrorHorizontally, Turn::FlipHorizontally,
                "Image is mirrored horizontally");
    connectTurn(actions.mirrorVertically, Turn::FlipVertically, "Image is mirrored vertically");
}

void PictureCommands::rotateOrMirror(ImageOrientation::Action action, const char *undoText)
{
    if (!m_engine.isPictureLoaded())
        return;
    m_engine.changeImageOrientationFromCurrentState(action, m_page.isSideBySide());
    CUndoController::instance().createUndoCommand(undoText);
}

void PictureCommands::onCropTool()
{
    if (!m_engine.isPictureLoaded())
        return;
    if (m_corrections.currentCorrectionID() == CorrectionIds::Crop)
        m_corrections.makeAction(CorrectionIds::Crop, UserAction::CorrectionApplyed, {});
    else
        m_corrections.makeAction(CorrectionIds::Crop, UserAction::SpecificCorrectionActivated,
                                 CropActions::ManualCrop);
    CUndoController::instance().createUndoCommand("Activate crop tool");
}

void PictureCommands::onResetAll()
{
    m_corrections.makeAction(CorrectionIds::None, UserAction::ResetAll, {});
    CUndoController::instance().createUndoCommand("Reset All");
}
