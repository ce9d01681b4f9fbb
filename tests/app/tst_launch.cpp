#include "app/launch.h"
#include "support/testsuite.h"

#include <QDir>
#include <QTest>

class TestLaunch : public QObject
{
    Q_OBJECT

private slots:
    void hosts_data();
    void hosts();
    void filesReachTheOtherInstance();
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

TEST_CLASS(TestLaunch)
#include "tst_launch.moc"
