#include "windowhelpers.h"

#include "platform/windowmanager.h"
#include "utils/log.h"

#include <QApplication>
#include <QCursor>
#include <QEnterEvent>
#include <QMenu>
#include <QMouseEvent>
#include <QPointingDevice>
#include <QScreen>
#include <QStyle>
#include <QWidget>
#include <QWindow>

namespace JUV_NAMESPACE {
namespace {

/// Ignores the close button of the window's frame; the program itself may still close the window.
class CloseBlocker : public QObject
{
public:
    using QObject::QObject;

    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() != QEvent::Close || !event->spontaneous())
            return false;
        event->ignore();
        return true;
    }
};

constexpr auto kCloseBlocker = "closeBlocker";
constexpr QSize kFrame(12, 40); // that window managers usually take

QMouseEvent mouseMove(const QWidget &widget, const QPointF &globalPosition,
                      Qt::MouseButtons buttons, Qt::KeyboardModifiers modifiers)
{
    return {QEvent::MouseMove, widget.mapFromGlobal(globalPosition),
            globalPosition,    Qt::NoButton,
            buttons,           modifiers};
}

// A menu takes two moves of the mouse to pick its active entry, and must not keep a separator.
void flickMenu(QMenu &menu)
{
    QMouseEvent move = mouseMove(menu, QCursor::pos(), QGuiApplication::mouseButtons(),
                                 QGuiApplication::keyboardModifiers());
    QCoreApplication::sendEvent(&menu, &move);
    QCoreApplication::sendEvent(&menu, &move);
    if (menu.activeAction() && menu.activeAction()->isSeparator())
        menu.setActiveAction(nullptr);
}

} // namespace

QRect roomOn(const QScreen &screen)
{
    return screen.availableGeometry().adjusted(0, 0, -kFrame.width(), -kFrame.height());
}

void moveWindowToParentCenter(QWidget *window, const QWidget *parent)
{
    if (!CHECK("moveWindowToParentCenter", window && window->isWindow()))
        return;
    const QScreen *screen = window->screen();
    const QRect target = parent   ? parent->window()->geometry()
                         : screen ? screen->geometry()
                                  : QRect();
    if (!CHECK("moveWindowToParentCenter", screen && !target.isEmpty()))
        return;
    const QSize margin = (target.size() - window->size()) / 2;
    const QPoint centred(target.x() + std::max(0, margin.width()),
                         target.y() + std::max(0, margin.height()));
    const QRect room = roomOn(*screen);
    const QPoint last = room.bottomRight() - window->rect().bottomRight();
    window->move(std::max(room.x(), std::min(centred.x(), last.x())),
                 std::max(room.y(), std::min(centred.y(), last.y())));
}

void WinSwitchToDarkTheme(const QWidget &widget)
{
    preferDarkTitleBar(widget.winId());
}

void enableWindowCloseButton(QWidget *window, bool enable)
{
    if (!window)
        return;
    if (QWindow *handle = window->windowHandle())
        handle->setFlag(Qt::WindowCloseButtonHint, enable);
    auto *blocker = window->findChild<QObject *>(kCloseBlocker, Qt::FindDirectChildrenOnly);
    if (enable) {
        delete blocker;
    } else if (!blocker) {
        blocker = new CloseBlocker(window);
        blocker->setObjectName(kCloseBlocker);
        window->installEventFilter(blocker);
    }
}

void setWidgetFullTransparency(QWidget *widget)
{
    if (!widget)
        return;
    QPalette palette = widget->palette();
    for (const auto role : {QPalette::Window, QPalette::Button, QPalette::Base, QPalette::Light,
                            QPalette::Midlight, QPalette::Dark, QPalette::Mid, QPalette::Shadow})
        palette.setColor(role, Qt::transparent);
    widget->setPalette(palette);
}

void reapplyWidgetQss(QWidget &widget)
{
    QStyle *style = widget.style();
    style->unpolish(&widget);
    style->polish(&widget);
    widget.update();
}

void flickHoverEvent(QWidget *widget)
{
    if (!widget || QCoreApplication::startingUp() || !QApplication::activeWindow())
        return;
    const QPoint cursor = QCursor::pos();
    const QPoint local = widget->mapFromGlobal(cursor);
    const bool inside = widget->rect().contains(local);
    if (inside) {
        QCursor::setPos(cursor + QPoint(1, 1));
        QCursor::setPos(cursor);
    }
    QEvent leave(QEvent::Leave);
    QCoreApplication::sendEvent(widget, &leave);
    if (inside) {
        QEnterEvent enter(local, widget->window()->mapFromGlobal(cursor), cursor);
        QCoreApplication::sendEvent(widget, &enter);
        if (auto *menu = qobject_cast<QMenu *>(widget))
            flickMenu(*menu);
    }
    widget->update();
}

void synthesizeMouseEvent(QWidget *widget, const QPoint &globalPosition)
{
    if (!widget)
        return;
    QMouseEvent move = mouseMove(*widget, globalPosition, Qt::NoButton, Qt::NoModifier);
    QCoreApplication::sendEvent(widget, &move);
}

double systemScalingFactor()
{
    const QScreen *screen = QGuiApplication::primaryScreen();
    if (!screen)
        return 1;
    static const double s_factor = screen->logicalDotsPerInchX() * screen->devicePixelRatio() / 96;
    return s_factor;
}

} // namespace JUV_NAMESPACE
