#include "kit/modaldialog.h"
#include "online/checkforupdatemanager.h"
#include "online/fastcameradeliverycontroller.h"
#include "online/hostapplications.h"
#include "online/usagestatistichandler.h"
#include "support/testsuite.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QDir>
#include <QSettings>
#include <QSignalSpy>
#include <QTcpServer>
#include <QTcpSocket>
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
    void newerVersions_data();
    void newerVersions();
    void newCamerasAreAskedForOnce();
    void hostsAreFoundByName();
    void statisticsNeedConsent();

private:
    void answer(QTcpSocket *socket);

    QTemporaryDir m_folder;
    QTcpServer m_server;
    QByteArray m_received;
};

void TestOnline::initTestCase()
{
    QVERIFY(m_server.listen(QHostAddress::LocalHost));
    const QString address = QStringLiteral("http://127.0.0.1:%1/").arg(m_server.serverPort());
    QSettings preferences(m_folder.filePath("preferences.ini"), QSettings::IniFormat);
    preferences.setValue("CheckForUpdate/Url", address);
    preferences.setValue("Statistics/Url", address);
    preferences.sync();
    CStorageLocation::initializeFromPreferencesFile(preferences.fileName());
    connect(&m_server, &QTcpServer::newConnection, this, [this] {
        QTcpSocket *socket = m_server.nextPendingConnection();
        connect(socket, &QTcpSocket::readyRead, this, [this, socket] { answer(socket); });
    });
}

void TestOnline::init()
{
    m_received.clear();
    for (const char *key : {"CheckForUpdate", "JuvSendStat"})
        CSettings().remove(key);
}

void TestOnline::answer(QTcpSocket *socket)
{
    m_received += socket->readAll();
    const QByteArray received = m_received.trimmed();
    if (!received.endsWith("Envelope>") && !received.endsWith('}'))
        return;
    const QByteArray body =
        "<s:Envelope xmlns:s='http://schemas.xmlsoap.org/soap/envelope/'><s:Body><r>"
        "<version>5.2</version><url>https://example.org/</url></r></s:Body></s:Envelope>";
    socket->write("HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: " +
                  QByteArray::number(body.size()) + "\r\n\r\n" + body);
    socket->disconnectFromHost();
}

void TestOnline::updatesAreAskedForOnceADay()
{
    QWidget window;
    CCheckForUpdateManager manager(&window);
    QSignalSpy answers(&manager, &CCheckForUpdateManager::checkForUpdateRequestCompleted);
    onModalDialog([](QDialog &dialog) { dialog.reject(); }); // "Version 5.2 is available"
    manager.onCheckForUpdate();
    QVERIFY(answers.wait());
    QCOMPARE(answers.first().first().value<SCheckForUpdateData>().newestVersion, "5.2");
    QVERIFY(!CCheckForUpdateManager::isDue());
    QVERIFY(CCheckForUpdateManager::isDue(QDateTime::currentDateTime().addDays(1).addSecs(1)));

    manager.setAutoCheck(false);
    QCOMPARE(CCheckForUpdateManager::isAutoCheck(), std::optional(false));
}

void TestOnline::newerVersions_data()
{
    QTest::addColumn<QString>("offered");
    QTest::addColumn<bool>("isNewer");
    QTest::newRow("same") << "5.1.0.1" << false;
    QTest::newRow("older") << "5.0.9" << false;
    QTest::newRow("two digits") << "5.10" << true;
    QTest::newRow("none") << "" << false;
    QTest::newRow("nonsense") << "new!" << false;
}

void TestOnline::newerVersions()
{
    QFETCH(QString, offered);
    QTEST((SCheckForUpdateData{offered, {}}.isNewerThan("5.1.0.1")), "isNewer");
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
    statistics.sendImageSavedStatistics("File");
    QTRY_VERIFY(m_received.contains("Image saved"));
    CSettings().setValue("JuvSendStat", "0");
    m_received.clear();
    statistics.sendSessionEndedStatistics();
    QTest::qWait(50);
    QVERIFY(m_received.isEmpty());
}

TEST_CLASS(TestOnline)
#include "tst_online.moc"
