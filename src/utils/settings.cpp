#include "settings.h"

#include "log.h"
#include "productname.h"
#include "storagelocation.h"
#include "temporarysettings.h"

#include <QCommandLineParser>

namespace JUV_NAMESPACE {

QPointer<CTemporarySettings> CSettings::m_tempSettings;

CSettings::CSettings(QObject *parent, bool persistentOnly)
    : QObject(parent),
      m_store(QSettings::IniFormat, QSettings::UserScope, "Juv Labs", kProductName),
      m_persistentOnly(persistentOnly)
{
    if (!m_tempSettings)
        return;
    connect(m_tempSettings, &QObject::destroyed, this, [path = m_tempSettings->tempSettingsPath()] {
        const char *function = "JUV_NAMESPACE::CSettings::logWhenTempSettingsDeleted";
        writeLog('D', function, "Temporary settings file is to be destoyed: " + path);
        writeLog('D', function, "Persistent settings will be used");
    });
}

void CSettings::setTemporarySettings(CTemporarySettings &settings)
{
    m_tempSettings = &settings;
    writeLog('D', "JUV_NAMESPACE::CSettings::setTemporarySettings",
             "Info: settings are now stored in file: " + settings.tempSettingsPath());
}

bool CSettings::usingTemporarySettings() const
{
    return !m_persistentOnly && m_tempSettings;
}

QSettings &CSettings::store()
{
    return usingTemporarySettings() ? *m_tempSettings : m_store;
}

const QSettings &CSettings::store() const
{
    return const_cast<CSettings *>(this)->store();
}

QString CSettings::localKey(const QString &key) const
{
    const bool grouped = usingTemporarySettings() && !m_temporaryGroup.isEmpty();
    return grouped ? m_temporaryGroup + '/' + key : key;
}

QVariant CSettings::value(const QString &key, const QVariant &defaultValue) const
{
    return store().value(localKey(key), defaultValue);
}

void CSettings::setValue(const QString &key, const QVariant &value)
{
    if (usingTemporarySettings())
        m_tempSettings->setValue(localKey(key), value);
    else
        m_store.setValue(key, value);
}

void CSettings::remove(const QString &key)
{
    if (usingTemporarySettings())
        m_tempSettings->remove(localKey(key));
    else
        m_store.remove(key);
}

bool CSettings::contains(const QString &key) const
{
    return store().contains(localKey(key));
}

void CSettings::sync()
{
    store().sync();
}

void CSettings::beginGroup(const QString &prefix)
{
    if (usingTemporarySettings())
        m_temporaryGroup = prefix;
    else
        m_store.beginGroup(prefix);
}

void CSettings::endGroup()
{
    if (usingTemporarySettings())
        m_temporaryGroup.clear();
    else
        m_store.endGroup();
}

QString CSettings::group() const
{
    return usingTemporarySettings() ? m_temporaryGroup : m_store.group();
}

int CSettings::beginReadArray(const QString &prefix)
{
    return store().beginReadArray(prefix);
}

void CSettings::beginWriteArray(const QString &prefix, int size)
{
    store().beginWriteArray(prefix, size);
}

void CSettings::setArrayIndex(int index)
{
    store().setArrayIndex(index);
}

void CSettings::endArray()
{
    store().endArray();
}

void CSettings::addPreferencesFileOption(QCommandLineParser &parser)
{
    const QString name = preferencesFilePathCommandLineOption();
    parser.addOption({name, QString(), name});
}

QString CSettings::preferencesFilePathCommandLineOption()
{
    return "preferences-file";
}

QString CSettings::getPreferencesFilePathFromCommandLine(const QCommandLineParser &parser,
                                                         const QString &defaultPath)
{
    const QString option = preferencesFilePathCommandLineOption();
    return parser.isSet(option) ? parser.value(option) : defaultPath;
}

QVariant CSettings::getValueFromIniFile(const QString &filePath, const QString &key,
                                        const QVariant &defaultValue)
{
    return QSettings(filePath, QSettings::IniFormat).value(key, defaultValue);
}

static QVariant preference(const QString &key, const QVariant &defaultValue = {})
{
    return CSettings::getValueFromIniFile(CStorageLocation::getCurrentPreferencesFilePath(), key,
                                          defaultValue);
}

bool CSettings::preferencesFileContains(const QString &key)
{
    return preference(key).isValid();
}

QString CSettings::getStringFromPreferencesFile(const QString &key, const QString &defaultValue)
{
    const QString text = preference(key).toString();
    return text.isEmpty() ? defaultValue : text;
}

bool CSettings::getBoolFromPreferencesFile(const QString &key, bool defaultValue)
{
    return preference(key, defaultValue).toBool();
}

int CSettings::getIntFromPreferencesFile(const QString &key, int defaultValue)
{
    return preference(key, defaultValue).toInt();
}

std::optional<CSettings::Minutes> CSettings::getMinutesFromPreferencesFile(const QString &key)
{
    bool readable = false;
    const int minutes = preference(key).toInt(&readable);
    return readable ? std::optional(Minutes(minutes)) : std::nullopt;
}

} // namespace JUV_NAMESPACE
