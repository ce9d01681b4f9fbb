#include "bridge/enginekeys.h"
#include "opened.h"
#include "support/testsuite.h"

using Direction = ConversionDirection;

class TestProcessEngine : public QObject
{
    Q_OBJECT

private slots:
    void previewsPointsAndFilesAgree_data();
    void previewsPointsAndFilesAgree();
    void changesAreRenderedOnce();
    void fastChangesAreRenderedAtOnce();
    void picturesOfHosts();
};

namespace {

Juv::Dictionary perspective()
{
    return {{"KeystoningActive", true}, {"KeystoningUpDown", 40}, {"KeystoningLeftRight", -15}};
}

Juv::Dictionary lines()
{
    return {{"KeystoningActive", true},
            {"KeystoningMode", "Parallel"},
            {"KeystoningPoints", Juv::ValueArray{0.2, 0.2, 0.15, 0.8, 0.8, 0.2, 0.9, 0.8}}};
}

Juv::Dictionary distortion()
{
    return {{"DistortionActive", true}, {"DistortionType", "Barrel"}, {"DistortionIntensity", 0.5}};
}

Juv::Dictionary crop()
{
    return {{"CropActive", true},
            {"CropAuto", false},
            {"CropRect", Juv::ValueArray{0.25, 0.125, 0.5, 0.625}}};
}

Juv::Dictionary merged(std::initializer_list<Juv::Dictionary> parts)
{
    Juv::Dictionary all;
    for (const Juv::Dictionary &part : parts)
        all.AddEntriesFromDictionary(part);
    return all;
}

} // namespace

void TestProcessEngine::previewsPointsAndFilesAgree_data()
{
    QTest::addColumn<int>("orientation");
    QTest::addColumn<Juv::Dictionary>("corrections");

    const std::pair<const char *, Juv::Dictionary> corrections[] = {
        {"none", {}},
        {"perspective", perspective()},
        {"lines behind distortion", merged({lines(), distortion()})},
        {"crop", crop()},
        {"all", merged({perspective(), distortion(), crop()})},
    };
    for (const int orientation : {1, 6, 2, 5}) {
        for (const auto &[name, parameters] : corrections)
            QTest::addRow("%d, %s", orientation, name) << orientation << parameters;
    }
}

void TestProcessEngine::previewsPointsAndFilesAgree()
{
    QFETCH(int, orientation);
    QFETCH(Juv::Dictionary, corrections);
    Opened opened(orientation);
    CProcessEngine &engine = opened.engine;
    engine.processLoResInitialImage();
    const QImage before = opened.next(&CProcessEngine::loResInitialImageProcessed).pixmap.toImage();
    if (corrections.Count() > 0)
        engine.addCEDictionaryParametersFast(corrections);
    else
        engine.processLoResResultImage(false);
    const CProcessedImagePixmap result = opened.nextResult();
    const QImage after = result.pixmap.toImage();
    QCOMPARE(result.pictureSize, engine.getSizeOfProcessedResultImage());

    const QString file = opened.folder.filePath("saved.tif");
    QVERIFY(engine.saveOpenedFileSync(file, 0, false, true));
    const auto saved = Opened::load(file);
    QCOMPARE(saved->actualSize(), result.pictureSize);
    QCOMPARE(TestPictures::readTag(file, "Exif.Image.Orientation"), "1");
    QCOMPARE(TestPictures::readTag(file, "Exif.Image.Make"), "Lumen");
    const Juv::PixelData &pixels = *saved->image()->Pixels();
    const QImage savedImage(static_cast<const uchar *>(pixels.Buffer()), pixels.Width(),
                            pixels.Height(), pixels.BytesPerLine(), QImage::Format_RGB888);

    // The views show the crop, but points are those of the whole corrected picture.
    const QRectF crop = engine.getActualCropRect();
    const QSizeF shown = result.pictureSize;
    const QPointF origin = crop.isEmpty() ? QPointF()
                                          : QPointF(crop.x() / crop.width() * shown.width(),
                                                    crop.y() / crop.height() * shown.height());
    const QSizeF stored = engine.originalImageSize();
    const QSizeF upright = engine.getSizeOfProcessedInitialImage();
    for (const QPointF place : {QPointF(0.4, 0.4), QPointF(0.7, 0.45), QPointF(0.55, 0.65)}) {
        const QPointF point =
            origin + QPointF(place.x() * shown.width(), place.y() * shown.height());
        const QPointF source = engine.convertPointWithCE(point, Direction::AfterToInitial);
        const QPointF expected(source.x() / stored.width(), source.y() / stored.height());
        QVERIFY(isNear(Opened::placeOf(after, place), expected));
        QVERIFY(isNear(Opened::placeOf(savedImage, place), expected));

        const QPointF beforePoint = engine.convertPointWithCE(point, Direction::AfterToBefore);
        const QPointF beforePlace(beforePoint.x() / upright.width(),
                                  beforePoint.y() / upright.height());
        QVERIFY(isNear(Opened::placeOf(before, beforePlace), expected));

        const auto isBack = [&](QPointF start, Direction there, Direction back) {
            const QPointF end =
                engine.convertPointWithCE(engine.convertPointWithCE(start, there), back);
            return QLineF(start, end).length() < 0.5;
        };
        QVERIFY(isBack(point, Direction::AfterToInitial, Direction::InitialToAfter));
        QVERIFY(isBack(point, Direction::AfterToBefore, Direction::BeforeToAfter));
        QVERIFY(isBack(beforePoint, Direction::BeforeToInitial, Direction::InitialToBefore));
        const QPointF normalized(place);
        const QList<QPointF> mapped = engine.mapToInputImagePoints(
            engine.mapToCorrectedPoints({normalized}, true, false), true, false);
        QVERIFY(isNear(mapped.value(0), normalized, 0.0005));
    }
}

void TestProcessEngine::changesAreRenderedOnce()
{
    Opened opened;
    QSignalSpy results(&opened.engine, &CProcessEngine::loResResultImageProcessed);
    QSignalSpy changes(&opened.engine, &CProcessEngine::ceParamsChanged);
    for (int value = 1; value <= 5; ++value) {
        QVERIFY(opened.engine.changePropertyBool(CeKeys::KeystoningActive, true) || value > 1);
        QVERIFY(opened.engine.changeCEPropertyInt(CeKeys::KeystoningUpDown, 20 * value));
    }
    QVERIFY(!opened.engine.changeCEPropertyFloat(CeKeys::KeystoningUpDown, 100 * (1 + 1e-14)));
    QCOMPARE(changes.count(), 6);
    QCOMPARE(results.count(), 0);
    QTRY_COMPARE(results.count(), 1);
    QTest::qWait(250);
    QCOMPARE(results.count(), 1);

    const QImage shown = results.first().first().value<CProcessedImagePixmap>().pixmap.toImage();
    const QSizeF size = opened.engine.getSizeOfProcessedResultImage();
    const QPointF source = opened.engine.convertPointWithCE({size.width() / 2, size.height() / 4},
                                                            Direction::AfterToInitial);
    QVERIFY(isNear(Opened::placeOf(shown, {0.5, 0.25}), {source.x() / 1200, source.y() / 800}));
}

void TestProcessEngine::fastChangesAreRenderedAtOnce()
{
    Opened opened;
    QSignalSpy changes(&opened.engine, &CProcessEngine::ceParamsChanged);
    QSignalSpy sizes(&opened.engine, &CProcessEngine::resultImageSizeChanged);
    QVERIFY(opened.engine.addCEDictionaryParametersFast(distortion()));
    QVERIFY(opened.engine.isProcessingActive());
    QVERIFY(!opened.nextResult().pixmap.isNull());
    QVERIFY(changes.isEmpty());
    QCOMPARE(sizes.count(), 1); // emitted with every change, to drop old sharper pictures

    // Callers that can't wait for the end of quick changes don't get the picture twice.
    QSignalSpy results(&opened.engine, &CProcessEngine::loResResultImageProcessed);
    QVERIFY(opened.engine.changeCEPropertyFloat(CeKeys::DistortionIntensity, 0.3));
    opened.engine.processLoResResultImage(true);
    QTest::qWait(300);
    QVERIFY(opened.settle());
    QCOMPARE(results.count(), 1);

    // Values that were just set in the ordinary way change nothing, but no preview shows them yet.
    for (const double intensity : {0.2, 0.1}) {
        QVERIFY(opened.settle());
        QVERIFY(opened.engine.changeCEPropertyFloat(CeKeys::DistortionIntensity, intensity));
        QVERIFY(!opened.engine.addCEDictionaryParametersFast({{"DistortionIntensity", intensity}}));
        QVERIFY(opened.engine.isProcessingActive());
    }
}

void TestProcessEngine::picturesOfHosts()
{
    Opened opened(6);
    CProcessEngine &engine = opened.engine;
    const QString original = opened.folder.filePath("picture.dng");
    TestPictures::writeDng(original, {96, 64});
    const auto openFor = [&](ApplicationMode host) {
        engine.resetBeforeOpen();
        return engine.openImage(Opened::load(opened.path), host) && opened.settle();
    };
    QVERIFY(openFor(ApplicationMode::Photoshop)); // whose pixels are upright
    QCOMPARE(engine.getSizeOfProcessedResultImage(), QSize(1200, 800));
    QCOMPARE(engine.metadataSourcePath(), opened.path);
    QVERIFY(openFor(ApplicationMode::Lightroom)); // which drops what the camera wrote
    QCOMPARE(engine.getSizeOfProcessedResultImage(), QSize(800, 1200));
    QCOMPARE(engine.metadataSourcePath(), original);
}

TEST_CLASS(TestProcessEngine)
#include "tst_processengine.moc"
