#include "loggedlines.h"
#include "support/testsuite.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"
#include "utils/temporarysettings.h"

#include <QCommandLineParser>
#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <QTest>

#include <stdexcept>

using namespace JUV_NAMESPACE;

class TestSettings : public QObject
{
    Q_OBJECT

private slots:
    void temporarySettingsReplaceTheUsersOwn();
    void settingsWithoutAFolderLiveInMemory();
    void temporaryGroupsDoNotNest();
    void arraysAreReadBack();
    void preferencesAreConverted();
    void preferencesFileComesFromTheCommandLine();
};

void TestSettings::temporarySettingsReplaceTheUsersOwn()
{
    CSettings().setValue("size", 1);
    QString file;
    std::unique_ptr<CSettings> settings;
    {
        CTemporarySettings temporary(QDir::temp());
        file = temporary.tempSettingsPath();
        CSettings::setTemporarySettings(temporary);
        loggedLines();
        settings = std::make_unique<CSettings>();
        settings->setValue("size", 2);
        QCOMPARE(CSettings().value("size").toInt(), 2);
        QCOMPARE(CSettings(nullptr, true).value("size").toInt(), 1);
        QCOMPARE(CSettings::getValueFromIniFile(file, "size", {}).toInt(), 2);
    }
    const QStringList lines = loggedLines();
    QCOMPARE(lines.size(), 2);
    QVERIFY(lines.first().endsWith("Temporary settings file is to be destoyed: " + file));
    QVERIFY(!CSettings().usingTemporarySettings());
    QCOMPARE(CSettings().value("size").toInt(), 1);
    QVERIFY(!QFileInfo(file).dir().exists());
}

void TestSettings::settingsWithoutAFolderLiveInMemory()
{
    loggedLines();
    CTemporarySettings temporary(QDir("/proc/missing"));
    QVERIFY(loggedLines().value(0).endsWith("Temporary folder is not valid!"));
    CSettings::setTemporarySettings(temporary);
    CSettings().setValue("key", 1);
    QCOMPARE(CSettings().value("key").toInt(), 1);
    QVERIFY(!QFile::exists("/ortv5.ini"));
}

void TestSettings::temporaryGroupsDoNotNest()
{
    CTemporarySettings temporary(QDir::temp());
    CSettings::setTemporarySettings(temporary);
    CSettings settings;
    settings.beginGroup("a");
    settings.beginGroup("b");
    settings.setValue("key", "text");
    settings.endGroup();
    QCOMPARE(settings.value("b/key").toString(), "text");
    QVERIFY(settings.contains("b/key"));
    settings.remove("b");
    QVERIFY(!settings.contains("b/key"));
}

void TestSettings::arraysAreReadBack()
{
    {
        CSettings settings;
        settings.beginWriteArray("list");
        for (int i = 0; i < 3; ++i) {
            settings.setArrayIndex(i);
            settings.setValue("square", i * i);
        }
        settings.endArray();
    }
    CSettings settings;
    QCOMPARE(settings.beginReadArray("list"), 3);
    settings.setArrayIndex(2);
    QCOMPARE(settings.value("square").toInt(), 4);
    settings.endArray();
}

void TestSettings::preferencesAreConverted()
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("Preferences.ini");
    QFile file(path);
    QVERIFY(file.open(QIODevice::WriteOnly));
    file.write("[A]\nempty=\nlist=a,b\nquoted=\"a,b\"\nnumber=90\noff=False\nword=yes\n");
    file.close();
    CStorageLocation::setPreferencesFilePath(path);

    const auto text = [](const char *key) {
        return CSettings::getStringFromPreferencesFile(key, "default");
    };
    QCOMPARE(text("A/quoted"), "a,b");
    for (const char *key : {"A/empty", "A/list", "A/missing"})
        QCOMPARE(text(key), "default");

    QCOMPARE(CSettings::getIntFromPreferencesFile("A/number", 5), 90);
    QCOMPARE(CSettings::getIntFromPreferencesFile("A/word", 5), 0);
    QCOMPARE(CSettings::getIntFromPreferencesFile("A/missing", 5), 5);
    QVERIFY(!CSettings::getBoolFromPreferencesFile("A/off", true));
    QVERIFY(CSettings::getBoolFromPreferencesFile("A/word", false));
    QVERIFY(CSettings::getBoolFromPreferencesFile("A/missing", true));
    QCOMPARE(CSettings::getMinutesFromPreferencesFile("A/number"), std::chrono::minutes(90));
    QVERIFY(!CSettings::getMinutesFromPreferencesFile("A/list"));
    QVERIFY(!CSettings::getMinutesFromPreferencesFile("A/missing"));
    QVERIFY(CSettings::preferencesFileContains("A/empty"));
    QVERIFY(!CSettings::preferencesFileContains("A/missing"));

    CStorageLocation::setPreferencesFilePath({});
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, text("A/quoted"));
}

void TestSettings::preferencesFileComesFromTheCommandLine()
{
    const auto path = [](const QStringList &arguments) {
        QCommandLineParser parser;
        CSettings::addPreferencesFileOption(parser);
        parser.parse(QStringList("program") + arguments);
        return CSettings::getPreferencesFilePathFromCommandLine(parser, "default");
    };
    QCOMPARE(path({}), "default");
    QCOMPARE(path({"--preferences-file", "my.ini"}), "my.ini");
}

TEST_CLASS(TestSettings)
#include "tst_settings.moc"
