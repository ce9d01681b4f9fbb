#pragma once

#include <QtGlobal>

/// Whether a socket of this machine belongs to the current user: the one that is connected from one
/// loopback port to another, or the one that listens when there is no second port.
bool isOwnLoopbackSocket(quint16 port, quint16 connectedTo = 0);
