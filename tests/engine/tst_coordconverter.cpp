#include "support/testsuite.h"
#include "testcamera.h"
#include "testpicture.h"

#include <QTemporaryDir>
#include <QTest>

#include <fstream>

using namespace Juv;

/// Where the corrections put the places of a picture.
class TestCoordConverter : public QObject
{
    Q_OBJECT

private slots:
    void orientations_data();
    void orientations();
    void bentLinesComeOutStraight_data();
    void bentLinesComeOutStraight();
    void ballsAtTheEdgeComeOutRound_data();
    void ballsAtTheEdgeComeOutRound();
    void slidersKeepTheirSigns();
    void linesDrawnOnALevelledPictureStayPlumb();
    void warpMovesWhatWasMarked();
    void warpsThatMakeNoSense_data();
    void warpsThatMakeNoSense();
    void thereAndBack_data() { orientations_data(); }
    void thereAndBack();
    void quickEnoughForTheMouse();
};

namespace {

constexpr Size kSize{1200, 800};

ImagePtr emptyPicture(Size size = kSize)
{
    return std::make_shared<Image>(nullptr, nullptr, nullptr, size);
}

PointD project(const ICoordConverter &converter, PointD point, const char *from, const char *to)
{
    PointD result;
    if (!converter.Project(from, point.x, point.y, to, result.x, result.y))
        throw std::runtime_error("not projected");
    return result;
}

PointD toOutput(const ICoordConverter &converter, PointD point)
{
    return project(converter, point, ICoordConverter::kInputImage, ICoordConverter::kOutputImage);
}

PointD toInput(const ICoordConverter &converter, PointD point)
{
    return project(converter, point, ICoordConverter::kOutputImage, ICoordConverter::kInputImage);
}

PointD bulge(PointD place)
{
    return {place.x + 0.03 * std::sin(3 * place.y) * place.x * (1 - place.x),
            place.y + 0.05 * std::sin(5 * place.x)};
}

} // namespace

void TestCoordConverter::orientations_data()
{
    QTest::addColumn<QString>("name");
    QTest::addColumn<QPointF>("shown"); // of the place 0.2, 0.3
    QTest::newRow("1") << "None" << QPointF(0.2, 0.3);
    QTest::newRow("2") << "HorizontalFlip" << QPointF(0.8, 0.3);
    QTest::newRow("3") << "180CW" << QPointF(0.8, 0.7);
    QTest::newRow("4") << "VerticalFlip" << QPointF(0.2, 0.7);
    QTest::newRow("5") << "270CWAndHorizontalFlip" << QPointF(0.7, 0.8);
    QTest::newRow("6") << "90CW" << QPointF(0.7, 0.2);
    QTest::newRow("7") << "90CWAndHorizontalFlip" << QPointF(0.3, 0.2);
    QTest::newRow("8") << "270CW" << QPointF(0.3, 0.8);
}

void TestCoordConverter::orientations()
{
    QFETCH(QString, name);
    QFETCH(QPointF, shown);
    const Rendering picture(emptyPicture(), {{"OutputOrientation", name.toStdString()}});
    double x = 0;
    double y = 0;
    QVERIFY(picture.converter()->ProjectNormalized(ICoordConverter::kInputImage, 0.2, 0.3,
                                                   ICoordConverter::kOutputImage, x, y));
    QCOMPARE(QPointF(x, y), shown);
    const bool isTurned = QTest::currentDataTag()[0] > '4';
    QCOMPARE(picture.size(), isTurned ? Size({kSize.height, kSize.width}) : kSize);
}

void TestCoordConverter::bentLinesComeOutStraight_data()
{
    // How far from the middle the lens shows what belongs at this distance; half diagonals are 1.
    using Lens = std::function<double(double)>;
    QTest::addColumn<QString>("type");
    QTest::addColumn<double>("strength");
    QTest::addColumn<Lens>("lens");
    QTest::newRow("barrel") << "Barrel" << 0.8 << Lens([](double u) {
        return (std::sqrt(1 + 4 * 0.16 * u * u) - 1) / (2 * 0.16 * u);
    });
    QTest::newRow("pincushion") << "Pincushion" << 1.0 << Lens([](double u) {
        return (1 - std::sqrt(1 - 4 * 0.2 * u * u)) / (2 * 0.2 * u);
    });
    QTest::newRow("fisheye") << "Fisheye" << 0.5
                             << Lens([](double u) { return std::atan(0.6 * u) / 0.6; });
    QTest::newRow("measured") << "Auto" << 1.0 << Lens([](double u) {
        return u * (1 + 0.02 * u - 0.06 * u * u + 0.01 * u * u * u * u);
    });
}

void TestCoordConverter::bentLinesComeOutStraight()
{
    using Lens = std::function<double(double)>;
    QFETCH(QString, type);
    QFETCH(double, strength);
    QFETCH(Lens, lens);
    const QTemporaryDir folder;
    const std::string path = folder.filePath("lens.caf").toStdString();
    std::ofstream(path) << "Juv calibration module 1\n[calibration]\nradial = -0.06 0.01\n"
                           "odd radial = 0.02\n";

    Rendering picture(emptyPicture(), {{"DistortionActive", true},
                                       {"DistortionType", type.toStdString()},
                                       {"DistortionIntensity", strength}});
    const auto module = std::make_shared<CalibrationModule>(path);
    QVERIFY(module->Load());
    QVERIFY(picture.agent.SetProfile(module));

    const auto converter = picture.converter();
    const double unit = std::hypot(kSize.width, kSize.height) / 2;
    const auto corrected = [&](double x, double y) {
        const double factor = lens(std::hypot(x, y)) / std::hypot(x, y);
        return toOutput(*converter, {kSize.width / 2.0 + x * factor * unit,
                                     kSize.height / 2.0 + y * factor * unit});
    };
    for (const double at : {-0.45, 0.2, 0.45}) {
        const PointD first = corrected(-0.6, at);
        for (const double x : {-0.3, 0.1, 0.7}) {
            const PointD next = corrected(x, at);
            QVERIFY(std::abs(slope(first, next)) < 0.01);
            QVERIFY(std::abs((next.x - first.x) / unit / (x + 0.6) - 1) < 1e-3); // true to scale
        }
    }
}

void TestCoordConverter::ballsAtTheEdgeComeOutRound_data()
{
    QTest::addColumn<QString>("type");
    QTest::addColumn<QPointF>("edge"); // where the ball is, as a fraction of the picture
    QTest::newRow("cylindrical") << "Cylindrical" << QPointF(0.93, 0.5);
    QTest::newRow("spherical") << "Spherical" << QPointF(0.9, 0.9);
}

void TestCoordConverter::ballsAtTheEdgeComeOutRound()
{
    QFETCH(QString, type);
    QFETCH(QPointF, edge);
    const Rendering picture(emptyPicture(), {{"AnamorphosisActive", true},
                                             {"AnamorphosisType", type.toStdString()},
                                             {"AnamorphosisHorizontal", 100},
                                             {"AnamorphosisRadial", 100}});
    const auto converter = picture.converter();
    const double focalLength = std::hypot(kSize.width, kSize.height) * 24 / 43.27;
    // A cone of sight around the direction of the ball.
    const QVector3D ahead(edge.x() * kSize.width - kSize.width / 2.0,
                          edge.y() * kSize.height - kSize.height / 2.0, focalLength);
    const QVector3D side = QVector3D::crossProduct(ahead, {0, 1, 0}).normalized();
    const QVector3D up = QVector3D::crossProduct(ahead, side).normalized();
    const auto outline = [&](double angle) {
        const QVector3D sight =
            ahead.normalized() + 0.06 * (std::cos(angle) * side + std::sin(angle) * up);
        return toOutput(*converter, {kSize.width / 2.0 + sight.x() / sight.z() * focalLength,
                                     kSize.height / 2.0 + sight.y() / sight.z() * focalLength});
    };
    double narrowest = 1e9;
    double widest = 0;
    for (double angle = 0; angle < 3.1; angle += 0.1) {
        const PointD a = outline(angle);
        const PointD b = outline(angle + std::numbers::pi);
        const double width = std::hypot(a.x - b.x, a.y - b.y);
        narrowest = std::min(narrowest, width);
        widest = std::max(widest, width);
    }
    QVERIFY2(widest / narrowest < 1.03, qPrintable(QString::number(widest / narrowest)));
}

void TestCoordConverter::slidersKeepTheirSigns()
{
    const auto lengthOf = [](const Dictionary &parameters, PointD a, PointD b) {
        Dictionary all = parameters;
        all.SetValueForKey("KeystoningActive", true);
        const auto converter = Rendering(emptyPicture(), all).converter();
        const PointD from = toOutput(*converter, a);
        const PointD to = toOutput(*converter, b);
        return std::hypot(to.x - from.x, to.y - from.y);
    };
    const PointD topLeft{0, 0};
    const PointD topRight{1200, 0};
    const PointD bottomLeft{0, 800};
    QVERIFY(std::abs(lengthOf({{"KeystoningUpDown", 50}}, topLeft, topRight) - 1200 / 0.85) < 0.01);
    QVERIFY(std::abs(lengthOf({{"KeystoningUpDown", 50}, {"KeystoningBlendingIntensity", 50}},
                              topLeft, topRight) -
                     1200 / 0.925) < 0.01);
    QVERIFY(lengthOf({{"KeystoningLeftRight", 50}}, topLeft, bottomLeft) > 900);
    QVERIFY(std::abs(lengthOf({{"KeystoningHVRatio", 20}}, topLeft, bottomLeft) - 960) < 0.01);
    QVERIFY(std::abs(lengthOf({{"KeystoningHVRatio", 20}, {"KeystoningBlendingIntensity", 50}},
                              topLeft, bottomLeft) -
                     800 / (0.5 / 1.2 + 0.5)) < 0.01);

    QCOMPARE(Rendering(emptyPicture(), {{"KeystoningActive", true},
                                        {"KeystoningUpDown", 50},
                                        {"KeystoningKeepOriginalSize", true}})
                 .size(),
             kSize);

    const auto turned = Rendering(emptyPicture(), {{"KeystoningActive", true},
                                                   {"KeystoningHorizonActive", true},
                                                   {"KeystoningHorizon", 10.0}})
                            .converter();
    const PointD left = toOutput(*turned, {100, 400});
    const PointD right = toOutput(*turned, {1100, 400});
    QVERIFY(std::abs(slope(left, right) - 10) < 1e-6);
}

void TestCoordConverter::linesDrawnOnALevelledPictureStayPlumb()
{
    Dictionary parameters{{"KeystoningActive", true},
                          {"KeystoningMode", "Parallel"},
                          {"KeystoningPoints", ValueArray{0.2, 0.1, 0.25, 0.9, 0.8, 0.1, 0.7, 0.9}},
                          {"KeystoningHorizonActive", true},
                          {"KeystoningHorizon", 6.0},
                          {"KeystoningHorizonBase", 6.0}};
    const auto leanOfLines = [&] {
        const auto converter = Rendering(emptyPicture(), parameters).converter();
        return lean(toOutput(*converter, {240, 80}), toOutput(*converter, {300, 720}));
    };
    QVERIFY(std::abs(leanOfLines()) < 0.01);
    parameters.SetValueForKey("KeystoningHorizon", 8.0);
    QVERIFY(std::abs(leanOfLines() - 2) < 0.01);
}

void TestCoordConverter::warpMovesWhatWasMarked()
{
    const Rendering picture(emptyPicture(), warp(9, bulge));
    const auto converter = picture.converter();
    QCOMPARE(picture.size(), kSize);
    for (const PointD node : {PointD{0.25, 0.5}, {0.875, 0.125}, {0, 1}}) {
        const PointD place = toOutput(*converter, {node.x * kSize.width, node.y * kSize.height});
        QVERIFY(std::abs(place.x / kSize.width - bulge(node).x) < 1e-6);
        QVERIFY(std::abs(place.y / kSize.height - bulge(node).y) < 1e-6);
    }
    PointD place;
    QVERIFY(converter->Project(ICoordConverter::kInputImage, 300, 400,
                               ICoordConverter::kOutputImage, place.x, place.y,
                               {ICoordConverter::kGridWarpingCorrection}));
    QCOMPARE(place, PointD({300, 400}));
}

void TestCoordConverter::warpsThatMakeNoSense_data()
{
    const auto changed = [](const char *key, Value value) {
        Dictionary parameters = warp(5, bulge);
        Dictionary grids = parameters.GetValueForKey("GridWarpingGrids").AsDictionary();
        grids.SetValueForKey(key, std::move(value));
        parameters.SetValueForKey("GridWarpingGrids", grids);
        return parameters;
    };
    QTest::addColumn<Dictionary>("parameters");
    QTest::addColumn<bool>("isOff");
    QTest::newRow("too few numbers") << changed("OutputGrid", ValueArray{1.0, 2.0}) << true;
    QTest::newRow("one column") << changed("PointsPerRow", 1) << true;
    QTest::newRow("absurd count") << changed("PointsPerColumn", 100000) << true;
    QTest::newRow("no number") << warp(3, [](PointD place) {
        return PointD{place.x, NAN};
    }) << true;
    QTest::newRow("nothing moved") << warp(3, [](PointD place) { return place; }) << true;
    QTest::newRow("folded") << warp(9, [](PointD place) {
        return PointD{place.x + 0.4 * std::sin(20 * place.y), 1 - place.y * place.x};
    }) << false;
}

void TestCoordConverter::warpsThatMakeNoSense()
{
    QFETCH(Dictionary, parameters);
    QFETCH(bool, isOff);
    const Rendering picture(paintedPicture({90, 60}, motif), parameters);
    const PointD place = toOutput(*picture.converter(), {20, 30});
    QCOMPARE(place == PointD({20, 30}), isOff);
    QCOMPARE(picture.pixels().Width(), 90); // neither hangs nor crashes
}

void TestCoordConverter::thereAndBack()
{
    QFETCH(QString, name);
    Dictionary parameters = warp(9, bulge);
    parameters.AddEntriesFromDictionary({{"OutputOrientation", name.toStdString()},
                                         {"DistortionActive", true},
                                         {"DistortionType", "Fisheye"},
                                         {"DistortionIntensity", 0.5},
                                         {"AnamorphosisActive", true},
                                         {"AnamorphosisType", "Cylindrical"},
                                         {"AnamorphosisVertical", 50},
                                         {"KeystoningActive", true},
                                         {"KeystoningUpDown", 70},
                                         {"KeystoningLeftRight", -40},
                                         {"KeystoningHVRatio", -20},
                                         {"KeystoningHorizonActive", true},
                                         {"KeystoningHorizon", -7.0},
                                         {"CropActive", true},
                                         {"CropRect", ValueArray{0.1, 0.2, 0.5, 0.6}},
                                         {"OutputSize", 700}});
    const Rendering picture(emptyPicture(), parameters);
    QCOMPARE(std::max(picture.size().width, picture.size().height), 700);
    const auto converter = picture.converter();
    for (double y = -50; y <= kSize.height + 50; y += 60) {
        for (double x = -50; x <= kSize.width + 50; x += 65) {
            const PointD back = toInput(*converter, toOutput(*converter, {x, y}));
            QVERIFY2(std::hypot(back.x - x, back.y - y) < 0.05,
                     qPrintable(QString("%1, %2").arg(x).arg(y)));
        }
    }
    // Far beyond all vanishing lines there still is a result.
    for (const double far : {-1e5, 1e5, 1e9}) {
        QVERIFY(IsFinite(toInput(*converter, {far, far / 2})));
        QVERIFY(IsFinite(toOutput(*converter, {-far, far})));
    }
    double x = 0;
    QVERIFY(!converter->Project(ICoordConverter::kInputImage, NAN, 0, ICoordConverter::kOutputImage,
                                x, x));
}

void TestCoordConverter::quickEnoughForTheMouse()
{
    const Rendering picture(emptyPicture(), warp(33, bulge));
    const auto converter = picture.converter();
    qint64 best = 1000;
    for (int round = 0; round < 10; ++round) {
        QElapsedTimer timer;
        timer.start();
        for (int i = 0; i < 1089; ++i)
            toInput(*converter, {i * 1.1, i * 0.7});
        best = std::min(best, timer.nsecsElapsed() / 1000);
    }
#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
    best /= 20;
#endif
    QVERIFY2(best < 1000, qPrintable(QString::number(best) + " microseconds"));
}

TEST_CLASS(TestCoordConverter)
#include "tst_coordconverter.moc"
