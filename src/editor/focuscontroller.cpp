#include "focuscontroller.h"

#include <QApplication>
#include <QGraphicsObject>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QWidget>

namespace {

bool isReachable(QObject *object)
{
    if (const auto *widget = qobject_cast<QWidget *>(object))
        return widget->isEnabled() && widget->isVisible() && !widget->visibleRegion().isEmpty();
    const auto *item = qobject_cast<QGraphicsObject *>(object);
    return item && item->isEnabled() && item->isVisible();
}

void focus(QObject *object)
{
    if (auto *widget = qobject_cast<QWidget *>(object))
        widget->setFocus(Qt::TabFocusReason);
    else if (auto *item = qobject_cast<QGraphicsObject *>(object))
        item->setFocus(Qt::TabFocusReason);
}

bool takesFocus(QObject *object)
{
    if (const auto *widget = qobject_cast<QWidget *>(object))
        return widget->focusPolicy() & Qt::StrongFocus;
    const auto *item = qobject_cast<QGraphicsObject *>(object);
    return item && item->flags() & QGraphicsItem::ItemIsFocusable;
}

} // namespace

FocusController::FocusController(const QList<QObject *> &items, QObject *parent)
    : QObject(parent), m_items(items.begin(), items.end())
{
    activate();
}

void FocusController::activate()
{
    qApp->installEventFilter(this);
}

void FocusController::deactivate()
{
    qApp->removeEventFilter(this);
}

bool FocusController::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == kItemPressEvent)
        onPressed(watched);
    switch (event->type()) {
    case QEvent::MouseButtonPress: {
        // A press that a widget leaves alone comes again for each parent.
        const quint64 time = static_cast<QMouseEvent *>(event)->timestamp();
        if (watched->isWidgetType() && (time == 0 || std::exchange(m_lastPress, time) != time))
            onPressed(watched);
        return false;
    }
    case QEvent::FocusIn:
        if (m_current < 0)
            m_current = m_items.indexOf(watched);
        return false;
    case QEvent::KeyPress: {
        const int key = static_cast<QKeyEvent *>(event)->key();
        // A dialog has its own order.
        if (m_current < 0 || QApplication::activeModalWidget())
            return false;
        return key == Qt::Key_Tab ? moveFocus(1) : key == Qt::Key_Backtab && moveFocus(-1);
    }
    default:
        return false;
    }
}

void FocusController::onPressed(QObject *watched)
{
    const qsizetype index = m_items.indexOf(watched);
    if (index >= 0 || takesFocus(watched))
        m_current = index;
}

bool FocusController::moveFocus(int step)
{
    const qsizetype count = m_items.size();
    for (qsizetype i = 1; i <= count; ++i) {
        const qsizetype index = (m_current + i * step + i * count) % count;
        if (!isReachable(m_items[index]))
            continue;
        m_current = index;
        focus(m_items[index]);
        return true;
    }
    return false;
}
