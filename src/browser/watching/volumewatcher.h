#pragma once

#include <QFile>
#include <QObject>
#include <QStringList>

#include <functional>

/// Tells when a disk is plugged in or a network drive connected, and when it goes.
class VolumeWatcher : public QObject
{
    Q_OBJECT

public:
    /// Answers where volumes are mounted.
    using VolumeList = std::function<QStringList()>;

    VolumeWatcher();
    explicit VolumeWatcher(VolumeList list);

    /// Called whenever the system mounts or unmounts anything.
    void compareVolumes();

signals:
    void volumeMounted(const QString &path);
    void volumeUnmounted(const QString &path);

private:
    const VolumeList m_list;
    QStringList m_volumes;
    QFile m_mounts; // the system marks it when it changes
};
