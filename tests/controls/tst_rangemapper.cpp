#include "controls/rangemapper.h"
#include "support/testsuite.h"

#include <QTest>

#include <limits>

class TestRangeMapper : public QObject
{
    Q_OBJECT

private slots:
    void maps_data();
    void maps();
    void ignoresWhatTheSliderCannotShow();
};

void TestRangeMapper::maps_data()
{
    QTest::addColumn<RangeMapper>("mapper");
    QTest::addColumn<int>("position");
    QTest::addColumn<QVariant>("value");

    using Ints = TSliderDescription<int>;
    using Doubles = TSliderDescription<double>;
    const RangeMapper plain(Ints{{}, -125, 125, 0, 1, 0, 0});
    QTest::newRow("the position is the value") << plain << 40 << QVariant(40);
    const RangeMapper ints(Ints{{}, 0, 100, 0, 1, -50, 50});
    QTest::newRow("own scale") << ints << 33 << QVariant(-17);
    QTest::newRow("own scale, other end") << ints << 100 << QVariant(50);
    const RangeMapper opacity(Ints{{}, 0, 100, 40, 1, 0, 255});
    QTest::newRow("scale that rounds") << opacity << 40 << QVariant(102);
    const RangeMapper doubles(Doubles{{}, 0, 100, 0, 1, 0.5, 2.0});
    QTest::newRow("decimals") << doubles << 50 << QVariant(1.25);
    const RangeMapper turned(Ints{{}, 100, 0, 0, 1, 0, 0});
    QTest::newRow("turned round") << turned << 30 << QVariant(30);
    const RangeMapper emptyScale(Doubles{{}, 5, 50, 5, 1, 3, 3});
    QTest::newRow("empty scale") << emptyScale << 5 << QVariant(3.0);
    const RangeMapper emptyRange(Ints{{}, 7, 7, 7, 1, 1, 9});
    QTest::newRow("empty range") << emptyRange << 7 << QVariant(1);
}

void TestRangeMapper::maps()
{
    QFETCH(RangeMapper, mapper);
    QFETCH(int, position);
    QFETCH(QVariant, value);
    QCOMPARE(mapper.mapToLogic(position), value);
    QCOMPARE(mapper.mapToVisual(value), std::optional<int>(position));
}

void TestRangeMapper::ignoresWhatTheSliderCannotShow()
{
    const RangeMapper scaled(TSliderDescription<double>{{}, 0, 100, 0, 1, 0.5, 2.0});
    constexpr double kHuge = std::numeric_limits<double>::max();
    constexpr double kNothing = std::numeric_limits<double>::quiet_NaN();
    for (const double value : {3.0, 0.0, kHuge, -kHuge, kNothing})
        QVERIFY2(!scaled.mapToVisual(value), qPrintable(QString::number(value)));
}

TEST_CLASS(TestRangeMapper)
#include "tst_rangemapper.moc"
