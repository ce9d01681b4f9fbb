#include "loupemark.h"

#include "editor/basegraphicsscene.h"

#include <QCursor>
#include <QPainter>

LoupeMark::LoupeMark(CBaseGraphicsScene *scene, QPointF position) : m_scene(scene)
{
    setFlags(ItemIsMovable | ItemIgnoresTransformations | ItemSendsGeometryChanges);
    setCursor(Qt::CrossCursor);
    setPos(position);
}

QRectF LoupeMark::boundingRect() const
{
    return {-12, -12, 24, 24};
}

void LoupeMark::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    for (const QPen &pen : {QPen(QColor(0, 0, 0, 160), 4), QPen(Qt::white, 2)}) {
        painter->setPen(pen);
        painter->drawEllipse(QPointF(), 8, 8);
    }
}

void LoupeMark::mousePressEvent(QGraphicsSceneMouseEvent *event)
{
    CLoupeTarget::mousePressEvent(event);
    m_pressed = true;
    m_scene->attachLoupe(this, false);
}

void LoupeMark::mouseReleaseEvent(QGraphicsSceneMouseEvent *event)
{
    CLoupeTarget::mouseReleaseEvent(event);
    m_pressed = false;
    m_scene->detachLoupe(this);
}

QVariant LoupeMark::itemChange(GraphicsItemChange change, const QVariant &value)
{
    if (change == ItemPositionHasChanged)
        emit positionChanged(value.toPointF());
    return CLoupeTarget::itemChange(change, value);
}
