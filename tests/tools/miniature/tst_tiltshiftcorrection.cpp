#include "bridge/enginekeys.h"
#include "support/testsuite.h"
#include "tools/common/openpanel.h"
#include "tools/miniature/miniatureeffectslider.h"
#include "tools/miniature/tiltshiftcorrection.h"
#include "tools/miniature/tiltshiftitemgroup.h"

#include <QComboBox>
#include <QRandomGenerator>

#include <cmath>
#include <utility>

using OpenMiniature = OpenPanel<CTiltShiftCorrection>;

class TestTiltShiftCorrection : public QObject
{
    Q_OBJECT

private slots:
    void blursAwayFromTheBand_data();
    void blursAwayFromTheBand();
    void blurFollowsADraggedLine();
    void blurFollowsThePicturesShape();
    void unequalBlurSurvives();
    void blurFollowsItsSlider();
    void blurShapeShowsAtOnce();
    void cancellingLeavesNothing();
};

namespace {

/// In which every blur shows.
QImage noise(QSize size)
{
    QImage image(size, QImage::Format_RGB888);
    QRandomGenerator random(7);
    for (int y = 0; y < image.height(); ++y) {
        uchar *row = image.scanLine(y);
        for (int x = 0; x < 3 * image.width(); ++x)
            row[x] = uchar(random.bounded(60, 200));
    }
    return image;
}

/// How much a strip of rows varies; the places are fractions of the height.
double contrast(const QImage &image, double from, double to)
{
    double sum = 0;
    double squares = 0;
    int count = 0;
    for (int y = int(from * image.height()); y < int(to * image.height()); ++y) {
        for (int x = 0; x < image.width(); ++x, ++count) {
            const double value = qGreen(image.pixel(x, y));
            sum += value;
            squares += value * value;
        }
    }
    return std::sqrt(squares / count - sum * sum / count / count);
}

double difference(const QImage &a, const QImage &b)
{
    double sum = 0;
    for (int y = 0; y < a.height(); ++y) {
        for (int x = 0; x < a.width(); ++x)
            sum += std::abs(qGreen(a.pixel(x, y)) - qGreen(b.pixel(x, y)));
    }
    return a.size() == b.size() ? sum / a.width() / a.height() : 255;
}

CTiltShiftItemGroup *itemsOf(const OpenMiniature &open)
{
    for (QGraphicsItem *item : open.scene.items()) {
        if (auto *found = dynamic_cast<CTiltShiftItemGroup *>(item))
            return found;
    }
    return nullptr;
}

MiniatureEffectSlider *sliderOf(const OpenMiniature &open, const char *name)
{
    for (QGraphicsItem *item : open.scene.items()) {
        auto *slider = dynamic_cast<MiniatureEffectSlider *>(item);
        if (slider && slider->objectName() == name)
            return slider;
    }
    return nullptr;
}

/// Of the top and the bottom, as the engine has it.
std::pair<int, int> blurOf(const OpenMiniature &open)
{
    const auto radiusOf = [&](CCEDualString gradient) {
        return open.engine.getCEParameter(gradient)
            .AsDictionary()
            .GetValueForKey(CeKeys::BlurRadius)
            .AsInt();
    };
    return {radiusOf(CeKeys::TiltShiftGradient1), radiusOf(CeKeys::TiltShiftGradient2)};
}

QImage strip(const QImage &image, double from, double to)
{
    return image.copy(0, int(from * image.height()), image.width(),
                      int((to - from) * image.height()));
}

} // namespace

void TestTiltShiftCorrection::blursAwayFromTheBand_data()
{
    QTest::addColumn<int>("orientation");
    for (int orientation = 1; orientation <= 8; ++orientation)
        QTest::addRow("%d", orientation) << orientation;
}

void TestTiltShiftCorrection::blursAwayFromTheBand()
{
    QFETCH(int, orientation);
    const QByteArray tag = QByteArray::number(orientation);
    OpenMiniature open(ExifTags{{"Exif.Image.Orientation", tag.constData()}});
    open.openPicture(noise({300, 200}));
    open.reopen();
    const QImage sharp = open.saved();
    open.click("tiltshiftTool");
    const QImage preview = open.opened.nextResult().pixmap.toImage();
    const QImage blurred = open.saved();
    QCOMPARE(strip(blurred, 0.42, 0.58), strip(sharp, 0.42, 0.58));
    for (const bool isTop : {true, false}) {
        double last = contrast(sharp, 0.4, 0.6);
        for (double distance = 0.13; distance < 0.26; distance += 0.04) {
            const double place = isTop ? 0.5 - distance : 0.5 + distance;
            const double here = contrast(blurred, place - 0.02, place + 0.02);
            QVERIFY(here < last);
            last = here;
        }
        QVERIFY(last < 0.4 * contrast(sharp, 0.4, 0.6));
    }
    QVERIFY(difference(preview, blurred) < 1.5);

    open.click("tiltshiftTool"); // which cancels it again
    open.host.makeAction("TiltShift", UserAction::ModuleActivate, {});
    open.engine.addCEDictionaryParameters(
        {{"CropActive", true}, {"CropRect", Juv::ValueArray{0.2, 0.1, 0.7, 0.8}}});
    const QRectF crop =
        open.engine.currentImageOrientation().mapToTarget(QRectF(0.2, 0.1, 0.7, 0.8));
    const QRect pixels = QRectF(crop.x() * blurred.width(), crop.y() * blurred.height(),
                                crop.width() * blurred.width(), crop.height() * blurred.height())
                             .toRect();
    QVERIFY(difference(open.saved(), blurred.copy(pixels)) < 0.5);
}

void TestTiltShiftCorrection::blurFollowsADraggedLine()
{
    OpenMiniature open;
    open.click("tiltshiftTool");
    open.render();
    const QSizeF picture = open.scene.sceneRect().size();
    const QPointF higher(picture.width() * 0.2, picture.height() * 0.3);
    open.press({higher.x(), picture.height() * 0.4});
    open.moveTo(higher);
    const auto startOf = [&open](CCEDualString gradient) {
        return open.engine.getCEParameter(gradient)
            .AsDictionary()
            .GetValueForKey(CeKeys::NoCorrectionPoint)
            .AsValueArray()[1]
            .AsDouble();
    };
    QVERIFY(std::abs(startOf(CeKeys::TiltShiftGradient1) - 0.3) < 0.01); // before the release
    QVERIFY(std::abs(startOf(CeKeys::TiltShiftGradient2) - 0.7) < 0.01);
    const int steps = open.undo.stack()->count();
    QTest::mouseRelease(open.view.viewport(), Qt::LeftButton, {}, open.view.mapFromScene(higher));
    QCOMPARE(open.undo.stack()->count(), steps + 1);
    open.undo.undo();
    QVERIFY(std::abs(startOf(CeKeys::TiltShiftGradient1) - 0.4) < 0.001);
    QVERIFY(std::abs(open.module->params().top.start - 0.1) < 0.001);

    const TiltShift::Params before = open.module->params();
    open.press({higher.x(), picture.height() * 0.4});
    open.moveTo(higher);
    QVERIFY(open.module->params() != before);
    open.openAnotherWindow();
    QCOMPARE(open.module->params(), before);
}

void TestTiltShiftCorrection::blurFollowsThePicturesShape()
{
    OpenMiniature open;
    open.click("tiltshiftTool");
    TiltShift::Params slanted = open.module->params();
    slanted.top.angle = slanted.bottom.angle = 60;
    emit itemsOf(open)->paramsChanged(slanted);
    open.undo.createUndoCommand("Turned");
    open.act("TiltShift", UserAction::CorrectionApplyed);
    open.engine.addCEDictionaryParameters({{"KeystoningActive", true}, {"KeystoningHVRatio", 60}});
    open.undo.createUndoCommand("Stretched");
    open.render();
    const Juv::Dictionary shown = open.engine.afterDictionaryCopy();
    const QPointF line = TiltShift::pointAt(slanted, TiltShift::Side::Top, slanted.top.start,
                                            open.engine.getSizeOfProcessedResultImage());
    const Juv::ValueArray blur = open.engine.getCEParameter(CeKeys::TiltShiftGradient1)
                                     .AsDictionary()
                                     .GetValueForKey(CeKeys::NoCorrectionPoint)
                                     .AsValueArray();
    QVERIFY(std::abs(blur[0].AsDouble() - line.x()) < 1e-3);
    QVERIFY(std::abs(blur[1].AsDouble() - line.y()) < 1e-3);

    open.click("tiltshiftTool"); // which changes nothing more
    QVERIFY(open.engine.getCEParameter(CeKeys::TiltShiftGradient1) ==
            shown.GetValueForKey(CeKeys::TiltShiftGradient1));
    open.click("tiltshiftTool");
    open.undo.undo();
    open.undo.redo();
    QVERIFY(open.engine.afterDictionaryCopy() == shown);
}

void TestTiltShiftCorrection::unequalBlurSurvives()
{
    OpenMiniature open;
    const auto setBlur = [&open](const char *name, int value) {
        emit sliderOf(open, name)->valueChanged(value);
        emit sliderOf(open, name)->changedManually();
    };
    open.click("tiltShiftBlurSymmetric"); // opens the tool, too
    QVERIFY(open.isChecked("tiltshiftTool"));
    setBlur("TiltShiftTopBlur", 30);
    setBlur("TiltShiftBottomBlur", 70);
    QCOMPARE(blurOf(open), std::pair(30, 70));
    open.click("tiltShiftBlurSymmetric");
    QCOMPARE(blurOf(open), std::pair(70, 70));

    open.undo.undo();
    QCOMPARE(blurOf(open), std::pair(30, 70));
    QVERIFY(!open.isChecked("tiltShiftBlurSymmetric"));
    open.undo.undo();
    open.undo.redo();
    QCOMPARE(blurOf(open), std::pair(30, 70));

    const QByteArray saved = open.module->serialize();
    open.module->resetModule(true);
    QCOMPARE(blurOf(open), std::pair(40, 40));
    open.module->deserialize(saved, false, {});
    QCOMPARE(blurOf(open), std::pair(30, 70));
}

void TestTiltShiftCorrection::blurFollowsItsSlider()
{
    OpenMiniature open;
    open.click("tiltshiftTool");
    open.render();
    open.view.show();
    QApplication::setActiveWindow(&open.view);
    const QTransform toView =
        sliderOf(open, "TiltShiftTopBlur")->deviceTransform(open.view.viewportTransform());
    const auto placeOf = [&](int value) { // on the groove
        return toView.map(QPointF(0.96 * (value - 50), 16)).toPoint();
    };
    QWindow *window = open.view.windowHandle();
    const QPoint border = open.view.viewport()->pos();
    const QUndoStack &steps = *open.undo.stack();
    const int before = steps.count();

    QTest::mouseMove(window, border + toView.map(QPoint())); // over the button, where it unfolds
    QTest::mousePress(window, Qt::LeftButton, {}, border + placeOf(40));
    for (const int value : {50, 75}) {
        QTest::mouseMove(window, border + placeOf(value));
        QVERIFY(std::abs(blurOf(open).first - value) <= 1);
    }
    QTest::mouseRelease(window, Qt::LeftButton, {}, border + placeOf(75));
    QCOMPARE(steps.count(), before + 1);

    const int dragged = blurOf(open).first;
    for (const Qt::Key key : {Qt::Key_PageDown, Qt::Key_Left, Qt::Key_Left})
        QTest::keyPress(&open.view, key);
    QCOMPARE(blurOf(open).first, dragged - 7);
    QTest::keyRelease(&open.view, Qt::Key_Left);
    QCOMPARE(steps.count(), before + 2);

    open.undo.undo();
    QCOMPARE(blurOf(open).first, dragged);
    open.undo.undo();
    QCOMPARE(blurOf(open).first, 40);
}

void TestTiltShiftCorrection::blurShapeShowsAtOnce()
{
    OpenMiniature open;
    auto *shapes = open.control<QComboBox>("cbBlurShape");
    QTest::keyClick(shapes, Qt::Key_End); // as the user does; "9 Blades"
    QVERIFY(open.engine.getCEParameter(CeKeys::TiltShiftBlurShapeID) == CeKeys::NineBlades);
    open.undo.undo();
    QCOMPARE(shapes->currentIndex(), 0);
}

void TestTiltShiftCorrection::cancellingLeavesNothing()
{
    OpenMiniature open;
    open.click("tiltshiftTool");
    QVERIFY(open.engine.getCEParameter(CeKeys::TiltShiftActive).AsBool());
    open.click("tiltshiftTool");
    QVERIFY(!open.engine.getCEParameter(CeKeys::TiltShiftActive).IsValid());
    QVERIFY(!open.engine.isPictureChanged());
    QVERIFY(!open.module->isModuleEnabled());
}

TEST_CLASS(TestTiltShiftCorrection)
#include "tst_tiltshiftcorrection.moc"
