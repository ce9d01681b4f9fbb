#pragma once

#include <QString>

#include <atomic>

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
