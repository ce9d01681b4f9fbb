#include "support/testsuite.h"
#include "tools/miniature/tiltshiftparams.h"
#include "utils/loggedlines.h"

#include <QTest>

#include <cmath>

using namespace TiltShift;

class TestTiltShiftParams : public QObject
{
    Q_OBJECT

private slots:
    void places_data();
    void places();
    void bandStaysWhenThePictureTurns();
    void linesKeepTheirDistance();
    void turningFollowsTheMouse();
    void symmetryTakesTheNearerLines();
    void angleTexts_data();
    void angleTexts();
};

static bool isNear(QPointF a, QPointF b)
{
    return std::hypot(a.x() - b.x(), a.y() - b.y()) < 1e-9;
}

void TestTiltShiftParams::places_data()
{
    QTest::addColumn<double>("angle");
    QTest::addColumn<QPointF>("top");
    QTest::addColumn<QPointF>("bottom");
    QTest::newRow("level") << 0.0 << QPointF(0.5, 0.4) << QPointF(0.5, 0.6);
    QTest::newRow("plumb") << 90.0 << QPointF(0.5 + 0.1 * 200 / 300, 0.5)
                           << QPointF(0.5 - 0.1 * 200 / 300, 0.5);
}

void TestTiltShiftParams::places()
{
    QFETCH(double, angle);
    QFETCH(QPointF, top);
    QFETCH(QPointF, bottom);
    Params params;
    params.top.angle = params.bottom.angle = angle;
    const QSizeF picture(300, 200);
    QVERIFY(isNear(pointAt(params, Side::Top, 0.1, picture), top));
    QVERIFY(isNear(pointAt(params, Side::Bottom, 0.1, picture), bottom));
    QVERIFY(std::abs(distanceOf(params, Side::Top, top, picture) - 0.1) < 1e-9);
}

void TestTiltShiftParams::bandStaysWhenThePictureTurns()
{
    Params params;
    params.center = {0.3, 0.2};
    params.posSymmetric = false;
    params.top = {30, 20, 0.1, 0.3};
    params.bottom = {70, -35, 0.2, 0.25};
    loggedLines();
    const QSizeF stored(300, 200);
    const auto sizeIn = [&](ImageOrientation orientation) {
        return orientation.isTransposed() ? stored.transposed() : stored;
    };
    for (int from = 1; from <= 8; ++from) {
        for (int to = 1; to <= 8; ++to) {
            const Params turned = reoriented(params, from, to, sizeIn(to));
            for (const Side side : {Side::Top, Side::Bottom}) {
                for (double Gradient::*line : {&Gradient::start, &Gradient::end}) {
                    const QPointF before = ImageOrientation(from).mapNormalizedPoint(
                        pointAt(params, side, params.gradient(side).*line, sizeIn(from)));
                    const QPointF after = ImageOrientation(to).mapNormalizedPoint(
                        pointAt(turned, side, turned.gradient(side).*line, sizeIn(to)));
                    QVERIFY2(isNear(before, after),
                             qPrintable(QString("%1 to %2").arg(from).arg(to)));
                }
            }
        }
    }
    QCOMPARE(loggedLines(), QStringList()); // no check failed
}

void TestTiltShiftParams::linesKeepTheirDistance()
{
    const Params moved = withStart({}, Side::Top, 0.3);
    QCOMPARE(moved.top.start, 0.3);
    QCOMPARE(moved.top.end, 0.45); // came along
    QCOMPARE(moved.bottom, moved.top);
    QCOMPARE(withStart({}, Side::Top, 0.7).top.start, 0.5);
    QCOMPARE(withStart({}, Side::Top, -1).top.start, 0.05);
    QCOMPARE(withEnd({}, Side::Bottom, 0.0).bottom.end, 0.15);
    QCOMPARE(withEnd({}, Side::Bottom, 3).bottom.end, 1.0);

    Params free;
    free.posSymmetric = false;
    QCOMPARE(withStart(free, Side::Top, 0.3).bottom, Gradient());
}

void TestTiltShiftParams::turningFollowsTheMouse()
{
    const QSizeF picture(300, 200);
    QCOMPARE(turnedTowards({}, Side::Top, {0.9, 0.5}, picture).top.angle, 90.0);
    QCOMPARE(turnedTowards({}, Side::Bottom, {0.9, 0.5}, picture).bottom.angle, -90.0);
    QCOMPARE(turnedTowards({}, Side::Bottom, {0.5, 0.9}, picture).bottom.angle, 0.0);
    QCOMPARE(turnedTowards({}, Side::Top, {0.5, 0.5}, picture), Params());
}

void TestTiltShiftParams::symmetryTakesTheNearerLines()
{
    Params params;
    params.posSymmetric = false;
    params.blurSymmetric = false;
    params.top = {30, 10, 0.1, 0.4};
    params.bottom = {70, -30, 0.2, 0.3};
    const Params lines = withPosSymmetric(params, true);
    QCOMPARE(lines.top.start, 0.1);
    QVERIFY(std::abs(lines.top.end - 0.2) < 1e-9);
    QCOMPARE(lines.bottom.angle, 10.0);
    QCOMPARE(lines.bottom.start, lines.top.start);
    QCOMPARE(lines.bottom.blurRadius, 70); // not a matter of place
    const Params blur = withBlurSymmetric(params, true);
    QCOMPARE(blur.top.blurRadius, 70);
    QCOMPARE(withBlurRadius(blur, Side::Top, 20).bottom.blurRadius, 20);
}

void TestTiltShiftParams::angleTexts_data()
{
    QTest::addColumn<double>("angle");
    QTest::addColumn<QString>("text");
    for (const auto &[angle, text] : {std::pair(45.0, "45"),
                                      {190.0, "-170"},
                                      {-190.0, "170"},
                                      {-0.6, "0"},
                                      {-1.0, "-1"},
                                      {360.0, "0"}})
        QTest::addRow("%g", angle) << angle << QString(text) + QChar(0xb0);
}

void TestTiltShiftParams::angleTexts()
{
    QFETCH(double, angle);
    QTEST(angleToText(angle), "text");
}

TEST_CLASS(TestTiltShiftParams)
#include "tst_tiltshiftparams.moc"
