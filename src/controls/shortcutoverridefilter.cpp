#include "shortcutoverridefilter.h"

#include <QAbstractItemView>
#include <QKeyEvent>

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
            return !qobject_cast<QAbstractItemView *>(watched);
        }
    }
    return QObject::eventFilter(watched, event);
}
