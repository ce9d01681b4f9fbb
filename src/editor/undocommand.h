#pragma once

#include <QByteArray>
#include <QList>
#include <QMap>
#include <QPointer>
#include <QUndoCommand>
#include <QWidget>

class IProcessEngine;
class ISerializableInterface;

/// The states of all registered objects at one moment, by their identifiers.
using EditingState = QMap<QString, QByteArray>;

/// One step of the history: the whole state before it and after it.
///
/// The change was made before the command is pushed, so the first `redo` does nothing. Undoing and
/// redoing give the keyboard back to the control that the user made it with.
class CUndoCommand : public QUndoCommand
{
public:
    using QUndoCommand::QUndoCommand;

    void undo() override;
    void redo() override;
    int id() const override { return 1; }

    /// Takes the state before the step as given, and the state after it from the objects.
    void captureInitialState(IProcessEngine *engine, const QList<ISerializableInterface *> &objects,
                             const EditingState &initialState);
    void captureFinalState();

    const EditingState &initialState() const { return m_initialState; }
    void setInitialState(const EditingState &state) { m_initialState = state; }
    const EditingState &finalState() const { return m_finalState; }
    /// For steps that become one. Nothing is left of them when they cancel each other out.
    void takeFinalState(const CUndoCommand &other);

    /// Whether the step matters although no object's state changed.
    virtual bool hasOtherEffects() const { return false; }

private:
    void restore(const EditingState &state);

    EditingState m_initialState;
    EditingState m_finalState;
    IProcessEngine *m_processEngine = nullptr;
    QList<ISerializableInterface *> m_objects;
    QPointer<QWidget> m_focusWidget;
    bool m_skipFirstRedo = true;
};
