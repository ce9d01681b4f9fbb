#include "engine/keystoning.h"
#include "engine/perspectivesolver.h"
#include "support/testsuite.h"
#include "testcamera.h"

#include <QTest>

using namespace Juv;

class TestKeystoning : public QObject
{
    Q_OBJECT

private slots:
    void changesTools_data();
    void changesTools();
    void cornersStayInThePicture();
    void fourLinesWithoutMeaning();
};

namespace {

constexpr Size kPicture{1200, 800};

template <size_t N>
std::vector<PointD> pixels(const std::array<double, N> &values)
{
    std::vector<PointD> points;
    for (size_t i = 0; i < N; i += 2)
        points.push_back({values[i] * kPicture.width, values[i + 1] * kPicture.height});
    return points;
}

bool areSame(const Matrix3 &a, const Matrix3 &b)
{
    return std::equal(a.begin(), a.end(), b.begin(),
                      [](double x, double y) { return std::abs(x - y) < 1e-9; });
}

} // namespace

void TestKeystoning::changesTools_data()
{
    QTest::addColumn<KeystoningMode>("mode");
    QTest::addColumn<std::vector<int>>("order"); // of the corners, as callers give them
    QTest::addColumn<std::vector<int>>("orderBack");

    // Corners: 0 left top, 1 left bottom, 2 right bottom, 3 right top.
    QTest::newRow("rectangle") << KeystoningMode::Rectangle << std::vector{0, 1, 2, 3}
                               << std::vector{3, 0, 1, 2};
    QTest::newRow("level lines") << KeystoningMode::HorizontalLines << std::vector{0, 3, 2, 1}
                                 << std::vector{0, 3, 1, 2};
    QTest::newRow("plumb lines") << KeystoningMode::VerticalLines << std::vector{0, 1, 2, 3}
                                 << std::vector{1, 0, 3, 2};
}

void TestKeystoning::changesTools()
{
    QFETCH(KeystoningMode, mode);
    QFETCH(std::vector<int>, order);
    QFETCH(std::vector<int>, orderBack);

    const PointD corners[] = {{0.22, 0.2}, {0.2, 0.78}, {0.83, 0.74}, {0.78, 0.28}};
    std::array<double, 8> four;
    for (size_t i = 0; i < 4; ++i) {
        four[2 * i] = corners[order[i]].x;
        four[2 * i + 1] = corners[order[i]].y;
    }
    std::array<double, 16> eight;
    QVERIFY(Convert4To8Points(four, kPicture.width, kPicture.height, mode, eight));

    // The picture must not change when the tool does.
    const auto before = SolvePerspective(
        mode == KeystoningMode::Rectangle ? KeystoningTool::Rectangle : KeystoningTool::Parallel,
        pixels(four), kPicture);
    const auto after = SolvePerspective(KeystoningTool::FourLines, pixels(eight), kPicture);
    QVERIFY(before.valid && after.valid);
    QVERIFY(areSame(before.matrix, after.matrix));

    std::array<double, 8> back;
    QVERIFY(Convert8To4Points(eight, kPicture.width, kPicture.height, mode, back));
    for (size_t i = 0; i < 4; ++i) {
        QVERIFY(std::abs(back[2 * i] - corners[orderBack[i]].x) < 1e-9);
        QVERIFY(std::abs(back[2 * i + 1] - corners[orderBack[i]].y) < 1e-9);
    }
}

// Lines may be drawn so that they meet where no mouse can reach.
void TestKeystoning::cornersStayInThePicture()
{
    const std::array<double, 16> lines{0.02, 0.3, -0.002, 0.6,  0.9, 0.6, 0.97, 0.3,
                                       0.6,  0.9, 0.3,    0.95, 0.7, 0.1, 0.3,  -0.001};
    std::array<double, 8> corners;
    QVERIFY(Convert8To4Points(lines, kPicture.width, kPicture.height, KeystoningMode::Rectangle,
                              corners));
    for (const double value : corners)
        QVERIFY(value > -1e-4 && value < 1 + 1e-4);
    const auto four = SolvePerspective(KeystoningTool::FourLines, pixels(lines), kPicture);
    const auto rectangle = SolvePerspective(KeystoningTool::Rectangle, pixels(corners), kPicture);
    QVERIFY(four.valid && rectangle.valid);
    QVERIFY(areSame(four.matrix, rectangle.matrix));
}

void TestKeystoning::fourLinesWithoutMeaning()
{
    const std::array<double, 16> crossing{0.2, 0.2, 0.8, 0.8, 0.8, 0.2, 0.2, 0.8,
                                          0.2, 0.2, 0.8, 0.2, 0.2, 0.8, 0.8, 0.8};
    std::array<double, 8> corners;
    QVERIFY(!Convert8To4Points(crossing, 1200, 800, KeystoningMode::Rectangle, corners));
    QVERIFY(!Convert8To4Points(crossing, 0, 0, KeystoningMode::VerticalLines, corners));
    const std::vector<double> pixels{100, 100, 100, 700, 900, 100, 900, 700};
    QVERIFY(IsPointsConfigurationValid(KeystoningTool::Parallel, pixels, 1200, 800));
    QVERIFY(!IsPointsConfigurationValid(KeystoningTool::Rectangle, pixels, 1200, 800));
}

TEST_CLASS(TestKeystoning)
#include "tst_keystoning.moc"
