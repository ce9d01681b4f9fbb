#include "bridge/enginekeys.h"
#include "controls/arwidget.h"
#include "corrections/basecorrectionsettings.h"
#include "corrections/basecorrectiontoolpane.h"
#include "editor/basegraphicsview.h"
#include "engine/testpicture.h"
#include "opencrop.h"
#include "support/testsuite.h"
#include "tools/crop/manualcrop.h"
#include "utils/settings.h"

#include <QAbstractButton>
#include <QSlider>

#include <cmath>

class TestCropCorrection : public QObject
{
    Q_OBJECT

private slots:
    void cleanup() { JUV_NAMESPACE::CSettings().remove("CropCorrection"); }
    void savesWhatTheFrameShowed_data();
    void savesWhatTheFrameShowed();
    void maskAndGrid();
    void openingChangesNothing();
    void untouchedCropStaysAutomatic();
    void ratios_data();
    void ratios();
    void squareCropBecomesAsThePicture_data();
    void squareCropBecomesAsThePicture();
    void undoneRatioLeavesTheList();
    void resetFrameIsTheResult_data();
    void resetFrameIsTheResult();
    void automaticCropHasNoEmptyPixels();
    void constrainedCropHasNoEmptyPixels_data();
    void constrainedCropHasNoEmptyPixels();
    void manualCropLeavesOutWhatAWarpPullsIn();
    void manualCropOutlivesLevelling_data();
    void manualCropOutlivesLevelling();
    void manualCropFollowsTheSliderSmoothly();
    void previewsKeepTheManualRatio();
    void stretchedPictureKeepsTheRatio();
    void stretchedFreeCropTakesARatio();
    void turnedFrameKeepsItsRatio();
    void tryingRatiosKeepsTheCrop();
    void levelledCropTakesAnotherRatio();
    void toolOpensInThePresentRatio();
    void frameTurnsWithThePicture_data();
    void frameTurnsWithThePicture();
    void historyNeedsNoPicture();
    void takingOverLosesNothing_data();
    void takingOverLosesNothing();
    void whatIsChosenBesideALineToolStays();
    void pictureTurnsUnderTheFrame();
    void cancelTakesTheTurnBack();
    void turnEndsTheAutomaticHorizon();
    void interruptedDragLeavesNoLocks();
    void interruptedDragGoesBack();
    void heldArrowKeyIsOneStep_data();
    void heldArrowKeyIsOneStep();
    void newPicture();
};

namespace {

/// Blue is the same in the whole test picture, and missing beside it.
bool hasEmptyPixels(const QImage &image)
{
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < image.width(); ++x) {
            if (image.pixelColor(x, y).blue() < 58)
                return true;
        }
    }
    return false;
}

double shapeOf(QSizeF size)
{
    return size.width() / size.height();
}

Juv::Dictionary turnedBy(double angle)
{
    return {{"KeystoningActive", true},
            {"KeystoningHorizonActive", true},
            {"KeystoningHorizon", angle}};
}

// By the free warp; the corner of the picture that is lowest to the right.
Juv::Dictionary cornerPulledIn()
{
    return warp(5, [](Juv::PointD place) {
        return place == Juv::PointD{1, 1} ? Juv::PointD{0.85, 0.85} : place;
    });
}

} // namespace

void TestCropCorrection::savesWhatTheFrameShowed_data()
{
    QTest::addColumn<int>("orientation");
    QTest::addColumn<QString>("correction");
    for (int orientation = 1; orientation <= 8; ++orientation) {
        for (const char *correction : {"none", "perspective", "rotation"})
            QTest::addRow("%d, %s", orientation, correction) << orientation << correction;
    }
}

void TestCropCorrection::savesWhatTheFrameShowed()
{
    QFETCH(int, orientation);
    QFETCH(QString, correction);
    OpenCrop open(orientation, {600, 400});
    if (correction == "perspective")
        open.correct({{"KeystoningActive", true}, {"KeystoningUpDown", 30}});
    else if (correction == "rotation")
        open.correct(turnedBy(10));

    open.openTool();
    QVERIFY(open.items()->isVisible());
    open.act(UserAction::AdditionalControlTouched, "-1");
    const QImage whole = open.saved();
    QCOMPARE(QSizeF(whole.size()), open.scene.sceneRect().size());
    open.drag(open.rect().topLeft(), {whole.width() * 0.3, whole.height() * 0.4});
    open.drag(open.rect().bottomRight(), {whole.width() * 0.8, whole.height() * 0.7});
    const QRect frame = open.rect().toRect();
    QVERIFY(std::abs(frame.x() - whole.width() * 0.3) < 3);
    QVERIFY(std::abs(frame.bottom() - whole.height() * 0.7) < 3);

    open.apply();
    open.undo.createUndoCommand("Applied");
    const QImage cropped = open.saved();
    QVERIFY(std::abs(cropped.width() - frame.width()) <= 1);
    QVERIFY(std::abs(cropped.height() - frame.height()) <= 1);
    for (const QPointF place : {QPointF(0.02, 0.02), QPointF(0.95, 0.05), QPointF(0.1, 0.9)}) {
        const QPointF inWhole(frame.x() + place.x() * frame.width(),
                              frame.y() + place.y() * frame.height());
        QVERIFY(isNear(
            Opened::placeOf(cropped, place),
            Opened::placeOf(whole, {inWhole.x() / whole.width(), inWhole.y() / whole.height()}),
            0.012));
    }

    open.undo.undo();
    open.render();
    QVERIFY(open.items()->isVisible()); // the tool is open again
    QCOMPARE(open.rect().toRect(), frame);
    open.undo.redo();
    open.render();
    QVERIFY(!open.items()->isVisible());
    QCOMPARE(open.saved(), cropped);
}

void TestCropCorrection::maskAndGrid()
{
    OpenCrop open;
    open.openTool();
    open.drag(open.rect().topLeft(), open.scene.sceneRect().center());
    QWidget window;
    const QWidget *pane = open.crop->createToolPaneWidget(&window);
    const auto part = [&](const QRectF &rect) {
        const QRect shown = open.view.mapFromScene(rect).boundingRect();
        return open.view.viewport()->grab(shown.adjusted(9, 9, -9, -9)).toImage();
    };
    const auto outside = [&] { return part({{0, 0}, open.rect().topLeft()}); };
    const auto inside = [&] { return part(open.rect()); };

    auto *opacity = pane->findChild<QSlider *>("slBackgroundOpacity_Slider");
    const QImage crop = inside();
    opacity->setValue(opacity->maximum());
    const QImage picture = outside();
    opacity->setValue(opacity->minimum());
    QImage black = picture;
    black.fill(Qt::black);
    QVERIFY(picture != black);
    QCOMPARE(outside(), black);
    QCOMPARE(inside(), crop);

    auto *grid = pane->findChild<QAbstractButton *>("checkBoxShowGrid");
    grid->click();
    QVERIFY(inside() != crop);
    grid->click();
    QCOMPARE(inside(), crop);
}

void TestCropCorrection::openingChangesNothing()
{
    OpenCrop open;
    QVERIFY(!open.engine.isPictureChanged());
    open.openTool();
    QCOMPARE(open.rect(), open.scene.sceneRect());
    open.apply();
    QVERIFY(!open.engine.isPictureChanged());
    QCOMPARE(open.crop->cropType(), CropType::Automatic);
}

// Then it follows the corrections to come.
void TestCropCorrection::untouchedCropStaysAutomatic()
{
    OpenCrop open;
    open.act(UserAction::ModuleActivate, {}, CorrectionIds::Horizon);
    for (const double angle : {0.0, 3.0, -7.5}) {
        open.horizon->setRotationAngle(angle);
        open.render();
        open.openTool();
        open.render();
        open.apply();
        QCOMPARE(open.crop->cropType(), CropType::Automatic);

        open.openTool();
        open.render();
        open.act(UserAction::SpecificCorrectionActivated, "HorizontalCorrection",
                 CorrectionIds::Horizon);
        open.act(UserAction::CorrectionApplyed, {}, CorrectionIds::Horizon);
        QCOMPARE(open.crop->cropType(), CropType::Automatic);
    }
}

void TestCropCorrection::ratios_data()
{
    QTest::addColumn<int>("orientation");
    QTest::addColumn<bool>("upright");
    for (const int orientation : {1, 6}) {
        QTest::addRow("%d, lying", orientation) << orientation << false;
        QTest::addRow("%d, upright", orientation) << orientation << true;
    }
}

// The crop stays upright or lying, whichever way the picture was stored.
void TestCropCorrection::ratios()
{
    QFETCH(int, orientation);
    QFETCH(bool, upright);
    OpenCrop open(orientation, {600, 400});
    const auto touch = [&](const QString &text) {
        open.host.makeAction(CorrectionIds::Crop, UserAction::AdditionalControlTouched, text);
    };
    open.openTool();
    touch("-1");
    open.drag(open.rect().topLeft(), {150, 150});
    open.drag(open.rect().bottomRight(), upright ? QPointF(250, 350) : QPointF(350, 250));
    for (const double ratio : {16.0 / 9, 1.25, 2.5, 2.0, 1.5, 4.0 / 3, 0.0}) {
        touch(QString::number(ratio));
        const double shown = ratio == 0 ? 1.5 : ratio;
        QVERIFY(std::abs(shapeOf(open.rect().size()) - (upright ? 1 / shown : shown)) < 1e-4);
        QVERIFY(open.crop->isRatioEqual(open.crop->currentRatio(), ratio));
    }
    open.apply();
    QVERIFY(std::abs(shapeOf(open.saved().size()) - (upright ? 1 / 1.5 : 1.5)) < 0.02);
    touch("1");
    open.render();
    QVERIFY(std::abs(shapeOf(open.saved().size()) - 1) < 0.02); // a closed tool's crop, too
}

void TestCropCorrection::squareCropBecomesAsThePicture_data()
{
    QTest::addColumn<int>("orientation");
    QTest::addColumn<bool>("storedUpright");
    QTest::newRow("upright") << 1 << true;
    QTest::newRow("turned upright") << 6 << false;
    QTest::newRow("lying") << 1 << false;
}

void TestCropCorrection::squareCropBecomesAsThePicture()
{
    QFETCH(int, orientation);
    QFETCH(bool, storedUpright);
    OpenCrop open(orientation, storedUpright ? Juv::Size{400, 600} : Juv::Size{600, 400});
    const QSizeF whole = open.scene.sceneRect().size();
    for (const double ratio : {4.0 / 3, 0.0}) {
        open.act(UserAction::AdditionalControlTouched, "1");
        open.act(UserAction::AdditionalControlTouched, QString::number(ratio));
        const QSizeF crop = open.saved().size();
        QCOMPARE(crop.height() > crop.width(), whole.height() > whole.width());
    }
}

void TestCropCorrection::undoneRatioLeavesTheList()
{
    OpenCrop open(1, {600, 450});
    const std::unique_ptr<CBaseCorrectionSettings> panel(open.crop->createSettingsWidget(nullptr));
    auto *list = panel->findChild<ARWidget *>();
    const double ratio = 4.0 / 3;
    list->setCurrentAspectRatioAndEmitSignal(ratio);
    QCOMPARE(list->currentAspectRatio(), ratio); // by the name that the user chose
    open.undo.undo();
    QCOMPARE(list->currentAspectRatio(), AspectRatio::kPreserve);
    open.undo.redo();
    QCOMPARE(list->currentAspectRatio(), ratio);
}

void TestCropCorrection::resetFrameIsTheResult_data()
{
    QTest::addColumn<int>("orientation");
    for (const int orientation : {1, 6})
        QTest::addRow("%d", orientation) << orientation;
}

void TestCropCorrection::resetFrameIsTheResult()
{
    QFETCH(int, orientation);
    OpenCrop open(orientation, {600, 400});
    open.correct(turnedBy(12));
    open.openTool();
    open.drag(open.rect().topLeft(), open.rect().center());
    open.act(UserAction::CorrectionReset);
    const QSize frame = open.rect().size().toSize();
    open.apply();
    open.render();
    const QSize saved = open.saved().size();
    QVERIFY(std::abs(saved.width() - frame.width()) <= 1);
    QVERIFY(std::abs(saved.height() - frame.height()) <= 1);

    open.act(UserAction::AdditionalControlTouched, CropActions::AutoCrop);
    open.openTool();
    QCOMPARE(open.rect().size().toSize(), frame);
}

void TestCropCorrection::automaticCropHasNoEmptyPixels()
{
    OpenCrop open(6, {600, 400});
    for (const double angle : {10.0, -25.0}) {
        open.correct(turnedBy(angle));
        const QImage saved = open.saved();
        QVERIFY(!hasEmptyPixels(saved));
        QVERIFY(std::abs(shapeOf(saved.size()) - 1 / 1.5) < 0.01);
    }
    open.act(UserAction::SpecificCorrectionActivated, CropActions::NoneCrop);
    open.apply();
    QVERIFY(hasEmptyPixels(open.saved()));
}

void TestCropCorrection::constrainedCropHasNoEmptyPixels_data()
{
    QTest::addColumn<Juv::Dictionary>("correction");
    QTest::newRow("turned") << turnedBy(10);
    QTest::newRow("pulled in") << cornerPulledIn();
}

void TestCropCorrection::constrainedCropHasNoEmptyPixels()
{
    QFETCH(Juv::Dictionary, correction);
    OpenCrop open(1, {600, 400});
    open.correct(correction);
    open.act(UserAction::AdditionalControlTouched, CropActions::ConstrainToImage);
    open.openTool();
    open.act(UserAction::AdditionalControlTouched, "-1");
    for (const QPointF point : {QPointF(0, 0), QPointF(-50, 300), QPointF(500, -20)}) {
        open.drag(open.rect().topLeft(), point);
        open.drag(open.rect().bottomRight(), {700, 480});
        open.drag(open.rect().center(), point);
    }
    open.apply();
    QCOMPARE(open.crop->cropType(), CropType::Manual);
    QVERIFY(!hasEmptyPixels(open.saved()));

    // A crop that was free before
    open.act(UserAction::AdditionalControlTouched, CropActions::FreeToImage);
    open.openTool();
    open.drag(open.rect().bottomRight(), {700, 520});
    open.apply();
    QVERIFY(hasEmptyPixels(open.saved()));
    open.act(UserAction::AdditionalControlTouched, CropActions::ConstrainToImage);
    QCOMPARE(open.crop->cropType(), CropType::Automatic);
    QVERIFY(!hasEmptyPixels(open.saved()));
    open.openTool(); // doesn't bring it back
    open.apply();
    QVERIFY(!hasEmptyPixels(open.saved()));
}

void TestCropCorrection::manualCropLeavesOutWhatAWarpPullsIn()
{
    OpenCrop open(1, {600, 400});
    open.openTool();
    open.drag(open.rect().topLeft(), {300, 200});
    open.apply();
    const QImage before = open.saved();
    open.correct(cornerPulledIn());
    const QImage after = open.saved();
    QVERIFY(!hasEmptyPixels(after));
    QVERIFY(after.width() > before.width() * 0.6);
    open.correct({{"GridWarpingActive", false}});
    QCOMPARE(open.saved(), before);
}

void TestCropCorrection::manualCropOutlivesLevelling_data()
{
    QTest::addColumn<bool>("byTool");
    QTest::newRow("tool") << true;
    QTest::newRow("slider") << false;
}

void TestCropCorrection::manualCropOutlivesLevelling()
{
    QFETCH(bool, byTool);
    OpenCrop open(1, {600, 400});
    open.openTool();
    open.drag(open.rect().topLeft(), {300, 200}); // its lower right corner is the picture's
    open.apply();
    const QImage before = open.saved();
    open.undo.createUndoCommand("Cropped");

    if (byTool) {
        open.act(UserAction::SpecificCorrectionActivated, "HorizontalCorrection",
                 CorrectionIds::Horizon);
        QCOMPARE(open.crop->cropType(), CropType::Automatic);
    } else
        open.act(UserAction::AdditionalControlTouched, "KeystoningHorizon", CorrectionIds::Horizon);
    open.horizon->setRotationAngle(5);
    if (byTool)
        open.act(UserAction::CorrectionApplyed, {}, CorrectionIds::Horizon);
    open.undo.createUndoCommand("Levelled");
    open.render();
    QCOMPARE(open.crop->cropType(), CropType::Manual);
    const QImage after = open.saved();
    QVERIFY(!hasEmptyPixels(after));
    QVERIFY(std::abs(shapeOf(after.size()) - shapeOf(before.size())) < 0.02);
    QVERIFY(isNear(Opened::placeOf(after, {0.5, 0.5}), Opened::placeOf(before, {0.5, 0.5}), 0.05));
    QVERIFY(after.width() > before.width() * 0.7);

    open.undo.createUndoCommand("Nothing new");
    QCOMPARE(open.undo.stack()->undoText(), "Levelled");
    open.undo.undo();
    open.render();
    QCOMPARE(open.saved(), before);
    open.undo.redo();
    open.render();
    QCOMPARE(open.saved(), after);
    open.horizon->setRotationAngle(0); // there and back
    open.render();
    QVERIFY(std::abs(open.saved().width() - before.width()) <= 1);
}

void TestCropCorrection::manualCropFollowsTheSliderSmoothly()
{
    for (const bool isWarped : {false, true}) {
        OpenCrop open(1, {600, 400});
        const Crop::Picture picture(open.engine);
        Crop::ManualCrop crop;
        crop.setRect(picture, {0.05, 0.02, 0.93, 0.93});
        if (isWarped)
            open.correct(cornerPulledIn());
        QRectF last = crop.rect(picture);
        for (double angle = 0.1; angle < 10; angle += 0.1) {
            open.engine.addCEDictionaryParametersFast(turnedBy(angle));
            const QRectF rect = crop.rect(picture);
            QVERIFY(picture.isFilled(rect));
            QVERIFY2(isNear(rect.topLeft(), last.topLeft(), 0.005) &&
                         isNear(rect.bottomRight(), last.bottomRight(), 0.005),
                     qPrintable(QString::number(angle)));
            last = rect;
        }
    }
}

void TestCropCorrection::previewsKeepTheManualRatio()
{
    OpenCrop open;
    open.openTool();
    open.drag(open.rect().topLeft(), open.scene.sceneRect().center());
    open.apply();
    const double shape = shapeOf(open.engine.getSizeOfProcessedResultImage());
    for (const double angle : {5, 10, 15}) {
        open.engine.addCEDictionaryParametersFast(turnedBy(angle));
        const QSize shown = open.opened.nextResult().pictureSize;
        QVERIFY2(std::abs(shapeOf(shown) - shape) < 0.01, qPrintable(QString::number(angle)));
    }
}

void TestCropCorrection::stretchedPictureKeepsTheRatio()
{
    OpenCrop open;
    open.openTool();
    open.drag(open.rect().topLeft(), open.scene.sceneRect().center());
    open.apply();
    open.act(UserAction::AdditionalControlTouched, "1");
    for (const double factor : {-50., 50., 30.}) {
        open.correct({{CeKeys::KeystoningActive, true}, {CeKeys::KeystoningHVRatio, factor}});
        QVERIFY(std::abs(shapeOf(open.saved().size()) - 1) < 0.02);
    }
    const QSize before = open.saved().size();
    open.act(UserAction::AdditionalControlTouched, "1"); // again
    QCOMPARE(open.saved().size(), before);
}

void TestCropCorrection::stretchedFreeCropTakesARatio()
{
    OpenCrop open;
    open.openTool();
    open.drag(open.rect().bottomRight(), open.rect().bottomRight() - QPointF(300, 200));
    open.apply();
    for (const char *ratio : {"1", "-1"})
        open.act(UserAction::AdditionalControlTouched, ratio);
    open.correct({{CeKeys::KeystoningActive, true}, {CeKeys::KeystoningHVRatio, 30}});
    const int before = open.saved().height();
    open.act(UserAction::AdditionalControlTouched, "1.25");
    QVERIFY(std::abs(open.saved().height() - before) <= 1);
}

void TestCropCorrection::turnedFrameKeepsItsRatio()
{
    OpenCrop open;
    open.openTool();
    const QRectF lying = open.rect();
    open.drag(lying.bottomRight(), {lying.center().x(), lying.bottom()}); // upright at its end
    open.apply();
    open.correct({{CeKeys::KeystoningActive, true}, {CeKeys::KeystoningHVRatio, 50}});
    QVERIFY(std::abs(shapeOf(open.saved().size()) - 1 / shapeOf(lying.size())) < 0.02);
}

void TestCropCorrection::tryingRatiosKeepsTheCrop()
{
    OpenCrop open(1, {600, 400});
    open.correct(turnedBy(-4.5)); // where the automatic crop ends a hair beyond the picture
    open.openTool();
    open.drag(open.rect().topLeft(), open.rect().topLeft() + QPointF(60, 50));
    open.apply();
    const QSize before = open.saved().size();
    for (const char *ratio : {"1", "2.5", "0"}) {
        open.act(UserAction::AdditionalControlTouched, ratio);
        QVERIFY(!hasEmptyPixels(open.saved()));
    }
    QVERIFY(std::abs(open.saved().width() - before.width()) <= 1);
}

void TestCropCorrection::levelledCropTakesAnotherRatio()
{
    OpenCrop open;
    open.openTool();
    open.act(UserAction::AdditionalControlTouched, "-1");
    open.drag(open.rect().topLeft(), {150, 250});
    open.drag(open.rect().bottomRight(), {1050, 550});
    open.apply();
    open.act(UserAction::AdditionalControlTouched, "KeystoningHorizon", CorrectionIds::Horizon);
    open.horizon->setRotationAngle(1);
    open.render();
    const QSize before = open.saved().size();
    for (const char *ratio : {"1", "0"})
        open.act(UserAction::AdditionalControlTouched, ratio);
    QVERIFY(std::abs(open.saved().width() - before.width()) <= 2);
}

// Whatever was tried beside the automatic crop
void TestCropCorrection::toolOpensInThePresentRatio()
{
    OpenCrop open;
    const auto rectAfter = [&open](const QStringList &ratios) {
        open.act(UserAction::AdditionalControlTouched, CropActions::AutoCrop);
        for (const QString &ratio : ratios)
            open.act(UserAction::AdditionalControlTouched, ratio);
        open.openTool();
        return open.rect();
    };
    open.openTool();
    QCOMPARE(rectAfter({"1", "-1"}), open.scene.sceneRect());
    open.drag(open.rect().topLeft(), open.scene.sceneRect().center());
    const QRectF square = rectAfter({"1"});
    QVERIFY(std::abs(shapeOf(square.size()) - 1) < 1e-4);
    QCOMPARE(rectAfter({"2", "-1"}), square);

    open.act(UserAction::AdditionalControlTouched, CropActions::AutoCrop);
    open.act(UserAction::CorrectionReset);
    open.openTool();
    QCOMPARE(open.rect(), open.scene.sceneRect());
}

void TestCropCorrection::frameTurnsWithThePicture_data()
{
    QTest::addColumn<QString>("ratio");
    QTest::addColumn<bool>("isToolOpen");
    QTest::addColumn<QString>("corrected");
    const std::pair<const char *, double> ratios[] = {
        {"unconstrained", -1}, {"original", 0}, {"fixed", 16.0 / 9}, {"custom", 13.0 / 18}};
    for (const auto &[name, ratio] : ratios) {
        for (const bool isToolOpen : {true, false}) {
            for (const char *corrected : {"before the crop", "after it", "once turned"})
                QTest::addRow("%s, tool %s, corrected %s", name, isToolOpen ? "open" : "closed",
                              corrected)
                    << QString::number(ratio) << isToolOpen << corrected;
        }
    }
}

void TestCropCorrection::frameTurnsWithThePicture()
{
    QFETCH(QString, ratio);
    QFETCH(bool, isToolOpen);
    QFETCH(QString, corrected);
    OpenCrop open;
    open.openHouse({{600, 400}, 650, 12, 6, -3});
    const auto correctAutomatically = [&] {
        open.correct({{"KeystoningActive", true},
                      {"KeystoningMode", "Auto"},
                      {"KeystoningAutoMode", "Full"}});
    };
    // As if the picture weren't turned
    const auto frame = [&] {
        const QRectF shown = isToolOpen
                                 ? Crop::toFractions(open.rect(), open.scene.sceneRect().size())
                                 : open.engine.currentCropRect();
        return open.engine.currentImageOrientation().mapNormalizedRect(shown);
    };

    if (corrected == "before the crop")
        correctAutomatically();
    open.openTool();
    open.act(UserAction::AdditionalControlTouched, ratio);
    open.drag(open.rect().topLeft(), open.scene.sceneRect().center() - QPointF(200, 100));
    open.drag(open.rect().bottomRight(), open.rect().topLeft() + QPointF(300, 130));
    if (!isToolOpen)
        open.apply();
    if (corrected == "after it")
        correctAutomatically();

    const QRectF before = frame();
    using Turn = ImageOrientation::Action;
    for (const Turn turn : {Turn::RotateLeft, Turn::FlipVertically}) {
        open.engine.changeImageOrientationFromCurrentState(turn, false);
        open.render();
        const QRectF turned = frame();
        QVERIFY(isNear(turned.topLeft(), before.topLeft(), 0.002));
        QVERIFY(isNear(turned.bottomRight(), before.bottomRight(), 0.002));
    }
    if (corrected == "once turned") {
        correctAutomatically();
        const QRectF after = frame();
        QVERIFY(isNear(after.topLeft(), before.topLeft(), 0.1));
        QVERIFY(isNear(after.bottomRight(), before.bottomRight(), 0.1));
    }
}

// The user may be quicker than the pictures that belong to the steps.
void TestCropCorrection::historyNeedsNoPicture()
{
    OpenCrop open(1, {600, 400});
    const QUndoStack &steps = *open.undo.stack();
    open.openTool();
    open.undo.createUndoCommand("Opened");
    open.engine.addCEDictionaryParameters({{"AnamorphosisActive", true},
                                           {"AnamorphosisType", "Spherical"},
                                           {"AnamorphosisRadial", 150}});
    open.undo.createUndoCommand("Corrected");
    open.press(open.rect().center());
    QVERIFY(QSignalSpy(&open.engine, &IProcessEngine::transformOutParamsChanged).wait(30000));
    QTest::mouseRelease(open.view.viewport(), Qt::LeftButton);
    QCOMPARE(steps.undoText(), "Corrected");
    const QRectF inPicture = open.rect();
    QVERIFY(inPicture.width() < open.scene.sceneRect().width() - 10);

    open.host.makeAction(CorrectionIds::Crop, UserAction::CorrectionReset, {});
    open.undo.createUndoCommand("Reset");
    QCOMPARE(open.rect(), open.scene.sceneRect());
    open.undo.undo();
    QCOMPARE(open.rect(), inPicture);
    open.undo.redo();
    QCOMPARE(open.rect(), open.scene.sceneRect());
    open.undo.undo();

    // A closed tool's frame goes with the next picture.
    open.host.makeAction(CorrectionIds::Crop, UserAction::CorrectionApplyed, {});
    open.undo.createUndoCommand("Closed");
    open.drag(open.rect().topLeft(), open.rect().center());
    QCOMPARE(steps.undoText(), "Closed");
}

void TestCropCorrection::takingOverLosesNothing_data()
{
    QTest::addColumn<QString>("tool");
    for (const QString &tool : {CorrectionIds::Horizon, CorrectionIds::Keystoning,
                                CorrectionIds::Warp, CorrectionIds::TiltShift})
        QTest::newRow(qPrintable(tool)) << tool;
}

// The crop is in force without being applied first.
void TestCropCorrection::takingOverLosesNothing()
{
    QFETCH(QString, tool);
    OpenCrop open(1, {600, 400});
    open.openTool();
    open.drag(open.rect().topLeft(), {150, 100});
    const QRect frame = open.rect().toRect();
    open.act(UserAction::SpecificCorrectionActivated, {}, tool);
    QVERIFY(!open.items()->isVisible());
    QCOMPARE(open.scene.sceneRect().size(), QSizeF(600, 400));
    open.act(UserAction::CorrectionApplyed, {}, tool);
    const QSize saved = open.saved().size();
    QVERIFY(std::abs(saved.width() - frame.width()) <= 1 &&
            std::abs(saved.height() - frame.height()) <= 1);
}

void TestCropCorrection::whatIsChosenBesideALineToolStays()
{
    OpenCrop open(1, {600, 400});
    open.openTool();
    open.drag(open.rect().topLeft(), {150, 100});
    open.apply();
    open.act(UserAction::SpecificCorrectionActivated, {}, CorrectionIds::Horizon);
    open.act(UserAction::AdditionalControlTouched, "2");
    open.act(UserAction::CorrectionApplyed, {}, CorrectionIds::Horizon);
    QVERIFY(std::abs(shapeOf(open.saved().size()) - 2) < 0.02);

    open.act(UserAction::SpecificCorrectionActivated, {}, CorrectionIds::Horizon);
    open.act(UserAction::CorrectionReset);
    open.act(UserAction::CorrectionApplyed, {}, CorrectionIds::Horizon);
    QCOMPARE(open.saved().size(), QSize(600, 400));
}

void TestCropCorrection::pictureTurnsUnderTheFrame()
{
    OpenCrop open(1, {600, 400});
    open.openTool();
    open.drag(open.rect().topLeft(), {200, 400.0 / 3});
    const QRectF frame = open.rect();
    const QPointF centre = open.scene.sceneRect().center();

    // A quarter of the way round, clockwise, on a picture that is shown as large as the view
    open.press({620, centre.y()});
    QVERIFY(!open.engine.isAutoHiResEnabled());
    open.moveTo({600, centre.y() + 80});
    open.moveTo({610, centre.y() + 60});
    QVERIFY(open.horizon->rotationAngle() > 5 && open.horizon->rotationAngle() < 15);
    QTest::mouseRelease(open.view.viewport(), Qt::LeftButton);
    QVERIFY(open.engine.isAutoHiResEnabled());
    open.render();
    QVERIFY(open.scene.sceneRect().width() > 620);
    const QPointF moved = open.scene.sceneRect().center() - centre;
    QVERIFY((open.rect().center() - frame.center() - moved).manhattanLength() < 1);
    QVERIFY(std::abs(open.rect().width() - frame.width()) < 1);
}

void TestCropCorrection::cancelTakesTheTurnBack()
{
    OpenCrop open(4, {600, 400}); // mirrored
    open.openTool();
    const QRectF frame = open.rect();
    emit open.crop->rotationAngleIncremented(7);
    open.render();
    open.act(UserAction::CorrectionCancel);
    QCOMPARE(open.horizon->rotationAngle(), 0);
    QVERIFY(!open.horizon->isModuleEnabled());
    QCOMPARE(open.host.currentCorrectionID(), CorrectionIds::None);
    open.openTool();
    QCOMPARE(open.rect(), frame);
}

void TestCropCorrection::turnEndsTheAutomaticHorizon()
{
    OpenCrop open;
    open.openHouse({.pitch = 0, .yaw = 0, .roll = 3});
    const std::unique_ptr<CBaseCorrectionSettings> panel(
        open.horizon->createSettingsWidget(nullptr));
    const auto *button = panel->findChild<QAbstractButton *>("horizonAutoTool");
    open.act(UserAction::SpecificCorrectionActivated, "AutoCorrection", CorrectionIds::Horizon);
    open.act(UserAction::CorrectionApplyed, {}, CorrectionIds::Horizon);
    QVERIFY(button->isChecked());
    open.openTool();
    emit open.crop->rotationAngleIncremented(7);
    QVERIFY(!button->isChecked());
    open.render();
    open.act(UserAction::CorrectionCancel);
    QVERIFY(button->isChecked());
}

void TestCropCorrection::interruptedDragLeavesNoLocks()
{
    OpenCrop open(1, {600, 400});
    open.openTool();
    open.drag(open.rect().topLeft(), {150, 100});
    open.undo.createUndoCommand("Ready");
    const int steps = open.undo.stack()->count();
    for (const QPointF place : {open.rect().topLeft(), open.rect().center(), QPointF(130, 200)}) {
        open.press(place);
        open.moveTo(place + QPointF(7, 30));
        QVERIFY(QApplication::overrideCursor());
        open.items()->hide(); // no release comes
        QVERIFY(!QApplication::overrideCursor());
        QVERIFY(open.engine.isAutoHiResEnabled());
        open.items()->show();
        QTest::mouseRelease(open.view.viewport(), Qt::LeftButton);
        if (open.horizon->rotationAngle() != 0)
            continue;
        // With a lock left over, the last step would not take this in.
        open.undo.onUpdateLastCommand();
        open.undo.createUndoCommand("Nothing new");
        QCOMPARE(open.undo.stack()->count(), steps);
    }
    QVERIFY(open.horizon->rotationAngle() != 0);
}

void TestCropCorrection::interruptedDragGoesBack()
{
    OpenCrop open(1, {600, 400});
    open.openTool();
    open.drag(open.rect().topLeft(), {150, 100});
    open.apply();
    open.correct(cornerPulledIn()); // which the crop follows
    open.openTool();
    const QByteArray state = open.crop->serialize();
    const QRectF rect = open.rect();
    const int steps = open.undo.stack()->count();
    for (const QPointF place : {rect.topLeft(), rect.center(), QPointF(130, 200)}) {
        open.press(place);
        open.moveTo(place + QPointF(7, 30));
        open.openAnotherWindow();
        QVERIFY(!QApplication::overrideCursor());
        open.render();
        QCOMPARE(open.rect(), rect);
        QVERIFY(open.crop->serialize() == state);
    }
    QCOMPARE(open.horizon->rotationAngle(), 0.0);
    QVERIFY(!open.horizon->isModuleEnabled());
    QCOMPARE(open.undo.stack()->count(), steps);
}

void TestCropCorrection::heldArrowKeyIsOneStep_data()
{
    QTest::addColumn<QPointF>("dragged");
    QTest::newRow("after the frame was dragged") << QPointF(350, 250);
    QTest::newRow("after a corner was dragged") << QPointF(150, 100);
}

void TestCropCorrection::heldArrowKeyIsOneStep()
{
    QFETCH(QPointF, dragged);
    OpenCrop open(1, {600, 400});
    open.openTool();
    open.drag(open.rect().topLeft(), {150, 100});
    open.scene.clearFocus();
    open.drag(dragged, dragged - QPointF(50, 50));
    const QPointF corner = open.rect().topLeft();
    const int steps = open.undo.stack()->count();
    CBaseGraphicsView view;
    view.attachScene(&open.scene);
    const auto send = [&](QEvent::Type type, int key, bool repeated) {
        QKeyEvent event(type, key, Qt::NoModifier, {}, repeated);
        QCoreApplication::sendEvent(&view, &event);
    };
    send(QEvent::KeyPress, Qt::Key_Left, false);
    for (int i = 0; i < 5; ++i) { // as X11 does it, and Qt doesn't always see that it does
        send(QEvent::KeyRelease, Qt::Key_Left, i % 2 == 0);
        send(QEvent::KeyPress, Qt::Key_Left, i % 2 == 0);
    }
    send(QEvent::KeyPress, Qt::Key_Up, false);
    QCOMPARE(open.undo.stack()->count(), steps);
    send(QEvent::KeyRelease, Qt::Key_Left, false);
    QTRY_COMPARE(open.undo.stack()->count(), steps + 1);
    QCOMPARE(open.rect().topLeft(), corner - QPointF(7, 1));
}

void TestCropCorrection::newPicture()
{
    JUV_NAMESPACE::CSettings().setValue("CropCorrection/cropIsEnable", false);
    OpenCrop open(1, {600, 400});
    QVERIFY(!open.crop->isModuleEnabled());
    open.openTool(); // switches it on
    open.drag(open.rect().topLeft(), {150, 100});
    open.apply();
    QVERIFY(open.undo.stack()->canUndo());
    open.undo.undo();
    open.undo.undo();

    open.host.resetForNewImage();
    open.opened.open();
    open.render();
    QVERIFY(open.crop->isModuleEnabled());
    QVERIFY(!open.undo.stack()->canUndo());
    QCOMPARE(open.crop->cropType(), CropType::Automatic);
    QVERIFY(!open.engine.isPictureChanged());
}

TEST_CLASS(TestCropCorrection)
#include "tst_cropcorrection.moc"
