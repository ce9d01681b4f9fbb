#pragma once

#include "framework/testpictures.h"

#include <QByteArray>
#include <QList>

#include <csignal>

#include <unistd.h>

/// The savers that this program has started. Tests start no other processes.
inline QList<pid_t> saverProcesses()
{
    const QByteArray id = QByteArray::number(getpid());
    QList<pid_t> result;
    for (const QByteArray &child :
         TestPictures::read("/proc/" + id + "/task/" + id + "/children").simplified().split(' ')) {
        if (!child.isEmpty())
            result.append(child.toInt());
    }
    return result;
}

inline void signalSavers(int signal)
{
    for (const pid_t process : saverProcesses())
        kill(process, signal);
}
