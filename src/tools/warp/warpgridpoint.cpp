#include "warpgridpoint.h"

#include <QGraphicsSceneMouseEvent>
#include <QPainter>

namespace {

// In pixels of the screen
constexpr double kRadius = 5;
constexpr double kChosenRadius = 6;
constexpr double kReach = 7; // in the densest lattice a selection can still begin between points

} // namespace

CWarpGridPoint::CWarpGridPoint(QGraphicsItem *parent) : DragItem(parent)
{
    setFlag(ItemIgnoresTransformations);
    setZValue(1);
}

void CWarpGridPoint::setLook(const Look &look)
{
    if (look == m_look)
        return;
    m_look = look;
    setZValue(look.selected ? 2 : 1);
    update();
}

QRectF CWarpGridPoint::boundingRect() const
{
    return {-kReach, -kReach, 2 * kReach, 2 * kReach};
}

QPainterPath CWarpGridPoint::shape() const
{
    QPainterPath path;
    path.addEllipse(boundingRect());
    return path;
}

void CWarpGridPoint::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    const double radius = m_look.selected || m_look.moved ? kChosenRadius : kRadius;
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(QPen(QColor(0, 0, 0, 160), 1));
    painter->setBrush(m_look.fill);
    painter->drawEllipse({}, radius, radius);
    if (m_look.selected) {
        painter->setPen(QPen(Qt::yellow, 2));
        painter->drawEllipse({}, 3.0, 3.0);
    } else if (m_look.moved) {
        painter->setPen(Qt::NoPen);
        painter->setBrush(Qt::yellow);
        painter->drawEllipse({}, 2.0, 2.0);
    }
}

void CWarpGridPoint::startDrag(QGraphicsSceneMouseEvent *event)
{
    emit pressed(event->modifiers());
}

void CWarpGridPoint::mouseDoubleClickEvent(QGraphicsSceneMouseEvent *)
{
    emit doubleClicked();
}
