#include "selectablerect.h"

#include "dragguard.h"

#include <QBrush>
#include <QGraphicsRectItem>
#include <QGraphicsScene>
#include <QGraphicsSceneMouseEvent>
#include <QGraphicsView>
#include <QPen>

namespace {

const QColor kPenColor(100, 120, 220);
const QColor kFillColor(100, 120, 220, 128);

} // namespace

SelectableRect::SelectableRect(QGraphicsScene *scene) : m_scene(scene) {}

SelectableRect::~SelectableRect() = default;

void SelectableRect::setEnabled(bool enabled)
{
    m_enabled = enabled;
    if (!enabled)
        end();
}

void SelectableRect::insertListIntoSet(const QList<int> &itemTypes)
{
    m_blockingTypes.unite({itemTypes.begin(), itemTypes.end()});
}

void SelectableRect::reset()
{
    setEnabled(false);
    delete std::exchange(m_item, nullptr);
}

bool SelectableRect::press(QGraphicsSceneMouseEvent *event)
{
    if (!m_enabled || isSelecting() || event->button() != Qt::LeftButton ||
        m_scene->mouseGrabberItem() || isBlockedAt(event))
        return false;
    if (!m_item) {
        m_item = m_scene->addRect({}, kPenColor, kFillColor);
        m_item->setZValue(1);
    }
    m_guard = std::make_unique<DragGuard>(event->widget() ? event->widget()->cursor() : QCursor());
    connect(m_guard.get(), &DragGuard::interrupted, this, &SelectableRect::cancel,
            Qt::QueuedConnection);
    m_start = event->scenePos();
    m_item->show();
    emit selectionStarted();
    select({m_start, m_start}, event);
    return true;
}

bool SelectableRect::move(QGraphicsSceneMouseEvent *event)
{
    if (!isSelecting())
        return false;
    if (!(event->buttons() & Qt::LeftButton)) {
        cancel(); // the release went elsewhere
        return false;
    }
    select(QRectF(m_start, event->scenePos()).normalized(), event);
    return true;
}

bool SelectableRect::release(QGraphicsSceneMouseEvent *event)
{
    if (!isSelecting() || event->button() != Qt::LeftButton)
        return false;
    end();
    select(m_item->rect(), event);
    return true;
}

void SelectableRect::end()
{
    m_guard.reset();
    if (m_item)
        m_item->hide();
}

void SelectableRect::cancel()
{
    if (!isSelecting())
        return;
    end();
    emit selectionCancelled();
}

bool SelectableRect::isBlockedAt(const QGraphicsSceneMouseEvent *event) const
{
    const auto *view =
        event->widget() ? qobject_cast<QGraphicsView *>(event->widget()->parentWidget()) : nullptr;
    const QList<QGraphicsItem *> items =
        m_scene->items(event->scenePos(), Qt::IntersectsItemShape, Qt::DescendingOrder,
                       view ? view->viewportTransform() : QTransform());
    return std::any_of(items.begin(), items.end(), [this](const QGraphicsItem *item) {
        return item->isVisible() && m_blockingTypes.contains(item->type());
    });
}

void SelectableRect::select(const QRectF &rect, QGraphicsSceneMouseEvent *event)
{
    m_item->setRect(rect);
    emit selectionChanged(rect, event->modifiers() & (Qt::ShiftModifier | Qt::ControlModifier),
                          event->modifiers() & Qt::AltModifier);
    event->accept();
}
