#include "picturecommands.h"

#include "corrections/correctionids.h"
#include "corrections/correctionmodulehostinterface.h"
#include "editor/undocontroller.h"
#include "picturepage.h"
#include "processing/iprocessengine.h"
#include "tools/crop/cropcorrection.h"

#include <QAction>

#include <utility>

namespace {

const char *undoText(ImageOrientation::Action action)
{
    switch (action) {
    case ImageOrientation::Action::RotateLeft:
        return "Image is rotated to Left";
    case ImageOrientation::Action::RotateRight:
        return "Image is rotated to Right";
    case ImageOrientation::Action::FlipHorizontally:
        return "Image is mirrored horizontally";
    case ImageOrientation::Action::FlipVertically:
        return "Image is mirrored vertically";
    }
    return "";
}

} // namespace

PictureCommands::PictureCommands(IProcessEngine &engine, ICorrectionModuleHost &corrections,
                                 const PicturePage &page, const Actions &actions, QObject *parent)
    : QObject(parent), m_engine(engine), m_corrections(corrections), m_page(page)
{
    CUndoController &undo = CUndoController::instance();
    connect(actions.undo, &QAction::triggered, &undo, &CUndoController::undo);
    connect(actions.redo, &QAction::triggered, &undo, &CUndoController::redo);
    connect(actions.crop, &QAction::triggered, this, &PictureCommands::onCropTool);

    using Orientation = ImageOrientation::Action;
    const std::pair<QAction *, Orientation> turns[] = {
        {actions.rotateLeft, Orientation::RotateLeft},
        {actions.rotateRight, Orientation::RotateRight},
        {actions.mirrorHorizontally, Orientation::FlipHorizontally},
        {actions.mirrorVertically, Orientation::FlipVertically},
    };
    for (const auto &[action, turn] : turns)
        connect(action, &QAction::triggered, this, [this, turn = turn] { rotateOrMirror(turn); });
}

void PictureCommands::rotateOrMirror(ImageOrientation::Action action)
{
    if (!m_engine.isPictureLoaded())
        return;
    m_engine.changeImageOrientationFromCurrentState(action, m_page.isSideBySide());
    CUndoController::instance().createUndoCommand(undoText(action));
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
