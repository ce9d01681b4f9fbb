#pragma once

#include <QtGlobal>

/// Whether the key is down at this moment, by the number that `QKeyEvent::nativeScanCode` gives it.
/// False where that is unknown.
bool isKeyDown(quint32 scanCode);
