#pragma once

#include <QGraphicsObject>

#include <memory>

/// An item that the user drags with the left button. It never moves itself; it only tells
/// where the mouse goes.
///
/// A drag also ends when the item is hidden or loses the mouse, in which case no release comes.
class DragItem : public QGraphicsObject
{
    Q_OBJECT

public:
    explicit DragItem(QGraphicsItem *parent);
    ~DragItem() override;

    bool isHovered() const { return m_hovered; }

signals:
    void dragStarted();
    /// Tells how far the mouse is from where it was pressed.
    void dragged(QPointF way);
    void dragEnded();
    void hoverChanged();

protected:
    /// Called before the signals.
    virtual void startDrag(QGraphicsSceneMouseEvent *) {}
    virtual void endDrag() {}

    bool sceneEvent(QEvent *event) override;
    void mousePressEvent(QGraphicsSceneMouseEvent *event) override;
    void mouseMoveEvent(QGraphicsSceneMouseEvent *event) override;

private:
    struct Drag;
    std::unique_ptr<Drag> m_drag;
    bool m_hovered = false;
};
