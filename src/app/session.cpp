#include "session.h"

#include "application.h"
#include "backgroundsaver/backgroundsaver.h"
#include "bridge/enginedictionary.h"
#include "bridge/enginestart.h"
#include "bridge/foreignnames.h"
#include "bridge/imageformats.h"
#include "calibration/afmodulesmanager.h"
#include "corrections/correctionmodulehost.h"
#include "crash/crashwatcher.h"
#include "crash/zipcrashreport.h"
#include "exchange/pshelper.h"
#include "kit/aboutdlg.h"
#include "kit/hostwarningdlg.h"
#include "kit/messagebox.h"
#include "launch.h"
#include "mainwindow/mainwindow.h"
#include "platform/silentshares.h"
#include "platform/volumes.h"
#include "processing/processengine.h"
#include "utils/applicationstate.h"
#include "utils/log.h"
#include "utils/productname.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QDeadlineTimer>
#include <QThread>

using namespace JUV_NAMESPACE;

namespace {

// Stops the engine when the session ends, whichever way.
class RunningEngine
{
public:
    RunningEngine()
        : m_flags(CeUtils::initializeJuvEngineDefault(CStorageLocation::miniatureBlurShapesPath()))
    {
        CeUtils::installDictionaryHooks(OTCEUtils::prepareEngineDictionary,
                                        OTCEUtils::compactPreset);
    }
    ~RunningEngine()
    {
        CeUtils::installDictionaryHooks(nullptr, nullptr);
        CeUtils::releaseJuvEngine();
    }
    RunningEngine(const RunningEngine &) = delete;
    RunningEngine &operator=(const RunningEngine &) = delete;

    /// False when something is missing, which is shown to the user.
    bool check() const
    {
        if (!m_flags.testFlag(EngineStartFlag::Initialized))
            return false;
        if (m_flags.testFlag(EngineStartFlag::BlurShapesReadable))
            return true;
        CMessageBox::critical(
            nullptr, QCoreApplication::translate("CBaseApplication",
                                                 "Cannot find resource package for blur shapes at "
                                                 "%1.\nPlease, reinstall the application.")
                         .arg(CStorageLocation::miniatureBlurShapesPath()));
        return false;
    }

private:
    const EngineStartFlags m_flags;
};

/// Reports a file that this program or its saver has written.
void reportFile(UsageStatisticHandler &statistics, const QString &path)
{
    if (!UsageStatisticHandler::isEnabled())
        return;
    Juv::ImageStatus status;
    const auto picture = Juv::LoadInfoImage(path.toStdString(), {}, &status);
    const Juv::Size size = picture ? picture->Size() : Juv::Size();
    statistics.sendImageSavedStatistics(
        OTCEUtils::fileFormatToString(CeUtils::editableFormatOfSuffix(QFileInfo(path).suffix())),
        {size.width, size.height});
}

/// Reports what the saver has written, and its crashes, if the user allows it.
void reportOnSaver(UsageStatisticHandler &statistics)
{
    const CBackgroundSaver *saver = &CBackgroundSaver::instance();
    QObject::connect(saver, &CBackgroundSaver::imageSaveComplete, &statistics,
                     [&statistics](const QFileInfo &, const QFileInfo &output) {
                         reportFile(statistics, output.filePath());
                     });
    QObject::connect(saver, &CBackgroundSaver::daemonTerminatedAbnormally, &statistics,
                     [&statistics](const QString &reason) {
                         statistics.sendAbnormalTerminationStatistics("OTCore", reason);
                         sendCrashReportUnasked(&statistics, "OTCore");
                     });
}

/// Pictures that the program can open, and folders to look through.
QStringList openable(const QStringList &paths)
{
    QStringList result;
    for (const QString &path : paths) {
        const bool isQuick = shareOf(path).isEmpty(); // to read
        if (isFolder(path) ||
            CeUtils::fileFormatOf(QFileInfo(path), isQuick) != Juv::FileFormat::kNone)
            result.append(path);
    }
    return result;
}

bool isOfLibrary(ApplicationMode mode)
{
    return mode == ApplicationMode::Lightroom || mode == ApplicationMode::Aperture;
}

bool isTrue(const QString &value)
{
    return value.compare("true", Qt::CaseInsensitive) == 0;
}

} // namespace

/// The parts of a session, in the order in which they need each other.
struct Session::Workplace
{
    explicit Workplace(ApplicationMode mode, PhotoshopDataStructure *host = nullptr)
        : window(engine, corrections, mode, host)
    {
    }

    CProcessEngine engine;
    CCorrectionModuleHost corrections{&engine, nullptr};
    CMainWindow window;
};

Session::Session(const CommandLine &commandLine)
    : m_commandLine(commandLine),
      m_mode(stringToAppMode(option("plugin-name"))),
      m_end(new SessionEnd{isOfLibrary(m_mode) ? option("app-result-xml-file-path") : QString(),
                           option("exit-code-file")})
{
    if (showsAboutOnly())
        return;
    m_instance.emplace(instanceId(m_mode));
    if (isOtherRunning())
        handOver();
}

bool Session::staysOpen() const
{
    return !showsAboutOnly() && !isOtherRunning();
}

bool Session::showsAboutOnly() const
{
    return m_commandLine.options.contains("show-about");
}

bool Session::isOtherRunning() const
{
    return m_mode == ApplicationMode::Standalone && m_instance->isOtherRunning();
}

void Session::handOver()
{
    const QString message = messageForFiles(m_commandLine.files);
    const QDeadlineTimer deadline(std::chrono::seconds(5));
    while (isOtherRunning() && !deadline.hasExpired()) {
        if (m_instance->sendMessage(message, std::chrono::milliseconds(deadline.remainingTime())))
            return;
        QThread::msleep(50);
        m_instance.emplace(instanceId(m_mode)); // should the other one have ended meanwhile
    }
}

int Session::run()
{
    try {
        m_end->result = runInMode();
    } catch (const std::bad_alloc &) {
        CErrStrings().ShowOutOfMemoryDialog();
    } catch (const std::exception &exception) {
        writeLog('E', "Session::run", exception.what());
    }
    return m_end->leaveResult();
}

int Session::runInMode()
{
    setLastLaunchMode(appModeToString(m_mode));
    if (showsAboutOnly()) {
        CAboutDlg(nullptr, Qt::WindowStaysOnTopHint).exec();
        return 0;
    }
    if (isOtherRunning())
        return 0;
    CCrashWatcher watcher(kProductName);
    writeLog('D', "Session::runInMode",
             "The last run: " + watcher.startWatch(crashWatcherKey(m_mode)));
    CCrashWatcher::updateReportSender();
    m_statistics.sendSessionStartedStatistics();
    reportOnSaver(m_statistics);
    const RunningEngine engine;
    if (!engine.check())
        return SessionFailed;
    CAFModulesManager::instance().checkNewCafDbVersion(&m_statistics);
    const int result = m_mode == ApplicationMode::Standalone  ? runAlone()
                       : m_mode == ApplicationMode::Photoshop ? runForPhotoshop()
                                                              : runForLibrary();
    m_statistics.sendSessionEndedStatistics();
    setNotFirstLaunch();
    return result;
}

int Session::edit(Workplace &workplace)
{
    QObject::connect(&workplace.engine, &IProcessEngine::fileWritten, &m_statistics,
                     [this](const QString &path) { reportFile(m_statistics, path); });
    QObject::connect(qApp, &QGuiApplication::commitDataRequest, &workplace.window,
                     &CMainWindow::onSessionEnding);
    if (isTrue(option("mkcrm")) || CSettings().value("crashForceRegisterKey").toString() == "true")
        workplace.window.addCrashTests();
    if (workplace.window.isVisible()) { // else the system has ended it while it was opening
        workplace.window.showOnboardingIfNeeded();
        QApplication::exec();
    }
    m_end->result = workplace.window.isImageSaved() ? SomethingSaved : NothingSaved;
    return m_end->result;
}

int Session::runAlone()
{
    const QStringList paths = openable(m_commandLine.files);
    if (paths.isEmpty() && !m_commandLine.files.isEmpty()) {
        const QString foreignName = foreignNameText(m_commandLine.files.first());
        m_instance->release();
        CMessageBox::warning(
            nullptr,
            !foreignName.isEmpty() ? foreignName
            : m_commandLine.files.size() == 1
                ? QObject::tr("Sorry, but this file type is not supported. Please, try again.")
                : QObject::tr(
                      "Sorry, but type of these files are not supported. Please, try again."));
        return SessionFailed;
    }
    Workplace workplace(m_mode);
    CMainWindow &window = workplace.window;
    QObject::connect(
        &*m_instance, &SingleInstance::messageReceived, &window,
        [&window](const QString &message) { window.openFromOutside(filesOfMessage(message)); });
    QObject::connect(qApp, &QGuiApplication::lastWindowClosed, &*m_instance,
                     &SingleInstance::release);
    window.open(paths);
    const int result = edit(workplace);
    m_instance->release();
    return result;
}

/// A library of pictures hands over one file, which the window writes in place.
int Session::runForLibrary()
{
    const QStringList files =
        m_commandLine.files.isEmpty() ? QStringList(option("process-image")) : m_commandLine.files;
    if (isTrue(option("batch-mode")) || files.size() > 1) {
        CMessageBox::warning(nullptr, QCoreApplication::translate(
                                          "CApplication", "Sorry but this application doesn't "
                                                          "support opening multiply images"));
        return SessionFailed;
    }
    m_statistics.setHost(m_mode == ApplicationMode::Lightroom ? "Lightroom" : "Aperture");
    Workplace workplace(m_mode);
    workplace.window.setSavingUnasked(isTrue(option("no-save-dialog")));
    if (!workplace.window.openFile(files.first()))
        return SessionFailed;
    return edit(workplace);
}

/// An image editor hands over pixels and waits for the corrected ones.
int Session::runForPhotoshop()
{
    PhotoshopDataStructure record(option("process-image"));
    const CJuvImageWrapperPtr picture = PSHelper::load(record);
    if (!picture)
        return SessionFailed;
    m_statistics.setHost(record.stringValue("HostAppName"), record.stringValue("HostAppVersion"));
    const int result = editForPhotoshop(record, picture);
    if (result != SomethingSaved)
        record.writeAnswer(result == NothingSaved ? PhotoshopDataStructure::NothingSaved
                                                  : PhotoshopDataStructure::Failed);
    else if (record.intValue("exitCode") == PhotoshopDataStructure::Saved) // else it is a file
        m_statistics.sendImageSavedStatistics(
            "Buffer", {record.intValue("width"), record.intValue("height")});
    return result;
}

int Session::editForPhotoshop(PhotoshopDataStructure &record, const CJuvImageWrapperPtr &picture)
{
    if (record.intValue("isAutomationPluginReady") == 1) {
        CHostWarningDlg warning;
        warning.exec();
        if (warning.hasUserChosenToQuit())
            return NothingSaved;
    }
    if (record.intValue("showUI") != 0) // the host replays a recorded action without the user
        return NothingSaved;
    Workplace workplace(m_mode, &record);
    return workplace.window.openPhotoshopImage(picture) ? edit(workplace) : SessionFailed;
}
