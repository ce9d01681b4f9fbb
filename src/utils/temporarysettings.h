#pragma once

#include <QObject>
#include <QSettings>
#include <QTemporaryDir>

#include <memory>

class QDir;

/// Throw-away settings in a folder of their own, which goes with the object.
///
/// `CSettings::setTemporarySettings` makes the whole process use them.
class CTemporarySettings : public QObject
{
    Q_OBJECT

public:
    explicit CTemporarySettings(const QDir &parentFolder);
    ~CTemporarySettings() override;

    QString tempSettingsPath() const;
    /// Changes what `tempSettingsPath` tells, not the file in use.
    void setSharedSettingsPath(const QString &path);

    QVariant value(const QString &key, const QVariant &defaultValue = {}) const;
    bool contains(const QString &key) const;
    // The file always holds what was written last.
    void setValue(const QString &key, const QVariant &value);
    void remove(const QString &key);
    void clear();

    int beginReadArray(const QString &prefix);
    void beginWriteArray(const QString &prefix, int size = -1);
    void setArrayIndex(int index);
    void endArray();

    void sync();
    QSettings::Status status() const;

private:
    QTemporaryDir m_folder;
    std::unique_ptr<QSettings> m_store; // gone before its folder, or it would write it anew
    QString m_sharedPath;
};
