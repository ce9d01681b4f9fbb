#include "undocontroller.h"

#include "processing/iprocessengine.h"
#include "utils/log.h"

#include <QCoreApplication>

#include <algorithm>
#include <memory>

using JUV_NAMESPACE::writeLog;

CUndoController::CUndoController()
{
    connect(qApp, &QCoreApplication::aboutToQuit, this, [this] { m_enabled = false; });
}

void CUndoController::unlockCommandCreating()
{
    if (CHECK("CUndoController::unlockCommandCreating", m_creatingLocks > 0))
        --m_creatingLocks;
}

void CUndoController::unlockCommandUpdating()
{
    if (CHECK("CUndoController::unlockCommandUpdating", m_updatingLocks > 0))
        --m_updatingLocks;
}

void CUndoController::undo()
{
    m_stack.undo();
    printCurrentStack();
}

void CUndoController::redo()
{
    m_stack.redo();
    printCurrentStack();
}

void CUndoController::resetUndoStack()
{
    m_creatingLocks = 0;
    m_updatingLocks = 0;
    m_enabled = true;
    m_baseStatePending = true;
    m_stack.clear();
    printCurrentStack();
}

void CUndoController::removeLastStep()
{
    CUndoCommand *step = stepAt(m_stack.index() - 1);
    if (!step)
        return;
    step->undo();
    // The stack drops obsolete steps when it comes to them. Those above would lead back to this
    // one.
    for (int i = m_stack.index() - 1; i < m_stack.count(); ++i)
        stepAt(i)->setObsolete(true);
    m_stack.undo();
    while (m_stack.canRedo())
        m_stack.redo();
    printCurrentStack();
}

void CUndoController::dropChange()
{
    if (!isAccepting() || m_baseStatePending)
        return;
    CUndoCommand change;
    initializeCommand(&change);
    if (change.finalState() != change.initialState())
        change.undo();
}

void CUndoController::takeBackLastChange()
{
    if (isLastStepInForce())
        removeLastStep();
    else
        dropChange();
}

void CUndoController::createUndoCommand(const QString &actionText)
{
    if (!CHECK("CUndoController::createUndoCommand", !actionText.isEmpty()))
        return;
    if (actionText == "Reset All" && m_stack.count() == 0)
        return;
    pushUndoCommand(new CUndoCommand(actionText));
}

void CUndoController::pushUndoCommand(CUndoCommand *command)
{
    std::unique_ptr<CUndoCommand> owned(command);
    if (!command || !isAccepting())
        return;
    if (m_baseStatePending) {
        command->captureInitialState(m_processEngine, m_objects, {});
        m_baseState = command->finalState();
        m_baseStatePending = false;
        return;
    }
    initializeCommand(command);
    // Pushing would drop the steps that can be redone.
    if (command->finalState() == command->initialState() && !command->hasOtherEffects())
        return;
    m_stack.push(owned.release());
    printCurrentStack();
}

void CUndoController::onUpdateLastCommand()
{
    amendLastStep([] {});
}

void CUndoController::amendLastStep(const std::function<void()> &change)
{
    // A change that still waits for a step of its own must not slip into this one.
    CUndoCommand *step =
        m_updatingLocks == 0 && isLastStepInForce() ? stepAt(m_stack.index() - 1) : nullptr;
    change();
    if (!step)
        return;
    step->captureFinalState();
    if (CUndoCommand *const next = stepAt(m_stack.index())) // which can be redone
        next->setInitialState(step->finalState());
}

void CUndoController::initializeCommand(CUndoCommand *command)
{
    const CUndoCommand *step = lastStep();
    command->captureInitialState(m_processEngine, m_objects,
                                 step ? step->finalState() : m_baseState);
}

const CUndoCommand *CUndoController::lastStepIfCurrent() const
{
    const CUndoCommand *step = lastStep();
    const auto isAsRecorded = [step](const ISerializableInterface *object) {
        return step->finalState().value(object->identifier()) == object->serialize();
    };
    return step && std::all_of(m_objects.begin(), m_objects.end(), isAsRecorded) ? step : nullptr;
}

bool CUndoController::isLastStepInForce() const
{
    const CUndoCommand *step = lastStep();
    return step && m_processEngine &&
           !m_processEngine->isImageProcessingNeeded(
               step->finalState().value(m_processEngine->identifier()),
               m_processEngine->serialize());
}

bool CUndoController::isAccepting() const
{
    return m_enabled && m_creatingLocks == 0 && m_processEngine &&
           m_processEngine->isPictureLoaded() && !m_objects.isEmpty();
}

CUndoCommand *CUndoController::stepAt(int index) const
{
    return const_cast<CUndoCommand *>(static_cast<const CUndoCommand *>(m_stack.command(index)));
}

void CUndoController::printCurrentStack() const
{
    constexpr const char *kFunction = "CUndoController::printCurrentStack";
    writeLog('D', kFunction, "Current undo stack:");
    writeLog('D', kFunction, "<empty>"); // the row of the state that the history begins with
    for (int i = 0; i < m_stack.count(); ++i)
        writeLog('D', kFunction, QStringLiteral("#%1 - %2").arg(i + 1).arg(m_stack.text(i)));
    writeLog('D', kFunction, QStringLiteral("Stack position - %1\n").arg(m_stack.index()));
}
