#pragma once

#include <QObject>
#include <QPointer>
#include <QSettings>
#include <QString>
#include <QVariant>

#include <chrono>
#include <optional>

class CTemporarySettings;
class QCommandLineParser;

namespace JUV_NAMESPACE {

/// The user's settings, shared by all programs of the suite.
///
/// Made on the stack where a value is needed. Values come back as text: read them with
/// `toInt`, `toBool` and the like, never by the variant's own type.
class CSettings : public QObject
{
public:
    /// A persistent object keeps to the user's own store even while temporary settings are used.
    explicit CSettings(QObject *parent = nullptr, bool persistentOnly = false);

    QVariant value(const QString &key, const QVariant &defaultValue = {}) const;
    void setValue(const QString &key, const QVariant &value);
    /// Removes the key and all keys below it.
    void remove(const QString &key);
    bool contains(const QString &key) const;
    void sync();

    // Temporary settings have only one level of groups, and arrays ignore it.
    void beginGroup(const QString &prefix);
    void endGroup();
    QString group() const;
    QString localKey(const QString &key) const;

    int beginReadArray(const QString &prefix);
    void beginWriteArray(const QString &prefix, int size = -1);
    void setArrayIndex(int index);
    void endArray();

    /// Makes the whole process use these settings for as long as they live.
    static void setTemporarySettings(CTemporarySettings &settings);
    bool usingTemporarySettings() const;

    // The preferences file belongs to the installation: programs only read it. The readers throw
    // `std::runtime_error` while `CStorageLocation` knows no such file.
    static void addPreferencesFileOption(QCommandLineParser &parser);
    static QString preferencesFilePathCommandLineOption();
    static QString getPreferencesFilePathFromCommandLine(const QCommandLineParser &parser,
                                                         const QString &defaultPath);
    static bool preferencesFileContains(const QString &key);
    /// An empty value counts as none. Text with commas has to be quoted in the file.
    static QString getStringFromPreferencesFile(const QString &key, const QString &defaultValue);
    static bool getBoolFromPreferencesFile(const QString &key, bool defaultValue);
    static int getIntFromPreferencesFile(const QString &key, int defaultValue);
    using Minutes = std::chrono::duration<int, std::ratio<60>>;
    static std::optional<Minutes> getMinutesFromPreferencesFile(const QString &key);
    static QVariant getValueFromIniFile(const QString &filePath, const QString &key,
                                        const QVariant &defaultValue);

private:
    QSettings &store();
    const QSettings &store() const;

    QSettings m_store;
    QString m_temporaryGroup;
    bool m_persistentOnly;

    static QPointer<CTemporarySettings> m_tempSettings;
};

} // namespace JUV_NAMESPACE
