#pragma once

#include <QStringList>

/// Leaves a text report and an empty marker file when the process dies of a fault.
namespace CrashHandler {

/// Both folders must exist. The process ends as it would without the handler.
void install(const QString &reportPath, const QString &markerPath);
void remove();
/// A program to run at a crash, with its arguments; none when empty. The report is there as soon as
/// the process has ended. It may be changed at any time.
void setReportSender(const QStringList &command);

} // namespace CrashHandler
