#include "undocommand.h"

#include "processing/iprocessengine.h"
#include "undocontroller.h"
#include "utils/log.h"

#include <QApplication>
#include <QMenuBar>

void CUndoCommand::captureInitialState(IProcessEngine *engine,
                                       const QList<ISerializableInterface *> &objects,
                                       const EditingState &initialState)
{
    m_processEngine = engine;
    m_objects = objects;
    m_initialState = initialState;
    QWidget *const focused = QApplication::focusWidget();
    // The menu bar has the keyboard only while the user walks through it.
    m_focusWidget = qobject_cast<QMenuBar *>(focused) ? nullptr : focused;
    captureFinalState();
}

void CUndoCommand::captureFinalState()
{
    m_finalState.clear();
    for (const ISerializableInterface *object : std::as_const(m_objects))
        m_finalState.insert(object->identifier(), object->serialize());
}

void CUndoCommand::takeFinalState(const CUndoCommand &other)
{
    m_finalState = other.m_finalState;
    setObsolete(m_finalState == m_initialState && !hasOtherEffects());
}

void CUndoCommand::undo()
{
    restore(m_initialState);
}

void CUndoCommand::redo()
{
    if (m_skipFirstRedo)
        m_skipFirstRedo = false;
    else
        restore(m_finalState);
}

void CUndoCommand::restore(const EditingState &state)
{
    if (!CHECK("CUndoCommand::restore", m_processEngine))
        return;
    // The objects must not record what they do while they are restored.
    const CUndoController::CommandCreatingLock lock;

    const QString engineId = m_processEngine->identifier();
    const bool known = m_initialState.contains(engineId) && m_finalState.contains(engineId);
    const bool reprocess = known ? m_processEngine->isImageProcessingNeeded(
                                       m_initialState[engineId], m_finalState[engineId])
                                 : state.contains(engineId);
    for (ISerializableInterface *object : std::as_const(m_objects)) {
        if (const auto found = state.constFind(object->identifier()); found != state.cend())
            object->deserialize(*found, reprocess, text());
    }
    if (m_focusWidget && m_focusWidget->isVisible())
        m_focusWidget->setFocus();
}
