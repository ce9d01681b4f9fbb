#include "shortcutoverridefilter.h"

#include <QKeyEvent>
#include <QWidget>

ShortcutOverrideFilter::ShortcutOverrideFilter(QObject &object, const QSet<Qt::Key> &keys)
    : QObject(&object), m_keys(keys)
{
    object.installEventFilter(this);
}

void ShortcutOverrideFilter::installAt(QObject &object, const QSet<Qt::Key> &keys)
{
    new ShortcutOverrideFilter(object, keys);
}

bool ShortcutOverrideFilter::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::ShortcutOverride) {
        const int key = static_cast<QKeyEvent *>(event)->key();
        if (m_keys.contains(Qt::Key(key))) {
            event->accept();
            // The list of a combo box takes its choice from this very event.
            const auto *const widget = qobject_cast<QWidget *>(watched);
            return !widget || widget->window()->windowType() != Qt::Popup;
        }
    }
    return QObject::eventFilter(watched, event);
}
