#pragma once

#include <QStringList>

/// Leaves a text report and an empty marker file when the process dies of a fault.
namespace CrashHandler {

/// Both folders must exist. The process ends as it would without the handler.
void install(const QString &reportPath, const QString &markerPath);
void remove();
/// A program to run after the report is written, with its arguments; none when empty. It may be
/// changed at any time.
void setReportSender(const QStringList &command);

} // namespace CrashHandler
