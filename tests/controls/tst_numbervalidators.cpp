#include "controls/numberlineedit.h"
#include "controls/numbervalidators.h"
#include "support/testsuite.h"

#include <QLineEdit>
#include <QSignalSpy>
#include <QTest>

class TestNumberValidators : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void typing_data();
    void typing();
    void pointAndCommaBothStartDecimals();
    void theEditCommitsOnReturn();
};

void TestNumberValidators::init()
{
    QLocale::setDefault(QLocale::c());
}

void TestNumberValidators::typing_data()
{
    QTest::addColumn<double>("bottom");
    QTest::addColumn<double>("top");
    QTest::addColumn<int>("decimals");
    QTest::addColumn<QString>("typed");
    QTest::addColumn<QString>("accepted");

    QTest::newRow("more digits than the first key") << 5.0 << 200.0 << 0 << "100"
                                                    << "100";
    QTest::newRow("no zero below the range") << 1.0 << 100.0 << 0 << "042"
                                             << "42";
    QTest::newRow("too large") << 1.0 << 100.0 << 0 << "150"
                               << "15";
    QTest::newRow("no way into the range") << 20.0 << 29.0 << 0 << "3125"
                                           << "25";
    QTest::newRow("one zero") << 0.0 << 100.0 << 0 << "00"
                              << "0";
    QTest::newRow("no decimals") << 0.0 << 100.0 << 0 << "1.5,"
                                 << "15";
    QTest::newRow("negative") << -125.0 << 125.0 << 0 << "-100"
                              << "-100";
    QTest::newRow("only negative") << -200.0 << -50.0 << 0 << "-100"
                                   << "-100";
    QTest::newRow("zero before decimals") << 0.5 << 2.0 << 1 << "0.7"
                                          << "0.7";
    QTest::newRow("decimals out of reach") << 1.0 << 9.0 << 1 << "0.35"
                                           << "3";
    QTest::newRow("one decimal") << -45.0 << 45.0 << 1 << "-12.345"
                                 << "-12.3";
    QTest::newRow("too large by decimals") << 0.0 << 10.0 << 1 << "10.1"
                                           << "10.";
}

void TestNumberValidators::typing()
{
    QFETCH(double, bottom);
    QFETCH(double, top);
    QFETCH(int, decimals);
    QFETCH(QString, typed);
    QLineEdit edit;
    if (decimals > 0)
        edit.setValidator(new CDoubleValidator(bottom, top, decimals, &edit));
    else
        edit.setValidator(new CIntValidator(int(bottom), int(top), &edit));
    QTest::keyClicks(&edit, typed);
    QTEST(edit.text(), "accepted");
}

void TestNumberValidators::pointAndCommaBothStartDecimals()
{
    for (const QLocale &locale : {QLocale(QLocale::English), QLocale(QLocale::German)}) {
        QLocale::setDefault(locale);
        for (const char *typed : {"3.7", "3,7"}) {
            QLineEdit edit;
            edit.setValidator(new CDoubleValidator(-90, 90, 1, &edit));
            QTest::keyClicks(&edit, typed);
            QCOMPARE(locale.toDouble(edit.text()), 3.7);
        }
    }
}

void TestNumberValidators::theEditCommitsOnReturn()
{
    NumberLineEdit edit;
    edit.setRange(1, 100);
    const QSignalSpy changes(&edit, &NumberLineEdit::valueChanged);
    const auto enter = [&edit](const QString &text) {
        edit.selectAll();
        QTest::keyClicks(&edit, text);
        QVERIFY(edit.styleSheet().contains("darkred") == !edit.hasAcceptableInput());
        QTest::keyClick(&edit, Qt::Key_Return);
    };
    enter("42");
    enter("42");
    enter("250");
    QCOMPARE(edit.text(), "100");
    QCOMPARE(changes, (QList<QVariantList>{{42}, {100}}));
}

TEST_CLASS(TestNumberValidators)
#include "tst_numbervalidators.moc"
