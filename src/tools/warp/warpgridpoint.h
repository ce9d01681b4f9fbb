#pragma once

#include "editor/dragitem.h"

#include <QColor>

/// A point of the warp lattice. Its look shows whether it is selected, has been moved, and how much
/// of a change it would take.
class CWarpGridPoint : public DragItem
{
    Q_OBJECT

public:
    enum { Type = UserType + 3 };

    struct Look
    {
        QColor fill;
        bool selected = false;
        bool moved = false;
        bool operator==(const Look &) const = default;
    };

    explicit CWarpGridPoint(QGraphicsItem *parent);

    void setLook(const Look &look);
    const Look &look() const { return m_look; }

    int type() const override { return Type; }
    QRectF boundingRect() const override;
    QPainterPath shape() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

signals:
    void pressed(Qt::KeyboardModifiers modifiers);
    void doubleClicked();

protected:
    void startDrag(QGraphicsSceneMouseEvent *event) override;
    void mouseDoubleClickEvent(QGraphicsSceneMouseEvent *event) override;

private:
    Look m_look;
};
