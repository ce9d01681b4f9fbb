#include "inotify.h"

#include <QFile>

#include <sys/inotify.h>
#include <unistd.h>

constexpr uint32_t kFolderChanges = IN_MOVED_FROM | IN_MOVED_TO | IN_DELETE;
constexpr uint32_t kFileChanges =
    kFolderChanges | IN_CREATE | IN_CLOSE_WRITE | IN_DELETE_SELF | IN_MOVE_SELF;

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
    const uint32_t changes = interest == Interest::Files ? kFileChanges : kFolderChanges;
    return inotify_add_watch(m_descriptor, QFile::encodeName(folder),
                             changes | IN_ONLYDIR | IN_MASK_ADD);
}

void Inotify::unwatch(int watch)
{
    inotify_rm_watch(m_descriptor, watch);
}
