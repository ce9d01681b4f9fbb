#pragma once

#include <QtGlobal>

/// Whether the key is down at this moment, by the number that `QKeyEvent::nativeScanCode` gives it.
/// False where nobody can tell.
bool isKeyDown(quint32 scanCode);
