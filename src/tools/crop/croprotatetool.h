#pragma once

#include "editor/dragitem.h"

#include <memory>

class IProcessEngine;

/// The margin around the crop, in which the mouse turns the picture about the view's centre.
class CCropRotateTool : public DragItem
{
    Q_OBJECT

public:
    CCropRotateTool(IProcessEngine *engine, QGraphicsItem *parent);
    ~CCropRotateTool() override;

    /// How wide the margin is depends on the picture.
    void setCropRect(const QRectF &rect, QSizeF picture);

    QRectF boundingRect() const override { return m_rect; }
    void paint(QPainter *, const QStyleOptionGraphicsItem *, QWidget *) override {}

signals:
    /// In degrees, clockwise.
    void angleIncremented(double angle);
    /// The user has turned the picture, and let go.
    void angleIncrementConfirmed();
    /// The user was interrupted: the picture goes back.
    void angleIncrementsCancelled();

protected:
    void startDrag(QGraphicsSceneMouseEvent *event) override;
    void endDrag() override;
    void mouseMoveEvent(QGraphicsSceneMouseEvent *event) override;
    void hoverMoveEvent(QGraphicsSceneHoverEvent *event) override;

private:
    struct Turn;

    void finish(bool cancelled);

    IProcessEngine *m_engine;
    QRectF m_rect;
    std::unique_ptr<Turn> m_turn;
    bool m_hasTurned = false;
    int m_cursor = -1;
};
