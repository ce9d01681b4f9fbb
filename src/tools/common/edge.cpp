#include "edge.h"

#include "dragguard.h"
#include "kit/drawing.h"
#include "rectanglenode.h"
#include "toolline.h"

#include <QGraphicsScene>
#include <QGraphicsSceneMouseEvent>
#include <QPainter>

namespace {

QIcon lineIcon(const char *name)
{
    return QIcon(QString(":/icons/tiltshift/line_%1.svg").arg(name));
}

} // namespace

struct CEdge::Drag
{
    DragGuard guard;
    QPointF pressed;
    QPointF from;
    QPointF to;
};

CEdge::CEdge(CRectangleNode *from, CRectangleNode *to, const QString &name, QGraphicsItem *parent)
    : QGraphicsObject(parent),
      m_from(from),
      m_to(to),
      m_patterns({lineIcon("full_idle"), lineIcon("full_hover"), lineIcon("dash_idle"),
                  lineIcon("dash_hover")})
{
    setObjectName(name);
    setAcceptHoverEvents(true);
    setCursor(QCursor(toolCursorPixmap(ArrowSquare)));
    for (CRectangleNode *node : {from, to}) {
        node->addEdge(this);
        connect(node, &CRectangleNode::positionChanged, this, &CEdge::onNodeMoved);
    }
}

CEdge::~CEdge() = default;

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
    const QPixmap &solid = m_patterns.pixmap(m_highlighted ? 1 : 0);
    const QPixmap &dashed = m_patterns.pixmap(m_highlighted ? 3 : 2);
    const QPointF from = toDevice.map(m_from->pos());
    const QPointF to = toDevice.map(m_to->pos());
    painter->save();
    painter->resetTransform();
    painter->setClipRect(clip, Qt::IntersectClip); // the last dash, too
    drawToolLine(toDevice.map(line->p1()), from, dashed, false, painter, clip);
    drawToolLine(from, to, solid, true, painter, clip);
    drawToolLine(to, toDevice.map(line->p2()), dashed, false, painter, clip);
    painter->restore();
}

void CEdge::mousePressEvent(QGraphicsSceneMouseEvent *event)
{
    if (event->buttons() != Qt::LeftButton) {
        event->ignore();
        return;
    }
    m_drag.reset(new Drag{DragGuard(cursor()), event->scenePos(), m_from->pos(), m_to->pos()});
    connect(
        &m_drag->guard, &DragGuard::interrupted, this, [this] { letGoOfMouse(*this); },
        Qt::QueuedConnection);
}

void CEdge::mouseMoveEvent(QGraphicsSceneMouseEvent *event)
{
    if (!m_drag)
        return;
    // Where one point would leave the picture, the whole line stays back with it.
    QPointF way = event->scenePos() - m_drag->pressed;
    way += m_from->bounded(m_drag->from + way) - (m_drag->from + way);
    way += m_to->bounded(m_drag->to + way) - (m_drag->to + way);
    const QPointF from = m_drag->from + way;
    if ((m_from->bounded(from) - from).manhattanLength() > 1)
        return;
    m_from->setPos(from);
    m_to->setPos(m_drag->to + way);
}

void CEdge::mouseReleaseEvent(QGraphicsSceneMouseEvent *event)
{
    if (!m_drag || event->buttons() & Qt::LeftButton)
        return;
    const QPointF start = std::exchange(m_drag, nullptr)->from;
    if (m_from->pos() != start)
        emit moved(event->modifiers());
}

void CEdge::cancelDrag()
{
    if (const auto drag = std::exchange(m_drag, nullptr)) {
        m_from->setPos(drag->from);
        m_to->setPos(drag->to);
    }
}

bool CEdge::sceneEvent(QEvent *event)
{
    if (event->type() == QEvent::UngrabMouse)
        cancelDrag(); // no release will come
    return QGraphicsObject::sceneEvent(event);
}

void CEdge::hoverEnterEvent(QGraphicsSceneHoverEvent *)
{
    setHighlighted(true);
}

void CEdge::hoverLeaveEvent(QGraphicsSceneHoverEvent *)
{
    setHighlighted(false);
}

void CEdge::setHighlighted(bool highlighted)
{
    m_highlighted = highlighted;
    m_from->setHighlighted(highlighted);
    m_to->setHighlighted(highlighted);
    update();
}
