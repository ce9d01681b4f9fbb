#include "engine/engine.h"
#include "framework/pixelmatrix.h"
#include "support/testsuite.h"
#include "testpicture.h"

#include <lcms2.h>
#include <opencv2/imgproc.hpp>

#include <QTemporaryDir>
#include <QTest>

#include <atomic>
#include <fstream>
#include <thread>

#include <sys/resource.h>

using namespace Juv;

/// The pixels that come of corrections.
class TestTarget : public QObject
{
    Q_OBJECT

private slots:
    void untouchedPicturesStayAsTheyAre_data();
    void untouchedPicturesStayAsTheyAre();
    void tilesEqualTheWhole_data();
    void tilesEqualTheWhole();
    void previewsLookLikeTheFile_data() { tilesEqualTheWhole_data(); }
    void previewsLookLikeTheFile();
    void automaticCropHasNoEmptyCorner_data();
    void automaticCropHasNoEmptyCorner();
    void automaticCropKeepsTheSubject();
    void cropFollowsTheSlider_data();
    void cropFollowsTheSlider();
    void cropsByHand();
    void emptyCornersAreBlack();
    void smallPicturesAreWhole_data();
    void smallPicturesAreWhole();
    void slimPicturesNeedLittleMemory();
    void impossibleLinesAreAnError();
    void slidersStopBeforeTheHorizon();
    void nonsenseDoesNoHarm();
    void previewsTakeTheDisplaysColors();
    void blursAwayFromTheSharpBand();
    void discsOfAllSizes();
    void steepBlurShowsNothingElse();
    void stopsWhenCancelled();
    void savesThroughAGraph();
    void agentsAreSharedByThreads();
};

namespace {

double difference(const PixelData &a, const PixelData &b)
{
    return cv::norm(MatrixOf(a), MatrixOf(b), cv::NORM_L1) / (3.0 * a.Width() * a.Height());
}

Dictionary miniature(double radius = 100, const char *shape = "Circular_medium")
{
    const auto gradient = [&](PointD from, PointD to) {
        return Dictionary{{"BlurRadius", radius},
                          {"NoCorrectionPoint", ValueArray{from.x, from.y}},
                          {"FullCorrectionPoint", ValueArray{to.x, to.y}}};
    };
    return {{"TiltShiftActive", true},
            {"TiltShiftBlurShapeID", shape},
            {"TiltShiftGradient1", gradient({0.5, 0.45}, {0.45, 0.2})},
            {"TiltShiftGradient2", gradient({0.5, 0.55}, {0.5, 0.9})}};
}

const Dictionary kPerspective{{"KeystoningActive", true},
                              {"KeystoningUpDown", 60},
                              {"KeystoningHorizonActive", true},
                              {"KeystoningHorizon", 4.0}};

// A house high up in the picture, above bare ground.
std::array<double, 3> house(double x, double y)
{
    const bool isHouse = std::abs(x - 0.45) < 0.2 && y > 0.1 && y < 0.55;
    const double wall = int(30 * x) % 2 == int(20 * y) % 2 ? 0.3 : 0.7;
    return isHouse ? std::array{wall, wall, wall} : std::array{0.5, 0.5 + 0.1 * y, 0.6};
}

ValueArray automaticCrop(const Rendering &picture)
{
    return picture.target->GetOutputParams().GetValueForKey("CropRectAuto").AsValueArray();
}

// One node of the lattice, which is dragged.
Dictionary pulled(PointD node, PointD by)
{
    return warp(5, [&](PointD place) {
        return place == node ? PointD{place.x + by.x, place.y + by.y} : place;
    });
}

bool isBlack(const uint8_t *pixel)
{
    return pixel[0] == 0 && pixel[1] == 0 && pixel[2] == 0;
}

} // namespace

void TestTarget::untouchedPicturesStayAsTheyAre_data()
{
    QTest::addColumn<int>("type");
    QTest::addColumn<int>("layout");
    QTest::newRow("8 bits") << int(SampleType::kUInt8) << int(SampleLayout::kRgb);
    QTest::newRow("16 bits") << int(SampleType::kUInt16) << int(SampleLayout::kRgb);
    QTest::newRow("8 bits of a screen") << int(SampleType::kUInt8) << int(SampleLayout::kBgra);
}

void TestTarget::untouchedPicturesStayAsTheyAre()
{
    QFETCH(int, type);
    QFETCH(int, layout);
    const Size size{101, 67};
    const ImagePtr image = paintedPicture(size, motif, SampleType(type), SampleLayout(layout));
    const Rendering picture(
        image,
        {{"HazeRemovalActive", true}, {"DistortionActive", true}, {"DistortionType", "Auto"}});
    QCOMPARE(picture.size(), size);
    const PixelData same = picture.pixels(0, SampleType(type), SampleLayout(layout));
    const int channels = same.Channels();
    for (int y = 0; y < size.height; ++y) {
        for (int x = 0; x < size.width * channels; ++x) {
            if (channels == 4 && x % 4 == 3)
                QCOMPARE(same.Row<uint8_t>(y)[x], uint8_t(255));
            else if (SampleType(type) == SampleType::kUInt8)
                QCOMPARE(same.Row<uint8_t>(y)[x], image->Pixels()->Row<uint8_t>(y)[x]);
            else
                QCOMPARE(same.Row<uint16_t>(y)[x], image->Pixels()->Row<uint16_t>(y)[x]);
        }
    }
    // In the other depth and order it is the same picture.
    const PixelData bytes = picture.pixels();
    const PixelData reference = Rendering(paintedPicture(size, motif), {}).pixels();
    QVERIFY(difference(bytes, reference) < 0.1);
}

void TestTarget::tilesEqualTheWhole_data()
{
    QTest::addColumn<Dictionary>("parameters");
    QTest::newRow("perspective") << kPerspective;
    QTest::newRow("lens") << Dictionary{
        {"DistortionActive", true}, {"DistortionType", "Fisheye"}, {"OutputOrientation", "90CW"}};
    Dictionary blurred = kPerspective;
    blurred.AddEntriesFromDictionary(miniature());
    blurred.AddEntriesFromDictionary({{"CropActive", true}, {"CropAuto", true}});
    QTest::newRow("miniature") << blurred;
}

void TestTarget::tilesEqualTheWhole()
{
    QFETCH(Dictionary, parameters);
    const Rendering picture(paintedPicture({1000, 700}, motif), parameters);
    for (const unsigned int scale : {0u, 1u}) {
        const PixelData whole = picture.pixels(scale);
        for (const Rect &rect :
             {Rect{0, 0, 33, 20}, {317, 201, 260, 141}, {601, 440, 9999, 9999}}) {
            Rect scaled;
            QVERIFY(picture.target->ComputeScaledDownOutputRect(scale, rect, scaled));
            QCOMPARE(scaled.x, rect.x >> scale);
            PixelData tile(SampleType::kUInt8, SampleLayout::kRgb, scaled.width, scaled.height);
            QVERIFY(picture.target->ComputeScaledOutputSubImage(tile, scale, rect, nullptr));
            for (int y = 0; y < scaled.height; ++y)
                QVERIFY(std::memcmp(tile.Row<uint8_t>(y),
                                    whole.Row<uint8_t>(scaled.y + y) + 3 * scaled.x,
                                    3 * scaled.width) == 0);
        }
    }
}

void TestTarget::previewsLookLikeTheFile()
{
    QFETCH(Dictionary, parameters);
    const Rendering picture(paintedPicture({1600, 1200}, motif), parameters);
    const PixelData full = picture.pixels();
    const ImagePtr file = CreateImageFromPixelData(std::make_shared<PixelData>(full));
    for (const unsigned int scale : {1u, 2u}) {
        const PixelData preview = picture.pixels(scale);
        const double change = difference(preview, *file->Pixels(scale));
        QVERIFY2(change < 1.5, qPrintable(QString::number(change)));
    }
}

void TestTarget::automaticCropHasNoEmptyCorner_data()
{
    QTest::addColumn<Dictionary>("parameters");
    QTest::addColumn<double>("ratio");
    QTest::newRow("untouched") << Dictionary() << 0.0;
    QTest::newRow("perspective") << kPerspective << 0.0;
    QTest::newRow("perspective, any ratio") << kPerspective << -1.0;
    QTest::newRow("perspective, a square") << kPerspective << 1.0;
    QTest::newRow("barrel") << Dictionary{{"DistortionActive", true}, {"DistortionType", "Barrel"}}
                            << 0.0;
    Dictionary both = kPerspective;
    both.AddEntriesFromDictionary(
        {{"AnamorphosisActive", true}, {"AnamorphosisType", "Spherical"}});
    QTest::newRow("all bent") << both << -1.0;
    Dictionary fisheye{
        {"DistortionActive", true}, {"DistortionType", "Fisheye"}, {"DistortionIntensity", 0.3}};
    QTest::newRow("fisheye, any ratio") << fisheye << -1.0;
    fisheye.SetValueForKey("DistortionAnamorphosisKeepEntireImage", false);
    QTest::newRow("more picture than canvas, a square") << fisheye << 1.0;
    Dictionary sized = kPerspective;
    sized.SetValueForKey("KeystoningKeepOriginalSize", true);
    QTest::newRow("original size, a square") << sized << 1.0;

    QTest::newRow("a side pulled in") << pulled({0.5, 0}, {0.02, 0.15}) << 0.0;
    QTest::newRow("a corner pulled in") << pulled({1, 1}, {-0.2, -0.1}) << 1.0;
    both.AddEntriesFromDictionary(pulled({0, 0.75}, {0.1, 0}));
    QTest::newRow("all bent and pulled in") << both << 1.0;
    QTest::newRow("twisted") << warp(9, [](PointD place) {
        return PointD{place.x + 0.04 * std::sin(9 * place.y), place.y + 0.1 * (place.x - 0.5)};
    }) << 0.0;
}

void TestTarget::automaticCropHasNoEmptyCorner()
{
    QFETCH(Dictionary, parameters);
    QFETCH(double, ratio);
    const Size size{900, 600};
    parameters.AddEntriesFromDictionary(
        {{"CropActive", true}, {"CropAuto", true}, {"CropRatio", ratio}});
    const Rendering picture(paintedPicture(size,
                                           [](double, double) {
                                               return std::array<double, 3>{1, 1, 1};
                                           }),
                            parameters);
    const PixelData pixels = picture.pixels();
    const double wanted = ratio == 0 ? 1.5 : ratio;
    const double actual = double(pixels.Width()) / pixels.Height();
    QVERIFY(ratio < 0 || std::abs(actual / wanted - 1) < 0.005);
    const cv::Mat matrix(pixels.Height(), pixels.Width(), CV_8UC3,
                         const_cast<void *>(pixels.Buffer()), pixels.BytesPerLine());
    double darkest = 0;
    cv::minMaxLoc(matrix.reshape(1), &darkest);
    QCOMPARE(darkest, 255.0);
    const ValueArray rect = automaticCrop(picture);
    QCOMPARE(rect == ValueArray({0, 0, 1, 1}), QTest::currentDataTag() == QString("untouched"));

    // It can't grow without meeting an empty place.
    parameters.SetValueForKey("CropActive", false);
    const PixelData all = Rendering(picture.image, parameters).pixels();
    const auto side = [&](int i) {
        return rect[i].AsDouble() * (i % 2 ? all.Height() : all.Width());
    };
    const int left = int(side(0)) - 6;
    const int top = int(side(1)) - 6;
    const int right = int(side(0) + side(2)) + 6;
    const int bottom = int(side(1) + side(3)) + 6;
    const auto isEmpty = [&](int x, int y) {
        return x < 0 || y < 0 || x >= all.Width() || y >= all.Height() ||
               isBlack(all.Row<uint8_t>(y) + 3 * x);
    };
    std::array<bool, 4> isBlocked{};
    for (int x = left + 6; x <= right - 6; ++x) {
        isBlocked[0] |= isEmpty(x, top);
        isBlocked[1] |= isEmpty(x, bottom);
    }
    for (int y = top + 6; y <= bottom - 6; ++y) {
        isBlocked[2] |= isEmpty(left, y);
        isBlocked[3] |= isEmpty(right, y);
    }
    // With a given ratio it is held from growing by two sides.
    const auto sides = std::count(isBlocked.begin(), isBlocked.end(), true);
    QVERIFY2(sides >= (ratio < 0 ? 4 : 2), qPrintable(QString::number(sides)));
}

void TestTarget::automaticCropKeepsTheSubject()
{
    Dictionary parameters = kPerspective;
    parameters.SetValueForKey("KeystoningUpDown", 75);
    const ImagePtr image = paintedPicture({2400, 1600}, house);
    const Rendering picture(image, parameters);
    const ValueArray crop = automaticCrop(picture);
    PointD roof;
    picture.converter()->Project(ICoordConverter::kInputImage, 0.45 * 2400, 0.1 * 1600,
                                 ICoordConverter::kOutputImage, roof.x, roof.y);
    const double height = picture.size().height;
    QVERIFY(roof.y > crop[1].AsDouble() * height);
    // Where there is nothing to see, the middle counts.
    const auto unseen = std::make_shared<Image>(nullptr, nullptr, nullptr, Size{2400, 1600});
    const ValueArray fromMiddle = automaticCrop(Rendering(unseen, parameters));
    QVERIFY(roof.y < fromMiddle[1].AsDouble() * height);

    // The saver, the thumbnails and the editor may each have other pixels.
    const auto isSameFor = [&](const ImagePtr &copy, double tolerance) {
        const ValueArray other = automaticCrop(Rendering(copy, parameters));
        for (size_t i = 0; i < 4; ++i) {
            if (std::abs(other[i].AsDouble() - crop[i].AsDouble()) > tolerance)
                return false;
        }
        return true;
    };
    QVERIFY(isSameFor(paintedPicture({2400, 1600}, house, SampleType::kUInt16), 0.001));
    QVERIFY(
        isSameFor(CreateImageFromPixelData(std::make_shared<PixelData>(*image->Pixels(3))), 0.005));

    const auto fog = [](double, double) { return std::array{0.5, 0.5, 0.5}; };
    QCOMPARE(automaticCrop(Rendering(paintedPicture({2400, 1600}, fog), parameters)), fromMiddle);
}

void TestTarget::cropFollowsTheSlider_data()
{
    QTest::addColumn<QString>("slider");
    QTest::addColumn<double>("range");
    QTest::newRow("up and down") << "KeystoningUpDown" << 20.0;
    QTest::newRow("left and right") << "KeystoningLeftRight" << 20.0;
    QTest::newRow("horizon") << "KeystoningHorizon" << 5.0;
    QTest::newRow("a point of the border that is dragged") << "" << 0.2;
}

void TestTarget::cropFollowsTheSlider()
{
    QFETCH(QString, slider);
    QFETCH(double, range);
    constexpr int kSteps = 100;
    const std::array<ImagePtr, 3> images{
        std::make_shared<Image>(nullptr, nullptr, nullptr, Size{6000, 4000}),
        std::make_shared<Image>(nullptr, nullptr, nullptr, Size{4000, 6000}),
        paintedPicture({1500, 1000}, house)};
    for (const ImagePtr &image : images) {
        for (const double ratio : {-1.0, 0.0, 0.6, 1.0, 16.0 / 9}) {
            ValueArray before;
            for (int step = -kSteps; step <= kSteps; ++step) {
                const double value = range * step / kSteps;
                Dictionary parameters = slider.isEmpty()
                                            ? pulled({0.25, 0}, {0, value})
                                            : Dictionary{{"KeystoningActive", true},
                                                         {"KeystoningHorizonActive", true},
                                                         {slider.toStdString(), value}};
                parameters.SetValueForKey("CropRatio", ratio);
                const ValueArray rect = automaticCrop(Rendering(image, parameters));
                for (size_t i = 0; i < before.Count(); ++i)
                    QVERIFY2(std::abs(rect[i].AsDouble() - before[i].AsDouble()) < 0.006,
                             qPrintable(QString("ratio %1, step %2").arg(ratio).arg(step)));
                before = rect;
            }
        }
    }
}

void TestTarget::cropsByHand()
{
    const ImagePtr image = paintedPicture({200, 100}, motif);
    const auto sizeOf = [&](ValueArray rect) {
        return Rendering(image, {{"CropActive", true}, {"CropRect", rect}}).size();
    };
    QCOMPARE(sizeOf({0.25, 0.5, 0.5, 0.25}), Size({100, 25}));
    QCOMPARE(sizeOf({0.9, -0.2, 0.5, 0.4}), Size({20, 20}));
    QCOMPARE(sizeOf({0.5, 0.5, 0.0, 0.0}), Size({1, 1}));
    const Dictionary turned{{"CropActive", true},
                            {"CropRect", ValueArray{0.25, 0.5, 0.5, 0.25}},
                            {"OutputOrientation", "270CW"},
                            {"OutputSize", 50}};
    QCOMPARE(Rendering(image, turned).size(), Size({13, 50}));
}

void TestTarget::emptyCornersAreBlack()
{
    const Rendering picture(paintedPicture({300, 200}, motif), kPerspective);
    const PixelData pixels = picture.pixels(0, SampleType::kUInt8, SampleLayout::kBgra);
    const uint8_t *const corner = pixels.Row<uint8_t>(pixels.Height() - 1);
    QVERIFY(isBlack(corner));
    QCOMPARE(corner[3], uint8_t(255));
}

void TestTarget::smallPicturesAreWhole_data()
{
    QTest::addColumn<Dictionary>("lens");
    QTest::newRow("pincushion") << Dictionary{{"DistortionActive", true},
                                              {"DistortionType", "Pincushion"}};
    QTest::newRow("sphere") << Dictionary{{"AnamorphosisActive", true},
                                          {"AnamorphosisType", "Spherical"}};
}

void TestTarget::smallPicturesAreWhole()
{
    QFETCH(Dictionary, lens);
    for (const int side : {4, 29, 75, 100}) {
        const auto slope = [](double x, double y) { return std::array<double, 3>{x, y, 0.5}; };
        const Rendering picture(paintedPicture({side, side}, slope), lens);
        const PixelData pixels = picture.pixels();
        const auto converter = picture.converter();
        for (int i = 0; i < pixels.Width() * pixels.Height(); ++i) {
            const PointD place{i % pixels.Width() + 0.5, i / pixels.Width() + 0.5};
            PointD stored;
            converter->Project(ICoordConverter::kOutputImage, place.x, place.y,
                               ICoordConverter::kInputImage, stored.x, stored.y);
            if (std::min(stored.x, stored.y) < 1 || std::max(stored.x, stored.y) > side - 1)
                continue;
            const uint8_t *const color = pixels.Row<uint8_t>(int(place.y)) + 3 * int(place.x);
            const double miss =
                std::hypot(color[0] / 255.0 * side - stored.x, color[1] / 255.0 * side - stored.y);
            QVERIFY2(miss < 0.5, qPrintable(QString("%1 pixels of %2").arg(miss).arg(side)));
        }
    }
}

void TestTarget::slimPicturesNeedLittleMemory()
{
    const auto megabytes = [] {
        rusage usage;
        getrusage(RUSAGE_SELF, &usage);
        return usage.ru_maxrss / 1024;
    };
    const Rendering picture(paintedPicture({2000, 60}, motif),
                            {{"KeystoningActive", true}, {"KeystoningUpDown", 125}});
    const long before = megabytes();
    const PixelData pixels = picture.pixels(2);
    QVERIFY2(megabytes() - before < 300, qPrintable(QString::number(megabytes() - before)));
    QVERIFY(!isBlack(pixels.Row<uint8_t>(pixels.Height() / 2) + 3 * (pixels.Width() / 2)));
}

void TestTarget::impossibleLinesAreAnError()
{
    // They meet in the middle of the picture.
    Rendering picture(paintedPicture({300, 200}, motif),
                      {{"KeystoningActive", true},
                       {"KeystoningMode", "Parallel"},
                       {"KeystoningPoints", ValueArray{0.5, 0.5, 0.3, 0.9, 0.52, 0.5, 0.7, 0.9}}});
    Size size;
    QVERIFY(!picture.target->ComputeScaledOutputSize(0, size));
    QCOMPARE(int(picture.target->GetError().code), 1);
    picture.target->SetParameters({});
    QVERIFY(picture.target->GetError().IsOk());
}

void TestTarget::slidersStopBeforeTheHorizon()
{
    // Strong lines take a good part of the way.
    Dictionary parameters{
        {"KeystoningActive", true},
        {"KeystoningMode", "Parallel"},
        {"KeystoningPoints", ValueArray{0.36, 0.25, 0.2, 0.75, 0.75, 0.75, 0.75, 0.25}}};
    for (const double side : {-125, 125}) {
        parameters.SetValueForKey("KeystoningUpDown", side);
        parameters.SetValueForKey("KeystoningLeftRight", side);
        const Rendering picture(paintedPicture({300, 200}, motif), parameters);
        QVERIFY(picture.target->GetError().IsOk());
    }
}

void TestTarget::nonsenseDoesNoHarm()
{
    const double inf = std::numeric_limits<double>::infinity();
    const std::vector<Value> numbers{0,    1,    -1.0,  0.3, 0.7, 40,   -125,  125,
                                     1e-9, 1e10, 1e300, inf, NAN, true, "Auto"};
    cv::RNG random(1);
    const auto any = [&](const std::vector<Value> &values) {
        return values[random.uniform(0, int(values.size()))];
    };
    const auto list = [&](int count) {
        ValueArray array;
        for (int i = 0; i < count; ++i)
            array.Append(random.uniform(0, 40) == 0 ? any(numbers) : random.uniform(-0.1, 1.1));
        return array;
    };
    const ImagePtr image = paintedPicture({90, 60}, motif);
    for (int round = 0; round < 1500; ++round) {
        Dictionary parameters;
        const auto set = [&](const char *key, const Value &value) {
            if (random.uniform(0, 3) > 0)
                parameters.SetValueForKey(key, value);
        };
        for (const char *key : {"KeystoningActive", "KeystoningHorizonActive", "DistortionActive",
                                "AnamorphosisActive", "CropActive", "KeystoningKeepOriginalSize",
                                "DistortionAnamorphosisKeepEntireImage"})
            set(key, random.uniform(0, 3) > 0);
        for (const char *key :
             {"KeystoningUpDown", "KeystoningLeftRight", "KeystoningHVRatio", "KeystoningScale",
              "KeystoningBlendingIntensity", "KeystoningHorizon", "KeystoningHorizonBase",
              "DistortionIntensity", "AnamorphosisHorizontal", "AnamorphosisVertical",
              "AnamorphosisRadial", "CropAuto", "CropRatio", "OutputSize", "TiltShiftActive",
              "GridWarpingActive"})
            set(key, any(numbers));
        set("KeystoningMode", any({"", "Parallel", "Rectangle", "FourLines", "Auto", "?"}));
        set("KeystoningPoints", list(any({8, 16, 3}).AsInt()));
        set("DistortionType", any({"Auto", "Barrel", "Pincushion", "Fisheye"}));
        set("AnamorphosisType", any({"Cylindrical", "Spherical"}));
        set("CropRect", list(4));
        set("TiltShiftGradient1", Dictionary{{"BlurRadius", any(numbers)},
                                             {"NoCorrectionPoint", list(2)},
                                             {"FullCorrectionPoint", list(2)}});
        set("GridWarpingGrids", Dictionary{{"PointsPerRow", 3},
                                           {"PointsPerColumn", 2},
                                           {"InputGrid", list(12)},
                                           {"OutputGrid", list(12)}});

        const Rendering picture(image, parameters);
        if (!picture.target->EnsurePrepared()) {
            QCOMPARE(int(picture.target->GetError().code), 1);
            continue;
        }
        QVERIFY2(picture.size().width <= 180 && picture.size().height <= 180,
                 parameters.StringRepr().c_str());
        picture.pixels(random.uniform(0, 5));
        const auto converter = picture.converter();
        for (const double far : {-1e9, 20.0, 1e9}) {
            PointD place;
            for (const auto &[from, to] :
                 {std::pair(ICoordConverter::kInputImage, ICoordConverter::kOutputImage),
                  {ICoordConverter::kOutputImage, ICoordConverter::kInputImage}})
                QVERIFY2(converter->Project(from, far, far / 2, to, place.x, place.y),
                         parameters.StringRepr().c_str());
        }
    }
    const Rendering movedAway(image, warp(3, [](PointD) { return PointD{2, 2}; }));
    QCOMPARE(automaticCrop(movedAway), ValueArray({0, 0, 1, 1}));
}

void TestTarget::previewsTakeTheDisplaysColors()
{
    // A display that shows twice the number as twice the light.
    const QTemporaryDir folder;
    const std::string path = folder.filePath("display.icc").toStdString();
    cmsCIExyY white;
    cmsWhitePointFromTemp(&white, 6504);
    const cmsCIExyYTRIPLE primaries{{0.64, 0.33, 1}, {0.30, 0.60, 1}, {0.15, 0.06, 1}};
    cmsToneCurve *const even = cmsBuildGamma(nullptr, 1.0);
    cmsToneCurve *const curves[] = {even, even, even};
    const cmsHPROFILE profile = cmsCreateRGBProfile(&white, &primaries, curves);
    QVERIFY(cmsSaveProfileToFile(profile, path.c_str()));
    cmsCloseProfile(profile);
    cmsFreeToneCurve(even);

    const ImagePtr grey = paintedPicture({40, 30}, [](double, double) {
        return std::array<double, 3>{0.5, 0.5, 0.5};
    });
    const auto shown = [&](Dictionary parameters, CorrectionMode mode, SampleLayout layout) {
        return int(Rendering(grey, parameters, mode)
                       .pixels(0, SampleType::kUInt8, layout)
                       .Row<uint8_t>(10)[21]);
    };
    const Dictionary custom{{"DisplayICCProfile", "Custom"}, {"DisplayICCProfilePath", path}};
    for (const SampleLayout layout : {SampleLayout::kRgb, SampleLayout::kBgra}) {
        QVERIFY(std::abs(shown(custom, CorrectionMode::Preview, layout) - 55) <= 1);
        QCOMPARE(shown(custom, CorrectionMode::Save, layout), 128);
        QCOMPARE(shown({{"DisplayICCProfile", "Working"}}, CorrectionMode::Preview, layout), 128);
    }
    Dictionary blurred = miniature();
    blurred.AddEntriesFromDictionary(custom);
    QVERIFY(std::abs(shown(blurred, CorrectionMode::Preview, SampleLayout::kRgb) - 55) <= 2);
}

void TestTarget::blursAwayFromTheSharpBand()
{
    const ImagePtr image = paintedPicture({800, 600}, motif);
    const PixelData sharp = Rendering(image, {}).pixels();
    const PixelData blurred = Rendering(image, miniature()).pixels();
    const auto changeAt = [&](int y) {
        double sum = 0;
        for (int i = 3 * 350; i < 3 * 450; ++i)
            sum += std::abs(sharp.Row<uint8_t>(y)[i] - blurred.Row<uint8_t>(y)[i]);
        return sum / 300;
    };
    QCOMPARE(changeAt(300), 0.0);
    QVERIFY(changeAt(400) < changeAt(550));
    QVERIFY(changeAt(550) > 2);
    // Points that coincide leave nothing to blur between.
    Dictionary none = miniature();
    const Dictionary point{{"BlurRadius", 100},
                           {"NoCorrectionPoint", ValueArray{0.5, 0.5}},
                           {"FullCorrectionPoint", ValueArray{0.5, 0.5}}};
    none.SetValueForKey("TiltShiftGradient1", point);
    none.SetValueForKey("TiltShiftGradient2", point);
    QCOMPARE(difference(Rendering(image, none).pixels(), sharp), 0.0);
}

void TestTarget::discsOfAllSizes()
{
    // A lamp in the dark, far out of focus, spreads its light evenly over a disc.
    const Size size{2000, 1400};
    const PointD lamp{0.5, 0.95};
    const ImagePtr night = paintedPicture(size, [&](double x, double y) {
        const bool isLamp = std::hypot((x - lamp.x) * size.width, (y - lamp.y) * size.height) < 3;
        return isLamp ? std::array<double, 3>{1, 1, 1} : std::array<double, 3>{0, 0, 0};
    });
    for (const double radius : {100.0, 60.0, 25.0}) {
        const PixelData pixels = Rendering(night, miniature(radius)).pixels();
        // 2.5 percent of the longer side, and the lamp itself
        const double disc = 0.025 * size.width * radius / 100;
        const uint8_t *const line = pixels.Row<uint8_t>(int(lamp.y * size.height));
        int lit = 0;
        for (int x = 0; x < size.width; ++x)
            lit += line[3 * x] > line[3 * size.width / 2] / 2;
        QVERIFY2(std::abs(lit - disc) < 0.15 * disc + 3,
                 qPrintable(QString("%1 instead of %2").arg(lit).arg(disc)));
    }
}

void TestTarget::steepBlurShowsNothingElse()
{
    const Dictionary gradient{{"BlurRadius", 100},
                              {"NoCorrectionPoint", ValueArray{0.4, 0.5}},
                              {"FullCorrectionPoint", ValueArray{0.41, 0.5}}};
    const Dictionary steep{{"TiltShiftActive", true}, {"TiltShiftGradient1", gradient}};
    const auto blurred = [&](double grey) {
        const auto color = [=](double, double) { return std::array{grey, grey, grey}; };
        return Rendering(paintedPicture({3000, 1000}, color), steep).pixels();
    };
    blurred(1); // leaves its light in the memory that the next one works in
    QVERIFY(cv::norm(MatrixOf(blurred(0)), cv::NORM_INF) <= 1);
}

void TestTarget::stopsWhenCancelled()
{
    // Cancels after some pieces of the work.
    class Impatient : public Progress
    {
    public:
        bool TestCancel() const override { return ++m_asked > 20; }
        mutable std::atomic<int> m_asked{0};
    };
    const Rendering picture(paintedPicture({900, 600}, motif), miniature());
    PixelData pixels(SampleType::kUInt8, SampleLayout::kRgb, 900, 600);
    Impatient impatient;
    QVERIFY(!picture.target->ComputeScaledOutputImage(pixels, 0, &impatient));
    Progress patient;
    QVERIFY(picture.target->ComputeScaledOutputImage(pixels, 0, &patient));
    QVERIFY(patient.ProgressValue() > 0.99);
}

void TestTarget::savesThroughAGraph()
{
    Rendering picture(paintedPicture({120, 80}, motif, SampleType::kUInt16), kPerspective,
                      CorrectionMode::Save);
    std::string message;
    ThreadGraph graph;
    QVERIFY(!picture.agent.ScheduleProcess("another", 0, message, graph));
    QVERIFY(!message.empty());
    QVERIFY(picture.agent.ScheduleProcess(picture.target->Name(), 0, message, graph));
    QVERIFY(!picture.target->GetOutputImage());
    QVERIFY(graph.Run(nullptr));
    const auto image = picture.target->GetOutputImage();
    QVERIFY(image);
    QCOMPARE(image->Size(), picture.size());
    QCOMPARE(image->SampleType(), SampleType::kUInt16);

    Progress cancelled;
    cancelled.Cancel();
    QVERIFY(!graph.Run(&cancelled));
    QVERIFY(graph.HasBeenCancelled());
    QVERIFY(!picture.target->GetOutputImage());
    QVERIFY(!Agent(nullptr).AddTarget(CorrectionMode::Save, {}));
}

void TestTarget::agentsAreSharedByThreads()
{
    const ImagePtr image = paintedPicture({300, 200}, motif);
    std::array<Agent, 2> agents{Agent(image), Agent(image)};
    std::atomic<int> failures = 0;
    const auto work = [&](int number) {
        Agent &agent = agents[number % 2];
        Dictionary parameters = kPerspective;
        parameters.SetValueForKey("KeystoningHorizonAuto", true);
        for (int i = 0; i < 5; ++i) {
            Target *const target = agent.AddTarget(CorrectionMode::Preview, parameters);
            Size size;
            target->ComputeScaledOutputSize(1, size);
            PixelData pixels(SampleType::kUInt8, SampleLayout::kRgb, size.width, size.height);
            failures += !target->ComputeScaledOutputImage(pixels, 1, nullptr);
            if (number == 0)
                agent.SetProfile(nullptr);
            agent.RemoveTarget(target->Name());
        }
    };
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back(work, i);
    for (std::thread &thread : threads)
        thread.join();
    QCOMPARE(failures.load(), 0);
}

TEST_CLASS(TestTarget)
#include "tst_target.moc"
