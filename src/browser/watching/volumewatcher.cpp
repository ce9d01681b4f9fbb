#include "volumewatcher.h"

#include "platform/volumes.h"

#include <QSocketNotifier>

#include <utility>

VolumeWatcher::VolumeWatcher() : VolumeWatcher([] { return mountedVolumes(); }) {}

VolumeWatcher::VolumeWatcher(VolumeList list)
    : m_list(std::move(list)), m_volumes(m_list()), m_mounts("/proc/self/mountinfo")
{
    if (!m_mounts.open(QIODevice::ReadOnly))
        return;
    auto *const notifier = new QSocketNotifier(m_mounts.handle(), QSocketNotifier::Exception, this);
    connect(notifier, &QSocketNotifier::activated, this, &VolumeWatcher::compareVolumes);
}

void VolumeWatcher::compareVolumes()
{
    const QStringList before = std::exchange(m_volumes, m_list());
    const QStringList now = m_volumes;
    for (const QString &path : before) {
        if (!now.contains(path))
            emit volumeUnmounted(path);
    }
    for (const QString &path : now) {
        if (!before.contains(path))
            emit volumeMounted(path);
    }
}
