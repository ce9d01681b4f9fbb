#include "crash/zipcrashreport.h"
#include "support/testsuite.h"
#include "utils/compress.h"
#include "utils/storagelocation.h"

#include <QDir>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

using namespace JUV_NAMESPACE;

class TestZipCrashReport : public QObject
{
    Q_OBJECT

private slots:
    void holdsWhatItSays();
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

TEST_CLASS(TestZipCrashReport)
#include "tst_zipcrashreport.moc"
