#pragma once

#include "processing/applicationmode.h"

#include <QString>
#include <QStringList>

#include <atomic>

// How the program is started, and what it reports to others at its end.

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

/// How a session ended, to the host and as the program's exit code.
enum SessionResult {
    SomethingSaved = 0,
    NothingSaved = 3,
    TerminateAsked = 5,
    SessionFailed = -1,
};
/// An empty path writes nothing.
void writeResultXml(const QString &path, int exitCode);
void writeExitCode(const QString &path, int exitCode);

/// What a session leaves behind. Another thread may need it, to end a program that hangs.
struct SessionEnd
{
    const QString resultXmlPath; ///< where a host looks for the result; each may be empty
    const QString exitCodePath;
    std::atomic<int> result = SessionFailed;
    std::atomic<bool> isLeft = false;

    /// Returns the result, and writes it for the host, but only once.
    int leaveResult();
};
