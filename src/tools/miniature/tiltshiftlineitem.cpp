#include "tiltshiftlineitem.h"

#include "editor/linepatterns.h"
#include "kit/drawing.h"
#include "tools/common/toolline.h"

#include <QCursor>
#include <QPainter>

namespace {

QCursor moveCursor(double angle)
{
    const QPixmap arrows = toolCursorPixmap(ArrowVertical);
    return QCursor(arrows.transformed(QTransform().rotate(angle), Qt::SmoothTransformation));
}

} // namespace

CTiltShiftLineItem::CTiltShiftLineItem(const QString &name, const CLineIconSet &icons, bool solid,
                                       QGraphicsItem *parent)
    : DragItem(parent), m_icons(icons), m_solid(solid)
{
    setObjectName(name);
    connect(this, &DragItem::hoverChanged, this, [this] { update(); });
}

void CTiltShiftLineItem::setPlace(QPointF point, double angle, const QRectF &picture)
{
    prepareGeometryChange();
    m_picture = picture;
    m_line = lineAcross(picture, QLineF::fromPolar(1, -angle).translated(point));
    setCursor(moveCursor(angle));
}

QRectF CTiltShiftLineItem::boundingRect() const
{
    return shape().controlPointRect();
}

QPainterPath CTiltShiftLineItem::shape() const
{
    return grabStrip(m_line, scene());
}

void CTiltShiftLineItem::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *widget)
{
    if (!m_line)
        return;
    painter->setClipRect(m_picture, Qt::IntersectClip); // the last dash, too
    const QPixmap &pattern = m_solid ? m_icons.solid(isHovered()) : m_icons.dashed(isHovered());
    drawToolLine(painter->transform().map(m_line->p1()), painter->transform().map(m_line->p2()),
                 pattern, m_solid, painter, widget ? QRectF(widget->rect()) : QRectF());
}
