#include "support/testsuite.h"
#include "utils/storagelocation.h"

#include <QSettings>
#include <QTemporaryDir>
#include <QTest>

using namespace JUV_NAMESPACE;

class TestStorageLocation : public QObject
{
    Q_OBJECT

private slots:
    void samplesAreThere();
    void foldersFollowThePreferencesFile();
    void modulesOfTheNewestEarlierProduct();
};

void TestStorageLocation::foldersFollowThePreferencesFile()
{
    const QTemporaryDir folder;
    const QString root = folder.path();
    const QString preferences = folder.filePath("Preferences.ini");
    QSettings(preferences, QSettings::IniFormat)
        .setValue("GlobalSettings/DataDirectory", root + "/my//data/");
    CStorageLocation::initializeFromPreferencesFile(preferences);

    QCOMPARE(CStorageLocation::getCurrentDataDirectory(), root + "/my/data/");
    QCOMPARE(CStorageLocation::getCafDbFilePathCurrent(), root + "/my/data/Modules/CAFList.db");
    QCOMPARE(CStorageLocation::getCafModulesPathCurrent(), root + "/my/data/Modules/");
    QVERIFY(QDir(root + "/my/data/Modules").exists());

    using Location = CStorageLocation;
    QCOMPARE(Location::dataLocation("a/b", Location::CreateIfNotExists, 0), root + "/my/data/a/b");
    QVERIFY(QDir(root + "/my/data/a/b").exists());
    Location::dataLocation("c", Location::DontCreate);
    QVERIFY(!QDir(root + "/my/data/c").exists());

    const QString temporary = Location::crashTempFilesPath();
    QVERIFY(temporary.endsWith("CrashReports/temp/"));
    QDir(temporary).removeRecursively();
    Location::crashTempFilesPath();
    QVERIFY(QDir(temporary).exists());
}

void TestStorageLocation::modulesOfTheNewestEarlierProduct()
{
    QVERIFY(CStorageLocation::cafDataPathOfLensoryLatestVersion().isEmpty());
    const QDir home(qEnvironmentVariable("XDG_DATA_HOME"));
    for (const char *version : {"9", "11", "10"})
        QVERIFY(home.mkpath(QString("Juv_Labs/Juv Lensory %1/Modules").arg(version)));
    QCOMPARE(CStorageLocation::cafDataPathOfLensoryLatestVersion(),
             home.filePath("Juv_Labs/Juv Lensory 11/Modules/"));
}

void TestStorageLocation::samplesAreThere()
{
    const QDir samples(CStorageLocation::getSamplePicturesLocation());
    QVERIFY(!samples.entryList({"*.jpg"}).isEmpty());
}

TEST_CLASS(TestStorageLocation)
#include "tst_storagelocation.moc"
