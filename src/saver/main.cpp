#include "bridge/enginestart.h"
#include "crash/crashwatcher.h"
#include "imagesaverapplication.h"
#include "platform/quitsignals.h"
#include "utils/applicationstate.h"
#include "utils/log.h"
#include "utils/logger.h"
#include "utils/storagelocation.h"

#include <QCoreApplication>
#include <QFile>
#include <QImageReader>

#include <cerrno>
#include <csignal>

#include <sys/resource.h>

using namespace JUV_NAMESPACE;

namespace {

// The user's work comes first.
void lowerPriority()
{
    constexpr int kBelowNormal = 5;
    if (setpriority(PRIO_PROCESS, 0, kBelowNormal) != 0)
        writeLog('E', "main", QString("Failed to change priority: %1").arg(errno));
    // When memory runs out, this process ends first: copies can be made again, unsaved work can't.
    constexpr const char *kGoesFirst = "1000";
    if (QFile score("/proc/self/oom_score_adj"); score.open(QIODevice::WriteOnly))
        score.write(kGoesFirst);
}

int run()
{
    constexpr int kNoLink = -1;
    const QStringList arguments = QCoreApplication::arguments();
    const int port = arguments.size() - 1;
    CImageSaverApplication saver;
    return saver.start(arguments.value(port - 1).toInt(), arguments.value(port).toUShort())
               ? QCoreApplication::exec()
               : kNoLink;
}

} // namespace

int main(int argc, char *argv[])
{
    std::signal(SIGPIPE, SIG_IGN); // the main program may have gone, and nobody reads the log
    lowerPriority();               // before there are other threads, which inherit it
    QImageReader::setAllocationLimit(0);
    QCoreApplication application(argc, argv);
    CStorageLocation::initializeFromCommandLine();
    initLogger("ImageSaver", LoggerType::File);
    CCrashWatcher watcher("OTCore");
    watcher.startWatch(CrashFlags::ImageSaver);
    onTerminationSignals(&QCoreApplication::quit);

    if (!CeUtils::initializeJuvEngineDefault(CStorageLocation::miniatureBlurShapesPath()))
        writeLog('E', "main", "Initialization of CE in background image saver was failed");
    const int result = run();
    CeUtils::releaseJuvEngine();
    return result;
}
