#include "volumewatcher.h"

#include "platform/volumes.h"
#include "utils/background.h"

#include <QGuiApplication>
#include <QSocketNotifier>

#include <utility>

VolumeWatcher::VolumeWatcher()
    : VolumeWatcher([] { return mountedVolumes(); },
                    [](const QStringList &known) { return openedShares(known); })
{
}

VolumeWatcher::VolumeWatcher(VolumeList list, ShareList shares)
    : m_list(std::move(list)),
      m_listShares(std::move(shares)),
      m_volumes(m_list()),
      m_mounts("/proc/self/mountinfo")
{
    lookForShares();
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this,
            &VolumeWatcher::lookForShares);
    if (!m_mounts.open(QIODevice::ReadOnly))
        return;
    auto *const notifier = new QSocketNotifier(m_mounts.handle(), QSocketNotifier::Exception, this);
    connect(notifier, &QSocketNotifier::activated, this, &VolumeWatcher::compareVolumes);
}

void VolumeWatcher::compareVolumes()
{
    takeVolumes();
    lookForShares();
}

void VolumeWatcher::lookForShares()
{
    if (std::exchange(m_isLooking, true))
        return;
    const auto look = [list = m_listShares, known = m_shares] { return list(known); };
    runInBackground(this, look, [this](const QStringList &shares) {
        m_isLooking = false;
        m_shares = shares;
        takeVolumes();
    });
}

void VolumeWatcher::takeVolumes()
{
    const QStringList before = std::exchange(m_volumes, m_list() + m_shares);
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
