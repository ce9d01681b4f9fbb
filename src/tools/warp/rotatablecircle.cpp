#include "rotatablecircle.h"

#include "editor/viewscale.h"

#include <QCursor>
#include <QGraphicsSceneMouseEvent>
#include <QIcon>
#include <QPainter>

#include <cmath>
#include <numbers>
#include <numeric>

namespace {

// In pixels of the screen
constexpr double kMargin = 20;
constexpr double kReach = 6;

double angleOf(QPointF way)
{
    return std::atan2(way.y(), way.x());
}

} // namespace

RotatableCircle::RotatableCircle(QGraphicsItem *parent) : DragItem(parent)
{
    setFlag(ItemIgnoresTransformations);
    setZValue(3);
    setCursor(QCursor(QIcon(":/icons/cursors/warp_rotation_cursor.svg").pixmap(24)));
    connect(this, &DragItem::dragged, this, [this](QPointF way) {
        const double angle = angleOf(m_pressedAt + way) - angleOf(m_pressedAt);
        emit rotationApplied(std::remainder(angle, 2 * std::numbers::pi));
    });
}

void RotatableCircle::setPoints(const QList<QPointF> &points)
{
    const QPointF sum = std::accumulate(points.begin(), points.end(), QPointF());
    const QPointF middle = points.isEmpty() ? QPointF() : sum / points.size();
    m_radius = 0;
    for (const QPointF &point : points)
        m_radius = std::max(m_radius, QLineF(middle, point).length());
    setPos(middle);
    updateRing();
}

void RotatableCircle::updateRing()
{
    prepareGeometryChange();
    m_ringRadius = m_radius * viewScale(scene()) + kMargin;
}

QRectF RotatableCircle::boundingRect() const
{
    const double radius = m_ringRadius + kReach;
    return {-radius, -radius, 2 * radius, 2 * radius};
}

QPainterPath RotatableCircle::shape() const
{
    QPainterPath path;
    path.addEllipse({}, m_ringRadius + kReach, m_ringRadius + kReach);
    path.addEllipse({}, m_ringRadius - kReach, m_ringRadius - kReach);
    return path;
}

void RotatableCircle::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(Qt::black);
    painter->drawEllipse({}, m_ringRadius + 0.5, m_ringRadius + 0.5);
    painter->setPen(Qt::yellow);
    painter->drawEllipse({}, m_ringRadius - 0.5, m_ringRadius - 0.5);
}

void RotatableCircle::startDrag(QGraphicsSceneMouseEvent *event)
{
    m_pressedAt = event->scenePos() - scenePos();
}
