#pragma once

#include "editor/undocommand.h"

/// A change of the miniature effect.
class TiltShiftUndoCommand : public CUndoCommand
{
public:
    using CUndoCommand::CUndoCommand;
    int id() const override { return 6; }
};
