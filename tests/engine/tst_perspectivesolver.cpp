#include "engine/perspectivesolver.h"
#include "support/testsuite.h"
#include "testcamera.h"

#include <QTest>

using namespace Juv;

class TestPerspectiveSolver : public QObject
{
    Q_OBJECT

private slots:
    void straightensAWall_data();
    void straightensAWall();
    void levelLinesKeepTheRestUpright();
    void orderDoesNotMatter();
    void refusesWhatGivesNoPicture_data();
    void refusesWhatGivesNoPicture();
    void leavesStraightPicturesAlone();
};

namespace {

const Size kCanvas{1200, 800};

std::vector<PointD> wallSquare(const TestCamera &camera)
{
    return {camera.see(-0.2, -0.2), camera.see(-0.2, 0.2), camera.see(0.2, 0.2),
            camera.see(0.2, -0.2)};
}

std::vector<PointD> wallLines(const TestCamera &camera)
{
    return {camera.see(-0.2, -0.1), camera.see(-0.2, 0.2), camera.see(0.1, 0.2),
            camera.see(0.1, -0.2),  camera.see(0.2, 0.1),  camera.see(-0.1, 0.1),
            camera.see(0.2, -0.2),  camera.see(-0.2, -0.2)};
}

} // namespace

void TestPerspectiveSolver::straightensAWall_data()
{
    QTest::addColumn<KeystoningTool>("tool");
    QTest::addColumn<double>("pitch");
    QTest::addColumn<double>("yaw");
    QTest::addColumn<double>("roll");
    QTest::addColumn<bool>("focalLengthKnown");

    QTest::newRow("verticals from below") << KeystoningTool::Parallel << 20.0 << 0.0 << 0.0 << true;
    QTest::newRow("verticals from below, leaning")
        << KeystoningTool::Parallel << 20.0 << 0.0 << 7.0 << true;
    QTest::newRow("verticals from above")
        << KeystoningTool::Parallel << -30.0 << 0.0 << -5.0 << true;
    QTest::newRow("rectangle") << KeystoningTool::Rectangle << 20.0 << 25.0 << 5.0 << true;
    QTest::newRow("rectangle of a strange lens")
        << KeystoningTool::Rectangle << 15.0 << -20.0 << 5.0 << false;
    QTest::newRow("four lines") << KeystoningTool::FourLines << -15.0 << 30.0 << -9.0 << true;
    QTest::newRow("four lines of a strange lens")
        << KeystoningTool::FourLines << 20.0 << 10.0 << 0.0 << false;
}

void TestPerspectiveSolver::straightensAWall()
{
    QFETCH(KeystoningTool, tool);
    QFETCH(double, pitch);
    QFETCH(double, yaw);
    QFETCH(double, roll);
    QFETCH(bool, focalLengthKnown);

    const TestCamera camera{kCanvas, 1000, pitch, yaw, roll};
    const std::vector<PointD> corners = wallSquare(camera);
    const PerspectiveSolution solution =
        SolvePerspective(tool, tool == KeystoningTool::FourLines ? wallLines(camera) : corners,
                         kCanvas, focalLengthKnown ? std::optional(1000.0) : std::nullopt);
    QVERIFY(solution.valid);

    const PointD topLeft = apply(solution.matrix, corners[0]);
    const PointD bottomLeft = apply(solution.matrix, corners[1]);
    const PointD bottomRight = apply(solution.matrix, corners[2]);
    const PointD topRight = apply(solution.matrix, corners[3]);
    QVERIFY(std::abs(lean(topLeft, bottomLeft)) < 1e-6);
    QVERIFY(std::abs(lean(topRight, bottomRight)) < 1e-6);
    QVERIFY(std::abs(slope(topLeft, topRight)) < 1e-6);
    QVERIFY(std::abs(slope(bottomLeft, bottomRight)) < 1e-6);
    const double ratio = (topRight.x - topLeft.x) / (bottomLeft.y - topLeft.y);
    QVERIFY2(std::abs(ratio - 1) < 0.001, qPrintable(QString::number(ratio)));

    // The middle keeps its place and its size.
    const PointD middle = apply(solution.matrix, {600, 400});
    const PointD right = apply(solution.matrix, {600.01, 400});
    const PointD below = apply(solution.matrix, {600, 400.01});
    QVERIFY(std::hypot(middle.x - 600, middle.y - 400) < 1e-9);
    const double area =
        (right.x - middle.x) * (below.y - middle.y) - (right.y - middle.y) * (below.x - middle.x);
    QVERIFY(std::abs(area / 1e-4 - 1) < 1e-3);
}

// From far aside and a little below, level lines run steeply through the picture. The camera
// doesn't lean for that.
void TestPerspectiveSolver::levelLinesKeepTheRestUpright()
{
    const TestCamera camera{kCanvas, 1300, 8, 40, 0};
    const std::vector<PointD> lines{camera.see(0.6, -0.2), camera.see(1.1, -0.2),
                                    camera.see(0.6, 0.1), camera.see(1.1, 0.1)};
    const auto solution = SolvePerspective(KeystoningTool::Parallel, lines, kCanvas);
    QVERIFY(solution.valid);
    const auto corrected = [&](double x, double y) {
        return apply(solution.matrix, camera.see(x, y));
    };
    QVERIFY(std::abs(slope(corrected(0.6, 0), corrected(1.1, 0))) < 1e-6);
    for (const double x : {0.6, 0.8, 1.1})
        QVERIFY(std::abs(lean(corrected(x, -0.2), corrected(x, 0.2))) < 1.5);

    // The same in upright format, whose picture is stored lying.
    std::vector<PointD> stored;
    for (const PointD point : lines)
        stored.push_back({point.y, point.x});
    const auto turned = SolvePerspective(KeystoningTool::Parallel, stored,
                                         {kCanvas.height, kCanvas.width}, {}, true);
    const PointD corner = apply(solution.matrix, {0, 0});
    const PointD turnedCorner = apply(turned.matrix, {0, 0});
    QVERIFY(std::hypot(corner.x - turnedCorner.y, corner.y - turnedCorner.x) < 1e-6);
}

void TestPerspectiveSolver::orderDoesNotMatter()
{
    const TestCamera camera{kCanvas, 1000, 15, -20, 6};
    const auto isSame = [](const PerspectiveSolution &a, const PerspectiveSolution &b) {
        return a.valid && b.valid &&
               std::equal(a.matrix.begin(), a.matrix.end(), b.matrix.begin(),
                          [](double x, double y) { return std::abs(x - y) < 1e-9; });
    };

    std::vector<PointD> corners = wallSquare(camera);
    const auto rectangle = SolvePerspective(KeystoningTool::Rectangle, corners, kCanvas);
    for (int winding = 0; winding < 2; ++winding) {
        for (int start = 0; start < 4; ++start) {
            QVERIFY(
                isSame(SolvePerspective(KeystoningTool::Rectangle, corners, kCanvas), rectangle));
            std::rotate(corners.begin(), corners.begin() + 1, corners.end());
        }
        std::reverse(corners.begin(), corners.end());
    }

    const std::vector<PointD> lines = wallLines(camera);
    const auto fourLines = SolvePerspective(KeystoningTool::FourLines, lines, kCanvas);
    std::array<size_t, 4> order{0, 1, 2, 3};
    do {
        std::vector<PointD> shuffled;
        for (const size_t line : order) {
            const bool turned = order[line] % 2 == 1;
            shuffled.push_back(lines[2 * line + (turned ? 1 : 0)]);
            shuffled.push_back(lines[2 * line + (turned ? 0 : 1)]);
        }
        QVERIFY(isSame(SolvePerspective(KeystoningTool::FourLines, shuffled, kCanvas), fourLines));
    } while (std::next_permutation(order.begin(), order.end()));
}

void TestPerspectiveSolver::refusesWhatGivesNoPicture_data()
{
    QTest::addColumn<KeystoningTool>("tool");
    QTest::addColumn<std::vector<PointD>>("points");

    const double nan = std::numeric_limits<double>::quiet_NaN();
    const auto row = [](const char *name, KeystoningTool tool, std::vector<PointD> points) {
        QTest::newRow(name) << tool << points;
    };
    row("not a number", KeystoningTool::Parallel, {{100, 100}, {100, 700}, {900, nan}, {900, 700}});
    row("too few points", KeystoningTool::FourLines,
        {{100, 100}, {100, 700}, {900, 100}, {900, 700}});
    row("a point for a line", KeystoningTool::Parallel,
        {{100, 100}, {100, 100.5}, {900, 100}, {900, 700}});
    row("the same line twice", KeystoningTool::Parallel,
        {{100, 100}, {100, 700}, {100, 200}, {100, 600}});
    row("crossing lines", KeystoningTool::Parallel,
        {{500, 100}, {700, 700}, {700, 100}, {500, 700}});
    row("meeting at the edge", KeystoningTool::Parallel,
        {{570, 100}, {400, 700}, {630, 100}, {800, 700}});
    row("three corners in a line", KeystoningTool::Rectangle,
        {{100, 100}, {100, 400}, {100, 700}, {900, 400}});
    row("an arrow head", KeystoningTool::Rectangle,
        {{100, 100}, {600, 300}, {1100, 100}, {600, 700}});
    row("a bow tie", KeystoningTool::Rectangle, {{100, 100}, {1100, 700}, {1100, 100}, {100, 700}});
    row("all plumb", KeystoningTool::FourLines,
        {{100, 100},
         {100, 700},
         {300, 100},
         {300, 700},
         {500, 100},
         {500, 700},
         {700, 0},
         {700, 9}});
}

void TestPerspectiveSolver::refusesWhatGivesNoPicture()
{
    QFETCH(KeystoningTool, tool);
    QFETCH(std::vector<PointD>, points);
    const auto solution = SolvePerspective(tool, points, kCanvas);
    QVERIFY(!solution.valid);
    QCOMPARE(solution.matrix, kIdentity3);
}

void TestPerspectiveSolver::leavesStraightPicturesAlone()
{
    const std::vector<PointD> corners{{300, 200}, {300, 600}, {900, 600}, {900, 200}};
    for (const auto tool : {KeystoningTool::Parallel, KeystoningTool::Rectangle}) {
        const auto solution = SolvePerspective(tool, corners, kCanvas);
        QVERIFY(solution.valid);
        QCOMPARE(solution.matrix, kIdentity3);
    }
    QVERIFY(SolvePerspective(KeystoningTool::Rectangle, {}, kCanvas).valid);
}

TEST_CLASS(TestPerspectiveSolver)
#include "tst_perspectivesolver.moc"
