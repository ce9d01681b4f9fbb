#pragma once

#include <QString>

// Small settings that the programs of the suite share.

namespace JUV_NAMESPACE {

/// Settings that record whether the last run of each mode, or of the saver, ended well.
namespace CrashFlags {
inline const QString Standalone = QStringLiteral("appStandaloneCrashFlag");
inline const QString Photoshop = QStringLiteral("appPSCrashFlag");
inline const QString Lightroom = QStringLiteral("appLRCrashFlag");
inline const QString Aperture = QStringLiteral("appAPCrashFlag");
inline const QString ImageSaver = QStringLiteral("imageSaverCrashKey");

inline const QString Started = QStringLiteral("started");
inline const QString Crashed = QStringLiteral("crashed");
inline const QString Finished = QStringLiteral("finished");
} // namespace CrashFlags

bool isFirstLaunch();
void setNotFirstLaunch();

/// The name of the application mode that ran last, empty before the first.
QString getLastLaunchMode();
void setLastLaunchMode(const QString &mode);

/// Counts a crash of the mode that ran last.
void incrementCrashCounter();
int crashCounterForPlugin(const QString &mode);
void crashCounterReset(const QString &mode);

/// One identifier for all products of the maker, created on first use.
QString getUserID();
QString getResellerID();
void setResellerID(const QString &id);

QString getLogLevel();
void setLogLevel(const QString &level);
bool isLoggerEnabled();
void setLoggerEnabled(bool enabled);

/// Whether "Save" is offered beside "Save As".
bool useActionSave();
/// Whether the user lets statistics be sent.
bool isStatisticSent();
void setStatisticSent(bool sent);
/// Also true when the user hasn't decided yet: they are then asked for each report.
bool crashReportSendingAllowed();
bool hasAllowedCrashReportSending();
void allowCrashReportSending(bool allowed);

/// The folder of the program, or of the Photoshop connector when that loaded us.
QString getQtPluginsDir(bool fromConnector);

} // namespace JUV_NAMESPACE
