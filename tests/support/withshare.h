#pragma once

#include "platform/silentshares.h"

#include <QCoreApplication>
#include <QProcess>
#include <QTemporaryDir>

#include <future>
#include <optional>
#include <utility>

inline constexpr const char *kShare = "JUV_SHARE";

/// Runs a test function in a process of its own, where `kShare` names the folder of a share. Gives
/// what that process returns, or none when the system lets nobody mount a folder.
inline std::optional<int> runWithShare(const char *testClass, const char *function)
{
    const QTemporaryDir share;
    const auto run = [&share](const QStringList &command) {
        const QString script = QString("mount -t tmpfs http://nas \"$0\" && %1=\"$0\" exec \"$@\"");
        return QProcess::execute(
            "unshare", QStringList{"-rm", "sh", "-c", script.arg(kShare), share.path()} + command);
    };
    if (run({"true"}) != 0)
        return {};
    return run({QCoreApplication::applicationFilePath(), testClass, function});
}

/// For a test function that needs a share: goes on only where there is one.
#define ONLY_WITH_SHARE(Class)                                                                     \
    if (!qEnvironmentVariableIsSet(kShare)) {                                                      \
        const std::optional<int> result = runWithShare(#Class, __func__);                          \
        if (!result)                                                                               \
            QSKIP("The system lets nobody mount a folder");                                        \
        QCOMPARE(*result, 0);                                                                      \
        return;                                                                                    \
    }

/// As long as it lives, the share that `kShare` names counts as silent. Its files can be read.
class SilentShare
{
public:
    SilentShare()
    {
        const auto ask = [isBack = m_back.get_future().share()] { isBack.wait(); };
        while (isAnswering(qEnvironmentVariable(kShare), ask)) { // as it did just now
        }
    }
    ~SilentShare() { answer(); }

    void answer()
    {
        if (std::exchange(m_isBack, true))
            return;
        m_back.set_value();
        while (!isAnswering(qEnvironmentVariable(kShare), [] {})) {
        }
    }

private:
    std::promise<void> m_back;
    bool m_isBack = false;
};
