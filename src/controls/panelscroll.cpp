#include "panelscroll.h"

#include <QAbstractScrollArea>
#include <QApplication>
#include <QWheelEvent>

namespace {

constexpr int kTremble = 3; // how far turning the wheel may push the mouse

} // namespace

PanelScroll::PanelScroll(QAbstractScrollArea &panel)
    : QObject(&panel), m_viewport(*panel.viewport())
{
    panel.viewport()->installEventFilter(this);
}

// Only turns that no control has taken arrive at the panel. After one, this sees the whole
// application until the user moves or presses the mouse.
bool PanelScroll::eventFilter(QObject *watched, QEvent *event)
{
    const QEvent::Type type = event->type();
    if (type != QEvent::Wheel && type != QEvent::MouseMove && type != QEvent::MouseButtonPress)
        return false;
    const QPointF mouse = static_cast<QSinglePointEvent *>(event)->globalPosition();
    if (type == QEvent::Wheel && watched == &m_viewport) {
        m_mouse = mouse;
        qApp->installEventFilter(this);
        return false;
    }
    if (type == QEvent::MouseButtonPress || (mouse - m_mouse).manhattanLength() > kTremble) {
        qApp->removeEventFilter(this);
        return false;
    }
    const auto *control = qobject_cast<QWidget *>(watched);
    if (type != QEvent::Wheel || !control || !m_viewport.isAncestorOf(control))
        return false;
    event->ignore(); // so that it goes on to the panel
    return true;
}
