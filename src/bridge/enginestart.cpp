#include "enginestart.h"

#include "engine/engine.h"
#include "framework/logging.h"
#include "framework/luaserializer.h"
#include "utils/log.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <cstdio>
#include <mutex>

using namespace JUV_NAMESPACE;

namespace {

std::mutex s_startMutex;
EngineStartFlags s_startFlags; // of the running engine

/// Called on the engine's own threads too.
void writeEngineMessage(const char *, Juv::LogLevel level, const char *format,
                        std::va_list arguments)
{
    char text[5000];
    std::vsnprintf(text, sizeof(text), format, arguments);
    switch (level) {
    case Juv::LogLevel::kDebug:
        return writeLog('D', "CE DEBUG", text);
    case Juv::LogLevel::kInfo:
        return writeLog('I', "CE INFO", text);
    case Juv::LogLevel::kWarning:
        return writeLog('W', "CE WARNING", text);
    case Juv::LogLevel::kError:
        return writeLog('E', "CE ERROR", text);
    }
}

Juv::Engine::Configuration configuration(const QString &blurShapesPath)
{
    Juv::Dictionary toggles =
        CeUtils::readFeatureToggleFromFile(CStorageLocation::getFeatureTogglePath());
    if (CSettings settings; settings.contains("RequireGPU")) {
        const bool requireGpu = settings.value("RequireGPU", true).toBool();
        writeLog('I', "CeUtils::initializeJuvEngine",
                 QStringLiteral("Overriding from settings: RequireGPU = %1").arg(requireGpu));
        toggles.SetValueForKey("RequireGPU", requireGpu);
    }
    return {toggles, blurShapesPath.toStdString()};
}

void routeEngineMessages()
{
    const int level = CSettings().value("Juv_FileLogLevel", int(Juv::LogLevel::kInfo)).toInt();
    Juv::SetDefaultLoggerMinimumLevel(Juv::LogLevel(level));
    Juv::SetLoggingToUseCallback(writeEngineMessage);
}

} // namespace

namespace CeUtils {

EngineStartFlags initializeJuvEngineDefault(const QString &blurShapesPath)
{
    const std::lock_guard lock(s_startMutex);
    if (s_startFlags)
        return s_startFlags;

    routeEngineMessages();
    if (Juv::Engine::Initialize(configuration(blurShapesPath)) == Juv::Engine::kInitializeFailed) {
        writeLog('E', "CeUtils::initializeJuvEngine", "Juv::Engine was not correctly initialized!");
        return {};
    }
    writeLog('D', "CeUtils::initializeJuvEngine", "Juv::Engine initialized successfully");
    s_startFlags = EngineStartFlag::Initialized;
    s_startFlags.setFlag(EngineStartFlag::BlurShapesReadable,
                         QFileInfo(blurShapesPath).isReadable());
    return s_startFlags;
}

void releaseJuvEngine()
{
    const std::lock_guard lock(s_startMutex);
    if (s_startFlags) {
        Juv::ResetToDefaultLogger();
        Juv::Engine::Finalize();
        s_startFlags = {};
    }
    writeLog('D', "CeUtils::releaseJuvEngine", "CE uninitialized");
}

Juv::Dictionary readFeatureToggleFromFile(const QString &path)
{
    constexpr const char *kFunction = "CeUtils::readFeatureToggleFromFile";
    writeLog('D', kFunction, "Feature Toggle file path: " + path);
    if (path.isEmpty())
        return {};

    QFile file(path);
    if (!QFileInfo(path).isFile() || !file.open(QIODevice::ReadOnly)) {
        writeLog('E', kFunction,
                 "Feature toggles file cannot be opened: " + QFileInfo(path).absoluteFilePath());
        return {};
    }
    const auto toggles = Juv::LuaSerializer().Read("settings", file.readAll().toStdString());
    if (!toggles) {
        writeLog('E', kFunction,
                 "Feature toggles data not read from : " + QFileInfo(path).absoluteFilePath());
        return {};
    }
    return toggles->AsDictionary();
}

} // namespace CeUtils
