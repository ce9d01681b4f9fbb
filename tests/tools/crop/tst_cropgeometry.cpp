#include "support/testsuite.h"
#include "tools/crop/cropgeometry.h"

#include <QTest>
#include <QTransform>

#include <cmath>

using namespace Crop;

class TestCropGeometry : public QObject
{
    Q_OBJECT

private slots:
    void handles_data();
    void handles();
    void turning();
    void wholeCropStaysInFrame();
    void ratios();
    void nothingLeavesThePicture_data();
    void nothingLeavesThePicture();
    void followsTheBorder();
};

namespace {

const QRectF kCrop(100, 50, 400, 300);
const QSizeF kFrame(1000, 800);
constexpr Handle kLeftTop{-1, -1};
constexpr Handle kRightBottom{1, 1};

bool isNear(const QRectF &a, const QRectF &b, double tolerance = 0.01)
{
    return (a.topLeft() - b.topLeft()).manhattanLength() < tolerance &&
           (a.bottomRight() - b.bottomRight()).manhattanLength() < tolerance;
}

/// Where the picture lies in its frame after it was turned.
Rules turnedPicture(double angle, double ratio)
{
    const QTransform turn = QTransform().rotate(angle);
    const QRectF bounds = turn.mapRect(QRectF(0, 0, 600, 400));
    const QPolygonF picture = turn.map(QPolygonF(QRectF(0, 0, 600, 400)));
    return {
        .frame = bounds.size(), .picture = picture.translated(-bounds.topLeft()), .ratio = ratio};
}

} // namespace

void TestCropGeometry::handles_data()
{
    QTest::addColumn<QPoint>("handle");
    QTest::addColumn<QPointF>("point");
    QTest::addColumn<double>("ratio");
    QTest::addColumn<QRectF>("expected");

    const double any = kFree;
    QTest::newRow("free corner") << QPoint(1, 1) << QPointF(700, 600) << any
                                 << QRectF(100, 50, 600, 550);
    QTest::newRow("free corner, far out")
        << QPoint(-1, -1) << QPointF(-90, -70) << any << QRectF(0, 0, 500, 350);
    QTest::newRow("free corner, past the other one")
        << QPoint(-1, -1) << QPointF(900, 700) << any << QRectF(468, 318, 32, 32);
    QTest::newRow("free side") << QPoint(0, -1) << QPointF(900, 10) << any
                               << QRectF(100, 10, 400, 340);
    QTest::newRow("corner along its diagonal")
        << QPoint(1, 1) << QPointF(570, 350) << 4.0 / 3 << QRectF(100, 50, 440, 330);
    QTest::newRow("corner, out at the top")
        << QPoint(1, -1) << QPointF(900, -400) << 4.0 / 3 << QRectF(100, 0, 350 * 4.0 / 3, 350);
    QTest::newRow("corner, too small")
        << QPoint(-1, -1) << QPointF(499, 349) << 1.0 << QRectF(468, 318, 32, 32);
    QTest::newRow("top keeps bottom and middle")
        << QPoint(0, -1) << QPointF(300, -20) << 4.0 / 3
        << QRectF(300 - 175 * 4.0 / 3, 0, 350 * 4.0 / 3, 350);
    QTest::newRow("right side, as far as the top lets it")
        << QPoint(1, 0) << QPointF(990, 0) << 4.0 / 3 << QRectF(100, 0, 400 * 4.0 / 3, 400);
    QTest::newRow("left side past the right one")
        << QPoint(-1, 0) << QPointF(800, 0) << 2.0 << QRectF(436, 184, 64, 32);
}

void TestCropGeometry::handles()
{
    QFETCH(QPoint, handle);
    QFETCH(QPointF, point);
    QFETCH(double, ratio);
    QFETCH(QRectF, expected);
    QRectF crop = kCrop;
    if (ratio > 0 && ratio != 4.0 / 3) // begins in its ratio, with the opposite end as expected
        crop = ratio == 1 ? QRectF(200, 50, 300, 300) : QRectF(100, 100, 400, 200);
    const QRectF resized =
        Crop::resized(crop, {handle.x(), handle.y()}, point, {.frame = kFrame, .ratio = ratio});
    QVERIFY2(isNear(resized, expected),
             qPrintable(QDebug::toString(resized) + QDebug::toString(expected)));
}

void TestCropGeometry::turning()
{
    const QRectF crop(100, 100, 300, 200);
    const QPointF upright(200, 250); // 100 right and 150 below the fixed corner
    QVERIFY(isTurnedBy(crop, kRightBottom, upright, 1.5));
    QVERIFY(!isTurnedBy(crop, kRightBottom, upright, 2 / 3.0));
    QVERIFY(!isTurnedBy(crop, kRightBottom, upright, kFree));
    QVERIFY(!isTurnedBy(crop, kRightBottom, upright, 1));
    QVERIFY(!isTurnedBy(crop, {0, 1}, upright, 1.5));
    QVERIFY(!isTurnedBy(crop, kLeftTop, {500, 700}, 1.5)); // beyond the fixed corner
    const QRectF turned = resized(crop, kRightBottom, upright, {.frame = kFrame, .ratio = 2 / 3.0});
    QVERIFY(isNear(turned, {100, 100, 100, 150}));
}

void TestCropGeometry::wholeCropStaysInFrame()
{
    const Rules rules{.frame = kFrame};
    QCOMPARE(moved(kCrop, {700, -30}, rules), QRectF(600, 0, 400, 300));
    QCOMPARE(moved(kCrop, {101, 50}, rules), QRectF(101, 50, 400, 300));
}

void TestCropGeometry::ratios()
{
    const QRectF crop(300, 250, 400, 300);
    const auto inRatio = [&](double ratio) {
        return refitted(crop, {.frame = kFrame, .ratio = ratio});
    };
    QVERIFY(isNear(inRatio(1.5), {300, 400 - 200 / 1.5, 400, 400 / 1.5}));
    QVERIFY(isNear(inRatio(0.5), {400, 200, 200, 400}));
    QCOMPARE(inRatio(kFree), crop);
    // As large as the frame, and moved back into it
    QVERIFY(isNear(refitted({0, 0, 1000, 100}, {.frame = kFrame, .ratio = 1}), {100, 0, 800, 800}));
}

void TestCropGeometry::nothingLeavesThePicture_data()
{
    QTest::addColumn<double>("angle");
    QTest::addColumn<double>("ratio");
    for (const double angle : {0.0, 10.0, -35.0}) {
        for (const double ratio : {kFree, 1.5, 0.5})
            QTest::addRow("turned by %g, ratio %g", angle, ratio) << angle << ratio;
    }
}

// Whatever is dragged wherever, the crop keeps to the picture, to its ratio, and follows.
void TestCropGeometry::nothingLeavesThePicture()
{
    QFETCH(double, angle);
    QFETCH(double, ratio);
    const Rules rules = turnedPicture(angle, ratio);
    const QPointF centre(rules.frame.width() / 2, rules.frame.height() / 2);
    QRectF crop(centre - QPointF(50, 50), QSizeF(100, 100));
    crop = refitted(crop, rules);
    int changes = 0;
    for (int i = 0; i < 500; ++i) {
        const Handle handle{i % 3 - 1, i / 3 % 3 - 1};
        const QPointF point = centre + 400 * QPointF(std::sin(1.7 * i), std::cos(0.9 * i));
        const QRectF next =
            handle == Handle{} ? moved(crop, point, rules) : resized(crop, handle, point, rules);
        QVERIFY2(fits(next, rules), qPrintable(QDebug::toString(next)));
        QVERIFY(next.width() > rules.minimum - 0.01 && next.height() > rules.minimum - 0.01);
        if (ratio > 0)
            QVERIFY(std::abs(next.width() / next.height() - ratio) < 1e-3);
        changes += next != crop;
        crop = next;
    }
    QVERIFY2(changes > 200, qPrintable(QString::number(changes)));
}

// A corner that is dragged along outside the picture doesn't stick to the border.
void TestCropGeometry::followsTheBorder()
{
    const Rules rules = turnedPicture(10, kFree);
    QRectF crop(250, 200, 100, 100);
    for (int x = 250; x > 100; --x)
        crop = resized(crop, kLeftTop, {double(x), -100}, rules);
    const QRectF direct = resized({250, 200, 100, 100}, kLeftTop, {101, -100}, rules);
    QVERIFY(crop.left() < 130);
    QVERIFY(isNear(crop, direct, 30));
}

TEST_CLASS(TestCropGeometry)
#include "tst_cropgeometry.moc"
