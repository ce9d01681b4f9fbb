#include "inotify.h"

#include <QFile>

#include <sys/inotify.h>
#include <unistd.h>

static uint32_t eventsFor(Inotify::Interest interest)
{
    uint32_t events = IN_MOVED_FROM | IN_MOVED_TO | IN_DELETE;
    if (interest >= Inotify::Interest::Entries)
        events |= IN_CREATE;
    if (interest >= Inotify::Interest::Files)
        events |= IN_CLOSE_WRITE | IN_DELETE_SELF | IN_MOVE_SELF;
    return events;
}

Inotify::Inotify() : m_descriptor(inotify_init1(IN_NONBLOCK | IN_CLOEXEC)) {}

Inotify::~Inotify()
{
    if (m_descriptor >= 0)
        close(m_descriptor);
}

QList<Inotify::Event> Inotify::read()
{
    QList<Event> events;
    alignas(inotify_event) char buffer[64 << 10];
    ssize_t size = 0;
    while ((size = ::read(m_descriptor, buffer, sizeof buffer)) > 0) {
        for (const char *next = buffer; next < buffer + size;) {
            const auto *const event = reinterpret_cast<const inotify_event *>(next);
            events.append({event->wd, event->mask, event->cookie,
                           event->len ? QFile::decodeName(event->name) : QString()});
            next += sizeof(inotify_event) + event->len;
        }
    }
    return events;
}

int Inotify::watch(const QString &folder, Interest interest)
{
    return inotify_add_watch(m_descriptor, QFile::encodeName(folder),
                             eventsFor(interest) | IN_ONLYDIR | IN_MASK_ADD);
}

void Inotify::unwatch(int watch)
{
    inotify_rm_watch(m_descriptor, watch);
}
