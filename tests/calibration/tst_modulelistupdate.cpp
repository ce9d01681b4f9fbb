#include "calibration/modulelist.h"
#include "calibration/modulelistupdate.h"
#include "framework/testpictures.h"
#include "support/httpservice.h"
#include "support/testsuite.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QSignalSpy>
#include <QSqlDatabase>
#include <QSqlError>
#include <QSqlQuery>
#include <QTemporaryDir>
#include <QTest>

using namespace JUV_NAMESPACE;

class TestModuleListUpdate : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void init();
    void onlyWholeAndNewerListsAreTaken_data();
    void onlyWholeAndNewerListsAreTaken();
    void asksOnceADay();

private:
    /// The list that the program comes with, changed by some SQL.
    QByteArray listWith(const QStringList &changes);
    bool update();

    QTemporaryDir m_folder;
    QByteArray m_promised;
    QByteArray m_offered;
    int m_questions = 0;
    HttpService m_service{[this](const QByteArray &request) {
        if (request.startsWith("GET /Modules/CAFList.db "))
            return m_offered;
        m_questions += request.contains("CheckForCafDb") && request.contains(">1</version>");
        return "<s:Envelope xmlns:s='http://schemas.xmlsoap.org/soap/envelope/'><s:Body><r>"
               "<version>" +
               m_promised + "</version></r></s:Body></s:Envelope>";
    }};
};

void TestModuleListUpdate::initTestCase()
{
    const QString preferences = m_folder.filePath("Preferences.ini");
    TestPictures::write(preferences, QString("[CheckForUpdate]\nUrl=%1\n[CAF]\nCafModuleHost=%1\n")
                                         .arg(m_service.address())
                                         .toUtf8());
    CStorageLocation::setPreferencesFilePath(preferences);
    CStorageLocation::setCafDbFilePath(m_folder.filePath("list.db"));
}

void TestModuleListUpdate::init()
{
    CSettings().remove("CheckForCafDb");
    m_promised = "2";
    m_questions = 0;
    TestPictures::write(m_folder.filePath("list.db"), listWith({}));
}

QByteArray TestModuleListUpdate::listWith(const QStringList &changes)
{
    const QString path = m_folder.filePath("made.db");
    QFile::remove(path);
    QFile::copy(":/calibration/db/CAFList.db", path);
    QFile::setPermissions(path, QFile::ReadOwner | QFile::WriteOwner);
    {
        QSqlDatabase database = QSqlDatabase::addDatabase("QSQLITE", "made");
        database.setDatabaseName(path);
        database.open();
        for (const QString &change : changes) {
            QSqlQuery query(database);
            if (!query.exec(change))
                qFatal("%s", qPrintable(query.lastError().text()));
        }
    }
    QSqlDatabase::removeDatabase("made");
    return TestPictures::read(path);
}

bool TestModuleListUpdate::update()
{
    ModuleListUpdate update;
    QSignalSpy finished(&update, &ModuleListUpdate::finished);
    update.start();
    return (!finished.isEmpty() || finished.wait()) && finished.first().first().toBool();
}

void TestModuleListUpdate::onlyWholeAndNewerListsAreTaken_data()
{
    QTest::addColumn<QByteArray>("promised");
    QTest::addColumn<QByteArray>("offered");
    QTest::addColumn<bool>("isTaken");
    const QString newer = "UPDATE Metadata SET Value = '2'";
    const QByteArray good = listWith({newer});
    QByteArray damaged = good;
    damaged.replace(4096, 100, QByteArray(100, 'x')); // where the second page begins
    QTest::newRow("newer") << QByteArray("2") << good << true;
    QTest::newRow("not promised") << QByteArray("1") << good << false;
    QTest::newRow("no version") << QByteArray("abc") << good << false;
    QTest::newRow("no answer") << QByteArray("<") << good << false;
    QTest::newRow("missing") << QByteArray("2") << QByteArray() << false;
    QTest::newRow("web page") << QByteArray("2") << QByteArray("<html>Please log in</html>")
                              << false;
    QTest::newRow("cut off") << QByteArray("2") << good.chopped(5000) << false;
    QTest::newRow("damaged") << QByteArray("2") << damaged << false;
    QTest::newRow("old") << QByteArray("2") << listWith({}) << false;
    QTest::newRow("other tables") << QByteArray("2") << listWith({newer, "DROP TABLE body_aliases"})
                                  << false;
    QTest::newRow("no modules") << QByteArray("2") << listWith({newer, "DELETE FROM Module"})
                                << false;
    QTest::newRow("runs a query") << QByteArray("2")
                                  << listWith({newer, "ALTER TABLE Module RENAME TO M",
                                               "CREATE VIEW Module AS SELECT * FROM M"})
                                  << false;
}

void TestModuleListUpdate::onlyWholeAndNewerListsAreTaken()
{
    QFETCH(QByteArray, promised);
    QFETCH(QByteArray, offered);
    QFETCH(bool, isTaken);
    m_promised = promised;
    m_offered = offered;
    const QByteArray old = TestPictures::read(m_folder.filePath("list.db"));
    QCOMPARE(update(), isTaken);
    QCOMPARE(m_questions, 1);
    QVERIFY(TestPictures::read(m_folder.filePath("list.db")) == (isTaken ? offered : old));
}

void TestModuleListUpdate::asksOnceADay()
{
    m_promised = "1";
    update();
    update();
    QCOMPARE(m_questions, 1);
}

TEST_CLASS(TestModuleListUpdate)
#include "tst_modulelistupdate.moc"
