#include "menubarkeys.h"

#include "controls/shortcutoverridefilter.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMenuBar>

MenuBarKeys::MenuBarKeys(QMenuBar &bar) : QObject(&bar), m_bar(bar)
{
    // The window has shortcuts for them. All its other shortcuts still work.
    ShortcutOverrideFilter::installAt(m_bar,
                                      {Qt::Key_Left, Qt::Key_Right, Qt::Key_Return, Qt::Key_Enter});
    for (const QAction *entry : m_bar.actions()) {
        connect(entry->menu(), &QMenu::aboutToHide, this, [this] {
            // Escape would leave the keyboard with the bar, also after a menu opened by the mouse.
            if (!m_bar.hasFocus())
                QMetaObject::invokeMethod(this, &MenuBarKeys::leave, Qt::QueuedConnection);
        });
    }
    qApp->installEventFilter(this);
}

void MenuBarKeys::leave()
{
    if (!m_bar.hasFocus() || QApplication::activePopupWidget())
        return;
    QKeyEvent escape(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
    QCoreApplication::sendEvent(&m_bar, &escape);
}

bool MenuBarKeys::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::MouseButtonPress)
        leave();
    return QObject::eventFilter(watched, event);
}
