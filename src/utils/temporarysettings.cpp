#include "temporarysettings.h"

#include "log.h"

#include <QDir>
#include <QUuid>

// Without a folder the values live in memory: nothing can be written to an empty path.
static QString fileIn(const QTemporaryDir &folder)
{
    const bool valid = CHECK("CTemporarySettings::CTemporarySettings", folder.isValid(),
                             "Temporary folder is not valid!");
    return valid ? folder.filePath("ortv5.ini") : QString();
}

CTemporarySettings::CTemporarySettings(const QDir &parentFolder)
    : TemporarySettingsFolder{QTemporaryDir(
          parentFolder.absoluteFilePath(QUuid::createUuid().toString()))},
      QSettings(fileIn(folder), IniFormat)
{
}

void CTemporarySettings::setValue(const QString &key, const QVariant &value)
{
    QSettings::setValue(key, value);
    sync();
}

void CTemporarySettings::remove(const QString &key)
{
    QSettings::remove(key);
    sync();
}

void CTemporarySettings::clear()
{
    QSettings::clear();
    sync();
}

QString CTemporarySettings::tempSettingsPath() const
{
    return m_sharedPath.isEmpty() ? fileName() : m_sharedPath;
}

void CTemporarySettings::setSharedSettingsPath(const QString &path)
{
    m_sharedPath = path;
}
