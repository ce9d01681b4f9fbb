#include "bridge/enginekeys.h"
#include "controls/bubblesliders.h"
#include "corrections/basecorrectionsettings.h"
#include "corrections/correctionids.h"
#include "corrections/opencorrections.h"
#include "corrections/plainmodule.h"
#include "kit/modaldialog.h"
#include "support/testsuite.h"
#include "tools/common/edge.h"
#include "tools/common/rectanglenode.h"
#include "tools/perspective/keystoningcorrection.h"
#include "utils/loggedlines.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QPainter>

#include <cmath>

using namespace Keystoning;

namespace {

/// A picture with the perspective correction and its panel.
class OpenPerspective : public OpenCorrections
{
public:
    explicit OpenPerspective(int orientationTag = 1, Juv::Size size = {1200, 800})
        : OpenCorrections(orientationTag, size),
          module(add(std::make_unique<CKeystoningCorrection>()))
    {
        add(std::make_unique<PlainModule>(CorrectionIds::Horizon));
        panel.reset(module->createSettingsWidget(nullptr));
        start();
    }

    QAbstractButton *button(const char *name) const
    {
        return panel->findChild<QAbstractButton *>(name);
    }
    CIntegerBubbleCESlider *slider(CCEDualString parameter) const
    {
        for (auto *slider : panel->findChildren<CIntegerBubbleCESlider *>()) {
            if (slider->getCEParameter() == parameter)
                return slider;
        }
        return nullptr;
    }
    void click(const char *name)
    {
        button(name)->click();
        render();
    }
    QList<CEdge *> lines() const
    {
        QList<CEdge *> found;
        for (QGraphicsItem *item : scene.items()) {
            if (auto *line = dynamic_cast<CEdge *>(item); line && line->isVisible())
                found.append(line);
        }
        std::sort(found.begin(), found.end(),
                  [](const CEdge *a, const CEdge *b) { return a->objectName() < b->objectName(); });
        return found;
    }
    void preview()
    {
        std::unique_ptr<CBaseCorrectionToolPane> pane(module->createToolPaneWidget(nullptr));
        emit pane->preview();
        render();
    }
    /// Where a place of the displayed picture, 0 to 1 across, is seen now.
    QPointF seen(QPointF place) const
    {
        const QPointF stored = engine.currentImageOrientation().mapNormalizedPoint(place);
        return engine.mapToCorrectedPoints({stored}, true, true).value(0);
    }

    CKeystoningCorrection *module;
    std::unique_ptr<QWidget> panel;
};

/// The lines of a wall, as a camera sees them that looks up, aside, and leans.
struct Wall
{
    explicit Wall(QSize displayed) : camera{{displayed.width(), displayed.height()}, 1000, 6, 4, 4}
    {
    }
    QPointF see(double x, double y) const
    {
        const Juv::PointD point = camera.see(x, y);
        return {point.x, point.y};
    }
    QLineF plumb(double side) const { return {see(0.15 * side, -0.2), see(0.15 * side, 0.2)}; }
    QLineF level(double side) const { return {see(-0.2, 0.15 * side), see(0.2, 0.15 * side)}; }
    QList<QLineF> lines() const { return {plumb(-1), plumb(1), level(-1), level(1)}; }

    TestCamera camera;
};

bool isSteep(const QLineF &line)
{
    return std::abs(line.dy()) > std::abs(line.dx());
}

QLineF inReadingOrder(const QLineF &line)
{
    const double way = isSteep(line) ? line.dy() : line.dx();
    return way > 0 ? line : QLineF(line.p2(), line.p1());
}

// Across the line, where the picture is darkest.
double darkest(const QImage &picture, QPointF near, bool steep)
{
    double sum = 0;
    double weight = 0;
    for (int offset = -6; offset <= 6; ++offset) {
        const QPoint pixel = near.toPoint() + (steep ? QPoint(offset, 0) : QPoint(0, offset));
        const double dark = 255 - qGray(picture.pixel(pixel));
        sum += dark * (steep ? pixel.x() : pixel.y());
        weight += dark;
    }
    return sum / weight;
}

} // namespace

class TestKeystoningCorrection : public QObject
{
    Q_OBJECT

private slots:
    void straightensWhatItsButtonShows_data();
    void straightensWhatItsButtonShows();
    void slidersLookAlike_data();
    void slidersLookAlike();
    void toolsTakeOver_data();
    void toolsTakeOver();
    void toolsOpenWithoutLinesToTakeOver();
    void comesBackUnderAHorizon();
    void automaticOnATurnedPicture();
    void modeOfARefinedCorrectionWaits();
    void findsNothing();
    void firstActivationIsAutomatic();
    void linesStayOnTheirPlaces_data();
    void linesStayOnTheirPlaces();
    void onALevelledPicture_data();
    void onALevelledPicture();
    void offAndOn();
    void secondLineOfAPairStartsThePreview();
};

void TestKeystoningCorrection::straightensWhatItsButtonShows_data()
{
    QTest::addColumn<QByteArray>("button");
    QTest::addColumn<bool>("plumb");
    QTest::addColumn<bool>("level");
    QTest::addColumn<int>("orientation");
    for (int orientation = 1; orientation <= 8; ++orientation) {
        const auto add = [=](const char *button, bool plumb, bool level) {
            QTest::addRow("%s %d", button, orientation)
                << QByteArray(button) << plumb << level << orientation;
        };
        add("verticalTool", true, false);
        add("horizontalTool", false, true);
        add("rectTool", true, true);
        add("pointTool", true, true);
    }
}

void TestKeystoningCorrection::straightensWhatItsButtonShows()
{
    QFETCH(QByteArray, button);
    QFETCH(bool, plumb);
    QFETCH(bool, level);
    QFETCH(int, orientation);
    OpenPerspective open(orientation);
    const QSize displayed = open.engine.getSizeOfProcessedResultImage();
    const ImageOrientation turn = open.engine.currentImageOrientation();
    const Wall wall(displayed);

    const QSize stored = open.engine.originalImageSize();
    QImage picture(stored, QImage::Format_RGB888);
    picture.fill(Qt::white);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(Qt::black, 3));
    const auto toStored = [&](QPointF point) {
        const QPointF place = turn.mapNormalizedPoint(
            {point.x() / displayed.width(), point.y() / displayed.height()});
        return QPointF(place.x() * stored.width(), place.y() * stored.height());
    };
    for (const QLineF &line : wall.lines())
        painter.drawLine(toStored(line.p1()), toStored(line.p2()));
    painter.end();
    open.openPicture(picture);

    open.click(button);
    QVERIFY(open.button(button)->isChecked());
    const QList<CEdge *> lines = open.lines();
    QCOMPARE(lines.size(), 2 * (plumb + level));
    // Each to its own line of the wall
    for (CEdge *line : lines) {
        const QLineF shown = inReadingOrder({line->from()->pos(), line->to()->pos()});
        const bool steep = isSteep(shown);
        QVERIFY(steep ? plumb : level);
        const QPointF middle(displayed.width() / 2.0, displayed.height() / 2.0);
        const double side =
            (steep ? shown.center().x() < middle.x() : shown.center().y() < middle.y()) ? -1 : 1;
        QLineF target = steep ? wall.plumb(side) : wall.level(side);
        if (button == "rectTool") {
            const double other = 0.15;
            target = steep ? QLineF(wall.see(other * side, -other), wall.see(other * side, other))
                           : QLineF(wall.see(-other, other * side), wall.see(other, other * side));
        }
        const bool isForward = shown.p1() == line->from()->pos();
        line->from()->setPos(isForward ? target.p1() : target.p2());
        line->to()->setPos(isForward ? target.p2() : target.p1());
        emit line->moved(Qt::NoModifier);
    }
    open.preview();

    const QImage result = open.saved();
    for (const QLineF &line : wall.lines()) {
        const bool steep = isSteep(line);
        if (!(steep ? plumb : level))
            continue;
        const auto shownAt = [&](double part) {
            const QPointF point = line.pointAt(part);
            const QPointF seen =
                open.seen({point.x() / displayed.width(), point.y() / displayed.height()});
            return QPointF(seen.x() * result.width(), seen.y() * result.height());
        };
        const QPointF from = shownAt(0.2);
        const QPointF to = shownAt(0.8);
        const double across = darkest(result, to, steep) - darkest(result, from, steep);
        const double degrees = qRadiansToDegrees(std::atan(across / QLineF(from, to).length()));
        QVERIFY2(std::abs(degrees) < 0.1, qPrintable(QString::number(degrees)));
    }
}

void TestKeystoningCorrection::slidersLookAlike_data()
{
    QTest::addColumn<int>("orientation");
    for (int orientation = 1; orientation <= 8; ++orientation)
        QTest::addRow("%d", orientation) << orientation;
}

void TestKeystoningCorrection::slidersLookAlike()
{
    QFETCH(int, orientation);
    OpenPerspective open(orientation, {600, 600});
    OpenPerspective usual(1, {600, 600});
    for (const CCEDualString slider :
         {CeKeys::KeystoningUpDown, CeKeys::KeystoningLeftRight, CeKeys::KeystoningHVRatio}) {
        for (OpenPerspective *each : {&open, &usual})
            each->slider(slider)->setValue(50, true);
        for (const QPointF corner : {QPointF(0.1, 0.1), QPointF(0.9, 0.2), QPointF(0.3, 0.8)})
            QVERIFY((open.seen(corner) - usual.seen(corner)).manhattanLength() < 2e-3);
    }
    // The values of the engine show on the same sliders.
    open.slider(CeKeys::KeystoningUpDown)->setVisualValue(7, false);
    open.slider(CeKeys::KeystoningHVRatio)->setVisualValue(7, false);
    emit open.host.correctionOrModuleStateIsChanged();
    QCOMPARE(open.slider(CeKeys::KeystoningUpDown)->getLogicValue(), 50);
    QCOMPARE(open.slider(CeKeys::KeystoningHVRatio)->getLogicValue(), 50);
}

void TestKeystoningCorrection::toolsTakeOver_data()
{
    QTest::addColumn<int>("automaticMode");
    QTest::addColumn<bool>("turned");
    for (const bool turned : {false, true}) {
        for (const int mode : {0, 1, 2})
            QTest::addRow("mode %d%s", mode, turned ? ", turned" : "") << mode << turned;
    }
}

void TestKeystoningCorrection::toolsTakeOver()
{
    QFETCH(int, automaticMode);
    QFETCH(bool, turned);
    OpenPerspective open;
    open.openHouse({.pitch = 10, .yaw = 6, .roll = 1});
    // Of the stored picture, as if it weren't turned
    const auto corners = [&] {
        QList<QPointF> points =
            open.engine.mapToCorrectedPoints({{0, 0}, {1, 0}, {1, 1}, {0, 1}}, true, true);
        for (QPointF &point : points)
            point = open.engine.currentImageOrientation().mapNormalizedPoint(point);
        return points;
    };
    const auto isSame = [](const QList<QPointF> &a, const QList<QPointF> &b) {
        return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                          [](QPointF a, QPointF b) { return (a - b).manhattanLength() < 0.01; });
    };
    const auto turn = [&](ImageOrientation::Action action) {
        if (turned)
            open.engine.changeImageOrientationFromCurrentState(action, false);
        open.render();
    };

    const QList<QPointF> untouched = corners();
    open.panel->findChild<QComboBox *>("cbAutoCorrectMode")->setCurrentIndex(automaticMode);
    open.click("keystoningAutoTool");
    QVERIFY(open.button("keystoningAutoTool")->isChecked());
    const QList<QPointF> automatic = corners();
    QVERIFY(!isSame(automatic, untouched));
    turn(ImageOrientation::Action::RotateRight);
    for (const char *tool : {"pointTool", "rectTool"}) {
        open.click(tool);
        open.preview();
        QVERIFY2(isSame(corners(), automatic), tool);
    }

    open.click("verticalTool");
    open.preview();
    const QList<QPointF> plumb = corners();
    turn(ImageOrientation::Action::RotateLeft);
    open.click("pointTool");
    open.preview();
    QVERIFY(isSame(corners(), plumb));
}

void TestKeystoningCorrection::toolsOpenWithoutLinesToTakeOver()
{
    for (const bool areFound : {true, false}) {
        OpenPerspective open;
        open.openHouse({.pitch = 10, .yaw = 6, .roll = 1});
        open.click("keystoningAutoTool");
        if (!areFound)
            open.openHouse({.roll = 45});
        QCOMPARE(open.module->isAutoCorrectionAvalable(Mode::AutoFull), areFound);
        loggedLines();
        open.click("pointTool");
        QCOMPARE(open.lines().size(), 4);
        QCOMPARE(loggedLines().filter("ASSERT"), QStringList());
    }
}

void TestKeystoningCorrection::comesBackUnderAHorizon()
{
    OpenPerspective open;
    open.openHouse({.pitch = 10, .yaw = 6, .roll = 1});
    open.correct({{"KeystoningHorizonActive", true}, {"KeystoningHorizon", 2.0}});
    open.panel->findChild<QComboBox *>("cbAutoCorrectMode")->setCurrentIndex(2);
    open.click("keystoningAutoTool");
    const QSize plumb = open.engine.getSizeOfProcessedResultImage();
    open.correct({{"KeystoningHorizon", 5.0}});
    const QSize turned = open.engine.getSizeOfProcessedResultImage();
    open.act(CorrectionIds::Keystoning, UserAction::ModuleDeactivate);
    QVERIFY(open.engine.getSizeOfProcessedResultImage() != turned);
    open.act(CorrectionIds::Keystoning, UserAction::ModuleActivate);
    QCOMPARE(open.engine.getSizeOfProcessedResultImage(), turned);

    // When it was levelled meanwhile, the house is plumb as if just corrected.
    open.act(CorrectionIds::Keystoning, UserAction::ModuleDeactivate);
    open.correct({{"KeystoningHorizon", 9.0}});
    open.engine.changeImageOrientationFromCurrentState(ImageOrientation::Action::RotateRight,
                                                       false);
    open.act(CorrectionIds::Keystoning, UserAction::ModuleActivate);
    QCOMPARE(open.engine.getSizeOfProcessedResultImage(), plumb.transposed());

    // After a reset nothing is restored: the house stands upright, as when first opened.
    open.act(CorrectionIds::None, UserAction::ResetAll);
    open.correct({{"KeystoningHorizonActive", true}, {"KeystoningHorizon", 5.0}});
    open.act(CorrectionIds::Keystoning, UserAction::ModuleActivate);
    QCOMPARE(open.engine.getCEParameter(CeKeys::KeystoningHorizonBase).AsDouble(), 5.0);
}

// It doesn't restore what was found before the turn.
void TestKeystoningCorrection::automaticOnATurnedPicture()
{
    QList<QSize> sizes;
    for (const bool wasCorrected : {false, true}) {
        OpenPerspective open;
        open.openHouse({.pitch = 10, .yaw = 6, .roll = 1});
        auto *modes = open.panel->findChild<QComboBox *>("cbAutoCorrectMode");
        if (wasCorrected) {
            modes->setCurrentIndex(1);
            open.click("keystoningAutoTool");
            open.act(CorrectionIds::Keystoning, UserAction::ModuleDeactivate);
        }
        open.engine.changeImageOrientationFromCurrentState(ImageOrientation::Action::RotateRight,
                                                           false);
        modes->setCurrentIndex(2); // the same lines, as they lie now
        open.click("keystoningAutoTool");
        sizes += open.engine.getSizeOfProcessedResultImage();
    }
    QCOMPARE(sizes[1], sizes[0]);
}

void TestKeystoningCorrection::modeOfARefinedCorrectionWaits()
{
    OpenPerspective open;
    open.openHouse({.pitch = 10, .yaw = 6, .roll = 1});
    open.click("keystoningAutoTool");
    open.slider(CeKeys::KeystoningUpDown)->setValue(20, true);
    QVERIFY(!open.button("keystoningAutoTool")->isChecked());
    open.undo.createUndoCommand("Refined");
    const Juv::Dictionary refined = open.engine.afterDictionaryCopy();
    auto *modes = open.panel->findChild<QComboBox *>("cbAutoCorrectMode");
    QTest::keyClick(modes, Qt::Key_Down);
    QVERIFY(open.engine.afterDictionaryCopy() == refined);
    emit open.host.correctionOrModuleStateIsChanged();
    QCOMPARE(modes->currentIndex(), 1);
}

void TestKeystoningCorrection::findsNothing()
{
    OpenPerspective open;
    const Juv::Dictionary before = open.engine.afterDictionaryCopy();
    bool isWarned = false;
    onModalDialog([&](QDialog &dialog) {
        isWarned = true;
        dialog.reject();
    });
    open.button("keystoningAutoTool")->click();
    QVERIFY(isWarned);
    QVERIFY(!open.button("keystoningAutoTool")->isChecked());
    QVERIFY(open.engine.afterDictionaryCopy() == before);
}

void TestKeystoningCorrection::firstActivationIsAutomatic()
{
    OpenPerspective open;
    open.openHouse({{1200, 800}, 1000, 6, 4, 4});
    const auto isAutomatic = [&] { return open.button("keystoningAutoTool")->isChecked(); };
    open.act(CorrectionIds::Keystoning, UserAction::ModuleActivate);
    QVERIFY(isAutomatic());
    open.click("keystoningAutoTool");
    QVERIFY(!isAutomatic());
    open.act(CorrectionIds::Keystoning, UserAction::ModuleDeactivate);
    open.act(CorrectionIds::Keystoning, UserAction::ModuleActivate);
    QVERIFY(!isAutomatic());
}

void TestKeystoningCorrection::linesStayOnTheirPlaces_data()
{
    QTest::addColumn<QByteArray>("button");
    for (const char *button : {"verticalTool", "horizontalTool", "rectTool", "pointTool"})
        QTest::newRow(button) << QByteArray(button);
}

void TestKeystoningCorrection::linesStayOnTheirPlaces()
{
    QFETCH(QByteArray, button);
    OpenPerspective open;
    open.undo.resetUndoStack();
    open.undo.createUndoCommand();
    const auto places = [&] {
        QList<QPointF> points;
        for (const CEdge *line : open.lines())
            points << line->from()->pos() << line->to()->pos();
        return open.engine.convertPointsWithCE(points, ConversionDirection::AfterToInitial);
    };
    const auto isUnmoved = [](const QList<QPointF> &a, const QList<QPointF> &b) {
        return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                          [](QPointF a, QPointF b) { return (a - b).manhattanLength() < 0.1; });
    };

    open.click(button);
    QVERIFY(!open.lines().isEmpty());
    QVERIFY(!open.engine.isPictureChanged());
    const QList<QPointF> first = places();
    const QPointF point = open.lines().first()->from()->pos();
    open.drag(point, point + QPointF(60, 40));
    const QList<QPointF> moved = places();
    QVERIFY(!isUnmoved(first, moved));
    open.preview();
    QVERIFY(open.engine.isPictureChanged());
    QVERIFY(isUnmoved(places(), moved));
    open.undo.undo(); // the preview
    open.render();
    QVERIFY(isUnmoved(places(), moved));
    open.undo.undo(); // the movement
    open.render();
    QVERIFY(isUnmoved(places(), first));
    open.undo.redo();
    open.undo.redo();
    open.render();
    QVERIFY(isUnmoved(places(), moved));
    open.act(CorrectionIds::Keystoning, UserAction::CorrectionApplyed);
    QVERIFY(open.lines().isEmpty());
}

void TestKeystoningCorrection::onALevelledPicture_data()
{
    QTest::addColumn<int>("orientation");
    for (const int orientation : {1, 2, 6})
        QTest::addRow("%d", orientation) << orientation;
}

void TestKeystoningCorrection::onALevelledPicture()
{
    QFETCH(int, orientation);
    OpenPerspective open(orientation);
    open.correct({{"KeystoningActive", true},
                  {"KeystoningHorizonActive", true},
                  {"KeystoningHorizon", 8.0}});
    const QPointF before = open.seen({0.7, 0.3});
    open.click("verticalTool");
    QVERIFY((open.seen({0.7, 0.3}) - before).manhattanLength() < 0.01);
    const auto arePlumb = [&] {
        const QList<CEdge *> lines = open.lines();
        return std::all_of(lines.begin(), lines.end(), [](const CEdge *line) {
            const QPointF way = line->to()->pos() - line->from()->pos();
            return std::abs(way.x() / way.y()) < 1e-3;
        });
    };
    QVERIFY(arePlumb());
    const QPointF point = open.lines().first()->from()->pos();
    open.drag(point, point + QPointF(40, 0));
    QVERIFY(!arePlumb());
    open.preview();
    QVERIFY(arePlumb());
}

void TestKeystoningCorrection::offAndOn()
{
    OpenPerspective open;
    open.slider(CeKeys::KeystoningUpDown)->setValue(40, true);
    open.act(CorrectionIds::Keystoning, UserAction::ModuleDeactivate);
    QVERIFY(!open.engine.isPictureChanged());
    open.act(CorrectionIds::Keystoning, UserAction::ModuleActivate);
    QCOMPARE(open.engine.getCEParameter(CeKeys::KeystoningUpDown).AsInt(), 40);

    // A tool that is opened and cancelled leaves the correction as it was.
    open.act(CorrectionIds::Keystoning, UserAction::ModuleDeactivate);
    open.click("rectTool");
    QVERIFY(open.module->isModuleEnabled());
    open.click("rectTool");
    QVERIFY(!open.module->isModuleEnabled());
    QVERIFY(!open.engine.isPictureChanged());

    open.act(CorrectionIds::Keystoning, UserAction::ModuleReset);
    open.act(CorrectionIds::Keystoning, UserAction::ModuleActivate);
    QCOMPARE(open.engine.getCEParameter(CeKeys::KeystoningUpDown).AsInt(), 0);

    open.click("rectTool");
    open.slider(CeKeys::KeystoningUpDown)->setValue(30, true);
    open.act(CorrectionIds::None, UserAction::ResetAll);
    QVERIFY(open.lines().isEmpty());
    QVERIFY(!open.engine.isPictureChanged());
    QCOMPARE(open.slider(CeKeys::KeystoningUpDown)->getLogicValue(), 0);
}

void TestKeystoningCorrection::secondLineOfAPairStartsThePreview()
{
    OpenPerspective open;
    open.click("verticalTool");
    std::unique_ptr<QWidget> pane(open.module->createToolPaneWidget(nullptr));
    auto *preview = pane->findChild<QAbstractButton *>("previewButton");
    auto *automatic = pane->findChild<QAbstractButton *>("autoPreviewCheckBox");
    automatic->setChecked(true);
    const QList<CEdge *> lines = open.lines();
    const auto move = [&](const CEdge *line) {
        const QPointF point = line->from()->pos();
        open.drag(point, point + QPointF(30, 0));
    };
    QVERIFY(!preview->isEnabled());
    move(lines[0]);
    move(lines[0]);
    QVERIFY(preview->isEnabled());
    QVERIFY(!open.engine.isPictureChanged());
    move(lines[1]);
    QVERIFY(!preview->isEnabled());
    QVERIFY(open.engine.isPictureChanged());
    automatic->setChecked(false);
}

TEST_CLASS(TestKeystoningCorrection)
#include "tst_keystoningcorrection.moc"
