#pragma once

#include "bridge/juvimagewrapper.h"
#include "commandline.h"
#include "online/usagestatistichandler.h"
#include "processing/applicationmode.h"

class SingleInstance;

namespace JUV_NAMESPACE {
class PhotoshopDataStructure;
}

/// Runs the program from its command line to its end, for the user or for a host application.
class Session
{
public:
    explicit Session(const CommandLine &commandLine);

    /// Answers the exit code, as `SessionResult` has it, and leaves it where the host looks for it.
    int run();

private:
    struct Workplace;

    int runInMode();
    int runAlone(SingleInstance &instance);
    int runForLibrary();
    int runForPhotoshop();
    int editForPhotoshop(JUV_NAMESPACE::PhotoshopDataStructure &record,
                         const CJuvImageWrapperPtr &picture);
    int edit(Workplace &workplace);
    QString option(const char *name) const { return m_commandLine.options.value(name); }

    const CommandLine m_commandLine;
    const ApplicationMode m_mode;
    UsageStatisticHandler m_statistics{nullptr};
};
