#include "dragitem.h"

#include "dragguard.h"
#include "editor/undocontroller.h"

#include <QGraphicsSceneMouseEvent>

struct DragItem::Drag
{
    explicit Drag(const QCursor &cursor) : guard(cursor) {}

    DragGuard guard;
    CUndoController::CommandUpdatingLock undoLock;
};

DragItem::DragItem(QGraphicsItem *parent) : QGraphicsObject(parent)
{
    setAcceptHoverEvents(true);
    setAcceptedMouseButtons(Qt::LeftButton);
}

DragItem::~DragItem() = default;

void DragItem::mousePressEvent(QGraphicsSceneMouseEvent *event)
{
    m_drag = std::make_unique<Drag>(cursor());
    connect(&m_drag->guard, &DragGuard::interrupted, this, [this] { letGoOfMouse(*this); });
    startDrag(event);
    emit dragStarted();
}

void DragItem::mouseMoveEvent(QGraphicsSceneMouseEvent *event)
{
    if (!(event->buttons() & Qt::LeftButton))
        letGoOfMouse(*this); // the release went elsewhere
    else if (m_drag)
        emit dragged(event->scenePos() - event->buttonDownScenePos(Qt::LeftButton));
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
            emit dragEnded();
        }
        break;
    default:
        break;
    }
    return QGraphicsObject::sceneEvent(event);
}
