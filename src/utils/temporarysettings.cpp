#include "temporarysettings.h"

#include "log.h"

#include <QDir>
#include <QUuid>

using namespace JUV_NAMESPACE;

CTemporarySettings::CTemporarySettings(const QDir &parentFolder)
    : m_folder(parentFolder.absoluteFilePath(QUuid::createUuid().toString()))
{
    // Without a folder the values live in memory: an empty path can't be written to.
    const bool valid = CHECK("CTemporarySettings::CTemporarySettings", m_folder.isValid(),
                             "Temporary folder is not valid!");
    m_store = std::make_unique<QSettings>(valid ? m_folder.filePath("ortv5.ini") : QString(),
                                          QSettings::IniFormat);
}

CTemporarySettings::~CTemporarySettings() = default;

QString CTemporarySettings::tempSettingsPath() const
{
    return m_sharedPath.isEmpty() ? m_store->fileName() : m_sharedPath;
}

void CTemporarySettings::setSharedSettingsPath(const QString &path)
{
    m_sharedPath = path;
}

QVariant CTemporarySettings::value(const QString &key, const QVariant &defaultValue) const
{
    return m_store->value(key, defaultValue);
}

bool CTemporarySettings::contains(const QString &key) const
{
    return m_store->contains(key);
}

void CTemporarySettings::setValue(const QString &key, const QVariant &value)
{
    m_store->setValue(key, value);
    m_store->sync();
}

void CTemporarySettings::remove(const QString &key)
{
    m_store->remove(key);
    m_store->sync();
}

void CTemporarySettings::clear()
{
    m_store->clear();
    m_store->sync();
}

int CTemporarySettings::beginReadArray(const QString &prefix)
{
    return m_store->beginReadArray(prefix);
}

void CTemporarySettings::beginWriteArray(const QString &prefix, int size)
{
    m_store->beginWriteArray(prefix, size);
}

void CTemporarySettings::setArrayIndex(int index)
{
    m_store->setArrayIndex(index);
}

void CTemporarySettings::endArray()
{
    m_store->endArray();
}

void CTemporarySettings::sync()
{
    m_store->sync();
}

QSettings::Status CTemporarySettings::status() const
{
    return m_store->status();
}
