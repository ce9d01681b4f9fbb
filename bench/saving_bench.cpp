#include "backgroundsaver/backgroundsaver.h"
#include "bridge/enginestart.h"
#include "framework/image.h"
#include "measure.h"
#include "photograph.h"
#include "saver/imageprocessing.h"
#include "utils/storagelocation.h"
#include "utils/waiting.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QTemporaryDir>
#include <QTimer>

#include <thread>

#include <sys/resource.h>

// Twenty corrected pictures of 24 megapixels through the saver's process; the reference is the same
// work in this one. Then the longest time for which the window doesn't respond meanwhile, beside
// the time of one frame on the screen.

using namespace ApplicationCommand;
using namespace JUV_NAMESPACE;

namespace {

constexpr int kPictures = 20;

QList<CFileProcessCommand> commandsFor(const QTemporaryDir &folder)
{
    const QString input = folder.filePath("picture.jpg");
    Juv::SavePixelDataWithExifDeduceFormat(*makePhotograph(), nullptr, input.toStdString(), {},
                                           nullptr);
    QList<CFileProcessCommand> commands;
    for (int i = 0; i < kPictures; ++i) {
        commands.append({.inputFileName = input,
                         .outputFileName = folder.filePath("%1.jpg").arg(i),
                         .dictionary = Juv::Dictionary{{"KeystoningActive", true},
                                                       {"KeystoningUpDown", 20 + i}},
                         .jpegQuality = kQuality});
    }
    return commands;
}

} // namespace

int main(int argc, char *argv[])
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    CStorageLocation::initializeFromPreferencesFile();
    CeUtils::initializeJuvEngineDefault(CStorageLocation::miniatureBlurShapesPath());

    const QTemporaryDir folder;
    const QList<CFileProcessCommand> commands = commandsFor(folder);
    CBackgroundSaver &saver = CBackgroundSaver::instance();

    constexpr double kFrame = 1000.0 / 60;
    double longestPause = 0;
    QElapsedTimer sinceLast;
    QTimer heartbeat;
    QObject::connect(&heartbeat, &QTimer::timeout, [&] {
        longestPause = std::max(longestPause, double(sinceLast.nsecsElapsed()) / 1e6);
        sinceLast.start();
    });
    const auto throughSaver = [&] {
        sinceLast.start();
        heartbeat.start(1);
        for (const CFileProcessCommand &command : commands)
            saver.process(command);
        waitNonBlocking([&] { return !saver.isProcessing(); }, true);
        heartbeat.stop();
    };
    const auto here = [&] {
        std::jthread([&] {
            constexpr int kBelowNormal = 5; // as the saver, which gives way to other programs
            setpriority(PRIO_PROCESS, 0, kBelowNormal);
            for (const CFileProcessCommand &command : commands) {
                Juv::Progress progress;
                const BackgroundProcessing::SourceFiles files(PendingFile(command).command());
                BackgroundProcessing::processImage(command, files, progress);
            }
        });
    };
    compare("20 pictures saved", throughSaver, here, 3);
    std::printf("longest pause meanwhile\t%.1f\t%.1f\t%.2f\n", longestPause, kFrame,
                longestPause / kFrame);
    saver.closeDaemon();
}
