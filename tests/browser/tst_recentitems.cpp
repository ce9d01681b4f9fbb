#include "browser/views/recentitems.h"
#include "support/testsuite.h"
#include "utils/settings.h"

#include <QFile>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

using JUV_NAMESPACE::CSettings;

class TestRecentItems : public QObject
{
    Q_OBJECT

private slots:
    void init();

    void order();
    void clickedItemGoes();
    void survivesARestart();
    void itemsReturnWithTheirDisk();
    void texts_data();
    void texts();
};

void TestRecentItems::init()
{
    CSettings().remove("recent");
    CSettings().setValue("RecentFilesSampleImagesFirstStartup", "");
}

void TestRecentItems::order()
{
    CRecentItems recent("recent", CRecentItems::Folders, nullptr);
    QVERIFY(!recent.menuAction()->isEnabled());
    for (int i = 0; i < 12; ++i)
        recent.addItem(QString("/p/%1/").arg(i));
    QCOMPARE(recent.items().size(), 10);
    recent.addItem("/p/5");
    QCOMPARE(recent.items().mid(0, 3), QStringList({"/p/5", "/p/11", "/p/10"}));
    QVERIFY(recent.renameItem("/p/11", "/p/new"));
    QVERIFY(!recent.renameItem("/p/11", "/p/newer"));
    QCOMPARE(recent.items()[1], "/p/new");
    QVERIFY(recent.removeItem("/p/5"));
    QCOMPARE(recent.actions().size(), 9);
    QVERIFY(recent.menuAction()->isEnabled());
    QVERIFY(recent.renameItem("/p/10", "/p/new")); // which it replaces
    QCOMPARE(recent.items().mid(0, 2), QStringList({"/p/new", "/p/9"}));
}

void TestRecentItems::clickedItemGoes()
{
    CRecentItems recent("recent", CRecentItems::Folders, nullptr);
    recent.addItem("/p/1");
    recent.addItem("/p/2");
    // As the program does: what was opened comes first, which makes all actions anew.
    connect(&recent, &CRecentItems::openRecentItem, &recent, &CRecentItems::addItem);
    recent.actions()[1]->trigger();
    QCOMPARE(recent.items(), QStringList({"/p/1", "/p/2"}));
}

void TestRecentItems::survivesARestart()
{
    {
        CRecentItems recent("recent", CRecentItems::Folders, nullptr);
        recent.addItem("/p/a, b");
        recent.addItem("/p/c");
    }
    const CRecentItems recent("recent", CRecentItems::Folders, nullptr);
    QCOMPARE(recent.items(), QStringList({"/p/c", "/p/a, b"}));
}

void TestRecentItems::itemsReturnWithTheirDisk()
{
    const QTemporaryDir disk("/dev/shm/disk-XXXXXX"); // another volume
    const QTemporaryDir home;
    const QString place = home.filePath("disk");
    const auto connectDisk = [&] { QVERIFY(QFile::link(disk.path(), place)); };
    const auto write = [](const QString &path) { QVERIFY(QFile(path).open(QIODevice::WriteOnly)); };
    connectDisk();
    const QStringList files{home.filePath("here.jpg"), place + "/b.jpg", place + "/a.jpg"};
    {
        CRecentItems recent("recent", CRecentItems::Files, nullptr);
        for (const QString &path : files) {
            write(path);
            recent.addItem(path);
        }
    }
    QVERIFY(QFile::remove(place));
    {
        CRecentItems recent("recent", CRecentItems::Files, nullptr);
        recent.removeMissingItems();
        QTRY_COMPARE(recent.actions().size(), 1);
        QCOMPARE(recent.latestItem(), files[0]);
    }
    connectDisk();
    QVERIFY(QFile::remove(files[1]));
    CRecentItems recent("recent", CRecentItems::Files, nullptr);
    recent.removeMissingItems();
    QTRY_COMPARE(recent.items(), QStringList({files[2], files[0]}));
    QCOMPARE(recent.actions().size(), 2);
    QCOMPARE(recent.latestItem(), files[2]);
}

void TestRecentItems::texts_data()
{
    QTest::addColumn<CRecentItems::Type>("type");
    QTest::addColumn<QString>("path");
    QTest::addColumn<QString>("pattern");

    const QString longName(200, 'x');
    QTest::newRow("file") << CRecentItems::Files << "/p/Tom & Jerry.jpg"
                          << R"(3\.  Tom && Jerry\.jpg)";
    QTest::newRow("long file") << CRecentItems::Files << "/p/" + longName + ".jpg"
                               << R"(3\.  x+…\.jpg)";
    QTest::newRow("long folder") << CRecentItems::Folders << "/p/" + longName + "end"
                                 << R"(3\.  x+…x+end)";
    QTest::newRow("root") << CRecentItems::Folders << "/"
                          << R"(3\.  /)";
}

void TestRecentItems::texts()
{
    QFETCH(CRecentItems::Type, type);
    QFETCH(QString, path);
    QFETCH(QString, pattern);
    const QFontMetrics metrics{QFont()};
    const QString text = recentItemText(type, 3, path, metrics, 305);
    QVERIFY2(QRegularExpression("^" + pattern + "$").match(text).hasMatch(), qPrintable(text));
    QVERIFY(metrics.horizontalAdvance(text) <= 305 + metrics.horizontalAdvance('&'));
}

TEST_CLASS(TestRecentItems)
#include "tst_recentitems.moc"
