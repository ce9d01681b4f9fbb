#pragma once

#include "bridge/cedualstring.h"
#include "editor/undocommand.h"

#include <QElapsedTimer>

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

/// A point or line moved by the user. All moves of one, before another is moved, are one step.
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
