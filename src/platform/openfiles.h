#pragma once

#include <QList>

/// Sends one or two open files to the process at the other end of a local socket, which gets them
/// even when this one has ended. False when that process takes nothing.
bool sendOpenFiles(int socket, const QList<int> &files);

/// What one call has sent. Belongs to the caller. Empty when nothing waits.
QList<int> receiveOpenFiles(int socket);
