#include "engine/largestrectangle.h"
#include "support/testsuite.h"

#include <QTest>

using namespace Juv;

class TestLargestRectangle : public QObject
{
    Q_OBJECT

private slots:
    void showsMostOfThePhotograph_data();
    void showsMostOfThePhotograph();
    void staysNearTheFocus();
};

namespace {

std::vector<PointD> outlineOf(const PlaneMap &photograph)
{
    return {photograph.forward({-0.5, -0.5}), photograph.forward({0.5, -0.5}),
            photograph.forward({0.5, 0.5}), photograph.forward({-0.5, 0.5})};
}

} // namespace

void TestLargestRectangle::showsMostOfThePhotograph_data()
{
    QTest::addColumn<Matrix3>("matrix");
    // How much further apart things get from the middle to the right and to the bottom.
    const auto tilted = [](double across, double down, double turn = 0) {
        return Matrix3{300, -200 * turn, 0, 300 * turn, 200, 0, across, down, 1};
    };
    QTest::newRow("as it was") << tilted(0, 0);
    QTest::newRow("turned") << tilted(0, 0, 0.1);
    QTest::newRow("from below") << tilted(0, 0.9);
    QTest::newRow("from the side") << tilted(-1.1, 0);
    QTest::newRow("all at once") << tilted(0.6, 0.5, -0.15);
}

void TestLargestRectangle::showsMostOfThePhotograph()
{
    QFETCH(Matrix3, matrix);
    const PlaneMap photograph(matrix);
    const std::vector<PointD> outline = outlineOf(photograph);
    const auto isInside = [&](PointD point) {
        const PointD place = photograph.back(point);
        return std::max(std::abs(place.x), std::abs(place.y)) < 0.5 + 1e-6;
    };
    const auto isFilled = [&](const RectD &rect) {
        const double right = rect.x + rect.width;
        const double bottom = rect.y + rect.height;
        return isInside({rect.x, rect.y}) && isInside({right, rect.y}) &&
               isInside({right, bottom}) && isInside({rect.x, bottom});
    };
    // All that can't grow about their middle.
    const auto mostOf = [&](double ratio) {
        double most = 0;
        for (int place = 0; place < 50 * 50; ++place) {
            const PointD middle =
                photograph.forward({(place % 50) / 50.0 - 0.49, place / 50 / 50.0 - 0.49});
            const auto sized = [&](double width) {
                return RectD{middle.x - width / 2, middle.y - width / ratio / 2, width,
                             width / ratio};
            };
            double width = 0;
            for (double step = 1000; step > 0.1; step /= 2)
                width += isFilled(sized(width + step)) ? step : 0;
            most = std::max(most, PartShown(sized(width), photograph));
        }
        return most;
    };

    double mostOfAll = 0;
    for (const double ratio : {0.7, 1.0, 1.25, 1.5, 1.75, 2.0}) {
        const RectD found = LargestRectangle(outline, ratio, photograph);
        QVERIFY(isFilled(found));
        QVERIFY(std::abs(found.width / found.height - ratio) < 1e-6);
        const double shown = PartShown(found, photograph);
        const double most = mostOf(ratio);
        QVERIFY2(shown > 0.94 * most, qPrintable(QString("%1 of %2").arg(shown).arg(most)));
        mostOfAll = std::max(mostOfAll, most);
    }
    const RectD found = LargestRectangle(outline, 0, photograph);
    QVERIFY(isFilled(found));
    QVERIFY(PartShown(found, photograph) > 0.94 * mostOfAll);
}

void TestLargestRectangle::staysNearTheFocus()
{
    const PlaneMap fromBelow({300, 0, 0, 0, 200, 0, 0, 0.5, 1});
    const auto placeFor = [&](PointD focus) {
        const RectD rect = LargestRectangle(outlineOf(fromBelow), 1.5, fromBelow, {focus});
        return fromBelow.back({rect.x + rect.width / 2, rect.y + rect.height / 2}).y;
    };
    const double high = placeFor({0, -0.13});
    const double low = placeFor({0, 0.13});
    QVERIFY2(high < low - 0.05, qPrintable(QString("%1, %2").arg(high).arg(low)));

    // But it cuts off nothing for that.
    const PlaneMap untouched({300, 0, 0, 0, 200, 0, 0, 0, 1});
    const Subject subject{{0.5, -0.5}, {0, -0.5}};
    for (const double ratio : {0.0, 1.5}) {
        const RectD rect = LargestRectangle(outlineOf(untouched), ratio, untouched, subject);
        QVERIFY(PartShown(rect, untouched) > 0.999);
    }
}

TEST_CLASS(TestLargestRectangle)
#include "tst_largestrectangle.moc"
