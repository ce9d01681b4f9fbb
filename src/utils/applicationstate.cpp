#include "applicationstate.h"

#include "platform/loadedlibrary.h"
#include "settings.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QSettings>
#include <QUuid>

namespace JUV_NAMESPACE {

namespace {

constexpr bool kPersistentOnly = true;

// Anything but "0" means yes, so that a damaged value counts as the default.
bool flag(const QString &key, bool persistentOnly = false)
{
    return CSettings(nullptr, persistentOnly).value(key, "1").toString() != "0";
}

void setFlag(const QString &key, bool value)
{
    CSettings().setValue(key, value ? "1" : "0");
}

QString crashCounterKey(const QString &mode)
{
    return "crashCounter_" + mode;
}

} // namespace

bool isFirstLaunch()
{
    return CSettings().value("app_launched").isNull();
}

void setNotFirstLaunch()
{
    CSettings().setValue("app_launched", 1);
}

QString getLastLaunchMode()
{
    return CSettings().value("app_launchMode").toString();
}

void setLastLaunchMode(const QString &mode)
{
    CSettings().setValue("app_launchMode", mode);
}

void incrementCrashCounter()
{
    const QString mode = getLastLaunchMode();
    CSettings().setValue(crashCounterKey(mode), crashCounterForPlugin(mode) + 1);
}

int crashCounterForPlugin(const QString &mode)
{
    return CSettings().value(crashCounterKey(mode), 0).toInt();
}

void crashCounterReset(const QString &mode)
{
    CSettings().remove(crashCounterKey(mode));
}

QString getUserID()
{
    QSettings shared(QSettings::IniFormat, QSettings::UserScope, "JuvLabs");
    QString id = shared.value("UserID").toString();
    if (id.isEmpty()) {
        id = QUuid::createUuid().toString(QUuid::WithoutBraces);
        shared.setValue("UserID", id);
    }
    return id;
}

QString getResellerID()
{
    const QString id = CSettings().value("resellerId", "juv").toString();
    return id == "JUV_RESELLER_ID_PLACEHOLDER" ? "juv" : id;
}

void setResellerID(const QString &id)
{
    CSettings().setValue("resellerId", id);
}

QString getLogLevel()
{
    return CSettings(nullptr, kPersistentOnly).value("loggerLevel", "D").toString();
}

void setLogLevel(const QString &level)
{
    CSettings().setValue("loggerLevel", level);
}

bool isLoggerEnabled()
{
    return flag("loggerEnabled", kPersistentOnly);
}

void setLoggerEnabled(bool enabled)
{
    setFlag("loggerEnabled", enabled);
}

bool useActionSave()
{
    return flag("UseActionSave", kPersistentOnly);
}

bool isStatisticSent()
{
    return flag("JuvSendStat");
}

void setStatisticSent(bool sent)
{
    setFlag("JuvSendStat", sent);
}

bool crashReportSendingAllowed()
{
    return flag("JuvSentCrashReport");
}

bool hasAllowedCrashReportSending()
{
    return CSettings().value("JuvSentCrashReport").toString() == "1";
}

void allowCrashReportSending(bool allowed)
{
    setFlag("JuvSentCrashReport", allowed);
}

QString getQtPluginsDir(bool fromConnector)
{
    if (!fromConnector)
        return QCoreApplication::applicationDirPath();
    const QString connector = loadedLibraryPath("PhotoshopPlugin-connectorortv5");
    const QFileInfo file(connector.isEmpty() ? QCoreApplication::applicationFilePath() : connector);
    return file.canonicalPath() + '/';
}

} // namespace JUV_NAMESPACE
