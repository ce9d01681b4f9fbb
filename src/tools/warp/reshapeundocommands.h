#pragma once

#include "corrections/customundocommands.h"

/// A change of the warp grid. One that only changes how far it reaches joins the move before it.
class ReshapeMoveUndoCommand : public CUndoCommand
{
public:
    ReshapeMoveUndoCommand(const QString &text, int moveKind, bool mergeable);
    int id() const override { return 7; }
    bool mergeWith(const QUndoCommand *other) override;

private:
    int m_moveKind;
    bool m_mergeable;
};

/// An option of the warp tool, changed in one of its edit modes.
class ReshapeSliderUndoCommand : public CTimedCustomUndoCommnd
{
public:
    ReshapeSliderUndoCommand(const QString &text, int editMode);
    int id() const override { return 8; }
};
