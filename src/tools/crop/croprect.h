#pragma once

#include "editor/dragitem.h"
#include "editor/undocontroller.h"

#include <optional>

/// The frame of the crop with its lines of thirds. It is dragged as a whole, or nudged with the
/// arrow keys.
class CCropRect : public DragItem
{
    Q_OBJECT

public:
    explicit CCropRect(QGraphicsItem *parent);

    /// In the coordinates of the scene.
    void setCropRect(const QRectF &rect);
    void setHighlighted(bool highlighted);
    void setGridVisible(bool visible);

    QRectF boundingRect() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

signals:
    void nudged(QPointF step);
    /// A key was released.
    void nudgeEnded();

protected:
    bool sceneEvent(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;

private:
    QSizeF m_size;
    QPointF m_step; // by the arrow keys held down
    std::optional<CUndoController::CommandUpdatingLock> m_nudge;
    bool m_highlighted = false;
    bool m_gridVisible = true;
};
