#include "customundocommands.h"

namespace {

constexpr int kSliderWindowMs = 500;

} // namespace

CTimedCustomUndoCommnd::CTimedCustomUndoCommnd(const QString &text, const QString &parameter,
                                               int mergeWindowMs)
    : CUndoCommand(text), m_parameter(parameter), m_mergeWindowMs(mergeWindowMs)
{
    m_created.start();
}

bool CTimedCustomUndoCommnd::mergeWith(const QUndoCommand *other)
{
    const auto *command = dynamic_cast<const CTimedCustomUndoCommnd *>(other);
    if (!command || command->m_parameter != m_parameter ||
        m_created.msecsTo(command->m_created) >= m_mergeWindowMs)
        return false;
    takeFinalState(*command);
    return true;
}

CSliderCustomUndoCommnd::CSliderCustomUndoCommnd(const QString &text,
                                                 const CCEDualString &parameter)
    : CTimedCustomUndoCommnd(text, parameter.toString(), kSliderWindowMs)
{
}

CGraphicsItemPosChangedByKeyEventCustomUndoCommand::
    CGraphicsItemPosChangedByKeyEventCustomUndoCommand(const QString &text,
                                                       const QGraphicsItem *movedItem)
    : CUndoCommand(text), m_movedItem(movedItem)
{
}

bool CGraphicsItemPosChangedByKeyEventCustomUndoCommand::mergeWith(const QUndoCommand *other)
{
    const auto *command =
        dynamic_cast<const CGraphicsItemPosChangedByKeyEventCustomUndoCommand *>(other);
    if (!command || command->m_movedItem != m_movedItem)
        return false;
    takeFinalState(*command);
    return true;
}
