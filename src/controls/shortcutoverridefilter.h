#pragma once

#include <QObject>
#include <QSet>

/// Keeps keys for a widget that would otherwise set off a shortcut of its window.
class ShortcutOverrideFilter : public QObject
{
public:
    /// The widget gets these keys whenever it has the focus.
    static void installAt(QObject &object, const QSet<Qt::Key> &keys);

    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    ShortcutOverrideFilter(QObject &object, const QSet<Qt::Key> &keys);

    QSet<Qt::Key> m_keys;
};
