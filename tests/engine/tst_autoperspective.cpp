#include "engine/autoperspective.h"
#include "engine/largestrectangle.h"
#include "engine/perspectivesolver.h"
#include "support/testsuite.h"
#include "testhouse.h"

#include <QTest>

using namespace Juv;

/// Scenes whose lines mislead: better no result, or a weak one, than a ruined picture.
class TestAutoPerspective : public QObject
{
    Q_OBJECT

private slots:
    void cablesDontTurnThePicture();
    void towersThatTaperStayUpright();
    void aSingleRailLevelsNothing();
    void aLevelShoreStaysAsItIs();
    void halfOfThePhotographIsKept();
    void aCameraHeldAskewIsPutRight();
    void aDistantHouseStandsUpright_data();
    void aDistantHouseStandsUpright();
    void onlyWindowsMakeAHouse();
};

namespace {

const Size kSize{1000, 700};

cv::Mat dusk()
{
    return {kSize.height, kSize.width, CV_8U, cv::Scalar(120)};
}

std::vector<LineSegment> linesOf(cv::Mat picture)
{
    cv::GaussianBlur(picture, picture, {}, 0.7);
    return FindLines(noisy(picture, 3), kSize).lines;
}

PerspectiveSolution solutionOf(const AutoPerspective &found)
{
    return SolvePerspective(KeystoningTool::FourLines, found.points, kSize);
}

double partKept(const PerspectiveSolution &solution)
{
    const double width = kSize.width;
    const double height = kSize.height;
    const cv::Matx33d matrix = cv::Matx33d(solution.matrix.data()) *
                               cv::Matx33d(width, 0, width / 2, 0, height, height / 2, 0, 0, 1);
    Matrix3 values;
    std::copy_n(matrix.val, 9, values.begin());
    const PlaneMap photograph(values);
    const std::vector<PointD> outline{
        photograph.forward({-0.5, -0.5}), photograph.forward({0.5, -0.5}),
        photograph.forward({0.5, 0.5}), photograph.forward({-0.5, 0.5})};
    return PartShown(LargestRectangle(outline, width / height, photograph), photograph);
}

} // namespace

// A view from a suspension bridge, with the camera held almost straight.
void TestAutoPerspective::cablesDontTurnThePicture()
{
    cv::Mat picture = dusk();
    const std::vector<cv::Point> land{{0, 560}, {1000, 578}, {1000, 700}, {0, 700}};
    cv::fillConvexPoly(picture, land, cv::Scalar(80), cv::LINE_AA);
    for (const int x : {380, 400, 430, 450})
        cv::line(picture, {x, 0}, {x + 326, 700}, cv::Scalar(20), 5, cv::LINE_AA);
    for (const int y : {300, 620})
        cv::line(picture, {0, y}, {1000, y - 466}, cv::Scalar(230), 12, cv::LINE_AA);

    std::vector<LineSegment> lines = linesOf(picture);
    for (const auto wanted : {AutoLines::Full, AutoLines::Vertical})
        QCOMPARE(FindPerspective(lines, wanted, kSize).status, AutoStatus::NotEnoughLines);
    const AutoHorizon horizon = FindHorizon(lines, kSize);
    QCOMPARE(horizon.status, AutoStatus::Ok);
    QVERIFY2(std::abs(horizon.angle + 1) < 0.3, qPrintable(QString::number(horizon.angle)));

    // Without anything level it was the camera that leaned.
    std::erase_if(lines,
                  [](const LineSegment &line) { return Steepness(line.from, line.to) < 0.1; });
    QVERIFY(std::abs(FindHorizon(lines, kSize).angle - 25) < 0.5);
}

void TestAutoPerspective::towersThatTaperStayUpright()
{
    cv::Mat picture = dusk();
    const auto tower = [&](int x, int top, int halfTop, int halfFoot) {
        for (const int side : {-1, 1})
            cv::line(picture, {x + side * halfTop, top}, {x + side * halfFoot, 690}, cv::Scalar(30),
                     5, cv::LINE_AA);
    };
    tower(90, 20, 15, 75);
    tower(910, 20, 15, 75);
    tower(300, 300, 5, 30);
    tower(700, 300, 5, 30);
    tower(500, 200, 20, 20);

    const AutoPerspective found = FindPerspective(linesOf(picture), AutoLines::Full, kSize);
    const PerspectiveSolution solution = solutionOf(found);
    for (const int x : {90, 500, 910}) {
        const double leaning =
            lean(apply(solution.matrix, {double(x), 20}), apply(solution.matrix, {double(x), 690}));
        QVERIFY2(std::abs(leaning) < 2.5, qPrintable(QString::number(leaning)));
    }
}

void TestAutoPerspective::aSingleRailLevelsNothing()
{
    cv::Mat picture = dusk();
    for (const int rail : {0, 1, 2}) {
        cv::line(picture, {0, 440 + 25 * rail}, {1000, 480 + 12 * rail}, cv::Scalar(220), 5,
                 cv::LINE_AA);
    }
    const std::vector<LineSegment> lines = linesOf(picture);
    QCOMPARE(FindPerspective(lines, AutoLines::Full, kSize).status, AutoStatus::NotEnoughLines);
    QCOMPARE(FindPerspective(lines, AutoLines::Horizontal, kSize).status, AutoStatus::Ok);
}

// Though a bank in front of it runs another way.
void TestAutoPerspective::aLevelShoreStaysAsItIs()
{
    const std::vector<LineSegment> lines{{{0, 480}, {1000, 480}}, {{300, 650}, {700, 662}}};
    const AutoHorizon horizon = FindHorizon(lines, kSize);
    QCOMPARE(horizon.status, AutoStatus::Ok);
    QVERIFY2(std::abs(horizon.angle) < 0.4, qPrintable(QString::number(horizon.angle)));

    const AutoPerspective found = FindPerspective(lines, AutoLines::Full, kSize);
    QCOMPARE(found.status, AutoStatus::NotEnoughVerticalLines);
    const double kept = partKept(solutionOf(found));
    QVERIFY2(kept > 0.97, qPrintable(QString::number(kept)));
}

void TestAutoPerspective::halfOfThePhotographIsKept()
{
    const TestCamera camera{kSize, 900, 0, 47, 0};
    const AutoPerspective found =
        FindPerspective(FindLines(photoOfHouse(camera), kSize).lines, AutoLines::Horizontal, kSize);
    QCOMPARE(found.status, AutoStatus::Ok);
    const PerspectiveSolution solution = solutionOf(found);
    const double kept = partKept(solution);
    QVERIFY2(kept > 0.495 && kept < 0.55, qPrintable(QString::number(kept)));
    const PointD left = camera.see(0.7, -0.45);
    const PointD right = camera.see(1.3, -0.45);
    QVERIFY(std::abs(slope(apply(solution.matrix, left), apply(solution.matrix, right))) <
            std::abs(slope(left, right)) / 2);
}

// Though the turn alone costs more than half of the photograph.
void TestAutoPerspective::aCameraHeldAskewIsPutRight()
{
    const TestCamera camera{kSize, 900, 8, 5, 24};
    const std::vector<LineSegment> lines = FindLines(photoOfHouse(camera), kSize).lines;
    const AutoPerspective found = FindPerspective(lines, AutoLines::Vertical, kSize);
    QCOMPARE(found.status, AutoStatus::Ok);
    const Matrix3 matrix = solutionOf(found).matrix;
    const double leaning =
        lean(apply(matrix, camera.see(0.1, -0.2)), apply(matrix, camera.see(0.1, 0.2)));
    QVERIFY2(std::abs(leaning) < 0.5, qPrintable(QString::number(leaning)));
}

void TestAutoPerspective::aDistantHouseStandsUpright_data()
{
    QTest::addColumn<bool>("sideways");
    QTest::newRow("wide format") << false;
    QTest::newRow("upright format") << true;
}

void TestAutoPerspective::aDistantHouseStandsUpright()
{
    QFETCH(bool, sideways);
    const TestCamera camera{kSize, 280, 8, 0, 3};
    cv::Mat photo = photoOfHouse(camera);
    Size size = kSize;
    if (sideways) {
        cv::rotate(photo, photo, cv::ROTATE_90_CLOCKWISE);
        std::swap(size.width, size.height);
    }
    const AutoLines plumb = sideways ? AutoLines::Horizontal : AutoLines::Vertical;
    const FoundLines found = FindLines(photo, size);
    QCOMPARE(FindPerspective(found.lines, plumb, size, sideways).status,
             AutoStatus::NotEnoughLines);

    const AutoPerspective distant = FindDistantPerspective(found.allLines, plumb, size, sideways);
    QCOMPARE(distant.status, AutoStatus::Ok);
    const Matrix3 matrix = SolvePerspective(KeystoningTool::FourLines, distant.points, size).matrix;
    const auto corrected = [&](double x, double y) {
        const PointD seen = camera.see(x, y);
        if (!sideways)
            return apply(matrix, seen);
        const PointD turned = apply(matrix, {size.width - seen.y, seen.x});
        return PointD{turned.y, -turned.x};
    };
    const double leaning = lean(corrected(0.1, -0.2), corrected(0.1, 0.2));
    QVERIFY2(std::abs(leaning) < 0.5, qPrintable(QString::number(leaning)));
}

void TestAutoPerspective::onlyWindowsMakeAHouse()
{
    const auto statusOf = [](double leaning, bool hasSills) {
        std::vector<LineSegment> lines;
        for (double x = 250; x < 750; x += 20)
            lines.push_back({{x, 340}, {x + leaning, 365}});
        for (double x = 250; hasSills && x < 750; x += 40)
            lines.push_back({{x, 339}, {x + 20, 338}});
        return FindDistantPerspective(lines, AutoLines::Full, kSize).status;
    };
    QCOMPARE(statusOf(1, true), AutoStatus::NotEnoughHorizontalLines);
    QCOMPARE(statusOf(1, false), AutoStatus::NotEnoughLines); // birches
    QCOMPARE(statusOf(5, true), AutoStatus::NotEnoughLines);  // boards of a mat
}

TEST_CLASS(TestAutoPerspective)
#include "tst_autoperspective.moc"
