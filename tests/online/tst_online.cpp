#include "kit/modaldialog.h"
#include "online/checkforupdatemanager.h"
#include "online/fastcameradeliverycontroller.h"
#include "online/hostapplications.h"
#include "online/usagestatistichandler.h"
#include "support/httpservice.h"
#include "support/testsuite.h"
#include "utils/productname.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QDir>
#include <QLabel>
#include <QSettings>
#include <QSignalSpy>
#include <QTemporaryDir>

using namespace JUV_NAMESPACE;

/// A service that answers every request alike and keeps what it was sent.
class TestOnline : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void init();
    void updatesAreAskedForOnceADay();
    void usersSeeWhatIsKnown_data();
    void usersSeeWhatIsKnown();
    void newCamerasAreAskedForOnce();
    void hostsAreFoundByName();
    void statisticsNeedConsent();

private:
    QTemporaryDir m_folder;
    QByteArray m_received;
    QByteArray m_version;
    HttpService m_service{[this](const QByteArray &request) {
        m_received += request;
        return "<s:Envelope xmlns:s='http://schemas.xmlsoap.org/soap/envelope/'><s:Body><r>"
               "<version>" +
               m_version + "</version><url>https://example.org/</url></r></s:Body></s:Envelope>";
    }};
};

void TestOnline::initTestCase()
{
    QSettings preferences(m_folder.filePath("preferences.ini"), QSettings::IniFormat);
    preferences.setValue("CheckForUpdate/Url", m_service.address());
    preferences.setValue("Statistics/Url", m_service.address());
    preferences.sync();
    CStorageLocation::initializeFromPreferencesFile(preferences.fileName());
}

void TestOnline::init()
{
    m_received.clear();
    m_version = "5.2";
    for (const char *key : {"CheckForUpdate", "JuvSendStat"})
        CSettings().remove(key);
}

void TestOnline::updatesAreAskedForOnceADay()
{
    QWidget window;
    CCheckForUpdateManager manager(&window);
    QSignalSpy answers(&manager, &CCheckForUpdateManager::checkForUpdateRequestCompleted);
    onModalDialog([](QDialog &dialog) { dialog.reject(); }); // "Version 5.2 is available"
    manager.onCheckForUpdate();
    QVERIFY(answers.wait());
    QCOMPARE(answers.first().first().value<SCheckForUpdateData>().newest.toString(), "5.2");
    const UpdateService service("CheckForUpdate");
    QVERIFY(!service.isDue());
    QVERIFY(service.isDue(QDateTime::currentDateTime().addDays(1).addSecs(1)));

    manager.setAutoCheck(false);
    QCOMPARE(CCheckForUpdateManager::isAutoCheck(), std::optional(false));
}

void TestOnline::usersSeeWhatIsKnown_data()
{
    QTest::addColumn<QByteArray>("offered");
    QTest::addColumn<QString>("text");
    const QString newest = "You have the newest version.";
    const QString unreadable = "The answer of the service for updates can't be read.";
    const QByteArray own = productVersion().toLatin1();
    QTest::newRow("same") << own << newest;
    QTest::newRow("older") << QByteArray("5.0.9") << newest;
    QTest::newRow("two digits") << QByteArray("\n5.10 ")
                                << "Version 5.10 is available. Do you want to read about it?";
    QTest::newRow("none") << QByteArray() << unreadable;
    QTest::newRow("a word") << QByteArray("abc") << unreadable;
    QTest::newRow("more than a version") << own + "9 or so" << unreadable;
    QTest::newRow("no message") << QByteArray("<") << "The service for updates can't be reached.";
}

void TestOnline::usersSeeWhatIsKnown()
{
    QFETCH(QByteArray, offered);
    m_version = offered;
    QWidget window;
    CCheckForUpdateManager manager(&window);
    QString shown;
    onModalDialog([&](QDialog &dialog) {
        for (const QLabel *label : dialog.findChildren<QLabel *>())
            shown += label->text();
        dialog.reject();
    });
    manager.onForceCheckForUpdate();
    manager.onNewCamera(); // which the user doesn't know of
    QTRY_VERIFY(!shown.isEmpty());
    QTEST(shown, "text");
}

void TestOnline::newCamerasAreAskedForOnce()
{
    CSettings().remove("unsupportedCameras");
    QWidget window;
    CCheckForUpdateManager manager(&window);
    CFastCameraDeliveryController cameras(&manager, nullptr);
    QSignalSpy answers(&manager, &CCheckForUpdateManager::checkForUpdateRequestCompleted);
    onModalDialog([](QDialog &dialog) { dialog.reject(); });
    cameras.onUnsupportedCamera("Lumen Two");
    QVERIFY(answers.wait());
    cameras.onUnsupportedCamera("Lumen Two");
    QVERIFY(!answers.wait(50));
}

void TestOnline::hostsAreFoundByName()
{
    const QDir folder(m_folder.filePath("host/bin"));
    QVERIFY(folder.mkpath("."));
    QVERIFY(QFile(folder.filePath("Photoshop.exe")).open(QIODevice::WriteOnly));
    const auto hosts = knownHostApplications({
        {"Adobe Photoshop 2024", "25.1", m_folder.filePath("host")},
        {"Adobe Photoshop Elements 2024", "26", m_folder.filePath("host")},
        {"Adobe Photoshop 2023", "24", m_folder.filePath("gone")},
        {"Adobe Photoshop Lightroom", "9", m_folder.filePath("host")}, // its program is missing
    });
    QCOMPARE(hosts[PhotoshopHost].keys(), QList<QVersionNumber>({QVersionNumber(9), {25, 1}}));
    QVERIFY(hosts[LightroomHost].isEmpty() && hosts.contains(TessaryHost));
}

void TestOnline::statisticsNeedConsent()
{
    UsageStatisticHandler statistics(nullptr);
    QVERIFY(!UsageStatisticHandler::isEnabled());
    CSettings().setValue("JuvSendStat", "1");
    statistics.setHost("A host", "25.1");
    statistics.sendImageSavedStatistics("TIFF", {600, 400});
    statistics.sendSessionEndedStatistics(); // waits for both
    for (const char *part : {"Image saved", "A host", "25.1", "TIFF", "600x400", "Session ended"})
        QVERIFY2(m_received.contains(part), part);
    CSettings().setValue("JuvSendStat", "0");
    m_received.clear();
    statistics.sendSessionEndedStatistics();
    QTest::qWait(50);
    QVERIFY(m_received.isEmpty());
}

TEST_CLASS(TestOnline)
#include "tst_online.moc"
