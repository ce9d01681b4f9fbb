#include "bridge/enginekeys.h"
#include "opened.h"
#include "processing/iccprofile.h"
#include "processing/rendering.h"
#include "support/testsuite.h"

using namespace Processing;

class TestPreviews : public QObject
{
    Q_OBJECT

private slots:
    void scales_data();
    void scales();
    void regionsAreAsSharpAsTheScreen();
    void loupe();
    void rotation();
    void sharpPicturesOfOldCorrectionsAreGivenUp();
    void sharpPicturesOutliveWhatNobodySees();
    void sharpPicturesAreNoUseInSmallerViews();
    void placesThatAreGoneAreNoError();
    void displayProfile();
    void picturesComeAndGo();
};

void TestPreviews::scales_data()
{
    QTest::addColumn<QSize>("picture");
    QTest::addColumn<QSize>("area");
    QTest::addColumn<unsigned>("scale");

    QTest::newRow("covers the area") << QSize(4000, 3000) << QSize(500, 500) << 2u;
    QTest::newRow("larger area") << QSize(4000, 3000) << QSize(1000, 1000) << 1u;
    QTest::newRow("ratio below 2") << QSize(1100, 1000) << QSize(1000, 1000) << 0u;
    QTest::newRow("smaller than the area") << QSize(300, 200) << QSize(500, 500) << 0u;
    QTest::newRow("never narrower than of use") << QSize(20, 1000) << QSize(100, 100) << 0u;
    QTest::newRow("no picture") << QSize() << QSize(500, 500) << 0u;
}

void TestPreviews::scales()
{
    QFETCH(QSize, picture);
    QFETCH(QSize, area);
    QFETCH(unsigned, scale);
    QCOMPARE(previewScale(picture, area), scale);
}

void TestPreviews::regionsAreAsSharpAsTheScreen()
{
    Opened opened(1, {4000, 3000});
    CProcessEngine &engine = opened.engine;
    QSignalSpy regions(&engine, &CProcessEngine::hiResResultImageProcessed);
    const auto ask = [&](double scale, QRect rect) {
        regions.clear();
        engine.setDisplayScale(scale);
        engine.processHiResImage(false, "view", rect);
        return regions.count() > 0 || regions.wait();
    };
    const auto pixmap = [&] {
        return regions.first().first().value<CProcessedImagePixmap>().pixmap;
    };

    QVERIFY(ask(1.0, {3500, 1000, 1000, 500})); // sticks out of the picture
    QCOMPARE(regions.first().at(1).toRect(), QRect(3500, 1000, 500, 500));
    QCOMPARE(regions.first().at(2).toBool(), false);
    QCOMPARE(pixmap().size(), QSize(500, 500));
    QVERIFY(
        isNear(Opened::placeOf(pixmap().toImage(), {0.5, 0.5}), {3750 / 4000.0, 1250 / 3000.0}));

    // The preview of the whole picture, halved, is sharp enough for half the size.
    QVERIFY(ask(0.5, {0, 0, 4000, 3000}));
    QVERIFY(pixmap().isNull());
    QCOMPARE(regions.first().at(2).toBool(), true);
}

void TestPreviews::loupe()
{
    Opened opened;
    CProcessEngine &engine = opened.engine;
    QSignalSpy loupes(&engine, &CProcessEngine::loupeResultImageProcessed);
    const QRectF rect(-50.25, 100, 200, 200); // sticks out on the left
    bool inBackground = true;
    engine.processLoupeRect(rect, false, &inBackground);
    QVERIFY(!inBackground);
    QTRY_COMPARE(loupes.count(), 1);
    QCOMPARE(loupes.first().at(1).toRectF(), rect);
    const QImage image = loupes.first().first().value<QPixmap>().toImage();
    QCOMPARE(image.size(), QSize(200, 200));
    QCOMPARE(image.pixelColor(20, 100).alpha(), 0);
    QVERIFY(isNear(Opened::placeOf(image, {0.75, 0.5}), {100 / 1200.0, 200 / 800.0}));

    engine.processLoupeRect(rect, true, &inBackground);
    QVERIFY(inBackground);
    QTRY_COMPARE(loupes.count(), 2);
    engine.processLoupeRect({0, 0, 1200, 800}, true, &inBackground); // all of it: no loupe
    QVERIFY(!inBackground);
}

void TestPreviews::rotation()
{
    Opened opened;
    CProcessEngine &engine = opened.engine;
    QStringList arrived;
    QImage shown;
    connect(&engine, &CProcessEngine::loResInitialImageProcessed, this,
            [&] { arrived << "before"; });
    connect(&engine, &CProcessEngine::loResResultImageProcessed, this,
            [&](const CProcessedImagePixmap &image) {
                arrived << "after";
                shown = image.pixmap.toImage();
            });
    using Action = ImageOrientation::Action;
    engine.changeImageOrientationFromCurrentState(Action::RotateRight, false);
    QVERIFY(opened.settle());
    QCOMPARE(arrived, (QStringList{"after", "before"}));
    QVERIFY(isNear(Opened::placeOf(shown, {0.1, 0.3}), {0.3, 0.9}));
    arrived.clear();

    // Two quick ones show only where they end.
    engine.changeImageOrientationFromCurrentState(Action::RotateRight, true);
    engine.changeImageOrientationFromCurrentState(Action::FlipHorizontally, true);
    QVERIFY(opened.settle());
    QCOMPARE(arrived, (QStringList{"before", "after"}));
    QVERIFY(isNear(Opened::placeOf(shown, {0.1, 0.3}), {0.1, 0.7}));
}

void TestPreviews::sharpPicturesOfOldCorrectionsAreGivenUp()
{
    Opened opened(1, {4000, 3000});
    CProcessEngine &engine = opened.engine;
    QSignalSpy regions(&engine, &CProcessEngine::hiResResultImageProcessed);
    // The change comes when the sharp picture has begun.
    connect(&engine, &CProcessEngine::processingStarted, &engine, [&] {
        engine.addCEDictionaryParametersFast({{"KeystoningActive", true}, {"KeystoningUpDown", 9}});
    });
    engine.processHiResImage(false, "view", {0, 0, 4000, 3000});
    QVERIFY(!opened.nextResult().pixmap.isNull());
    QVERIFY(opened.settle());
    QCOMPARE(regions.count(), 0);
}

void TestPreviews::sharpPicturesOutliveWhatNobodySees()
{
    Opened opened(1, {4000, 3000});
    CProcessEngine &engine = opened.engine;
    QSignalSpy regions(&engine, &CProcessEngine::hiResResultImageProcessed);
    engine.processHiResImage(false, "view", {0, 0, 4000, 3000});
    engine.deserialize(engine.serialize(), false, {});
    engine.storeCropRect({0.1, 0.1, 0.5, 0.5}); // cropping is off
    QVERIFY(opened.settle());
    QCOMPARE(regions.count(), 1);
}

void TestPreviews::sharpPicturesAreNoUseInSmallerViews()
{
    Opened opened(1, {4000, 3000});
    CProcessEngine &engine = opened.engine;
    QSignalSpy regions(&engine, &CProcessEngine::hiResResultImageProcessed);
    engine.processHiResImage(false, "view", {0, 0, 4000, 3000});
    engine.setDisplayScale(0.5); // for which the preview is sharp enough
    engine.processHiResImage(false, "view", {0, 0, 4000, 3000});
    QVERIFY(opened.settle());
    QCOMPARE(regions.count(), 1);
    QVERIFY(regions.first().first().value<CProcessedImagePixmap>().pixmap.isNull());
}

void TestPreviews::placesThatAreGoneAreNoError()
{
    Opened opened(1, {4000, 3000});
    CProcessEngine &engine = opened.engine;
    QSignalSpy errors(&engine, &CProcessEngine::processingError);
    engine.changeImageOrientationFromCurrentState(ImageOrientation::Action::RotateRight, false);
    // The user still sees the right end of the picture as it was.
    engine.processHiResImage(false, "view", {3500, 1000, 500, 500});
    QVERIFY(opened.settle());
    QCOMPARE(errors.count(), 0);
}

void TestPreviews::displayProfile()
{
    QTemporaryDir folder;
    const QString good = folder.filePath("screen.icc");
    const std::vector<char> &bytes = Juv::ColorSpace::sRGB()->IccBytes();
    TestPictures::write(good, {bytes.data(), qsizetype(bytes.size())});
    const QString bad = folder.filePath("bad.icc");
    TestPictures::write(bad, "no profile");

    const auto keysFor = [](const QString &path) {
        IccProfile::setCurrentIccProfilePath(path.toStdString());
        Juv::Dictionary parameters;
        IccProfile::setDisplayIccProfileKeys(parameters);
        return parameters;
    };
    QCOMPARE(keysFor(good), (Juv::Dictionary{{"DisplayICCProfile", "Custom"},
                                             {"DisplayICCProfilePath", good.toStdString()}}));
    QCOMPARE(keysFor(bad), (Juv::Dictionary{{"DisplayICCProfile", "Working"}}));
    QCOMPARE(keysFor({}), (Juv::Dictionary{{"DisplayICCProfile", "Working"}}));
}

// All at once and in any order, while other work of the program fails now and then.
void TestPreviews::picturesComeAndGo()
{
    Opened opened;
    CProcessEngine &engine = opened.engine;
    const CJuvImageWrapperPtr picture = engine.image();
    const CJuvImageWrapperPtr other = Opened::load(opened.path);
    CProcessEngineJob failing;
    int started = 0;
    connect(&engine, &CProcessEngine::processingStarted, this, [&] { ++started; });
    connect(&engine, &CProcessEngine::processingFinished, this, [&] { --started; });

    for (int round = 0; round < 300; ++round) {
        const auto isTurn = [round](int often) { return round % often == 0; };
        engine.addCEDictionaryParametersFast(
            {{"KeystoningActive", true}, {"KeystoningUpDown", round % 90}});
        engine.processLoupeRect(QRectF(round, 100, 150, 150), isTurn(2), nullptr);
        engine.processHiResImage(isTurn(2), "view", {100, 100, 500, 400});
        if (isTurn(3))
            failing.addTask(std::make_unique<FunctionTask>(
                "failing", 400, [](Juv::Progress &) { throw std::bad_alloc(); }));
        if (isTurn(4))
            engine.changeImageOrientationFromCurrentState(ImageOrientation::Action::RotateLeft,
                                                          isTurn(8));
        if (isTurn(5))
            QTest::qWait(round % 7);
        if (isTurn(11))
            engine.image()->attachMetadataFromFile(isTurn(2) ? QString() : opened.path);
        if (isTurn(13)) {
            engine.saveOpenedFile(opened.folder.filePath("saved.jpg"), 90, false, true, nullptr);
            engine.resetBeforeOpen();
            engine.openImage(isTurn(2) ? picture : other, ApplicationMode::Standalone);
        }
    }
    QVERIFY(opened.settle());
    QCOMPARE(started, 0);
    QVERIFY(engine.isPictureLoaded());
}

TEST_CLASS(TestPreviews)
#include "tst_previews.moc"
