#pragma once

#include <QGraphicsObject>

class SelectionHandle;

/// A frame around the selected points. Pulling its sides and corners scales them about their
/// middle.
class MovableSelectionRect : public QGraphicsObject
{
    Q_OBJECT

public:
    explicit MovableSelectionRect(QGraphicsItem *parent);

    /// Fewer than two points, or points in one line, have no frame.
    void setPoints(const QList<QPointF> &points);
    /// The frame keeps its distance on the screen; call it when the view's scale has changed.
    void updateFrame();

    QRectF boundingRect() const override { return {}; }
    void paint(QPainter *, const QStyleOptionGraphicsItem *, QWidget *) override {}

signals:
    void moveStarted();
    /// By how much since the frame was taken, across and down.
    void scaleApplied(QPointF scale);
    void moveFinished();
    void moveCancelled();

private:
    QPointF scaleAt(QPointF way, const SelectionHandle &handle) const;

    QList<SelectionHandle *> m_handles;
    QRectF m_bounds;
    QPointF m_middle;
    struct
    {
        QRectF frame;
        QPointF middle;
    } m_pressed;
    QRectF m_frame;
};
