#include "quitsignals.h"

#include <QCoreApplication>
#include <QSocketNotifier>

#include <csignal>

#include <sys/eventfd.h>
#include <unistd.h>

static int s_event = -1; // a signal handler may do little more than write

void onTerminationSignals(const std::function<void()> &end)
{
    s_event = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    auto *const notifier =
        new QSocketNotifier(s_event, QSocketNotifier::Read, QCoreApplication::instance());
    QObject::connect(notifier, &QSocketNotifier::activated, QCoreApplication::instance(), [end] {
        // Reset, as the user may keep an unsaved picture open now, and close it at the next signal.
        eventfd_t requests = 0;
        if (eventfd_read(s_event, &requests) == 0)
            end();
    });
    for (const int signal : {SIGTERM, SIGINT, SIGHUP}) {
        std::signal(signal, [](int) {
            constexpr quint64 kOnce = 1;
            [[maybe_unused]] const ssize_t written = write(s_event, &kOnce, sizeof(kOnce));
        });
    }
}
