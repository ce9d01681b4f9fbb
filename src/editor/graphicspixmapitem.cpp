#include "graphicspixmapitem.h"

#include <QPainter>

CGraphicsPixmapItem::CGraphicsPixmapItem(QGraphicsItem *parent) : QGraphicsPixmapItem(parent)
{
    setShapeMode(BoundingRectShape);
    setTransformationMode(Qt::SmoothTransformation);
}

void CGraphicsPixmapItem::show(const QPixmap &pixmap, QSize displaySize)
{
    setDisplaySize(displaySize);
    setPixmap(pixmap);
}

void CGraphicsPixmapItem::setDisplaySize(QSize displaySize)
{
    if (displaySize == m_displaySize)
        return;
    prepareGeometryChange();
    m_displaySize = displaySize;
}

void CGraphicsPixmapItem::clear()
{
    show({}, {});
}

QRectF CGraphicsPixmapItem::boundingRect() const
{
    return isEmpty() ? QRectF() : QRectF(offset(), m_displaySize);
}

QPainterPath CGraphicsPixmapItem::shape() const
{
    QPainterPath path;
    path.addRect(boundingRect());
    return path;
}

void CGraphicsPixmapItem::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    if (isEmpty())
        return;
    painter->setRenderHint(QPainter::SmoothPixmapTransform,
                           transformationMode() == Qt::SmoothTransformation);
    painter->drawPixmap(boundingRect(), pixmap(), pixmap().rect());
}
