#pragma once

#include "bridge/cedualstring.h"
#include "undocommand.h"

#include <QElapsedTimer>
#include <QTemporaryDir>

class QGraphicsItem;

/// A burst of changes to one parameter: those within a time from the first are one step.
class CTimedCustomUndoCommnd : public CUndoCommand
{
public:
    bool mergeWith(const QUndoCommand *other) override;

protected:
    CTimedCustomUndoCommnd(const QString &text, const QString &parameter, int mergeWindowMs);

private:
    QString m_parameter;
    int m_mergeWindowMs;
    QElapsedTimer m_created;
};

/// A slider moved by the user.
class CSliderCustomUndoCommnd : public CTimedCustomUndoCommnd
{
public:
    CSliderCustomUndoCommnd(const QString &text, const CCEDualString &parameter);
    int id() const override { return 2; }
};

/// A point or line that the arrow keys nudge.
class CGraphicsItemPosChangedByKeyEventCustomUndoCommand : public CUndoCommand
{
public:
    CGraphicsItemPosChangedByKeyEventCustomUndoCommand(const QString &text,
                                                       const QGraphicsItem *movedItem);
    int id() const override { return 4; }
    bool mergeWith(const QUndoCommand *other) override;

private:
    const QGraphicsItem *m_movedItem; // only compared
};

/// A calibration module deleted from disk. Build it before the file goes: it keeps a copy.
class CCafDeleteUndoCommand : public CUndoCommand
{
public:
    CCafDeleteUndoCommand(const QString &text, const QString &moduleName);
    int id() const override { return 5; }
    void undo() override;
    void redo() override;
    bool mergeWith(const QUndoCommand *other) override;
    bool hasOtherEffects() const override { return !m_modulePath.isEmpty(); }

private:
    QString m_moduleName;
    QString m_modulePath; // empty when there is nothing to bring back
    QTemporaryDir m_backupFolder;
    QString m_backupPath;
};

/// A change of the miniature effect.
class TiltShiftUndoCommand : public CUndoCommand
{
public:
    using CUndoCommand::CUndoCommand;
    int id() const override { return 6; }
};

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
