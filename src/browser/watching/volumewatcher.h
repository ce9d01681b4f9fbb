#pragma once

#include <QFile>
#include <QObject>
#include <QStringList>

#include <functional>

/// Reports when a disk is plugged in or a network drive connected, and when it is removed.
///
/// The system doesn't report the shares that file managers open. So it looks for them in the
/// background whenever the user returns to the program.
class VolumeWatcher : public QObject
{
    Q_OBJECT

public:
    /// Returns where volumes are mounted.
    using VolumeList = std::function<QStringList()>;
    /// Returns which shares are open, given those found the last time. Slow, so it is called in the
    /// background.
    using ShareList = std::function<QStringList(const QStringList &known)>;

    VolumeWatcher();
    VolumeWatcher(VolumeList list, ShareList shares);

    const QStringList &volumes() const { return m_volumes; }
    /// Called whenever the system mounts or unmounts anything.
    void compareVolumes();

signals:
    void volumeMounted(const QString &path);
    void volumeUnmounted(const QString &path);

private:
    void lookForShares();
    void takeVolumes();

    const VolumeList m_list;
    const ShareList m_listShares;
    QStringList m_shares;
    QStringList m_volumes; // with the shares
    bool m_isLooking = false;
    QFile m_mounts; // the system signals when it changes
};
