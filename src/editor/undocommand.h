#pragma once

#include <QByteArray>
#include <QList>
#include <QMap>
#include <QUndoCommand>

class IProcessEngine;
class ISerializableInterface;

/// The states of all registered objects at one moment, by their identifiers.
using EditingState = QMap<QString, QByteArray>;

/// One step of the history: the whole state before it and after it.
///
/// The change was made before the command is pushed, so the first `redo` does nothing.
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
    const EditingState &finalState() const { return m_finalState; }
    void takeFinalState(const CUndoCommand &other) { m_finalState = other.m_finalState; }

    /// Whether the step matters although no object's state changed.
    virtual bool hasOtherEffects() const { return false; }

private:
    void restore(const EditingState &state);

    EditingState m_initialState;
    EditingState m_finalState;
    IProcessEngine *m_processEngine = nullptr;
    QList<ISerializableInterface *> m_objects;
    bool m_skipFirstRedo = true;
};
