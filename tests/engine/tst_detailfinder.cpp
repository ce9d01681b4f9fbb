#include "support/testsuite.h"
#include "testpicture.h"

#include <QTest>

using namespace Juv;

/// What photographs show, and which part of it the automatic crop keeps.
class TestDetailFinder : public QObject
{
    Q_OBJECT

private slots:
    void cropKeeps_data();
    void cropKeeps();
    void cropStaysWhenTurned();
};

namespace {

using Color = std::array<double, 3>;
using Scene = Color (*)(double x, double y);

bool isWithin(double x, double y, double left, double top, double right, double bottom)
{
    return x > left && x < right && y > top && y < bottom;
}

Color wall(double x, double y)
{
    return int(30 * x) % 2 == int(20 * y) % 2 ? Color{0.4, 0.3, 0.3} : Color{0.7, 0.6, 0.5};
}

constexpr Color kBlueSky{0.4, 0.6, 0.9};

// The clouds are as smooth as real ones, and not blue.
Color houseAtDusk(double x, double y)
{
    if (isWithin(x, y, 0.2, 0.4, 0.8, 0.95))
        return wall(x, y);
    const double cloud = 0.2 * std::sin(9 * x + 4 * y) * std::cos(17 * y - 5 * x);
    return {0.6 + cloud, 0.4 + cloud, 0.4 + cloud};
}

Color towerAtHighSensitivity(double x, double y)
{
    if (isWithin(x, y, 0.46, 0.15, 0.54, 0.88))
        return wall(x, y);
    const double grain = 0.3 * std::fmod(std::abs(std::sin(1e3 * x + 7e4 * y)) * 1e4, 1);
    return {0.4 + grain, 0.4 + grain, 0.4 + grain};
}

// From where to where the middle of the crop reaches, 0 to 1 down the photograph.
std::pair<double, double> shownOf(const Rendering &picture)
{
    const auto placeAt = [&](double y) {
        double across = 0.5;
        picture.converter()->ProjectNormalized(ICoordConverter::kOutputImage, across, y,
                                               ICoordConverter::kInputImage, across, y);
        return y;
    };
    return {placeAt(0), placeAt(1)};
}

Dictionary cropped(const char *orientation = "")
{
    return {{"KeystoningActive", true},
            {"KeystoningUpDown", 75},
            {"CropActive", true},
            {"CropAuto", true},
            {"OutputOrientation", orientation}};
}

} // namespace

void TestDetailFinder::cropKeeps_data()
{
    QTest::addColumn<Scene>("scene");
    QTest::addColumn<double>("top");
    QTest::addColumn<double>("bottom");
    QTest::newRow("a tower's tip, not the birds above") << Scene([](double x, double y) {
        const bool isBird = y > 0.02 && y < 0.1 && int(50 * x) % 7 == 0 && int(50 * y) % 2 == 0;
        return isWithin(x, y, 0.46, 0.15, 0.54, 0.88) ? wall(x, y) : isBird ? Color{} : kBlueSky;
    }) << 0.15 << 0.88;
    QTest::newRow("a tower's tip in a grainy grey sky")
        << Scene(towerAtHighSensitivity) << 0.15 << 0.88;
    QTest::newRow("a house and its door") << Scene([](double x, double y) {
        return isWithin(x, y, 0.25, 0.35, 0.75, 0.93) ? wall(x, y) : kBlueSky;
    }) << 0.35 << 0.93;
    QTest::newRow("a house below evening clouds") << Scene(houseAtDusk) << 0.4 << 0.95;
    QTest::newRow("the floor of a room") << Scene([](double x, double y) {
        const bool isBeam = y < 0.25 && int(20 * y) % 4 == 1;
        const bool isTable = isWithin(x, y, 0.3, 0.6, 0.7, 0.9);
        return isTable ? wall(x, y) : isBeam ? Color{0.3, 0.2, 0.1} : Color{0.7, 0.7, 0.6};
    }) << 0.5 << 0.9;
    QTest::newRow("a person at the foot of a wall") << Scene([](double x, double y) {
        const bool isPerson = isWithin(x, y, 0.48, 0.75, 0.52, 0.92);
        return isPerson ? Color{0.9, 0.1, 0.1} : x > 0.15 ? wall(x, y) : kBlueSky;
    }) << 0.5 << 0.92;
}

void TestDetailFinder::cropKeeps()
{
    QFETCH(Scene, scene);
    QFETCH(double, top);
    QFETCH(double, bottom);
    const auto [first, last] = shownOf(Rendering(paintedPicture({1200, 800}, scene), cropped()));
    QVERIFY2(first < top && last > bottom, qPrintable(QString("%1 to %2").arg(first).arg(last)));
}

void TestDetailFinder::cropStaysWhenTurned()
{
    const ImagePtr image = paintedPicture({1200, 800}, houseAtDusk);
    const Size upright = Rendering(image, cropped()).size();
    const Size turned = Rendering(image, cropped("90CW")).size();
    QVERIFY(std::abs(turned.width - upright.height) <= 2);
    QVERIFY(std::abs(turned.height - upright.width) <= 2);
}

TEST_CLASS(TestDetailFinder)
#include "tst_detailfinder.moc"
