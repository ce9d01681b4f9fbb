#include "keyreleasedelay.h"

#include <QCoreApplication>
#include <QKeyEvent>

KeyReleaseDelay::KeyReleaseDelay(Receiver receiver) : m_receiver(std::move(receiver))
{
    connect(&m_timer, &QTimer::timeout, &m_lastCall, qOverload<>(&QTimer::start));
    connect(&m_lastCall, &QTimer::timeout, this, &KeyReleaseDelay::passOn);
}

KeyReleaseDelay::~KeyReleaseDelay() = default;

void KeyReleaseDelay::start(const QKeyEvent &release)
{
    m_release.reset(release.clone());
    m_timer.start();
    qApp->installEventFilter(this);
}

void KeyReleaseDelay::cancel()
{
    m_release.reset();
    m_timer.stop();
    m_lastCall.stop();
    qApp->removeEventFilter(this);
}

void KeyReleaseDelay::passOn()
{
    const std::unique_ptr<QKeyEvent> release = std::move(m_release);
    cancel();
    m_receiver(release.get());
}

bool KeyReleaseDelay::eventFilter(QObject *, QEvent *event)
{
    switch (event->type()) {
    case QEvent::ShortcutOverride:
    case QEvent::KeyPress:
    case QEvent::KeyRelease:
        if (static_cast<QKeyEvent *>(event)->key() != m_release->key())
            passOn();
        else if (event->type() == QEvent::KeyPress)
            cancel();
        break;
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
    case QEvent::Wheel:
        passOn();
        break;
    default:
        break;
    }
    return false;
}
