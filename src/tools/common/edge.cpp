#include "edge.h"

#include "kit/drawing.h"
#include "rectanglenode.h"
#include "toolline.h"

#include <QGraphicsScene>
#include <QPainter>
#include <QWidget>

CEdge::CEdge(CRectangleNode *from, CRectangleNode *to, const QString &name, QGraphicsItem *parent)
    : DragItem(parent), m_from(from), m_to(to)
{
    setObjectName(name);
    setCursor(QCursor(toolCursorPixmap(ArrowSquare)));
    for (CRectangleNode *node : {from, to}) {
        node->addEdge(this);
        connect(node, &CRectangleNode::positionChanged, this, &CEdge::onNodeMoved);
    }
    connect(this, &DragItem::hoverChanged, this, &CEdge::onHoverChanged);
    connect(this, &DragItem::dragged, this, &CEdge::dragBy);
    connect(this, &DragItem::dragCancelled, this, [this] {
        m_from->setPos(m_start.p1());
        m_to->setPos(m_start.p2());
    });
    connect(this, &DragItem::dragEnded, this, [this](Qt::KeyboardModifiers modifiers) {
        if (m_from->pos() != m_start.p1())
            emit moved(modifiers);
    });
}

void CEdge::setColor(const QColor &color)
{
    m_patterns.setColor(color);
    update();
}

void CEdge::setPictureRect(const QRectF &rect)
{
    prepareGeometryChange();
    m_pictureRect = rect;
}

void CEdge::onNodeMoved()
{
    prepareGeometryChange();
    update();
}

std::optional<QLineF> CEdge::wholeLine() const
{
    return lineAcross(m_pictureRect, QLineF(m_from->pos(), m_to->pos()));
}

QPainterPath CEdge::shape() const
{
    return grabStrip(wholeLine(), scene());
}

QRectF CEdge::boundingRect() const
{
    return shape().controlPointRect();
}

void CEdge::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *widget)
{
    const std::optional<QLineF> line = wholeLine();
    if (!line)
        return;
    const QTransform toDevice = painter->transform();
    QRectF clip = toDevice.mapRect(m_pictureRect);
    if (widget)
        clip &= widget->rect();
    const QPixmap &solid = m_patterns.solid(isHovered());
    const QPixmap &dashed = m_patterns.dashed(isHovered());
    const QPointF from = toDevice.map(m_from->pos());
    const QPointF to = toDevice.map(m_to->pos());
    painter->save();
    painter->resetTransform();
    painter->setClipRect(clip, Qt::IntersectClip); // cuts off the last dash, too
    drawToolLine(toDevice.map(line->p1()), from, dashed, false, painter, clip);
    drawToolLine(from, to, solid, true, painter, clip);
    drawToolLine(to, toDevice.map(line->p2()), dashed, false, painter, clip);
    painter->restore();
}

void CEdge::startDrag(QGraphicsSceneMouseEvent *)
{
    m_start = {m_from->pos(), m_to->pos()};
}

void CEdge::dragBy(QPointF way)
{
    // The whole line stops when one of its points would leave the picture.
    way += m_from->bounded(m_start.p1() + way) - (m_start.p1() + way);
    way += m_to->bounded(m_start.p2() + way) - (m_start.p2() + way);
    const QPointF from = m_start.p1() + way;
    if ((m_from->bounded(from) - from).manhattanLength() > 1)
        return;
    m_from->setPos(from);
    m_to->setPos(m_start.p2() + way);
}

void CEdge::onHoverChanged()
{
    m_from->setHighlighted(isHovered());
    m_to->setHighlighted(isHovered());
    update();
}
