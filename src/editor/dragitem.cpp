#include "dragitem.h"

#include "dragguard.h"
#include "undocontroller.h"

#include <QGraphicsSceneMouseEvent>

struct DragItem::Drag
{
    Drag(const QCursor &cursor, QPointF start) : guard(cursor), start(start) {}

    DragGuard guard;
    CUndoController::CommandUpdatingLock undoLock;
    const QPointF start;
};

DragItem::DragItem(QGraphicsItem *parent) : QGraphicsObject(parent)
{
    setAcceptHoverEvents(true);
    setAcceptedMouseButtons(Qt::LeftButton);
}

DragItem::~DragItem() = default;

void DragItem::mousePressEvent(QGraphicsSceneMouseEvent *event)
{
    if (event->buttons() == Qt::LeftButton)
        beginDrag(event);
    else
        event->ignore();
}

void DragItem::beginDrag(QGraphicsSceneMouseEvent *event)
{
    m_drag = std::make_unique<Drag>(dragCursor(), event->scenePos());
    connect(
        &m_drag->guard, &DragGuard::interrupted, this, [this] { letGoOfMouse(*this); },
        Qt::QueuedConnection);
    startDrag(event);
    emit dragStarted();
}

void DragItem::mouseMoveEvent(QGraphicsSceneMouseEvent *event)
{
    if (!(event->buttons() & Qt::LeftButton))
        letGoOfMouse(*this); // the release went elsewhere
    else if (m_drag)
        emit dragged(event->scenePos() - m_drag->start);
}

void DragItem::mouseReleaseEvent(QGraphicsSceneMouseEvent *event)
{
    if (!m_drag || event->buttons() & Qt::LeftButton)
        return;
    endDrag();
    m_drag.reset();
    letGoOfMouse(*this);
    emit dragEnded(event->modifiers());
}

bool DragItem::sceneEvent(QEvent *event)
{
    switch (event->type()) {
    case QEvent::GraphicsSceneHoverEnter:
    case QEvent::GraphicsSceneHoverLeave:
        m_hovered = event->type() == QEvent::GraphicsSceneHoverEnter;
        emit hoverChanged();
        break;
    case QEvent::UngrabMouse: // follows the release, too
        if (m_drag) {
            endDrag();
            m_drag.reset();
            emit dragCancelled();
        }
        break;
    default:
        break;
    }
    return QGraphicsObject::sceneEvent(event);
}
