#pragma once

#include "undocommand.h"
#include "utils/singleton.h"

#include <QObject>
#include <QUndoStack>

#include <functional>

/// The one history of the opened picture.
///
/// Every step holds the whole state of all registered objects. The first accepted push after a
/// reset is no step: it records the state that the history begins with.
class CUndoController : public QObject, public Singleton<CUndoController>
{
    Q_OBJECT

public:
    /// While one lives, pushed commands are dropped.
    class CommandCreatingLock
    {
    public:
        CommandCreatingLock() { instance().lockCommandCreating(); }
        ~CommandCreatingLock() { instance().unlockCommandCreating(); }
        CommandCreatingLock(const CommandCreatingLock &) = delete;
        CommandCreatingLock &operator=(const CommandCreatingLock &) = delete;
    };
    /// While one lives, values that the engine computes don't become a part of the last step: the
    /// user is changing something, which gets a step of its own.
    class CommandUpdatingLock
    {
    public:
        CommandUpdatingLock() { instance().lockCommandUpdating(); }
        ~CommandUpdatingLock() { instance().unlockCommandUpdating(); }
        CommandUpdatingLock(const CommandUpdatingLock &) = delete;
        CommandUpdatingLock &operator=(const CommandUpdatingLock &) = delete;
    };

    void setProcessEngine(IProcessEngine *engine) { m_processEngine = engine; }
    /// Objects are restored in the order in which they were registered.
    void registerObject(ISerializableInterface *object) { m_objects.append(object); }
    void unregisterObject(ISerializableInterface *object) { m_objects.removeAll(object); }
    const QList<ISerializableInterface *> &objects() const { return m_objects; }

    /// For undo and redo actions, and for the text of the last step.
    QUndoStack *stack() { return &m_stack; }

    /// The step that undo would take back; null when there is none.
    const CUndoCommand *lastStep() const { return stepAt(m_stack.index() - 1); }
    /// Null when there is none, or when something has changed since.
    const CUndoCommand *lastStepIfCurrent() const;

    void lockCommandCreating() { ++m_creatingLocks; }
    void unlockCommandCreating();
    void lockCommandUpdating() { ++m_updatingLocks; }
    void unlockCommandUpdating();

    /// Makes a change that follows from the last step a part of it.
    void amendLastStep(const std::function<void()> &change);

public slots:
    void undo();
    void redo();
    void resetUndoStack();
    /// Undoes the last step and removes it from the history.
    void removeLastStep();
    /// Drops what the user has changed since the last step, and records nothing.
    void dropChange();
    /// For what turns out to be impossible: a change that isn't a step yet, as while a slider
    /// moves, else the last step.
    void takeBackLastChange();
    /// The text is the source text of the step; it is translated where it is shown.
    void createUndoCommand(const QString &actionText = QStringLiteral("Unnamed Command"));
    /// Takes the command over.
    void pushUndoCommand(CUndoCommand *command);
    /// Makes values that the engine computed by itself a part of the last step.
    void onUpdateLastCommand();
    /// Fills a command with the present state, following on the last step.
    void initializeCommand(CUndoCommand *command);

private:
    friend class Singleton<CUndoController>;
    CUndoController();

    bool isAccepting() const;
    /// Whether the picture is corrected as the last step has left it.
    bool isLastStepInForce() const;
    /// Null when there is none.
    CUndoCommand *stepAt(int index) const;
    void printCurrentStack() const;

    QUndoStack m_stack;
    EditingState m_baseState;
    IProcessEngine *m_processEngine = nullptr;
    QList<ISerializableInterface *> m_objects;
    int m_creatingLocks = 0;
    int m_updatingLocks = 0;
    bool m_enabled = false; // from the first picture until the program quits
    bool m_baseStatePending = false;
};
