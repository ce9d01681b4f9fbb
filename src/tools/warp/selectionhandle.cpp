#include "selectionhandle.h"

#include "editor/viewscale.h"

#include <QPainter>

namespace {

constexpr double kReach = 6; // pixels of the screen

Qt::CursorShape cursorFor(int x, int y)
{
    if (x == 0)
        return Qt::SizeVerCursor;
    if (y == 0)
        return Qt::SizeHorCursor;
    return x == y ? Qt::SizeFDiagCursor : Qt::SizeBDiagCursor;
}

} // namespace

SelectionHandle::SelectionHandle(int x, int y, QGraphicsItem *parent)
    : DragItem(parent), m_x(x), m_y(y)
{
    setCursor(cursorFor(x, y));
    setZValue(x != 0 && y != 0 ? 4 : 3);
}

void SelectionHandle::setFrame(const QRectF &frame)
{
    prepareGeometryChange();
    m_reach = kReach / viewScale(scene());
    m_side = {m_x > 0 ? frame.right() : frame.left(), m_y > 0 ? frame.bottom() : frame.top(),
              m_x < 0 ? frame.left() : frame.right(), m_y < 0 ? frame.top() : frame.bottom()};
}

QRectF SelectionHandle::boundingRect() const
{
    return QRectF(m_side.p1(), m_side.p2()).adjusted(-m_reach, -m_reach, m_reach, m_reach);
}

void SelectionHandle::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    const QLineF side = painter->worldTransform().map(m_side);
    painter->setWorldMatrixEnabled(false);
    QPen pen(Qt::black, 1);
    if (side.length() > 0) {
        painter->setPen(pen);
        painter->drawLine(side);
        pen.setColor(Qt::yellow);
        pen.setDashPattern({4, 4});
        painter->setPen(pen);
        painter->drawLine(side);
    }
    painter->setPen(Qt::yellow);
    painter->setBrush(Qt::black);
    const QPointF middle = side.center();
    painter->drawRect(QRectF(middle.x() - 4, middle.y() - 4, 8, 8));
    painter->setWorldMatrixEnabled(true);
}
