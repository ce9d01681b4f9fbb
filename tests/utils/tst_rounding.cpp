#include "support/testsuite.h"
#include "utils/rounding.h"

#include <QTest>

class TestRounding : public QObject
{
    Q_OBJECT

private slots:
    void rounding_data();
    void rounding();
};

void TestRounding::rounding_data()
{
    QTest::addColumn<double>("value");
    QTest::addColumn<int>("decimals");
    QTest::addColumn<double>("rounded");

    QTest::newRow("half") << 1.5 << 0 << 2.0;
    QTest::newRow("negative half") << -1.5 << 0 << -2.0;
    QTest::newRow("two decimals") << 0.125 << 2 << 0.13;
    QTest::newRow("negative") << -0.125 << 2 << -0.13;
    QTest::newRow("down") << 0.12345 << 2 << 0.12;
    QTest::newRow("nothing to round") << 0.1 << 3 << 0.1;
}

void TestRounding::rounding()
{
    QFETCH(double, value);
    QFETCH(int, decimals);
    QTEST(JUV_NAMESPACE::roundWithPrecision(value, decimals), "rounded");
}

TEST_CLASS(TestRounding)
#include "tst_rounding.moc"
