#pragma once

#include <QtGlobal>

/// How many bytes the program can still take: what the system has left, or less when it is held to
/// a limit.
qint64 freeMemory();
