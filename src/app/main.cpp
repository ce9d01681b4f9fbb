#include "application.h"
#include "backgroundsaver/backgroundsaver.h"
#include "calibration/modulefiles.h"
#include "platform/quitsignals.h"
#include "platform/silentshares.h"
#include "processing/writtenfiles.h"
#include "session.h"
#include "sessionend.h"
#include "utils/excludeuserinput.h"
#include "utils/logger.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QImageReader>

#include <cstdio>
#include <thread>
#include <utility>

#include <malloc.h>

using namespace JUV_NAMESPACE;

namespace {

// Qt would abort where it finds no display.
void endWithoutDisplay(QtMsgType type, const QMessageLogContext &, const QString &text)
{
    std::fprintf(stderr, "%s\n", qPrintable(text));
    if (type == QtFatalMsg)
        std::_Exit(SessionFailed);
}

// As the end of a desktop session does. Unlike `quit`, it also ends what shows before the main
// window.
void closeWindows()
{
    QEvent quit(QEvent::Quit);
    QCoreApplication::sendEvent(qApp, &quit);
}

std::chrono::nanoseconds timeOf(clockid_t clock)
{
    timespec time = {};
    clock_gettime(clock, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

// The window is closed by then. What hangs on a silent share must not keep the program. A slow disk
// may: the settings wait for it some forty times, and between them this thread works.
void endOnceItHangs(const std::shared_ptr<SessionEnd> &end)
{
    clockid_t work = {};
    pthread_getcpuclockid(pthread_self(), &work);
    std::thread([end, work] {
        std::chrono::nanoseconds worked{};
        int idleSeconds = 0;
        while (idleSeconds < 10 || (idleSeconds < 60 && !isAnyShareSilent())) {
            std::this_thread::sleep_for(std::chrono::seconds(1));
            const auto before = std::exchange(worked, timeOf(work));
            idleSeconds = worked == before && !Processing::isWriting() ? idleSeconds + 1 : 0;
        }
        std::_Exit(end->leaveResult());
    }).detach();
}

} // namespace

int main(int argc, char *argv[])
{
    // Each thread would keep the memory of its pictures to itself: hundreds of megabytes in a day.
    mallopt(M_ARENA_MAX, 2);
    // Wayland clients may neither place their pop-ups nor ask for the cursor. Where Wayland is
    // wanted all the same, Qt's plugin for it may be missing.
    if (qEnvironmentVariableIsSet("DISPLAY")) {
        const QByteArray wanted = qgetenv("QT_QPA_PLATFORM");
        qputenv("QT_QPA_PLATFORM", wanted.isEmpty() ? "xcb" : wanted + ";xcb");
    }
    QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts); // for web views, which load later
    QImageReader::setAllocationLimit(0);
    QGuiApplication::setHighDpiScaleFactorRoundingPolicy(
        Qt::HighDpiScaleFactorRoundingPolicy::Round);
    const QtMessageHandler handler = qInstallMessageHandler(endWithoutDisplay);
    CApplication application(argc, argv);
    qInstallMessageHandler(handler);

    const CommandLine commandLine = parseCmdParams(QCoreApplication::arguments().mid(1));
    if (commandLine.options.value("terminate-app") == "true")
        return TerminateAsked;
    const QString preferences =
        commandLine.options.value(CSettings::preferencesFilePathCommandLineOption());
    CStorageLocation::initializeFromPreferencesFile(
        preferences.isEmpty() ? CStorageLocation::getDefaultPreferencesFilePath() : preferences);
    Session session(commandLine);
    if (session.staysOpen()) // each log takes the place of an older one
        initLogger("ortv5", LoggerType::File);
    ModuleFiles::installInitial();
    application.setUpAppearance();
    onTerminationSignals([] {
        if (!CBackgroundSaver::instance().stopWaiting())
            whenInputReturns(qApp, &closeWindows);
    });
    QObject::connect(&application, &QCoreApplication::aboutToQuit,
                     [end = session.end()] { endOnceItHangs(end); });
    return session.run();
}
