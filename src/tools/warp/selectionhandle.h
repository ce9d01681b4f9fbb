#pragma once

#include "editor/dragitem.h"

/// A side or corner of the frame around selected points.
class SelectionHandle : public DragItem
{
    Q_OBJECT

public:
    enum { Type = UserType + 6 };

    /// -1 for the left or top side, 1 for the right or bottom one, 0 for neither.
    SelectionHandle(int x, int y, QGraphicsItem *parent);

    int x() const { return m_x; }
    int y() const { return m_y; }
    void setFrame(const QRectF &frame);

    int type() const override { return Type; }
    QRectF boundingRect() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

private:
    const int m_x;
    const int m_y;
    QLineF m_side; // a point for a corner
    double m_reach = 0;
};
