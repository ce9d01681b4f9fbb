#pragma once

#include <QCursor>
#include <QGraphicsObject>

#include <memory>

/// An item that the user drags with the left button. It never moves itself; it only reports where
/// the mouse goes.
///
/// A drag without a release is cancelled: the item was hidden, lost the mouse, or another window
/// took over. Whoever follows the drag then goes back to where it began.
class DragItem : public QGraphicsObject
{
    Q_OBJECT

public:
    explicit DragItem(QGraphicsItem *parent = nullptr);
    ~DragItem() override;

    bool isHovered() const { return m_hovered; }
    bool isDragged() const { return m_drag != nullptr; }

signals:
    void dragStarted();
    /// How far the mouse is from where it was pressed.
    void dragged(QPointF way);
    /// The user has let go.
    void dragEnded(Qt::KeyboardModifiers modifiers);
    void dragCancelled();
    void hoverChanged();

protected:
    /// As if the mouse had been pressed on the item.
    void beginDrag(QGraphicsSceneMouseEvent *event);
    virtual QCursor dragCursor() const { return cursor(); }
    // Called before the signals
    virtual void startDrag(QGraphicsSceneMouseEvent *) {}
    virtual void endDrag() {}

    bool sceneEvent(QEvent *event) override;
    void mousePressEvent(QGraphicsSceneMouseEvent *event) override;
    void mouseMoveEvent(QGraphicsSceneMouseEvent *event) override;
    void mouseReleaseEvent(QGraphicsSceneMouseEvent *event) override;

private:
    struct Drag;
    std::unique_ptr<Drag> m_drag;
    bool m_hovered = false;
};
