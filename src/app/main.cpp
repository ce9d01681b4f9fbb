#include "bridge/enginedictionary.h"
#include "bridge/enginestart.h"
#include "commandline.h"
#include "corrections/correctionmodulehost.h"
#include "kit/appearance.h"
#include "kit/customjuvappstyle.h"
#include "kit/messagebox.h"
#include "mainwindow/mainwindow.h"
#include "processing/processengine.h"
#include "utils/languagemanager.h"
#include "utils/log.h"
#include "utils/logger.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QApplication>
#include <QImageReader>

#include <cstdlib>

using namespace JUV_NAMESPACE;

namespace {

constexpr int kStartFailed = -1;
constexpr int kTerminateAsked = 5;

void setUpAppearance(QApplication &application)
{
    application.setStyle(new CustomJuvAppStyle);
    loadFonts();
    loadAppLogoIcon();
    setPredefinedAppStyleSheet({}, &application, true);
    CLanguageManager::instance().loadLanguages();
    CLanguageManager::instance().loadLanguageForApp();
}

// Stops the engine when the program ends, whichever way.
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

    /// False when something is missing, of which the user is told.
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

int run(const CommandLine &commandLine)
{
    const RunningEngine engine;
    if (!engine.check())
        return kStartFailed;
    CProcessEngine processEngine;
    CCorrectionModuleHost corrections(&processEngine, nullptr);
    CMainWindow window(processEngine, corrections, ApplicationMode::Standalone);
    window.show();
    window.open(commandLine.files);
    return QApplication::exec();
}

} // namespace

int main(int argc, char *argv[])
{
    // Wayland clients may neither place their pop-ups nor ask for the cursor.
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM") && qEnvironmentVariableIsSet("DISPLAY"))
        qputenv("QT_QPA_PLATFORM", "xcb");
    QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts); // for web views, which load later
    QImageReader::setAllocationLimit(0);
    QGuiApplication::setHighDpiScaleFactorRoundingPolicy(
        Qt::HighDpiScaleFactorRoundingPolicy::Round);
    QApplication application(argc, argv);

    const CommandLine commandLine = parseCmdParams(QCoreApplication::arguments().mid(1));
    if (commandLine.options.value("terminate-app") == "true")
        return kTerminateAsked;
    const QString preferences =
        commandLine.options.value(CSettings::preferencesFilePathCommandLineOption());
    CStorageLocation::initializeFromPreferencesFile(
        preferences.isEmpty() ? CStorageLocation::getDefaultPreferencesFilePath() : preferences);
    initLogger("ortv5", LoggerType::File);
    setUpAppearance(application);
    const int result = run(commandLine);
    writeLog('D', "main", QStringLiteral("Return with result: %1").arg(result));
    return result;
}
