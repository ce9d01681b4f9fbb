#include "heldkeys.h"

#include "platform/keyboard.h"

#include <QAction>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QWindow>

namespace {

constexpr quint64 kLongestPauseMs = 1000; // before a held key repeats, or its release was lost
constexpr quint64 kShortestPauseMs = 25;  // between two presses by a finger

} // namespace

HeldKeys::HeldKeys(QObject *parent) : QObject(parent)
{
    qApp->installEventFilter(this);
    // A window that the key has closed may have taken the release with it.
    connect(qApp, &QGuiApplication::focusWindowChanged, this,
            [this] { m_isDown = m_isDown && isKeyDown(m_scanCode); });
}

bool HeldKeys::isRepeat(const QKeyEvent &press) const
{
    return press.isAutoRepeat() ||
           (press.key() == m_key &&
            press.timestamp() - m_time < (m_isDown ? kLongestPauseMs : kShortestPauseMs));
}

bool HeldKeys::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::Shortcut) {
        const auto *action = qobject_cast<QAction *>(watched);
        return m_isRepeated && action && !action->autoRepeat();
    }
    if (!watched->isWindowType()) // which gets each key first
        return false;
    switch (event->type()) {
    case QEvent::ShortcutOverride: { // comes with each press
        const auto &press = static_cast<const QKeyEvent &>(*event);
        m_isRepeated = isRepeat(press);
        m_key = press.key();
        m_scanCode = press.nativeScanCode();
        m_isDown = true;
        m_time = press.timestamp();
        return false;
    }
    case QEvent::KeyPress: {
        const auto &press = static_cast<const QKeyEvent &>(*event);
        if (!m_isRepeated || press.isAutoRepeat())
            return false;
        QKeyEvent marked(press.type(), press.key(), press.modifiers(), press.nativeScanCode(),
                         press.nativeVirtualKey(), press.nativeModifiers(), press.text(), true);
        marked.setTimestamp(press.timestamp());
        QCoreApplication::sendEvent(watched, &marked);
        return true;
    }
    case QEvent::KeyRelease: {
        const auto &release = static_cast<const QKeyEvent &>(*event);
        if (release.key() == m_key && !release.isAutoRepeat()) {
            m_isDown = false;
            m_time = release.timestamp();
        }
        return false;
    }
    default:
        return false;
    }
}
