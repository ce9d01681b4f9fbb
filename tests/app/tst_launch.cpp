#include "app/launch.h"
#include "support/testsuite.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

class TestLaunch : public QObject
{
    Q_OBJECT

private slots:
    void hosts_data();
    void hosts();
    void filesReachTheOtherInstance();
    void resultsReplaceLongerOnes();
    void hostGetsTheResultOnce();
};

void TestLaunch::hosts_data()
{
    QTest::addColumn<QString>("plugin");
    QTest::addColumn<QString>("id");
    QTest::newRow("none") << ""
                          << "Juv-Orthane-5-Standalone";
    QTest::newRow("library") << "lightroom"
                             << "Juv-Orthane-5-LR";
    QTest::newRow("editor") << "photoshop"
                            << "Juv-Orthane-5-PS";
    QTest::newRow("other library") << "aperture"
                                   << "Juv-Orthane-5-AP";
    QTest::newRow("capital letter") << "Photoshop"
                                    << "Juv-Orthane-5-Standalone";
}

void TestLaunch::hosts()
{
    QFETCH(QString, plugin);
    QTEST(instanceId(stringToAppMode(plugin)), "id");
}

void TestLaunch::filesReachTheOtherInstance()
{
    const QString here = QDir::currentPath() + '/';
    QCOMPARE(filesOfMessage(messageForFiles({"a, b.jpg", "/c/\"d\".jpg"})),
             QStringList({here + "a, b.jpg", "/c/\"d\".jpg"}));
    QVERIFY(filesOfMessage(messageForFiles({})).isEmpty());
}

void TestLaunch::resultsReplaceLongerOnes()
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("result");
    writeResultXml(path, -1);
    writeExitCode(path, 3);
    QFile file(path);
    QVERIFY(file.open(QIODevice::ReadOnly));
    QCOMPARE(file.readAll(), "3");
}

// It may have taken the file away when the program ends after all.
void TestLaunch::hostGetsTheResultOnce()
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("result");
    SessionEnd end{{}, path};
    end.result = SomethingSaved;
    QCOMPARE(end.leaveResult(), int(SomethingSaved));
    QVERIFY(QFile::remove(path));
    QCOMPARE(end.leaveResult(), int(SomethingSaved));
    QVERIFY(!QFile::exists(path));
}

TEST_CLASS(TestLaunch)
#include "tst_launch.moc"
