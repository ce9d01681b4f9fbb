#pragma once

#include <QFile>
#include <QObject>
#include <QStringList>

#include <functional>

/// Tells when a disk is plugged in or a network drive connected, and when it goes.
///
/// Of the shares that file managers open the system tells nothing. So it looks for them whenever
/// the user comes to the program, in the background.
class VolumeWatcher : public QObject
{
    Q_OBJECT

public:
    /// Answers where volumes are mounted.
    using VolumeList = std::function<QStringList()>;
    /// Answers which shares are open. It takes those of the last time, and its time: it is called
    /// in the background.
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
    QFile m_mounts; // the system marks it when it changes
};
