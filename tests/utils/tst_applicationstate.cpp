#include "support/testsuite.h"
#include "utils/applicationstate.h"
#include "utils/settings.h"

#include <QTest>
#include <QUuid>

using namespace JUV_NAMESPACE;

class TestApplicationState : public QObject
{
    Q_OBJECT

private slots:
    void crashesAreCountedForTheLastMode();
    void identifierStaysTheSame();
    void onlyZeroMeansNo_data();
    void onlyZeroMeansNo();
};

void TestApplicationState::crashesAreCountedForTheLastMode()
{
    setLastLaunchMode("PS");
    incrementCrashCounter();
    incrementCrashCounter();
    QCOMPARE(crashCounterForPlugin("PS"), 2);
    QCOMPARE(crashCounterForPlugin("LR"), 0);
    crashCounterReset("PS");
    QCOMPARE(crashCounterForPlugin("PS"), 0);
}

void TestApplicationState::identifierStaysTheSame()
{
    const QString id = getUserID();
    QCOMPARE(id, QUuid(id).toString(QUuid::WithoutBraces));
    QVERIFY(!QUuid(id).isNull());
    QCOMPARE(getUserID(), id);
}

void TestApplicationState::onlyZeroMeansNo_data()
{
    QTest::addColumn<QVariant>("stored");
    QTest::addColumn<bool>("answer");

    QTest::newRow("nothing") << QVariant() << true;
    QTest::newRow("text") << QVariant("0") << false;
    QTest::newRow("number") << QVariant(0) << false;
    QTest::newRow("one") << QVariant("1") << true;
    QTest::newRow("word") << QVariant("false") << true;
    QTest::newRow("empty") << QVariant("") << true;
}

void TestApplicationState::onlyZeroMeansNo()
{
    QFETCH(QVariant, stored);
    const std::pair<const char *, bool (*)()> flags[] = {
        {"loggerEnabled", isLoggerEnabled},
        {"UseActionSave", useActionSave},
        {"JuvSendStat", isStatisticSent},
        {"JuvSentCrashReport", crashReportSendingAllowed},
    };
    for (const auto &[key, isSet] : flags) {
        if (stored.isValid())
            CSettings().setValue(key, stored);
        else
            CSettings().remove(key);
        QTEST(isSet(), "answer");
    }
}

TEST_CLASS(TestApplicationState)
#include "tst_applicationstate.moc"
