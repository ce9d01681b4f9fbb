#include "crash/zipcrashreport.h"
#include "support/testsuite.h"
#include "utils/applicationstate.h"
#include "utils/compress.h"
#include "utils/storagelocation.h"

#include <QDir>
#include <QSettings>
#include <QSignalSpy>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTemporaryDir>
#include <QTest>

using namespace JUV_NAMESPACE;

class TestZipCrashReport : public QObject
{
    Q_OBJECT

private slots:
    void holdsWhatItSays();
    void unaskedOnlyWithConsent();
};

void TestZipCrashReport::holdsWhatItSays()
{
    CStorageLocation::initializeFromPreferencesFile("none.ini");
    const QString dump = CStorageLocation::crashTempFilesPath() + "Program.dmp";
    const QString log = CStorageLocation::loggerFilesPath() + "program.txt";
    for (const QString &path : {dump, log}) {
        QFile file(path);
        QVERIFY(file.open(QIODevice::WriteOnly) && file.write("text") == 4);
    }
    QVERIFY(crashDumpFilesExist());
    const QTemporaryDir folder;
    CZipCrashReport report(nullptr, "Program", "a@b.c", "It <b>broke</b>", folder.path());
    QVERIFY(report.createCrashReport());
    QVERIFY(!crashDumpFilesExist());
    QVERIFY(QFile::exists(log));

    const QDir unpacked(folder.filePath("unpacked"));
    QVERIFY(DecompressFiles(QFileInfo(report.zipPath()), unpacked));
    QCOMPARE(unpacked.entryList(QDir::Files),
             QStringList({"Program.dmp", "program.txt", "report.xml"}));
    QFile description(unpacked.filePath("report.xml"));
    QVERIFY(description.open(QIODevice::ReadOnly));
    QVERIFY(description.readAll().contains("It &lt;b&gt;broke"));

    const QSignalSpy results(&report, &CZipCrashReport::resultOfSend);
    report.sendCrashReport(); // nowhere, as no service is set
    QCOMPARE(results, (QList<QVariantList>{{false}}));
}

void TestZipCrashReport::unaskedOnlyWithConsent()
{
    QTcpServer service;
    QVERIFY(service.listen(QHostAddress::LocalHost));
    const QTemporaryDir folder;
    QSettings preferences(folder.filePath("preferences.ini"), QSettings::IniFormat);
    preferences.setValue("CrashReport/Url",
                         QStringLiteral("http://127.0.0.1:%1/").arg(service.serverPort()));
    preferences.sync();
    CStorageLocation::initializeFromPreferencesFile(preferences.fileName());
    QFile dump(CStorageLocation::crashTempFilesPath() + "Helper.dmp");
    QVERIFY(dump.open(QIODevice::WriteOnly));

    QObject parent;
    allowCrashReportSending(false);
    sendCrashReportUnasked(&parent, "Helper");
    QVERIFY(crashDumpFilesExist());

    allowCrashReportSending(true);
    sendCrashReportUnasked(&parent, "Helper");
    QVERIFY(!crashDumpFilesExist());
    QTRY_VERIFY(service.hasPendingConnections());
    QTcpSocket *socket = service.nextPendingConnection();
    QByteArray request;
    QTRY_VERIFY((request += socket->readAll()).trimmed().endsWith("Envelope>"));
    QVERIFY(request.contains("ReportCrash"));
    socket->write("HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n"
                  "<s:Envelope xmlns:s='http://schemas.xmlsoap.org/soap/envelope/'><s:Body><r/>"
                  "</s:Body></s:Envelope>");
    socket->disconnectFromHost();
    QTRY_VERIFY(parent.children().isEmpty());
    QVERIFY(QDir(CStorageLocation::crashFilesPath()).entryList({"*.zip"}).isEmpty());
}

TEST_CLASS(TestZipCrashReport)
#include "tst_zipcrashreport.moc"
