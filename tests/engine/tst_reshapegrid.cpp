#include "engine/latticemap.h"
#include "engine/reshapegrid.h"
#include "engine/reshapetransformations.h"
#include "support/testsuite.h"

#include <QTest>

#include <numbers>

using namespace Juv;

class TestReshapeGrid : public QObject
{
    Q_OBJECT

private slots:
    void changesReplaceEachOtherUntilCommitted();
    void movesTurnsAndScales_data();
    void movesTurnsAndScales();
    void neighboursFollow();
    void finerAndCoarser();
    void survivesStorageAndPixels();
    void undoesTheStretchOfWideAngles();
    void straightensDrawnLines_data();
    void straightensDrawnLines();
    void linesWithoutUse_data();
    void linesWithoutUse();
};

namespace {

constexpr Size kPicture{1200, 800};

PointConverter scaling(float x, float y)
{
    return [=](const std::vector<PointF> &points) {
        std::vector<PointF> result;
        for (const PointF point : points)
            result.push_back({point.x * x, point.y * y});
        return result;
    };
}

// In pixels, five by five points 300 and 200 pixels apart. The middle one is number 12.
ReshapeGrid pixelGrid()
{
    return {ReshapeGrid(Size{5, 5}), scaling(kPicture.width, kPicture.height)};
}

bool areNear(PointF a, PointF b, double tolerance = 0.01)
{
    return std::hypot(a.x - b.x, a.y - b.y) < tolerance;
}

PointF place(const ReshapeGrid &grid, size_t index)
{
    const auto points = grid.GetAllWorkingPoints();
    return {points[index].x, points[index].y};
}

const PointConverter kAsTheyAre = scaling(1, 1);

} // namespace

void TestReshapeGrid::changesReplaceEachOtherUntilCommitted()
{
    ReshapeGrid grid = pixelGrid();
    FreeTransform move({12}, kPicture);
    move.SetTranslation({10, 0});
    grid.Transform(move);
    grid.Transform(move);
    QVERIFY(areNear(place(grid, 12), {610, 400}));
    QVERIFY(!grid.IsIdentity(1e-6));

    grid.Commit();
    grid.Transform(move);
    QVERIFY(areNear(place(grid, 12), {620, 400}));
    grid.Cancel();
    QVERIFY(areNear(place(grid, 12), {610, 400}));
    grid.ResetSelectedPoints({12, 99});
    QVERIFY(grid.IsIdentity(1e-6));
}

void TestReshapeGrid::movesTurnsAndScales_data()
{
    QTest::addColumn<float>("rotation");
    QTest::addColumn<float>("horizontalScale");
    QTest::addColumn<float>("verticalScale");
    QTest::addColumn<QPointF>("expected"); // of the point right of the middle

    const auto right = static_cast<float>(std::numbers::pi / 2);
    QTest::newRow("clockwise") << right << 1.0f << 1.0f << QPointF(750, 550);
    QTest::newRow("wider") << 0.0f << 2.0f << 3.0f << QPointF(1050, 400);
}

void TestReshapeGrid::movesTurnsAndScales()
{
    QFETCH(float, rotation);
    QFETCH(float, horizontalScale);
    QFETCH(float, verticalScale);
    QFETCH(QPointF, expected);

    ReshapeGrid grid = pixelGrid();
    FreeTransform transform({12, 13}, kPicture);
    transform.rotation = rotation;
    transform.horizontalScale = horizontalScale;
    transform.verticalScale = verticalScale;
    grid.Transform(transform);
    QVERIFY(areNear(place(grid, 13), {float(expected.x()), float(expected.y())}));
    QVERIFY(areNear(place(grid, 11), {300, 400}));
}

void TestReshapeGrid::neighboursFollow()
{
    ReshapeGrid grid = pixelGrid();
    FreeTransform transform({12}, kPicture);
    transform.SetTranslation({100, 0});
    transform.SetGlobalPropagationValue(0.5f); // 600 pixels
    transform.freeBorders = true;
    grid.Transform(transform);
    QVERIFY(areNear(place(grid, 12), {700, 400}));
    QVERIFY(areNear(place(grid, 13), {950, 400})); // half way, half the move
    QVERIFY(areNear(place(grid, 14), {1200, 400}));
    QVERIFY(areNear(place(grid, 2), {600 + 100 * 0.2593f, 0}, 0.1)); // two thirds of the way
    QCOMPARE(grid.GetAllWorkingPoints()[13].weight, 0.5f);
    QCOMPARE(FreeTransform::GetPreWeights(grid, {12}, 0.5f, 1200)[13], 0.5f);

    transform.freeBorders = false;
    grid.Transform(transform);
    QVERIFY(areNear(place(grid, 2), {600, 0}));
    QVERIFY(areNear(place(grid, 13), {950, 400}));
}

void TestReshapeGrid::finerAndCoarser()
{
    ReshapeGrid grid(Size{5, 4});
    FreeTransform transform({6, 12}, {1, 1});
    transform.SetTranslation({0.05f, -0.04f});
    transform.SetGlobalPropagationValue(0.5f);
    grid.Transform(transform);
    const auto mapOf = [](const ReshapeGrid &lattice) {
        std::vector<PointD> places;
        for (const auto &point : lattice.GetAllWorkingPoints())
            places.push_back({point.x, point.y});
        return LatticeMap(lattice.GetGridSize(), places);
    };
    const LatticeMap before = mapOf(grid);

    QVERIFY(!grid.Subdivide({5, 4}, {9, 9}, 1.5));
    QVERIFY(grid.Subdivide({5, 4}, {9, 7}, 1.5));
    QCOMPARE(grid.GetGridSize(), (Size{9, 7}));
    const LatticeMap after = mapOf(grid);
    for (double x = 0; x <= 1; x += 0.05) {
        for (double y = 0; y <= 1; y += 0.05) {
            const PointD a = before.forward({x, y});
            const PointD b = after.forward({x, y});
            QVERIFY(std::hypot(a.x - b.x, a.y - b.y) < 0.002);
        }
    }
    const PointF moved = place(grid, 2 + 9 * 2);
    QVERIFY(grid.Merge({9, 7}, {5, 4}));
    QCOMPARE(place(grid, 6), moved);
    grid.Cancel();
    QVERIFY(grid.IsIdentity(1e-6));
}

void TestReshapeGrid::survivesStorageAndPixels()
{
    ReshapeGrid grid(Size{7, 5});
    FreeTransform transform({8}, {1, 1});
    transform.SetTranslation({0.1f, 0});
    grid.Transform(transform);

    // As a correction keeps it: in pixels while it is worked on, in fractions when it is stored.
    const ReshapeGrid pixels(grid, scaling(4031, 3023));
    const ReshapeGrid back(pixels, scaling(1 / 4031.0f, 1 / 3023.0f));
    ReshapeGrid restored;
    QVERIFY(restored.FromDict(back.ToDict()));
    QCOMPARE(restored.GetGridSize(), (Size{7, 5}));
    for (size_t i = 0; i < 35; ++i) {
        const auto input = restored.GetAllInputPoints()[i];
        QCOMPARE(input.x, grid.GetAllInputPoints()[i].x);
        if (i != 8)
            QCOMPARE(place(restored, i), (PointF{input.x, input.y}));
    }
    QVERIFY(areNear(place(restored, 8), place(grid, 8), 1e-6));

    Dictionary broken = grid.ToDict();
    broken.SetValueForKey("PointsPerRow", 6);
    QVERIFY(!restored.FromDict(broken));
    QVERIFY(!restored.FromDict({{"PointsPerRow", 100000}, {"PointsPerColumn", 100000}}));
    QCOMPARE(restored.GetGridSize(), (Size{7, 5}));
    QVERIFY(restored.FromDict(ReshapeGrid().ToDict()));
    QCOMPARE(restored.GetGridSize(), Size{});
}

void TestReshapeGrid::undoesTheStretchOfWideAngles()
{
    QVERIFY(!AnamorphosisTransform::IsValid({}, {5, 5}));
    QVERIFY(!AnamorphosisTransform::IsValid({25}, {5, 5}));
    // Right of the middle. The focal length is 800 pixels.
    const GridSelection selection{8, 9, 13, 14, 18, 19};
    QVERIFY(AnamorphosisTransform::IsValid(selection, {5, 5}));
    AnamorphosisTransform transform({}, selection, kPicture, {5, 5});
    const float stretch = std::hypot(1.0f, 450 / 800.0f);
    QVERIFY(std::abs(transform.GetHorizontalSliderAutoValue() - 100 * (stretch - 1)) < 0.1);
    QVERIFY(std::abs(transform.GetRadialSliderAutoValue() - 100 * (stretch - 1)) < 0.1);
    QCOMPARE(transform.GetVerticalSliderAutoValue(), 0.0f);

    for (float AnamorphosisTransform::*slider :
         {&AnamorphosisTransform::horizontalSlider, &AnamorphosisTransform::radialSlider}) {
        AnamorphosisTransform squeeze({}, selection, kPicture, {5, 5});
        squeeze.freeBorders = true;
        squeeze.*slider = squeeze.GetHorizontalSliderAutoValue();
        ReshapeGrid grid = pixelGrid();
        grid.Transform(squeeze);
        QVERIFY(std::abs(place(grid, 14).x - place(grid, 13).x - 300 / stretch) < 0.1);
        QVERIFY(std::abs(place(grid, 18).y - place(grid, 13).y - 200) < 0.1);
    }
}

void TestReshapeGrid::straightensDrawnLines_data()
{
    QTest::addColumn<std::vector<PointF>>("lines");

    QTest::newRow("horizon") << std::vector<PointF>{{900, 420}, {300, 380}};
    QTest::newRow("parallels") << std::vector<PointF>{
        {200, 100}, {150, 700}, {900, 650}, {850, 90}};
    QTest::newRow("rectangle") << std::vector<PointF>{{200, 100}, {150, 700}, {900, 650},
                                                      {850, 90},  {220, 90},  {840, 80},
                                                      {180, 690}, {880, 720}};
}

template <typename Lines>
void checkStraightening(const std::vector<PointF> &ends)
{
    const Lines lines = Lines::FromPoints(ends);
    // The corrected picture is larger than the stored one.
    const PointConverter larger = scaling(1.5, 1.5);
    PerspectiveTransformation<Lines> transform({}, kPicture, larger);
    QCOMPARE(transform.IsValid(lines, kAsTheyAre), PerspectiveValidity::Valid);
    const std::vector<PointF> straight = transform.Update(lines, kAsTheyAre).ToFlattenPoints();
    for (size_t i = 0; i < straight.size(); i += 2)
        QVERIFY(std::min(std::abs(straight[i].x - straight[i + 1].x),
                         std::abs(straight[i].y - straight[i + 1].y)) < 0.01);

    // The lattice moves as the lines did.
    transform.freeBorders = true;
    ReshapeGrid grid(ReshapeGrid(Size{5, 5}), [&](std::vector<PointF> points) {
        for (size_t first = 0; first < points.size(); first += 25)
            std::copy(ends.begin(), ends.end(), points.begin() + first);
        return points;
    });
    grid.Transform(transform);
    for (size_t i = 0; i < ends.size(); ++i)
        QVERIFY(areNear(place(grid, i), straight[i]));

    // Twice is no more than once.
    const std::vector<PointF> again =
        transform.Update(Lines::FromPoints(straight), kAsTheyAre).ToFlattenPoints();
    for (size_t i = 0; i < straight.size(); ++i)
        QVERIFY(areNear(again[i], straight[i], 0.1));
}

void TestReshapeGrid::straightensDrawnLines()
{
    QFETCH(std::vector<PointF>, lines);
    if (lines.size() == 2)
        checkStraightening<Perspective::Parameters::Horizon>(lines);
    else if (lines.size() == 4)
        checkStraightening<Perspective::Parameters::ForceParallel>(lines);
    else
        checkStraightening<Perspective::Parameters::EightPoints>(lines);
}

void TestReshapeGrid::linesWithoutUse_data()
{
    QTest::addColumn<std::vector<PointF>>("lines");
    QTest::addColumn<PerspectiveValidity>("validity");

    QTest::newRow("a dot") << std::vector<PointF>{{500, 400}, {505, 400}}
                           << PerspectiveValidity::TooShort;
    QTest::newRow("a plumb horizon")
        << std::vector<PointF>{{500, 100}, {550, 700}} << PerspectiveValidity::TooSteep;
    QTest::newRow("crossing") << std::vector<PointF>{{500, 100}, {700, 700}, {700, 100}, {500, 700}}
                              << PerspectiveValidity::MeetInPicture;
    QTest::newRow("three plumb lines")
        << std::vector<PointF>{{200, 100}, {150, 700}, {900, 650}, {850, 90},
                               {220, 90},  {240, 680}, {180, 690}, {880, 720}}
        << PerspectiveValidity::NotTwoAndTwo;
}

void TestReshapeGrid::linesWithoutUse()
{
    QFETCH(std::vector<PointF>, lines);
    const auto check = [&]<typename Lines>(Lines) {
        const PerspectiveTransformation<Lines> transform({}, kPicture, kAsTheyAre);
        return transform.IsValid(Lines::FromPoints(lines), kAsTheyAre);
    };
    QTEST(lines.size() == 2   ? check(Perspective::Parameters::Horizon())
          : lines.size() == 4 ? check(Perspective::Parameters::ForceParallel())
                              : check(Perspective::Parameters::EightPoints()),
          "validity");
}

TEST_CLASS(TestReshapeGrid)
#include "tst_reshapegrid.moc"
