#include "focuscontroller.h"

#include <QApplication>
#include <QGraphicsObject>
#include <QGraphicsScene>
#include <QGraphicsView>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QScrollArea>
#include <QWidget>

#include <algorithm>

namespace {

bool isReachable(QObject *object)
{
    if (const auto *widget = qobject_cast<QWidget *>(object))
        return widget->isEnabled() && widget->isVisible();
    const auto *item = qobject_cast<QGraphicsObject *>(object);
    return item && item->isEnabled() && item->isVisible();
}

void scrollTo(QWidget *widget)
{
    for (QWidget *parent = widget->parentWidget(); parent; parent = parent->parentWidget()) {
        if (auto *area = qobject_cast<QScrollArea *>(parent))
            area->ensureWidgetVisible(widget);
    }
}

void focus(QObject *object)
{
    if (auto *widget = qobject_cast<QWidget *>(object)) {
        widget->setFocus(Qt::TabFocusReason);
        scrollTo(widget);
    } else if (auto *item = qobject_cast<QGraphicsObject *>(object)) {
        item->setFocus(Qt::TabFocusReason);
    }
}

bool takesFocus(QObject *pressed)
{
    if (const auto *widget = qobject_cast<QWidget *>(pressed))
        return widget->focusPolicy() & Qt::ClickFocus;
    const auto *item = qobject_cast<QGraphicsObject *>(pressed);
    return item && item->flags() & QGraphicsItem::ItemIsFocusable;
}

// Other windows have an order of their own, as have the widgets around a scene.
bool isWhereKeysGo(QObject *object)
{
    if (const auto *widget = qobject_cast<QWidget *>(object))
        return widget->isActiveWindow();
    const auto *item = qobject_cast<QGraphicsObject *>(object);
    return item && item->scene() && std::ranges::any_of(item->scene()->views(), &QWidget::hasFocus);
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
        // A press that a widget ignores is sent again to each parent, until one counts.
        const quint64 time = static_cast<QMouseEvent *>(event)->timestamp();
        if ((time == 0 || time != m_lastPress) && onPressed(watched))
            m_lastPress = time;
        return false;
    }
    case QEvent::FocusIn:
        if (const qsizetype index = m_items.indexOf(watched); index >= 0)
            m_current = index;
        return false;
    case QEvent::KeyPress: {
        const int key = static_cast<QKeyEvent *>(event)->key();
        if (m_current < 0 || !isWhereKeysGo(m_items[m_current]))
            return false;
        return key == Qt::Key_Tab ? moveFocus(1) : key == Qt::Key_Backtab && moveFocus(-1);
    }
    default:
        return false;
    }
}

bool FocusController::onPressed(QObject *watched)
{
    if (!takesFocus(watched))
        return false;
    m_current = m_items.indexOf(watched);
    return true;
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
