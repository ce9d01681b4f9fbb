#pragma once

#include <QString>

/// Leaves a text report and an empty marker file when the process dies of a fault.
namespace CrashHandler {

/// Both folders must exist. The process ends as it would without the handler.
void install(const QString &reportPath, const QString &markerPath);
void remove();

} // namespace CrashHandler
