#pragma once

#include <QString>

/// Records in the settings how a program ended. `CrashFlags` has the keys and their values.
///
/// A program makes one at its start and keeps it to the end:
///     CCrashWatcher watcher("ortv5");
///     const QString lastEnd = watcher.startWatch(CrashFlags::Standalone);
/// Storage locations must be known before.
class CCrashWatcher
{
public:
    /// A crash leaves the report "<moduleName>.dmp" with the other crash files.
    explicit CCrashWatcher(const QString &moduleName);
    /// The program has ended well.
    ~CCrashWatcher();
    CCrashWatcher(const CCrashWatcher &) = delete;
    CCrashWatcher &operator=(const CCrashWatcher &) = delete;

    /// Returns how the last run ended.
    QString startWatch(const QString &key);

    /// From now on a crash opens the window that offers to send a report, if the user allows it.
    static void updateReportSender();

    /// How the last run ended, which is then forgotten. One that was killed has only "started".
    static QString takeStateOf(const QString &key);

private:
    const QString m_moduleName;
    QString m_key;
};
