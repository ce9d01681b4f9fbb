#pragma once

#include <QtGlobal>

/// Whether a process has a socket at 127.0.0.1: the one that is connected from one port to another,
/// or the one that listens when there is no second port.
bool hasLoopbackSocket(qint64 process, quint16 port, quint16 connectedTo = 0);
