#pragma once

#include "editor/dragitem.h"

/// A ring around the selected points. Dragging it turns them about their middle.
class RotatableCircle : public DragItem
{
    Q_OBJECT

public:
    enum { Type = UserType + 6 };

    explicit RotatableCircle(QGraphicsItem *parent);

    void setPoints(const QList<QPointF> &points);
    /// The ring keeps its distance on the screen; call it when the view's scale has changed.
    void updateRing();

    int type() const override { return Type; }
    QRectF boundingRect() const override;
    QPainterPath shape() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

signals:
    /// Radians since the ring was taken, clockwise as seen.
    void rotationApplied(double angle);

protected:
    void startDrag(QGraphicsSceneMouseEvent *event) override;

private:
    QPointF m_pressedAt;     // from the middle
    double m_radius = 0;     // of the points, in pixels of the picture
    double m_ringRadius = 0; // in pixels of the screen
};
