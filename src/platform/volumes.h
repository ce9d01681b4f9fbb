#pragma once

#include <QString>

/// Whether a volume is reached over the network. True also for a root that isn't there.
bool isRemoteVolume(const QString &rootPath);
