#pragma once

#include "bridge/juvimagewrapper.h"
#include "commandline.h"
#include "online/usagestatistichandler.h"
#include "processing/applicationmode.h"
#include "sessionend.h"
#include "singleinstance.h"

#include <memory>
#include <optional>

namespace JUV_NAMESPACE {
class PhotoshopDataStructure;
}

/// Runs the program from its command line to its end, for the user or for a host application.
class Session
{
public:
    /// Leaves the pictures to the program that runs already, if there is one.
    explicit Session(const CommandLine &commandLine);

    /// False when it shows only the about box, or hands its pictures to the program that runs.
    bool staysOpen() const;
    /// Returns the exit code, as `SessionResult` has it, and leaves it where the host looks for it.
    int run();
    /// For ending the program when the session hangs.
    std::shared_ptr<SessionEnd> end() const { return m_end; }

private:
    struct Workplace;

    bool showsAboutOnly() const;
    bool isOtherRunning() const;
    void handOver();
    int runInMode();
    int runAlone();
    int runForLibrary();
    int runForPhotoshop();
    int editForPhotoshop(JUV_NAMESPACE::PhotoshopDataStructure &record,
                         const CJuvImageWrapperPtr &picture);
    int edit(Workplace &workplace);
    QString option(const char *name) const { return m_commandLine.options.value(name); }

    const CommandLine m_commandLine;
    const ApplicationMode m_mode;
    std::optional<SingleInstance> m_instance; // none while only the about box shows
    UsageStatisticHandler m_statistics{nullptr};
    const std::shared_ptr<SessionEnd> m_end;
};
