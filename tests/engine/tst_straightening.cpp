#include "engine/agent.h"
#include "framework/pixelmatrix.h"
#include "support/testsuite.h"
#include "testhouse.h"
#include "testpicture.h"

#include <QTest>

using namespace Juv;

/// The perspective tools as the program meets them: from a stored picture to a corrected one.
class TestStraightening : public QObject
{
    Q_OBJECT

private slots:
    void byItself_data();
    void byItself();
    void staysFoundBehindTheLens_data();
    void staysFoundBehindTheLens();
    void findsADistantHouse();
    void neverStretchesThePictureOutOfSight();
    void byHand_data() { byItself_data(); }
    void byHand();
    void cropKeepsTheTop_data() { byItself_data(); }
    void cropKeepsTheTop();
};

namespace {

constexpr const char *kOrientations[] = {
    "None", "HorizontalFlip",        "180CW", "VerticalFlip", "270CWAndHorizontalFlip",
    "90CW", "90CWAndHorizontalFlip", "270CW"};

const TestCamera kCamera{{1000, 700}, 1100, 17, 6, -5};
constexpr double kLensFault = 0.5; // as the distortion's intensity

PointD oriented(PointD point, int orientation)
{
    const auto [x, y] = point;
    const PointD places[] = {{x, y},         {1 - x, y}, {1 - x, 1 - y}, {x, 1 - y},
                             {1 - y, 1 - x}, {1 - y, x}, {y, x},         {y, 1 - x}};
    return places[orientation - 1];
}

PointD unoriented(PointD point, int orientation)
{
    return oriented(point, orientation == 6 ? 8 : orientation == 8 ? 6 : orientation);
}

// Moves a place of the shown picture, 0 to 1, by a factor that depends on its radius.
template <typename Factor>
PointD radially(PointD point, Factor factor)
{
    const double x = (point.x - 0.5) * kCamera.canvas.width;
    const double y = (point.y - 0.5) * kCamera.canvas.height;
    const double radius =
        2 * std::hypot(x, y) / std::hypot(kCamera.canvas.width, kCamera.canvas.height);
    return {0.5 + (point.x - 0.5) * factor(radius), 0.5 + (point.y - 0.5) * factor(radius)};
}

// Where a place on the wall lies in the stored picture, 0 to 1.
PointD storedPlace(double x, double y, int orientation)
{
    const PointD seen = kCamera.see(x, y);
    const PointD bent =
        radially({seen.x / kCamera.canvas.width, seen.y / kCamera.canvas.height},
                 [](double u) { return 2 / (1 + std::sqrt(1 + 0.8 * kLensFault * u * u)); });
    return unoriented(bent, orientation);
}

// The house through a lens that bends its lines, stored as the camera was held.
ImagePtr storedHouse(int orientation, const TestCamera &camera = kCamera)
{
    const cv::Mat straight = photoOfHouse(camera);
    cv::Size size = straight.size();
    if (orientation > 4)
        std::swap(size.width, size.height);
    cv::Mat places(size, CV_32FC2);
    for (int row = 0; row < size.height; ++row) {
        for (int column = 0; column < size.width; ++column) {
            const PointD shown =
                oriented({(column + 0.5) / size.width, (row + 0.5) / size.height}, orientation);
            const PointD place =
                radially(shown, [](double d) { return 1 / (1 - 0.2 * kLensFault * d * d); });
            places.at<cv::Vec2f>(row, column) = {float(place.x * straight.cols - 0.5),
                                                 float(place.y * straight.rows - 0.5)};
        }
    }
    const auto pixels = std::make_shared<PixelData>(SampleType::kUInt8, SampleLayout::kRgb,
                                                    size.width, size.height);
    cv::Mat grey;
    cv::remap(straight, grey, places, {}, cv::INTER_LINEAR, cv::BORDER_REPLICATE);
    cv::cvtColor(grey, MatrixOf(*pixels), cv::COLOR_GRAY2RGB);
    return CreateImageFromPixelData(pixels);
}

Dictionary parameters(int orientation)
{
    return {{"DistortionActive", true},
            {"DistortionType", "Barrel"},
            {"DistortionIntensity", kLensFault},
            {"KeystoningActive", true},
            {"OutputOrientation", kOrientations[orientation - 1]}};
}

/// The corrected picture's geometry, in pixels of the output.
struct Corrected
{
    Dictionary found;
    Size size;
    std::unique_ptr<ICoordConverter> converter;
    int orientation = 1;

    Corrected(Agent &agent, const Dictionary &parameters, int orientation)
        : orientation(orientation)
    {
        Target *const target = agent.AddTarget(CorrectionMode::Preview, parameters);
        target->ComputeScaledOutputSize(0, size);
        found = target->GetOutputParams();
        converter = Target::GetCoordConverterFromOutputParams(found);
    }

    PointD wall(double x, double y) const
    {
        const PointD place = storedPlace(x, y, orientation);
        PointD result;
        converter->ProjectNormalized(ICoordConverter::kInputImage, place.x, place.y,
                                     ICoordConverter::kOutputImage, result.x, result.y);
        return {result.x * size.width, result.y * size.height};
    }
};

} // namespace

void TestStraightening::byItself_data()
{
    QTest::addColumn<int>("orientation");
    for (int orientation = 1; orientation <= 8; ++orientation)
        QTest::newRow(kOrientations[orientation - 1]) << orientation;
}

void TestStraightening::byItself()
{
    QFETCH(int, orientation);
    Agent agent(storedHouse(orientation));
    const bool isTurned = orientation > 4;
    for (const std::string mode : {"Full", "Vertical", "Horizontal"}) {
        // Modes name the lines of the stored picture.
        const std::string storedMode = !isTurned || mode == "Full" ? mode
                                       : mode == "Vertical"        ? "Horizontal"
                                                                   : "Vertical";
        Dictionary wanted = parameters(orientation);
        wanted.SetValueForKey("KeystoningMode", "Auto");
        wanted.SetValueForKey("KeystoningAutoMode", storedMode);
        const Corrected corrected(agent, wanted, orientation);
        QCOMPARE(corrected.found.GetValueForKey("KeystoningAutoStatus").AsString(),
                 std::string("Ok"));
        for (const double at : {-0.2, 0.0, 0.2}) {
            const double plumb = lean(corrected.wall(at, -0.2), corrected.wall(at, 0.2));
            const double level = slope(corrected.wall(-0.2, at), corrected.wall(0.2, at));
            QVERIFY2(mode == "Horizontal" || std::abs(plumb) < 0.5,
                     qPrintable(QString::number(plumb)));
            QVERIFY2(mode == "Vertical" || std::abs(level) < 0.5,
                     qPrintable(QString::number(level)));
        }

        // Tools show the first two lines as the upright ones.
        const ValueArray &points =
            corrected.found.GetValueForKey("KeystoningPoints").AsValueArray();
        QCOMPARE(points.Count(), size_t(16));
        for (size_t i = 0; i < 16; i += 4) {
            const auto shown = [&](size_t at) {
                return oriented({points[at].AsDouble(), points[at + 1].AsDouble()}, orientation);
            };
            QCOMPARE(Steepness(shown(i), shown(i + 2)) > std::numbers::pi / 4, i < 8);
        }

        // Set by hand, the points that were found make the same picture.
        wanted.SetValueForKey("KeystoningMode", "FourLines");
        wanted.SetValueForKey("KeystoningPoints",
                              corrected.found.GetValueForKey("KeystoningPoints"));
        const Corrected again(agent, wanted, orientation);
        QCOMPARE(again.size, corrected.size);
        for (const double x : {-0.3, 0.5}) {
            const PointD first = corrected.wall(x, x / 2);
            const PointD second = again.wall(x, x / 2);
            QVERIFY(std::hypot(first.x - second.x, first.y - second.y) < 0.001);
        }
    }

    // The horizon alone turns the picture until its middle stands upright.
    Dictionary level = parameters(orientation);
    level.SetValueForKey("KeystoningHorizonActive", true);
    level.SetValueForKey("KeystoningHorizonAuto", true);
    const Corrected levelled(agent, level, orientation);
    QCOMPARE(levelled.found.GetValueForKey("HorizonAutoStatus").AsString(), std::string("Ok"));
    const Value &angle = levelled.found.GetValueForKey("KeystoningHorizon");
    const bool isMirrored =
        orientation == 2 || orientation == 4 || orientation == 5 || orientation == 7;
    const double turn = angle.AsDouble() * (isMirrored ? -1 : 1);
    QVERIFY2(std::abs(turn - 5) < 0.5, qPrintable(QString::number(turn)));
    level.SetValueForKey("KeystoningHorizonAuto", false);
    level.SetValueForKey("KeystoningHorizon", angle);
    QCOMPARE(Corrected(agent, level, orientation).size, levelled.size);
}

void TestStraightening::staysFoundBehindTheLens_data()
{
    QTest::addColumn<Dictionary>("lens");
    const auto distortion = [](const char *type, double intensity) {
        return Dictionary{{"DistortionActive", true},
                          {"DistortionType", type},
                          {"DistortionIntensity", intensity}};
    };
    QTest::newRow("a little") << distortion("Pincushion", 0.05);
    QTest::newRow("much") << distortion("Pincushion", 1);
    QTest::newRow("most") << distortion("Fisheye", 1);
    QTest::newRow("volume skew") << Dictionary{
        {"AnamorphosisActive", true}, {"AnamorphosisType", "Spherical"}, {"AnamorphosisRadial", 5}};
}

// Other corrections bend its lines, but the house stands as upright and level as before.
void TestStraightening::staysFoundBehindTheLens()
{
    QFETCH(Dictionary, lens);
    lens.SetValueForKey("KeystoningActive", true);
    Agent agent(storedHouse(1));
    Dictionary wanted = lens;
    wanted.AddEntriesFromDictionary({{"KeystoningMode", "Auto"}, {"KeystoningAutoMode", "Full"}});
    const Corrected corrected(agent, wanted, 1);
    QCOMPARE(corrected.found.GetValueForKey("KeystoningAutoStatus").AsString(), std::string("Ok"));
    const double plumb = lean(corrected.wall(0.1, -0.4), corrected.wall(0.1, -0.2));
    const double level = slope(corrected.wall(0, -0.3), corrected.wall(0.2, -0.3));
    QVERIFY2(std::abs(plumb) < 1, qPrintable(QString::number(plumb)));
    QVERIFY2(std::abs(level) < 1, qPrintable(QString::number(level)));

    wanted = lens;
    wanted.AddEntriesFromDictionary(
        {{"KeystoningHorizonActive", true}, {"KeystoningHorizonAuto", true}});
    QCOMPARE(Corrected(agent, wanted, 1).found.GetValueForKey("HorizonAutoStatus").AsString(),
             std::string("Ok"));
}

// Its short lines only count when the long ones tell nothing.
void TestStraightening::findsADistantHouse()
{
    const TestCamera camera{kCamera.canvas, 280, 8, 0, 3};
    Agent agent(storedHouse(1, camera));
    for (const bool isLensCorrected : {false, true}) {
        Dictionary wanted = parameters(1);
        wanted.AddEntriesFromDictionary({{"DistortionActive", isLensCorrected},
                                         {"KeystoningMode", "Auto"},
                                         {"KeystoningAutoMode", "Vertical"}});
        const Corrected corrected(agent, wanted, 1);
        QCOMPARE(corrected.found.GetValueForKey("KeystoningAutoStatus").AsString(),
                 std::string("Ok"));
        const auto shown = [&](PointD seen) {
            PointD place;
            corrected.converter->ProjectNormalized(
                ICoordConverter::kInputImage, seen.x / camera.canvas.width,
                seen.y / camera.canvas.height, ICoordConverter::kOutputImage, place.x, place.y);
            return PointD{place.x * corrected.size.width, place.y * corrected.size.height};
        };
        const double plumb = lean(shown(camera.see(0.1, -0.2)), shown(camera.see(0.1, 0.2)));
        QVERIFY2(std::abs(plumb) < 0.5, qPrintable(QString::number(plumb)));
    }
}

void TestStraightening::neverStretchesThePictureOutOfSight()
{
    TestCamera camera = kCamera;
    camera.roll = 8;
    Agent agent(storedHouse(1, camera));
    const Corrected corrected(agent,
                              {{"DistortionActive", true},
                               {"DistortionType", "Fisheye"},
                               {"DistortionIntensity", 1},
                               {"KeystoningActive", true},
                               {"KeystoningMode", "Auto"}},
                              1);
    QVERIFY(corrected.converter);
}

void TestStraightening::byHand()
{
    QFETCH(int, orientation);
    Agent agent(storedHouse(orientation));
    // Points are kept in fractions of the undistorted picture.
    Dictionary lensOnly = parameters(orientation);
    lensOnly.RemoveValueForKey("OutputOrientation");
    const Corrected lens(agent, lensOnly, orientation);
    const auto pointsAt = [&](const std::vector<PointD> &places) {
        ValueArray points;
        for (const PointD place : places) {
            const PointD point = lens.wall(place.x, place.y);
            points.Append(point.x / lens.size.width);
            points.Append(point.y / lens.size.height);
        }
        return points;
    };
    const auto correctedBy = [&](const char *mode, const std::vector<PointD> &places) {
        Dictionary wanted = parameters(orientation);
        wanted.SetValueForKey("KeystoningMode", mode);
        wanted.SetValueForKey("KeystoningPoints", pointsAt(places));
        return Corrected(agent, wanted, orientation);
    };

    const std::vector<PointD> corners{{-0.2, -0.2}, {-0.2, 0.2}, {0.2, 0.2}, {0.2, -0.2}};
    const std::vector<PointD> lines{{0.2, 0.1},  {-0.1, 0.1}, {-0.2, -0.2}, {0.1, -0.2},
                                    {-0.2, 0.2}, {-0.2, 0},   {0.2, -0.2},  {0.2, 0.1}};
    for (const auto &[mode, places] : {std::pair("Rectangle", corners), {"FourLines", lines}}) {
        const Corrected corrected = correctedBy(mode, places);
        const PointD topLeft = corrected.wall(-0.2, -0.2);
        const PointD topRight = corrected.wall(0.2, -0.2);
        const PointD bottomLeft = corrected.wall(-0.2, 0.2);
        QVERIFY(std::abs(lean(topLeft, bottomLeft)) < 0.1);
        QVERIFY(std::abs(slope(topLeft, topRight)) < 0.1);
        const double ratio = (topRight.x - topLeft.x) / (bottomLeft.y - topLeft.y);
        QVERIFY2(std::abs(ratio - 1) < 0.02, qPrintable(QString::number(ratio)));
    }

    const Corrected plumb = correctedBy("Parallel", corners);
    QVERIFY(std::abs(lean(plumb.wall(0.1, -0.2), plumb.wall(0.1, 0.2))) < 0.1);
    const Corrected level =
        correctedBy("Parallel", {corners[0], corners[3], corners[1], corners[2]});
    QVERIFY(std::abs(slope(level.wall(-0.2, 0.1), level.wall(0.2, 0.1))) < 0.1);
}

void TestStraightening::cropKeepsTheTop()
{
    QFETCH(int, orientation);
    // A crowd in front of a house with a tower, and clouds in the sky.
    constexpr double kNoTower = -1;
    const auto photograph = [](double tower, bool hasClouds, PointD place) {
        const auto [x, y] = place;
        const bool isHouse = y > 0.5 || (y > 0.08 && std::abs(x - tower) < 0.04);
        const bool isDark = (int(60 * x) + int((y > 0.7 ? 90 : 30) * y)) % 2 == 1;
        if (isHouse)
            return isDark ? std::array{0.3, 0.25, 0.2} : std::array{0.6, 0.55, 0.5};
        const double cloud = hasClouds ? 0.5 + 0.5 * std::sin(40 * x + 70 * y) : 0;
        return std::array{0.5 + 0.5 * cloud, 0.7 + 0.3 * cloud, 0.9 + 0.1 * cloud};
    };
    // From there on downwards, a square crop shows the upright picture.
    const auto startOfCrop = [&](double tower, bool hasClouds) {
        const Rendering rendering(
            paintedPicture(orientation > 4 ? Size{600, 400} : Size{400, 600},
                           [&](double x, double y) {
                               return photograph(tower, hasClouds, oriented({x, y}, orientation));
                           }),
            {{"CropActive", true},
             {"CropAuto", true},
             {"CropRatio", 1},
             {"OutputOrientation", kOrientations[orientation - 1]}});
        PointD place;
        rendering.converter()->ProjectNormalized(ICoordConverter::kOutputImage, 0.5, 0,
                                                 ICoordConverter::kInputImage, place.x, place.y);
        return oriented(place, orientation).y;
    };
    const double withTower = startOfCrop(0.5, true);
    const double without = startOfCrop(kNoTower, true);
    QVERIFY2(withTower < 0.08, qPrintable(QString::number(withTower)));
    // One at the very side counts for little.
    const double aside = startOfCrop(0.96, true);
    QVERIFY2(aside > withTower + 0.05, qPrintable(QString::number(aside)));
    QVERIFY2(without > 0.25, qPrintable(QString::number(without)));
    QVERIFY(std::abs(without - startOfCrop(kNoTower, false)) < 0.01);
}

TEST_CLASS(TestStraightening)
#include "tst_straightening.moc"
