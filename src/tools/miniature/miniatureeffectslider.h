#pragma once

#include "editor/dragitem.h"
#include "editor/sceneiteminterface.h"
#include "editor/undocontroller.h"

#include <optional>

/// The small slider on the picture that sets how strongly one side blurs, from 0 to 100.
///
/// It is a round button on the line, and unfolds under the mouse.
class MiniatureEffectSlider : public DragItem, public ISceneItemInterface
{
    Q_OBJECT

public:
    MiniatureEffectSlider(const QString &name, QGraphicsItem *parent);

    int value() const { return m_value; }
    /// Without a signal.
    void setValue(int value);
    /// Beside a point of the scene, on the line that goes through it.
    void setPlace(QPointF point, double angle);

    bool claimsPointInView() const override { return true; }
    QRectF boundingRect() const override;
    QPainterPath shape() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

signals:
    /// By the user.
    void valueChanged(int value);
    /// The user has finished a change.
    void changedManually();

protected:
    void startDrag(QGraphicsSceneMouseEvent *event) override;
    void mouseMoveEvent(QGraphicsSceneMouseEvent *event) override;
    void mouseDoubleClickEvent(QGraphicsSceneMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;

private:
    QRectF handleRect() const;
    void changeTo(int value);
    void changeToPosition(double x);
    /// Unfolds it while the mouse is over it or drags it.
    void updateExpansion();
    void endKeyChange();

    int m_value = 0;
    bool m_expanded = false;
    int m_valueBefore = 0; // the present drag
    std::optional<CUndoController::CommandUpdatingLock> m_keyChange;
};
