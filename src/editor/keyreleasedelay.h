#pragma once

#include "utils/singleshottimer.h"

#include <functional>
#include <memory>

class QKeyEvent;

/// Passes on the release of a key as soon as it is certain.
///
/// A held key may repeat as releases and presses, and a busy system doesn't always tell them from
/// the user's. So a press of the same key that follows at once takes the release back. Whatever
/// else the user does comes after it.
class KeyReleaseDelay : public QObject
{
public:
    using Receiver = std::function<void(QKeyEvent *release)>;

    explicit KeyReleaseDelay(Receiver receiver);
    ~KeyReleaseDelay() override;

    void start(const QKeyEvent &release);
    void cancel();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void passOn();

    const Receiver m_receiver;
    std::unique_ptr<QKeyEvent> m_release; // while it waits
    SingleshotTimer m_timer{50};
    SingleshotTimer m_lastCall; // lets a press go first that came while the program was busy
};
