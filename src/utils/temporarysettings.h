#pragma once

#include <QSettings>
#include <QTemporaryDir>

class QDir;

/// Comes first among the bases below: settings write to their file until they are gone.
struct TemporarySettingsFolder
{
    QTemporaryDir folder;
};

/// Throw-away settings in a folder of their own, which goes with the object.
///
/// `CSettings::setTemporarySettings` makes the whole process use them.
class CTemporarySettings : private TemporarySettingsFolder, public QSettings
{
public:
    explicit CTemporarySettings(const QDir &parentFolder);

    // Written at once: others may look into the file at any time.
    void setValue(const QString &key, const QVariant &value);
    void remove(const QString &key);
    void clear();

    QString tempSettingsPath() const;
    /// Changes what `tempSettingsPath` returns, not the file in use.
    void setSharedSettingsPath(const QString &path);

private:
    QString m_sharedPath;
};
