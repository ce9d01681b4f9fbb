#pragma once

#include "processing/applicationmode.h"

#include <QString>
#include <QStringList>

// What the start of the program depends on.

/// "photoshop", "lightroom" and "aperture" are hosts; without one the program runs alone.
ApplicationMode stringToAppMode(const QString &pluginName);
/// As in `ApplicationModes`.
QString appModeToString(ApplicationMode mode);
/// Programs that share it are one: the second start goes to the first one.
QString instanceId(ApplicationMode mode);
/// The setting that records how the last run in this mode ended.
QString crashWatcherKey(ApplicationMode mode);

/// Between two starts of the program. Without files it only asks for the window.
QString messageForFiles(const QStringList &files);
QStringList filesOfMessage(const QString &message);
