#include "engine/autoperspective.h"
#include "engine/perspectivesolver.h"
#include "support/testsuite.h"
#include "testhouse.h"

#include <QTest>

using namespace Juv;

class TestLineFinder : public QObject
{
    Q_OBJECT

private slots:
    void straightensAHouse_data();
    void straightensAHouse();
    void levelsTheHorizon_data();
    void levelsTheHorizon();
    void levelsTheSea();
    void findsNothingWithoutLines_data();
    void findsNothingWithoutLines();
    void ignoresRims();
    void doubtsWhatWouldRuinThePicture();
};

namespace {

const Size kPhoto{1000, 700};
const Size kSize{4000, 2800}; // of the whole picture, which the photo shows smaller

cv::Mat grass()
{
    cv::Mat picture(kPhoto.height, kPhoto.width, CV_8U, cv::Scalar(90));
    cv::RNG random(3);
    for (int blade = 0; blade < 6000; ++blade) {
        const cv::Point root(random.uniform(0, kPhoto.width), random.uniform(0, 800));
        const cv::Point tip(cvRound(random.gaussian(12)), -random.uniform(20, 90));
        cv::line(picture, root, root + tip, cv::Scalar(random.uniform(50, 170)), 2, cv::LINE_AA);
    }
    return picture;
}

cv::Mat sky()
{
    cv::Mat picture(kPhoto.height, kPhoto.width, CV_8U);
    for (int row = 0; row < picture.rows; ++row)
        picture.row(row) = 120 + row / 7;
    return noisy(picture, 2);
}

} // namespace

void TestLineFinder::straightensAHouse_data()
{
    QTest::addColumn<AutoLines>("wanted");
    QTest::addColumn<double>("pitch");
    QTest::addColumn<double>("yaw");
    QTest::addColumn<double>("roll");
    QTest::addColumn<AutoStatus>("status");

    QTest::newRow("already straight") << AutoLines::Full << 0.0 << 0.0 << 0.0 << AutoStatus::Ok;
    QTest::newRow("from below") << AutoLines::Full << 15.0 << 4.0 << -3.0 << AutoStatus::Ok;
    QTest::newRow("aslant") << AutoLines::Full << 10.0 << 45.0 << 0.0
                            << AutoStatus::NotEnoughHorizontalLines;
    QTest::newRow("far from below") << AutoLines::Vertical << 28.0 << 0.0 << 5.0 << AutoStatus::Ok;
    QTest::newRow("from above") << AutoLines::Vertical << -12.0 << 15.0 << 0.0 << AutoStatus::Ok;
    QTest::newRow("from the side") << AutoLines::Horizontal << 0.0 << 25.0 << 4.0 << AutoStatus::Ok;
}

void TestLineFinder::straightensAHouse()
{
    QFETCH(AutoLines, wanted);
    QFETCH(double, pitch);
    QFETCH(double, yaw);
    QFETCH(double, roll);

    const cv::Mat photo = photoOfHouse({kPhoto, 1100, pitch, yaw, roll});
    const AutoPerspective found = FindPerspective(FindLines(photo, kSize).lines, wanted, kSize);
    QTEST(found.status, "status");
    QCOMPARE(found.points.size(), size_t(8));

    const PerspectiveSolution solution =
        SolvePerspective(KeystoningTool::FourLines, found.points, kSize);
    QVERIFY(solution.valid);
    const TestCamera camera{kSize, 4400, pitch, yaw, roll};
    const auto corrected = [&](double x, double y) {
        return apply(solution.matrix, camera.see(x, y));
    };
    const double middle = std::tan(yaw * std::numbers::pi / 180);
    if (wanted != AutoLines::Horizontal) {
        for (const double x : {middle - 0.25, middle, middle + 0.25})
            QVERIFY(std::abs(lean(corrected(x, -0.2), corrected(x, 0.2))) < 0.25);
    }
    if (found.status == AutoStatus::Ok && wanted != AutoLines::Vertical) {
        for (const double y : {-0.2, 0.0, 0.2})
            QVERIFY(std::abs(slope(corrected(middle - 0.25, y), corrected(middle + 0.25, y))) <
                    0.25);
    }
    if (pitch == 0 && yaw == 0 && roll == 0) {
        for (const PointD corner : {PointD{0, 0}, PointD{4000, 2800}}) {
            const PointD moved = apply(solution.matrix, corner);
            QVERIFY(std::hypot(moved.x - corner.x, moved.y - corner.y) < 10);
        }
    }
}

void TestLineFinder::levelsTheHorizon_data()
{
    QTest::addColumn<double>("pitch");
    QTest::addColumn<double>("roll");
    QTest::addColumn<bool>("sideways");

    QTest::newRow("level") << 0.0 << 0.0 << false;
    QTest::newRow("leaning right") << 5.0 << 7.0 << false;
    QTest::newRow("leaning left, from below") << 20.0 << -4.0 << false;
    QTest::newRow("upright format") << 15.0 << 3.0 << true;
}

void TestLineFinder::levelsTheHorizon()
{
    QFETCH(double, pitch);
    QFETCH(double, roll);
    QFETCH(bool, sideways);

    cv::Mat photo = photoOfHouse({kPhoto, 1100, pitch, 12, roll});
    Size size = kSize;
    if (sideways) {
        cv::rotate(photo, photo, cv::ROTATE_90_CLOCKWISE);
        std::swap(size.width, size.height);
    }
    const AutoHorizon horizon = FindHorizon(FindLines(photo, size).lines, size, sideways);
    QCOMPARE(horizon.status, AutoStatus::Ok);
    QVERIFY2(std::abs(horizon.angle + roll) < 0.3, qPrintable(QString::number(horizon.angle)));
}

void TestLineFinder::levelsTheSea()
{
    cv::Mat picture = sky();
    const std::vector<cv::Point> water{{0, 330}, {1000, 400}, {1000, 700}, {0, 700}};
    cv::fillConvexPoly(picture, water, cv::Scalar(90), cv::LINE_AA);
    const AutoHorizon horizon = FindHorizon(FindLines(picture, kSize).lines, kSize);
    QCOMPARE(horizon.status, AutoStatus::Ok);
    QVERIFY(std::abs(horizon.angle + 4.0) < 0.2);
}

void TestLineFinder::findsNothingWithoutLines_data()
{
    QTest::addColumn<cv::Mat>("picture");

    const cv::Mat grey(kPhoto.height, kPhoto.width, CV_8U, cv::Scalar(128));
    QTest::newRow("plain") << grey;
    QTest::newRow("a single pixel") << cv::Mat(1, 1, CV_8U, cv::Scalar(0));
    QTest::newRow("a thread") << cv::Mat(1, 1000, CV_8U, cv::Scalar(0));
    QTest::newRow("noise") << noisy(grey.clone(), 40);
    QTest::newRow("sky") << sky();
    QTest::newRow("grass") << grass();
}

void TestLineFinder::findsNothingWithoutLines()
{
    QFETCH(cv::Mat, picture);
    const auto [lines, allLines] = FindLines(picture, kSize);
    for (const auto wanted : {AutoLines::Full, AutoLines::Vertical, AutoLines::Horizontal}) {
        for (const AutoPerspective &found : {FindPerspective(lines, wanted, kSize),
                                             FindDistantPerspective(allLines, wanted, kSize)}) {
            QCOMPARE(found.status, AutoStatus::NotEnoughLines);
            QVERIFY(found.points.empty());
        }
    }
    QCOMPARE(FindHorizon(lines, kSize).status, AutoStatus::NotEnoughLines);
}

void TestLineFinder::ignoresRims()
{
    cv::Mat scan = sky();
    cv::rectangle(scan, {1, 1}, {kPhoto.width - 3, kPhoto.height - 3}, cv::Scalar(0), 3);
    QVERIFY(FindLines(scan, kSize).allLines.empty());
}

// Clouds and branches may point at one place by chance. Users who mark such lines want them level,
// but an automatic correction would leave a quarter of the picture.
void TestLineFinder::doubtsWhatWouldRuinThePicture()
{
    const PointD meeting{kSize.width * 1.3, kSize.height * 1.15};
    std::vector<LineSegment> lines;
    for (int i = 0; i < 12; ++i) {
        const PointD from{200.0 + 150 * i, 100.0 + 230 * (i * 5 % 12)};
        lines.push_back({from,
                         {from.x + 0.25 * (meeting.x - from.x), //
                          from.y + 0.25 * (meeting.y - from.y)}});
    }
    QCOMPARE(FindPerspective(lines, AutoLines::Horizontal, kSize).status,
             AutoStatus::NotEnoughLines);
    const std::vector<PointD> marked{lines[0].from, lines[0].to, lines[2].from, lines[2].to};
    QVERIFY(SolvePerspective(KeystoningTool::Parallel, marked, kSize).valid);
}

TEST_CLASS(TestLineFinder)
#include "tst_linefinder.moc"
