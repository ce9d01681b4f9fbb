#include "quitsignals.h"

#include <QCoreApplication>
#include <QSocketNotifier>

#include <csignal>

#include <sys/eventfd.h>
#include <unistd.h>

static int s_event = -1;

void quitOnTerminationSignals()
{
    s_event = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    auto *const notifier =
        new QSocketNotifier(s_event, QSocketNotifier::Read, QCoreApplication::instance());
    QObject::connect(notifier, &QSocketNotifier::activated, QCoreApplication::instance(),
                     [notifier] {
                         notifier->setEnabled(false);
                         QCoreApplication::quit();
                     });
    for (const int signal : {SIGTERM, SIGINT, SIGHUP}) {
        std::signal(signal, [](int) {
            constexpr quint64 kOnce = 1;
            [[maybe_unused]] const ssize_t written = write(s_event, &kOnce, sizeof(kOnce));
        });
    }
}
