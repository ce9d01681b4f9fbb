#include "bridge/enginekeys.h"
#include "bridge/enginevalues.h"
#include "bridge/keystoningpoints.h"
#include "engine/testhouse.h"
#include "framework/pixelmatrix.h"
#include "opened.h"
#include "processing/enginestate.h"
#include "support/testsuite.h"

class TestProcessEngineCorrections : public QObject
{
    Q_OBJECT

private slots:
    void stateComesBack();
    void damagedStatesChangeNothing();
    void whatIsTakenOverIsShown();
    void changesAreKnown();
    void automaticCropCountsWhereItTakesSomething_data();
    void automaticCropCountsWhereItTakesSomething();
    void baselineEndsWithTheFirstSave();
    void parametersDontTurnThePicture();
    void cropTurnsWithThePicture_data();
    void cropTurnsWithThePicture();
    void cropAsShown();
    void perspectivePoints();
    void pointsOfAToolJustChosen_data();
    void pointsOfAToolJustChosen();
    void pointsStayInThePicture();
    void automaticValues();
    void correctionsTurnWithThePicture_data();
    void correctionsTurnWithThePicture();
    void warpGrid();
    void resetForgetsAll();
};

void TestProcessEngineCorrections::stateComesBack()
{
    Opened opened(6);
    CProcessEngine &engine = opened.engine;
    engine.addCEDictionaryParametersFast(
        {{"KeystoningActive", true}, {"KeystoningUpDown", 40}, {"Text", "a \"b\"\n"}});
    const QImage shown = opened.nextResult().pixmap.toImage();
    const QByteArray state = engine.serialize();
    QVERIFY(engine.isPictureChanged());

    engine.resetAfterDictionary(true);
    engine.changeImageOrientationFromCurrentState(ImageOrientation::Action::RotateLeft, true);
    QVERIFY(engine.isImageProcessingNeeded(state, engine.serialize()));
    QVERIFY(opened.settle());

    engine.deserialize(state, true, {});
    QCOMPARE(opened.nextResult().pixmap.toImage(), shown);
    QVERIFY(engine.isPictureChanged());
    QVERIFY(!engine.isImageProcessingNeeded(state, engine.serialize()));
}

void TestProcessEngineCorrections::damagedStatesChangeNothing()
{
    Opened opened;
    opened.engine.changeCEPropertyInt(CeKeys::KeystoningUpDown, 7);
    const QByteArray state = opened.engine.serialize();
    for (const QByteArray &damaged :
         {QByteArray(), QByteArray("text"), state.left(40), QByteArray(state).replace('{', '[')}) {
        opened.engine.deserialize(damaged, false, {});
        QCOMPARE(opened.engine.serialize(), state);
        QVERIFY(opened.engine.isImageProcessingNeeded(damaged, damaged));
    }
}

// Even when no rendering is requested.
void TestProcessEngineCorrections::whatIsTakenOverIsShown()
{
    Opened opened;
    CProcessEngine &engine = opened.engine;
    engine.addCEDictionaryParametersFast({{"KeystoningActive", true}, {"KeystoningUpDown", 40}});
    const QImage shown = opened.nextResult().pixmap.toImage();
    const QByteArray state = engine.serialize();
    engine.addCEDictionaryParametersFast({{"KeystoningUpDown", 70}});
    QVERIFY(opened.nextResult().pixmap.toImage() != shown);
    QVERIFY(opened.settle());

    engine.deserialize(state, false, {});
    QCOMPARE(opened.nextResult().pixmap.toImage(), shown);
    QVERIFY(opened.settle());
    engine.deserialize(state, false, {});
    QVERIFY(!engine.isProcessingActive());

    // Tools that take over a state wait for this before they show their items.
    QTest::qWait(60); // for that of the last preview
    QSignalSpy geometry(&engine, &CProcessEngine::transformOutParamsChanged);
    engine.deserialize(state, true, {});
    QVERIFY(geometry.wait());
}

void TestProcessEngineCorrections::changesAreKnown()
{
    Opened opened(8);
    CProcessEngine &engine = opened.engine;
    const auto isChanged = [&] {
        const bool baseline = engine.differsFromBaseline(false);
        return engine.isPictureChanged() && baseline;
    };
    QVERIFY(!isChanged());

    // Changes that nobody can see
    engine.changePropertyBool(CeKeys::CropActive, true);
    engine.changeCEPropertyFloat(CeKeys::CropRatio, 1.5);
    engine.changePropertyBool(CeKeys::DistortionActive, false);
    engine.changeCEPropertyFloat(CeKeys::DistortionIntensity, 0.5);
    QVERIFY(!isChanged());

    engine.changePropertyBool(CeKeys::DistortionActive, true);
    QVERIFY(isChanged());
    engine.changePropertyBool(CeKeys::DistortionActive, false);
    QVERIFY(!isChanged());

    // Turned away, saved so, and turned back
    const ImageOrientation camera = engine.currentImageOrientation();
    engine.setImageOrientation({}, false);
    QVERIFY(isChanged());
    QVERIFY(!engine.differsFromBaseline(true));
    engine.setCurrentDictionaryAsSaveDictionary();
    QVERIFY(!engine.isPictureChanged());
    engine.setImageOrientation(camera, false);
    QVERIFY(engine.isPictureChanged());
    QVERIFY(!engine.differsFromBaseline(false));
}

void TestProcessEngineCorrections::automaticCropCountsWhereItTakesSomething_data()
{
    QTest::addColumn<Juv::Dictionary>("change");
    QTest::newRow("off") << Juv::Dictionary{{"CropActive", false}};
    QTest::newRow("whole picture") << Juv::Dictionary{{"CropAuto", false}};
    QTest::newRow("free ratio") << Juv::Dictionary{{"CropRatio", -1}};
}

void TestProcessEngineCorrections::automaticCropCountsWhereItTakesSomething()
{
    Opened opened;
    CProcessEngine &engine = opened.engine;
    const Juv::Dictionary crop{{"CropActive", true}, {"CropAuto", true}, {"CropRatio", 1.5}};
    engine.addCEDictionaryParameters(crop);
    for (const double angle : {0.0, 5.0}) { // turned, it has empty corners
        engine.addCEDictionaryParameters({{"KeystoningActive", true},
                                          {"KeystoningHorizonActive", true},
                                          {"KeystoningHorizon", angle}});
        engine.setCurrentDictionaryAsSaveDictionary();
        QFETCH(Juv::Dictionary, change);
        engine.addCEDictionaryParameters(change);
        QCOMPARE(engine.isPictureChanged(), angle != 0);
        engine.addCEDictionaryParameters(crop);
        QVERIFY(!engine.isPictureChanged());
    }
}

void TestProcessEngineCorrections::baselineEndsWithTheFirstSave()
{
    Opened opened;
    CProcessEngine &engine = opened.engine;
    const Juv::Dictionary automatic{{"DistortionType", "Auto"}, {"DistortionIntensity", 1}};
    engine.addBaselineParameters(automatic);
    engine.addCEDictionaryParameters(automatic);
    engine.changePropertyBool(CeKeys::DistortionActive, true);
    QVERIFY(!engine.isPictureChanged());

    engine.changePropertyBool(CeKeys::DistortionActive, false);
    QVERIFY(engine.isPictureChanged());
    engine.setCurrentDictionaryAsSaveDictionary();
    QVERIFY(!engine.isPictureChanged());
    engine.changePropertyBool(CeKeys::DistortionActive, true);
    QVERIFY(engine.isPictureChanged());
}

void TestProcessEngineCorrections::parametersDontTurnThePicture()
{
    Opened opened(6);
    const auto isUpright = [&] {
        const QSize upright(800, 1200);
        return opened.engine.getSizeOfProcessedInitialImage() == upright &&
               opened.engine.getSizeOfProcessedResultImage() == upright;
    };
    opened.engine.resetDictionaries();
    QVERIFY(isUpright());
    opened.engine.addCEDictionaryParameters(
        {{"OutputOrientation", ImageOrientation(3).toString()}});
    QVERIFY(isUpright());
    opened.engine.removeCEProperty(CeKeys::OutputOrientation);
    QVERIFY(isUpright());
}

void TestProcessEngineCorrections::cropTurnsWithThePicture_data()
{
    QTest::addColumn<int>("orientation");
    for (int orientation = 1; orientation <= 8; ++orientation)
        QTest::addRow("%d", orientation) << orientation;
}

void TestProcessEngineCorrections::cropTurnsWithThePicture()
{
    QFETCH(int, orientation);
    Opened opened(orientation);
    CProcessEngine &engine = opened.engine;
    const QRectF rect(0.1, 0.2, 0.3, 0.4);
    engine.storeCropRect(rect);
    QCOMPARE(engine.currentCropRect(), rect);
    const Juv::Dictionary stored = engine.afterDictionaryCopy();
    engine.storeCropRect(engine.currentCropRect());
    QVERIFY(engine.afterDictionaryCopy() == stored);
    QCOMPARE(engine.currentAutoCropRect(true), QRectF(0, 0, 1, 1));
    QVERIFY(engine.getActualCropRect().isEmpty());

    const QSizeF whole = engine.getSizeOfProcessedInitialImage();
    engine.addCEDictionaryParametersFast({{"CropActive", true}, {"CropAuto", false}});
    QCOMPARE(engine.getActualCropRect(), rect);
    const QImage shown = opened.nextResult().pixmap.toImage();
    QCOMPARE(engine.getSizeOfProcessedResultImage(),
             QSizeF(0.3 * whole.width(), 0.4 * whole.height()).toSize());
    const QPointF centre = engine.currentImageOrientation().mapNormalizedPoint(rect.center());
    QVERIFY(isNear(Opened::placeOf(shown, {0.5, 0.5}), centre));
}

void TestProcessEngineCorrections::cropAsShown()
{
    Opened opened;
    CProcessEngine &engine = opened.engine;
    QSignalSpy results(&engine, &CProcessEngine::loResResultImageProcessed);
    const Juv::ValueArray rect{0.25, 0.25, 0.5, 0.5};

    engine.setCropRect({0.0, 0.0, 1.0, 1.0}); // no crop, as before
    engine.setCropRect({0.0, 0.0, 1.0});
    engine.setCropRect(rect);
    engine.setCropRect(rect);
    QTRY_COMPARE(results.count(), 1);
    engine.setCropRect({0.0, 0.0, 1.0, 1.0});
    QVERIFY(!engine.getCEParameter(CeKeys::CropRect).IsValid());
    QVERIFY(!engine.getCEParameter(CeKeys::CropAuto).IsValid());

    // Turning leaves corners empty, which the automatic crop removes.
    engine.addCEDictionaryParametersFast({{"KeystoningActive", true},
                                          {"KeystoningHorizonActive", true},
                                          {"KeystoningHorizon", 5.0}});
    QVERIFY(engine.getActualCropRect().isEmpty());
    QVERIFY(opened.settle());
    const QRectF automatic = engine.currentAutoCropRect(false);
    QCOMPARE(engine.currentAutoCropRect(true), automatic);
    QVERIFY(automatic.width() < 0.95 && automatic.width() > 0.5);
    engine.addCEDictionaryParametersFast({{"CropActive", true}});
    QVERIFY(opened.settle());
    QVERIFY(std::abs(engine.getActualCropRect().width() - automatic.width()) < 0.001);
}

void TestProcessEngineCorrections::perspectivePoints()
{
    Opened opened;
    CProcessEngine &engine = opened.engine;
    const QList<QPointF> points{{0.2, 0.2}, {0.15, 0.8}, {0.8, 0.2}, {0.9, 0.8}};
    QVERIFY(engine.setNormalizedKeystoningPointsOnOriginalImage(points));
    QVERIFY(!engine.setNormalizedKeystoningPointsOnOriginalImage(points));
    QCOMPARE(engine.getNormalizedKeystoningPointsOnOriginalImage(), points);
    engine.addCEDictionaryParametersFast(
        {{"KeystoningActive", true}, {"KeystoningMode", "Parallel"}});

    // Both lines stand upright, also behind a distortion.
    for (const bool distorted : {false, true}) {
        engine.addCEDictionaryParameters({{"DistortionActive", distorted},
                                          {"DistortionType", "Barrel"},
                                          {"DistortionIntensity", 0.4}});
        const QList<QPointF> corrected = engine.mapToCorrectedPoints(points, true, true);
        QCOMPARE(corrected.size(), 4);
        QVERIFY(std::abs(corrected[0].x() - corrected[1].x()) < 1e-3);
        QVERIFY(std::abs(corrected[2].x() - corrected[3].x()) < 1e-3);
    }

    // Points that yield no picture
    QSignalSpy errors(&engine, &CProcessEngine::processingError);
    engine.setNormalizedKeystoningPointsOnOriginalImage(
        {{0.2, 0.2}, {0.9, 0.8}, {0.8, 0.2}, {0.1, 0.8}});
    QTRY_COMPARE(errors.count(), 1);
    QCOMPARE(errors.first().first().toInt(), 7);

    const DefaultKeystoningPoints &defaults = CeUtils::defaultKeystoningPoints();
    QVERIFY(engine.setNormalizedKeystoningPointsOnOriginalImage(
        CeUtils::arrayToKeystoingPoints(defaults.fourPoints)));
    QVERIFY(!engine.getCEParameter(CeKeys::KeystoningPoints).IsValid());
}

void TestProcessEngineCorrections::pointsOfAToolJustChosen_data()
{
    QTest::addColumn<int>("orientation");
    QTest::newRow("landscape") << 1;
    QTest::newRow("portrait") << 6;
}

// They change nothing, but the tool waits for the signal before it shows them.
void TestProcessEngineCorrections::pointsOfAToolJustChosen()
{
    QFETCH(int, orientation);
    Opened opened(orientation);
    CProcessEngine &engine = opened.engine;
    const QSize size = engine.getSizeOfProcessedResultImage();
    QSignalSpy geometry(&engine, &CProcessEngine::transformOutParamsChanged);
    geometry.wait(500); // of the opened picture, unless that has come already
    geometry.clear();

    engine.addCEDictionaryParameters(
        {{"KeystoningActive", true},
         {"KeystoningMode", "Parallel"},
         {"KeystoningHorizonBase", 0},
         {"KeystoningPoints", CeUtils::defaultKeystoningPoints().fourPoints}});
    QVERIFY(geometry.wait());
    QCOMPARE(engine.getSizeOfProcessedResultImage(), size);
    QVERIFY(!engine.isPictureChanged());
}

void TestProcessEngineCorrections::pointsStayInThePicture()
{
    Opened opened;
    opened.engine.addCEDictionaryParameters({{"KeystoningActive", true}, {"KeystoningUpDown", 50}});
    const auto stored = [&](QPointF point) {
        return opened.engine.convertPointWithCE(point, ConversionDirection::AfterToInitial);
    };
    const QPointF inside =
        opened.engine.convertPointWithCE({600, 400}, ConversionDirection::InitialToAfter);
    QCOMPARE(opened.engine.clampPointToImage(inside), inside);
    const QPointF clamped = stored(opened.engine.clampPointToImage({-300, 350}));
    QVERIFY(std::abs(clamped.x()) < 0.5 && clamped.y() > 0 && clamped.y() < 800);

    const QList<QPointF> outside{{-300, -300}, {1500, 400}, {600, 1100}, {-9000, 9000}};
    for (const auto direction :
         {ConversionDirection::AfterToInitial, ConversionDirection::InitialToAfter,
          ConversionDirection::AfterToBefore, ConversionDirection::BeforeToAfter}) {
        const QList<QPointF> converted = opened.engine.convertPointsWithCE(outside, direction);
        QCOMPARE(converted.size(), outside.size());
        for (const QPointF &point : converted)
            QVERIFY(std::isfinite(point.x()) && std::isfinite(point.y()));
    }
}

void TestProcessEngineCorrections::automaticValues()
{
    Opened opened; // a picture without any line
    bool available = true;
    for (const auto type : {AutoValueType::Perspective, AutoValueType::HorizontalPerspective,
                            AutoValueType::VerticalPerspective, AutoValueType::Horizon}) {
        QVERIFY(!opened.engine.getAutoValue(type, &available).isValid());
        QVERIFY(!available);
    }
    opened.engine.addCEDictionaryParameters(
        {{"KeystoningActive", true}, {"KeystoningMode", "Auto"}});
    QCOMPARE(opened.engine.getAutoValue(AutoValueType::Horizon, &available), QVariant(0.0));
}

void TestProcessEngineCorrections::correctionsTurnWithThePicture_data()
{
    using Juv::Dictionary;
    QTest::addColumn<Dictionary>("parameters");
    const auto automatic = [](const char *lines) {
        return Dictionary{{"KeystoningMode", "Auto"}, {"KeystoningAutoMode", lines}};
    };
    QTest::newRow("automatic") << automatic("Full");
    QTest::newRow("plumb lines found") << automatic("Vertical");
    QTest::newRow("level lines found") << automatic("Horizontal");
    QTest::newRow("lines drawn") << Dictionary{
        {"KeystoningMode", "Parallel"},
        {"KeystoningPoints", Juv::ValueArray{0.2, 0.25, 0.8, 0.2, 0.8, 0.7, 0.2, 0.85}}};
    QTest::newRow("horizon") << Dictionary{{"KeystoningHorizonActive", true},
                                           {"KeystoningHorizonAuto", true}};
}

// To any other side, and back.
void TestProcessEngineCorrections::correctionsTurnWithThePicture()
{
    QFETCH(Juv::Dictionary, parameters);
    parameters.SetValueForKey(CeKeys::KeystoningActive, true);
    const TestCamera camera{{1000, 700}, 1100, 17, 6, -5};
    const cv::Mat house = photoOfHouse(camera);
    Juv::PixelData pixels(Juv::SampleType::kUInt8, Juv::SampleLayout::kRgb, house.cols, house.rows);
    cv::cvtColor(house, MatrixOf(pixels), cv::COLOR_GRAY2RGB);

    for (const int start : {1, 6}) {
        Opened opened(start, pixels);
        CProcessEngine &engine = opened.engine;
        // Where places of the stored picture come to lie, as if it weren't turned.
        const auto places = [&] {
            QList<QPointF> points = engine.mapToCorrectedPoints(
                {{0.2, 0.2}, {0.8, 0.2}, {0.8, 0.8}, {0.2, 0.8}}, true, true);
            for (QPointF &point : points)
                point = engine.currentImageOrientation().mapNormalizedPoint(point);
            return points;
        };
        const QList<QPointF> untouched = places();
        engine.addCEDictionaryParameters(parameters);
        const QList<QPointF> corrected = places();
        QVERIFY(!isNear(corrected[0], untouched[0]) || !isNear(corrected[1], untouched[1]));
        const Juv::Dictionary chosen = engine.afterDictionaryCopy();
        for (const int orientation : {2, 3, 4, 5, 6, 7, 8, 1, start}) {
            engine.setImageOrientation(orientation, false);
            const QList<QPointF> turned = places();
            for (int i = 0; i < 4; ++i)
                QVERIFY2(isNear(turned[i], corrected[i], 1e-6),
                         qPrintable(QString::number(orientation)));
        }
        QVERIFY(engine.afterDictionaryCopy() == chosen);

        // Chosen again, they belong to the picture as it is turned now.
        engine.setImageOrientation(start == 1 ? 6 : 1, false);
        for (const CCEDualString key : {CeKeys::KeystoningMode, CeKeys::KeystoningHorizonAuto})
            engine.removeCEProperty(key);
        engine.addCEDictionaryParameters(parameters);
        QVERIFY(engine.afterDictionaryCopy() == chosen);
    }
}

void TestProcessEngineCorrections::warpGrid()
{
    Opened opened;
    CProcessEngine &engine = opened.engine;
    auto state = *Processing::EngineState::fromBytes(engine.serialize());
    for (const double y : {0.0, 0.5, 1.0}) {
        for (const double x : {0.0, 0.5, 1.0}) {
            state.warp.inPoints << QPointF(x, y);
            state.warp.outPoints << QPointF(x == 0.5 ? 0.6 : x, y);
        }
    }
    state.warp.pointsPerRow = state.warp.pointsPerColumn = 3;
    engine.deserialize(state.toBytes(), false, {});
    engine.applyWarpGrid();
    const QList<QPointF> middle{{0.5, 0.5}};
    QVERIFY(isNear(engine.mapToCorrectedPoints(middle, true, false)[0], {0.6, 0.5}, 1e-6));
    QVERIFY(isNear(engine.mapToCorrectedPoints(middle, true, true)[0], {0.5, 0.5}, 1e-6));
}

void TestProcessEngineCorrections::resetForgetsAll()
{
    Opened opened(6);
    CProcessEngine &engine = opened.engine;
    engine.changeCEPropertyInt(CeKeys::KeystoningUpDown, 7);
    engine.resetBeforeOpen();
    QCOMPARE(engine.serialize(), CProcessEngine().serialize());
    QVERIFY(!engine.image() && !engine.isPictureLoaded() && !engine.isPictureChanged());
    const QList<QPointF> points{{1, 2}};
    QCOMPARE(engine.convertPointsWithCE(points, ConversionDirection::AfterToInitial), points);
    QCOMPARE(engine.originalImageSize(), QSize(0, 0));
    engine.forceProcessImage();
    QVERIFY(!engine.isProcessingActive());
    QVERIFY(!engine.saveOpenedFileSync(opened.folder.filePath("a.jpg"), 90, false, false));
}

TEST_CLASS(TestProcessEngineCorrections)
#include "tst_processenginecorrections.moc"
