#include "rectanglenode.h"

#include "arrowkeys.h"
#include "corrections/focuscontroller.h"
#include "edge.h"
#include "editor/basegraphicsscene.h"
#include "editor/basegraphicsview.h"
#include "editor/loupegraphicsitem.h"
#include "editor/viewscale.h"
#include "kit/drawing.h"
#include "utils/settings.h"

#include <QGraphicsSceneMouseEvent>
#include <QKeyEvent>
#include <QPainter>

#include <algorithm>

namespace {

constexpr int kIconSize = 25;
constexpr int kUsualLoupeReleaseMs = 1500;

QIcon pointIcon(const char *state)
{
    return QIcon(QString(":/icons/keystoning/line-point%1.svg").arg(state));
}

QPointF scenePoint(const QGraphicsView &view, QPoint cursor)
{
    return view.viewportTransform().inverted().map(QPointF(view.viewport()->mapFromGlobal(cursor)));
}

} // namespace

CRectangleNode::CRectangleNode(const QString &name, Bounds bounds, QGraphicsItem *parent)
    : CLoupeTarget(parent), m_bounds(std::move(bounds))
{
    setObjectName(name);
    setFlags(ItemIsFocusable | ItemIgnoresTransformations | ItemSendsGeometryChanges);
    setZValue(1); // over the lines
    connect(&m_loupeRelease, &QTimer::timeout, this, &CRectangleNode::releaseLoupe);
    connect(this, &DragItem::hoverChanged, this, [this] { setHighlighted(isHovered()); });
    connect(this, &DragItem::dragCancelled, this, [this] { setPos(m_hold.start); });
    connect(this, &DragItem::dragEnded, this, [this](Qt::KeyboardModifiers modifiers) {
        if (pos() != m_hold.start || m_hold.isUnderWay)
            emit moved(modifiers);
    });
}

void CRectangleNode::setHighlighted(bool highlighted)
{
    m_highlighted = highlighted;
    update();
}

bool CRectangleNode::isInHand() const
{
    return isDragged() || m_movedByKeys ||
           std::any_of(m_edges.begin(), m_edges.end(), std::mem_fn(&CEdge::isDragged));
}

QRectF CRectangleNode::boundingRect() const
{
    return {-kIconSize / 2.0, -kIconSize / 2.0, kIconSize, kIconSize};
}

void CRectangleNode::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    static const QIcon s_idle = pointIcon("");
    static const QIcon s_hovered = pointIcon("-hover");
    static const QIcon s_focused = pointIcon("-focused");
    static const QIcon s_pressed = pointIcon("-pressed");
    const QIcon &icon = isInteracting() ? s_pressed
                        : hasFocus()    ? s_focused
                                        : (m_highlighted ? s_hovered : s_idle);
    icon.paint(painter, QRect(-kIconSize / 2, -kIconSize / 2, kIconSize, kIconSize));
}

void CRectangleNode::paintLoupeOverlay(QPainter *painter) const
{
    const QTransform toDevice = painter->transform();
    const double rim = CLoupeGraphicsItem::diameter() / 2;
    const double gap = CLoupeGraphicsItem::gapRadius();
    for (const CEdge *edge : m_edges) {
        const QLineF line(edge->from()->pos(), edge->to()->pos());
        if (!edge->isVisible() || line.isNull()) // it has no direction yet
            continue;
        const QPointF along = (line.p2() - line.p1()) / line.length();
        for (const double side : {-1, 1})
            drawToolLine(toDevice.map(side * rim * along), toDevice.map(side * gap * along),
                         edge->loupePattern(), true, painter, {});
    }
}

// ---- Dragging

void CRectangleNode::mousePressEvent(QGraphicsSceneMouseEvent *event)
{
    if (event->buttons() != Qt::LeftButton) {
        event->ignore();
        return;
    }
    QEvent press(kItemPressEvent);
    QCoreApplication::sendEvent(this, &press);
    startMouseDrag(event);
}

void CRectangleNode::startMouseDrag(QGraphicsSceneMouseEvent *event)
{
    setFocus(Qt::MouseFocusReason);
    if (scene()->mouseGrabberItem() != this)
        grabMouse();
    beginDrag(event);
}

void CRectangleNode::startDrag(QGraphicsSceneMouseEvent *event)
{
    m_hold = {pos(), pos() - event->scenePos(), event->screenPos(),
              event->type() == QEvent::GraphicsSceneMouseMove};
    holdLoupe(!(event->modifiers() & Qt::ShiftModifier));
}

void CRectangleNode::mouseMoveEvent(QGraphicsSceneMouseEvent *event)
{
    DragItem::mouseMoveEvent(event);
    if (!isDragged())
        return;
    if (event->modifiers() & Qt::ShiftModifier) {
        moveSlowly(event->widget());
        return;
    }
    m_hold.cursor = event->screenPos();
    setPos(m_bounds(event->scenePos() + m_hold.grab));
}

void CRectangleNode::moveSlowly(const QWidget *viewport)
{
    const auto *view = viewport ? qobject_cast<QGraphicsView *>(viewport->parent()) : nullptr;
    // Events that still wait were sent before the cursor was put back.
    const QPointF way = QCursor::pos() - m_hold.cursor;
    if (!view || way.isNull())
        return;
    const double slowness =
        CLoupeGraphicsItem::scaleMultiplier() * (viewScale(scene()) >= 1.5 ? 4 : 1);
    setPos(m_bounds(pos() + way / slowness));
    // The hidden cursor stays with the point, as far as the system lets us put it there.
    QCursor::setPos(view->viewport()->mapToGlobal(view->mapFromScene(pos())));
    m_hold.cursor = QCursor::pos();
    m_hold.grab = pos() - scenePoint(*view, m_hold.cursor);
}

// ---- Keys and focus

void CRectangleNode::keyPressEvent(QKeyEvent *event)
{
    const bool slow = event->modifiers() & Qt::ShiftModifier;
    if (CBaseGraphicsScene *scene = pictureScene(); scene && slow)
        scene->setToolTipVisible(false);
    const QPointF direction = arrowStep(event->key());
    if (direction.isNull()) {
        CLoupeTarget::keyPressEvent(event);
        return;
    }
    setPos(m_bounds(pos() + direction / (slow ? CLoupeGraphicsItem::scaleMultiplier() : 1)));
    m_movedByKeys = true;
    holdLoupe(!slow);
    showToOtherViews();
}

void CRectangleNode::keyReleaseEvent(QKeyEvent *event)
{
    if (CBaseGraphicsScene *scene = pictureScene();
        scene && !(event->modifiers() & Qt::ShiftModifier))
        scene->setToolTipVisible(true);
    if (arrowStep(event->key()).isNull())
        return;
    startLoupeRelease();
    endKeyMove();
}

void CRectangleNode::endKeyMove()
{
    if (std::exchange(m_movedByKeys, false))
        emit moved(Qt::NoModifier);
}

void CRectangleNode::focusInEvent(QFocusEvent *event)
{
    CLoupeTarget::focusInEvent(event);
    update();
    if (event->reason() != Qt::TabFocusReason)
        return;
    holdLoupe(true);
    startLoupeRelease();
    for (QGraphicsView *any : scene()->views()) {
        if (auto *view = qobject_cast<CBaseGraphicsView *>(any); view && view->isVisible())
            emit view->moveCentersToPointOfScene(view, pos());
    }
    showToOtherViews();
}

void CRectangleNode::focusOutEvent(QFocusEvent *event)
{
    CLoupeTarget::focusOutEvent(event);
    update();
    if (isDragged())
        return; // the mouse still holds it
    endKeyMove();
    releaseLoupe();
}

// ---- The loupe

CBaseGraphicsScene *CRectangleNode::pictureScene() const
{
    return qobject_cast<CBaseGraphicsScene *>(scene());
}

void CRectangleNode::holdLoupe(bool showHint)
{
    m_loupeRelease.stop();
    if (std::exchange(m_holdsLoupe, true))
        return;
    if (CBaseGraphicsScene *scene = pictureScene())
        scene->attachLoupe(this, showHint);
    update();
}

void CRectangleNode::startLoupeRelease()
{
    const QVariant time =
        JUV_NAMESPACE::CSettings().value("loupeReleaseTimeout", kUsualLoupeReleaseMs);
    m_loupeRelease.start(std::max(0, time.toInt()));
}

void CRectangleNode::releaseLoupe()
{
    m_loupeRelease.stop();
    if (!std::exchange(m_holdsLoupe, false))
        return;
    if (CBaseGraphicsScene *scene = pictureScene())
        scene->detachLoupe(this);
    update();
}

// Shows the point in the other views as if the mouse were there.
void CRectangleNode::showToOtherViews()
{
    for (QGraphicsView *any : scene()->views()) {
        if (auto *view = qobject_cast<CBaseGraphicsView *>(any); view && view->isVisible())
            emit view->mouseOnScenePoint(pos(), view->isBeforeView(), true);
    }
}

QVariant CRectangleNode::itemChange(GraphicsItemChange change, const QVariant &value)
{
    if (change == ItemPositionHasChanged) {
        emit positionChanged(value.toPointF());
    } else if (change == ItemVisibleHasChanged && !value.toBool()) {
        releaseLoupe();
    }
    return CLoupeTarget::itemChange(change, value);
}
