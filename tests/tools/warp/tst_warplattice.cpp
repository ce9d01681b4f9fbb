#include "engine/pointmaps.h"
#include "processing/picturecorrections.h"
#include "support/testsuite.h"
#include "tools/warp/warplattice.h"

#include <QTest>
#include <QTransform>

#include <algorithm>
#include <cmath>

using namespace Warp;

namespace {

constexpr QSize kSize(1200, 800);

/// A picture that other corrections have turned by 90 degrees, shrunk and moved.
Picture turnedPicture()
{
    QTransform toCorrected;
    toCorrected.translate(700, 10).rotate(90).scale(0.8 * kSize.width(), 0.8 * kSize.height());
    const auto mapped = [](QTransform map) {
        return [map](QList<QPointF> points) {
            for (QPointF &point : points)
                point = map.map(point);
            return points;
        };
    };
    return {kSize, nullptr, mapped(toCorrected), mapped(toCorrected.inverted())};
}

/// The largest distance of any point, as a part of the picture.
double distance(const QList<QPointF> &a, const QList<QPointF> &b)
{
    double largest = a.size() == b.size() ? 0 : 1e9;
    for (qsizetype i = 0; i < std::min(a.size(), b.size()); ++i)
        largest = std::max(largest, (a[i] - b[i]).manhattanLength());
    return largest;
}

WarpLattice latticeOf(GridSize size)
{
    WarpLattice lattice;
    lattice.setSize(size, 1.5);
    return lattice;
}

double slope(const QLineF &line)
{
    return std::remainder(line.angle(), 180);
}

} // namespace

class TestWarpLattice : public QObject
{
    Q_OBJECT

private slots:
    void stepsOfAGestureDontAddUp();
    void changesOfOtherPointsAddUp();
    void optionsReachWhatIsOpen();
    void levelsALine();
    void makesLinesParallel();
    void refusesLines_data();
    void refusesLines();
    void unreachablePlacesChangeNothing();
    void pointsStayWhereTheEngineCanFollow();
    void resettingAPoint();
    void savedWithTheOpenChange();
    void refusesRecords_data();
    void refusesRecords();
};

void TestWarpLattice::stepsOfAGestureDontAddUp()
{
    WarpLattice lattice = latticeOf({4, 4});
    const QList<QPointF> even = lattice.points();
    const auto slide = [&](float strength) {
        QVERIFY(lattice.apply(AnamorphosisChange{{6, 7, 8, 11, 12, 13}, strength, 0, 0}, {},
                              turnedPicture()));
    };
    slide(80);
    QVERIFY(distance(lattice.points(), even) > 0.01);
    slide(0);
    QCOMPARE(distance(lattice.points(), even), 0.0);
}

void TestWarpLattice::changesOfOtherPointsAddUp()
{
    WarpLattice lattice = latticeOf({4, 4});
    lattice.apply(AnamorphosisChange{{5, 6}, 50, 0, 0}, {}, turnedPicture());
    const QList<QPointF> first = lattice.points();
    lattice.apply(AnamorphosisChange{{17, 18}, 50, 0, 0}, {}, turnedPicture());
    const QList<QPointF> both = lattice.points();
    QCOMPARE(both[5], first[5]);
    QCOMPARE(both[6], first[6]);
    QVERIFY(both[17] != first[17]);
}

void TestWarpLattice::optionsReachWhatIsOpen()
{
    WarpLattice lattice = latticeOf({4, 4});
    const QList<QPointF> even = lattice.points();
    QVERIFY(!lattice.reapply({}, turnedPicture()));
    lattice.apply(FreeChange{.selection = {0}, .translation = {60, 40}}, {}, turnedPicture());
    QVERIFY((lattice.points()[0] - QPointF(0.05, 0.05)).manhattanLength() < 1e-6);
    QCOMPARE(lattice.points()[1], even[1]);

    lattice.reapply({.propagation = 0.8f}, turnedPicture());
    QVERIFY(lattice.points()[1] != even[1]);
    lattice.reapply({.stickyBorders = true}, turnedPicture());
    QVERIFY(lattice.isEven());
    lattice.commit();
    QVERIFY(!lattice.reapply({}, turnedPicture()));
}

void TestWarpLattice::levelsALine()
{
    const Picture picture = turnedPicture();
    const QList<QLineF> drawn{QLineF::fromPolar(300, 5).translated(200, 400)};
    const QList<QLineF> lines = picture.toStoredLines(drawn);
    const auto straight = straightened(lines, picture);
    QVERIFY(straight);
    QVERIFY(std::abs(slope(picture.toCorrectedLines(*straight).first())) < 0.01);

    // A turn by five degrees, as the corrected picture shows it
    WarpLattice lattice = latticeOf({4, 4});
    QVERIFY(lattice.apply(PerspectiveChange{lines}, {}, picture));
    const QList<QPointF> before = picture.toCorrected(lattice.inputPoints());
    const QList<QPointF> after = picture.toCorrected(lattice.points());
    QVERIFY(std::abs(QLineF(before[0], before[24]).angleTo({after[0], after[24]}) - 355) < 0.1);

    lattice.commit();
    const QList<QPointF> levelled = lattice.points();
    QVERIFY(lattice.apply(PerspectiveChange{*straight}, {}, picture));
    QCOMPARE(distance(lattice.points(), levelled), 0.0);
}

void TestWarpLattice::makesLinesParallel()
{
    const Picture picture = turnedPicture();
    const QList<QLineF> drawn{{200, 100, 150, 800}, {500, 100, 540, 800}};
    const auto straight = straightened(picture.toStoredLines(drawn), picture);
    QVERIFY(straight);
    const QList<QLineF> lines = picture.toCorrectedLines(*straight);
    QVERIFY(std::abs(std::remainder(lines[0].angleTo(lines[1]), 180)) < 0.1);
}

void TestWarpLattice::refusesLines_data()
{
    QTest::addColumn<QList<QLineF>>("drawn");
    QTest::newRow("crossing") << QList<QLineF>{{200, 100, 500, 800}, {500, 100, 200, 800}};
    QTest::newRow("a point") << QList<QLineF>{{200, 100, 200, 100}};
    QTest::newRow("three") << QList<QLineF>{{0, 0, 400, 0}, {0, 9, 400, 9}, {0, 30, 400, 30}};
    QTest::newRow("none") << QList<QLineF>{};
    QTest::newRow("no numbers") << QList<QLineF>{{qQNaN(), 0, 400, 0}};
}

void TestWarpLattice::refusesLines()
{
    QFETCH(QList<QLineF>, drawn);
    const Picture picture = turnedPicture();
    const QList<QLineF> lines = picture.toStoredLines(drawn);
    WarpLattice lattice = latticeOf({4, 4});
    QVERIFY(!straightened(lines, picture));
    QVERIFY(!lattice.apply(PerspectiveChange{lines}, {}, picture));
    QVERIFY(lattice.isEven());
    QVERIFY(!lattice.openChange());
}

void TestWarpLattice::unreachablePlacesChangeNothing()
{
    Picture picture = turnedPicture();
    const QList<QLineF> lines =
        picture.toStoredLines({QLineF::fromPolar(300, 5).translated(200, 400)});
    picture.toStored = [](const QList<QPointF> &) { return QList<QPointF>(); };
    WarpLattice lattice = latticeOf({4, 4});
    QVERIFY(!lattice.apply(PerspectiveChange{lines}, {}, picture));
    QVERIFY(lattice.isEven());
}

void TestWarpLattice::pointsStayWhereTheEngineCanFollow()
{
    WarpLattice lattice = latticeOf({4, 4});
    const auto pull = [&](double sizes) {
        return lattice.apply(
            FreeChange{.selection = {7}, .translation = {sizes * kSize.width(), 0}}, {},
            turnedPicture());
    };
    QVERIFY(pull(99));
    const QList<QPointF> far = lattice.points();
    QVERIFY(!pull(1e5));
    QCOMPARE(lattice.points(), far);

    for (const qint64 cells : {4, 8, 16, 32}) {
        lattice.setSize({cells, cells}, 1.5);
        const Juv::Dictionary parameters = Processing::WarpGrid{.displayPoints = {},
                                                                .inPoints = lattice.inputPoints(),
                                                                .outPoints = lattice.points(),
                                                                .pointsPerRow = int(cells) + 1,
                                                                .pointsPerColumn = int(cells) + 1}
                                               .parameters();
        QVERIFY(Juv::WarpMap::fromGrids(
            parameters.GetValueForKey("GridWarpingGrids").AsDictionary(), {1200, 800}));
    }
}

void TestWarpLattice::resettingAPoint()
{
    const Picture picture = turnedPicture();
    WarpLattice lattice = latticeOf({4, 4});
    lattice.apply(FreeChange{.selection = {6}, .translation = {60, 0}}, {}, picture);
    lattice.commit();
    const QPointF first = lattice.points()[6];
    lattice.apply(FreeChange{.selection = {6, 7}, .translation = {0, 40}}, {}, picture);

    lattice.resetPoint(6, picture); // out of the open change
    QCOMPARE(lattice.points()[6], first);
    QVERIFY(lattice.points()[7] != lattice.inputPoints()[7]);
    lattice.resetPoint(6, picture);
    QCOMPARE(lattice.points()[6], lattice.inputPoints()[6]);
}

void TestWarpLattice::savedWithTheOpenChange()
{
    const Picture picture = turnedPicture();
    const std::vector<Change> changes{
        FreeChange{.selection = {6, 7}, .translation = {60, 40}, .rotation = 1, .scale = {2, 3}},
        AnamorphosisChange{{6, 7}, 50, 20, 0},
        PerspectiveChange{picture.toStoredLines({{200, 400, 500, 430}})}};
    for (const Change &change : changes) {
        WarpLattice lattice = latticeOf({4, 6});
        QVERIFY(lattice.apply(change, {0.3f, true}, picture));
        WarpLattice restored;
        restored.deserialize(lattice.serialize(kSize));
        QCOMPARE(restored.size(), GridSize({4, 6}));
        QVERIFY(distance(restored.points(), lattice.points()) < 1e-6);

        const bool isPerspective = std::holds_alternative<PerspectiveChange>(change);
        QCOMPARE(restored.reapply({}, picture), !isPerspective);
        if (!isPerspective)
            lattice.reapply({}, picture);
        QVERIFY(distance(restored.points(), lattice.points()) < 1e-6);
    }
    WarpLattice emptied = latticeOf({4, 4});
    emptied.deserialize(WarpLattice().serialize(kSize));
    QVERIFY(!emptied.size().isValid());
}

void TestWarpLattice::refusesRecords_data()
{
    QTest::addColumn<QString>("key");
    QTest::addColumn<QVariant>("value");
    QTest::newRow("double") << "propagation" << QVariant(0.3);
    QTest::newRow("int") << "freeBorders" << QVariant(1);
    QTest::newRow("no points") << "selection" << QVariant(QVariantList());
    QTest::newRow("small numbers") << "selection" << QVariant(QVariantList{6});
    QTest::newRow("without what it did") << "translation" << QVariant();
    QTest::newRow("unknown kind") << "type" << QVariant(5);
}

void TestWarpLattice::refusesRecords()
{
    QFETCH(QString, key);
    QFETCH(QVariant, value);
    WarpLattice lattice = latticeOf({4, 4});
    lattice.apply(FreeChange{.selection = {6}, .translation = {60, 40}}, {}, turnedPicture());
    QVariantMap state = lattice.serialize(kSize);
    QVariantMap record = state["transform"].toMap();
    record[key] = value;
    state["transform"] = record;

    // The points stay, and nothing is open.
    WarpLattice restored;
    restored.deserialize(state);
    QVERIFY(!restored.openChange());
    restored.apply(FreeChange{.selection = {0}}, {}, turnedPicture());
    QVERIFY(distance(restored.points(), lattice.points()) < 1e-6);
}

TEST_CLASS(TestWarpLattice)
#include "tst_warplattice.moc"
