#include "bridge/enginekeys.h"
#include "bridge/keystoningpoints.h"
#include "support/testsuite.h"

#include <QTest>

#include <algorithm>

using Points = QList<QPointF>;

class TestKeystoningPoints : public QObject
{
    Q_OBJECT

private slots:
    void fourPointsInAnyOrder();
    void eightPointsInAnyOrder();
    void arraysThereAndBack();
    void validity_data();
    void validity();
};

void TestKeystoningPoints::fourPointsInAnyOrder()
{
    const Points expected{{10, 10}, {12, 80}, {90, 85}, {95, 12}};
    QCOMPARE(CeUtils::orderKeystoningPoints({{10, 10}, {95, 12}, {90, 85}, {12, 80}}), expected);
    QCOMPARE(CeUtils::orderKeystoningPoints(expected), expected);
    const Points leaning{{50, 30}, {10, 60}, {60, 90}, {95, 50}};
    QCOMPARE(CeUtils::orderKeystoningPoints({{60, 90}, {50, 30}, {95, 50}, {10, 60}}), leaning);
    QCOMPARE(CeUtils::orderKeystoningPoints({{0, 0}, {1, 1}, {2, 2}}), Points());
}

void TestKeystoningPoints::eightPointsInAnyOrder()
{
    const Points right{{90, 80}, {85, 20}};
    const Points left{{10, 25}, {15, 75}};
    const Points upper{{20, 10}, {80, 15}};
    const Points lower{{25, 90}, {75, 95}};
    const auto reversed = [](Points line) {
        std::reverse(line.begin(), line.end());
        return line;
    };
    const Points expected = right + left + upper + lower;
    QCOMPARE(CeUtils::orderKeystoningPoints(expected), expected);
    QCOMPARE(
        CeUtils::orderKeystoningPoints(reversed(lower) + left + reversed(upper) + reversed(right)),
        expected);
}

void TestKeystoningPoints::arraysThereAndBack()
{
    const Points points = CeUtils::normolizeKeystoningPoints({{50, 50}, {200, 0}}, {200, 100});
    QCOMPARE(points, Points({{0.25, 0.5}, {1, 0}}));
    QCOMPARE(CeUtils::arrayToKeystoingPoints(CeUtils::keystoingPointsToArray(points)), points);
    QCOMPARE(CeUtils::arrayToKeystoingPoints({0.1, 0.2, 0.3}), Points());
    QCOMPARE(CeUtils::arrayToKeystoingPoints({0.1, "x", 0.25, 0.5}), Points({{0.25, 0.5}}));
}

void TestKeystoningPoints::validity_data()
{
    QTest::addColumn<bool>("active");
    QTest::addColumn<QString>("mode");
    QTest::addColumn<Points>("points");
    QTest::addColumn<bool>("valid");

    const Points trapezium{{0.3, 0.2}, {0.2, 0.8}, {0.8, 0.8}, {0.7, 0.2}};
    const Points flat{{0.2, 0.5}, {0.4, 0.5}, {0.6, 0.5}, {0.8, 0.5}};
    QTest::newRow("rectangle") << true << "Rectangle" << trapezium << true;
    QTest::newRow("in one line") << true << "Rectangle" << flat << false;
    QTest::newRow("switched off") << false << "Rectangle" << flat << true;
    QTest::newRow("without a mode") << true << "" << flat << true;
    QTest::newRow("without points") << true << "Rectangle" << Points() << true;
}

void TestKeystoningPoints::validity()
{
    QFETCH(bool, active);
    QFETCH(QString, mode);
    QFETCH(Points, points);
    Juv::Dictionary parameters;
    parameters.SetValueForKey(CeKeys::KeystoningActive, active);
    parameters.SetValueForKey(CeKeys::KeystoningMode, mode.toStdString());
    parameters.SetValueForKey(CeKeys::KeystoningPoints, CeUtils::keystoingPointsToArray(points));
    QTEST(CeUtils::hasValidKeystoningPoints(parameters, {3000, 2000}), "valid");
}

TEST_CLASS(TestKeystoningPoints)
#include "tst_keystoningpoints.moc"
