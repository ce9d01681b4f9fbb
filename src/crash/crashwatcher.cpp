#include "crashwatcher.h"

#include "crashhandler.h"
#include "utils/applicationstate.h"
#include "utils/log.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QFile>

using namespace JUV_NAMESPACE;

namespace {

constexpr bool kPersistentOnly = true; // temporary settings don't outlive a crash

QString markerPath(const QString &key)
{
    return CStorageLocation::crashFilesPath() + key + ".crashed";
}

} // namespace

CCrashWatcher::CCrashWatcher(const QString &moduleName) : m_moduleName(moduleName) {}

CCrashWatcher::~CCrashWatcher()
{
    CrashHandler::remove();
    if (!m_key.isEmpty())
        CSettings(nullptr, kPersistentOnly).setValue(m_key, CrashFlags::Finished);
}

QString CCrashWatcher::startWatch(const QString &key)
{
    if (!CHECK("CCrashWatcher::startWatch", !key.isEmpty(), "Module flag name was not set"))
        return {};
    const QString previous = takeStateOf(key);
    m_key = key;
    CSettings(nullptr, kPersistentOnly).setValue(key, CrashFlags::Started);
    CrashHandler::install(CStorageLocation::crashTempFilesPath() + m_moduleName + ".dmp",
                          markerPath(key));
    return previous;
}

void CCrashWatcher::updateReportSender()
{
    QStringList command;
    if (crashReportSendingAllowed()) {
        command = {CStorageLocation::helperProgramPath("CrashPoster"),
                   "--" + CSettings::preferencesFilePathCommandLineOption(),
                   CStorageLocation::getCurrentPreferencesFilePath()};
    }
    CrashHandler::setReportSender(command);
}

QString CCrashWatcher::takeStateOf(const QString &key)
{
    CSettings settings(nullptr, kPersistentOnly);
    const QString state = settings.value(key).toString();
    settings.remove(key);
    // A crashed program can't write settings any more.
    return QFile::remove(markerPath(key)) ? CrashFlags::Crashed : state;
}
