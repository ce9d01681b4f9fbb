#include "reshapeundocommands.h"

namespace {

constexpr int kReshapeWindowMs = 1000;

} // namespace

ReshapeMoveUndoCommand::ReshapeMoveUndoCommand(const QString &text, int moveKind, bool mergeable)
    : CUndoCommand(text), m_moveKind(moveKind), m_mergeable(mergeable)
{
}

bool ReshapeMoveUndoCommand::mergeWith(const QUndoCommand *other)
{
    const auto *command = dynamic_cast<const ReshapeMoveUndoCommand *>(other);
    if (!command || command->m_moveKind != m_moveKind || !command->m_mergeable)
        return false;
    takeFinalState(*command);
    return true;
}

ReshapeSliderUndoCommand::ReshapeSliderUndoCommand(const QString &text, int editMode)
    : CTimedCustomUndoCommnd(text, QStringLiteral("WarpGrid::propagation+%1").arg(editMode),
                             kReshapeWindowMs)
{
}
