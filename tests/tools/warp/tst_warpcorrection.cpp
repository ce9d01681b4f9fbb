#include "bridge/enginekeys.h"
#include "corrections/basecorrectiontoolpane.h"
#include "corrections/correctionids.h"
#include "corrections/opencorrections.h"
#include "corrections/plainmodule.h"
#include "kit/modaldialog.h"
#include "support/testsuite.h"
#include "tools/common/rectanglenode.h"
#include "tools/warp/keystoningoverlay.h"
#include "tools/warp/rotatablecircle.h"
#include "tools/warp/selectionhandle.h"
#include "tools/warp/warpcorrection.h"
#include "tools/warp/warpgrid.h"
#include "tools/warp/warpgridpoint.h"

#include <QAbstractButton>
#include <QAccessible>
#include <QSlider>
#include <QSpinBox>

#include <algorithm>
#include <cmath>

namespace {

/// A picture with the warp tool and its widgets.
class OpenWarp : public OpenCorrections
{
public:
    explicit OpenWarp(int orientationTag = 1)
        : OpenCorrections(orientationTag, {600, 400}),
          module(add(std::make_unique<CWarpCorrection>()))
    {
        for (const QString &id : {CorrectionIds::Keystoning, CorrectionIds::Horizon})
            add(std::make_unique<PlainModule>(id));
        module->createSettingsWidget(&window);
        module->createToolPaneWidget(&window);
        start();
    }

    void click(const char *name)
    {
        window.findChild<QAbstractButton *>(name)->click();
        render();
    }
    CWarpGrid *grid() const { return item<CWarpGrid>(); }
    template <typename Item>
    Item *item() const
    {
        for (QGraphicsItem *item : scene.items()) {
            if (auto *found = dynamic_cast<Item *>(item); found && found->isVisible())
                return found;
        }
        return nullptr;
    }
    /// Of a point of the lattice, in the scene.
    QPointF place(qsizetype index) const
    {
        return grid()->picture().toCorrected({grid()->lattice().points()[index]}).first();
    }
    /// Where the corrected picture shows what is stored at places 0 to 1 across.
    QList<QPointF> shownAt(const QList<QPointF> &stored) const
    {
        QList<QPointF> places = engine.mapToCorrectedPoints(stored, true, false);
        for (QPointF &place : places)
            place = {place.x() * scene.width(), place.y() * scene.height()};
        return places;
    }
    QList<QPointF> storedAt(const QList<QPointF> &places) const
    {
        QList<QPointF> normalized;
        for (const QPointF &place : places)
            normalized.append({place.x() / scene.width(), place.y() / scene.height()});
        return engine.mapToInputImagePoints(normalized, true, false);
    }

    QWidget window;
    CWarpCorrection *module;
};

double distance(const QList<QPointF> &a, const QList<QPointF> &b)
{
    double largest = a.size() == b.size() ? 0 : 1e9;
    for (qsizetype i = 0; i < std::min(a.size(), b.size()); ++i)
        largest = std::max(largest, QLineF(a[i], b[i]).length());
    return largest;
}

} // namespace

class TestWarpCorrection : public QObject
{
    Q_OBJECT

private slots:
    void pictureFollowsThePoint_data();
    void pictureFollowsThePoint();
    void scalesAsSeen();
    void ringAndArrowsMoveTheSelection();
    void finerLatticeKeepsThePicture();
    void densityChangesAfterADrag();
    void resettingABentLatticeAsksFirst();
    void interruptedDragGoesBack();
    void interruptedFirstDragLeavesNoStep();
    void interruptedSelectionGoesBack();
    void interruptedDrawingGoesBack();
    void opensWithoutAPicture();
    void densityByScreenReader();
    void rowsAndColumnsAsSeen();
    void returnKeepsTheNumber();
    void optionsKeepClearOfPoints();
    void levelsADrawnLine();
    void otherCorrectionsLeaveTheLattice();
    void undoAndRedo();
    void undoneSliderGoesOn();
    void onlyDoubleClicksEndTheChangeOfASlider();
    void nextPaneBeginsAnew();
    void closedPaneMayLiveOn();
    void appliedAndOff();
};

void TestWarpCorrection::pictureFollowsThePoint_data()
{
    QTest::addColumn<int>("orientation");
    for (const int orientation : {1, 5, 6, 7, 8})
        QTest::addRow("%d", orientation) << orientation;
}

void TestWarpCorrection::pictureFollowsThePoint()
{
    QFETCH(int, orientation);
    OpenWarp open(orientation);
    open.click("warpGrid4x4");
    constexpr qsizetype kPoint = 7;
    const QPointF stored = open.grid()->lattice().inputPoints()[kPoint];
    const QPointF from = open.place(kPoint);
    const QPointF to = from + QPointF(40, 25);
    open.drag(from, to);
    open.render();
    QVERIFY2(QLineF(open.shownAt({stored}).first(), to).length() < 2, "rendered elsewhere");
    QVERIFY2(QLineF(open.place(kPoint), to).length() < 2, "the point ran away");

    const QImage saved = open.saved();
    QVERIFY(isNear(Opened::placeOf(saved, {to.x() / saved.width(), to.y() / saved.height()}),
                   stored, 0.012));
}

void TestWarpCorrection::scalesAsSeen()
{
    OpenWarp open(6);
    open.click("warpGrid4x4");
    const QSizeF size = open.scene.sceneRect().size();
    open.drag({0.12 * size.width(), 0.12 * size.height()},
              {0.6 * size.width(), 0.6 * size.height()});
    open.click("btnScale");
    const QList<QPointF> before =
        open.grid()->picture().toCorrected(open.grid()->lattice().points());
    SelectionHandle *right = nullptr;
    for (QGraphicsItem *item : open.scene.items()) {
        if (auto *handle = dynamic_cast<SelectionHandle *>(item);
            handle && handle->x() == 1 && handle->y() == 0)
            right = handle;
    }
    QVERIFY(right && right->isVisible());
    const QPointF grip = right->sceneBoundingRect().center();
    open.drag(grip, grip + QPointF(40, 0));
    const QList<QPointF> after =
        open.grid()->picture().toCorrected(open.grid()->lattice().points());
    double across = 0;
    double down = 0;
    for (qsizetype i = 0; i < after.size(); ++i) {
        across = std::max(across, std::abs(after[i].x() - before[i].x()));
        down = std::max(down, std::abs(after[i].y() - before[i].y()));
    }
    QVERIFY(across > 10);
    QVERIFY(down < 0.1);
}

void TestWarpCorrection::ringAndArrowsMoveTheSelection()
{
    OpenWarp open;
    open.click("warpGrid4x4");
    const QPointF aside(15, 15);
    open.drag(open.place(11) - aside, open.place(12) + aside);
    const auto line = [&] { return QLineF(open.place(11), open.place(12)); };
    const QLineF before = line();
    QTest::keyClick(&open.view, Qt::Key_Right);
    QTest::keyClick(&open.view, Qt::Key_Up, Qt::ShiftModifier);
    QVERIFY(distance({line().p1(), line().p2()},
                     {before.p1() + QPointF(1, -3), before.p2() + QPointF(1, -3)}) < 0.1);

    open.click("btnRotate");
    const auto *ring = open.item<RotatableCircle>();
    const QPointF middle = ring->scenePos();
    const double radius = (ring->boundingRect().right() - 6) / open.view.transform().m11();
    const double length = line().length();
    open.drag(middle + QPointF(radius, 0), middle + QPointF(radius, radius));
    QVERIFY(std::abs(line().angle() - (360 - 45)) < 1);
    QVERIFY(std::abs(line().length() - length) < 1);
}

void TestWarpCorrection::finerLatticeKeepsThePicture()
{
    OpenWarp open;
    open.click("warpGrid4x4");
    open.drag(open.place(7), open.place(7) + QPointF(30, 20));
    open.render();
    const QList<QPointF> places{{0.3, 0.3}, {0.55, 0.2}, {0.5, 0.35}, {0.42, 0.61}, {0.9, 0.9}};
    const QList<QPointF> before = open.shownAt(places);
    open.click("subdivideBtn");
    QCOMPARE(open.grid()->lattice().size(), Warp::GridSize({8, 8}));
    QVERIFY(distance(open.shownAt(places), before) < 1);
}

void TestWarpCorrection::interruptedDragGoesBack()
{
    OpenWarp open;
    open.click("warpGrid4x4");
    open.drag(open.place(7), open.place(7) + QPointF(30, 20));
    const QList<QPointF> before = open.grid()->lattice().points();
    const int steps = open.undo.stack()->count();
    open.press(open.place(7));
    open.moveTo(open.place(7) + QPointF(0, 40));
    QVERIFY(open.grid()->lattice().points() != before);
    open.openAnotherWindow();
    QCOMPARE(open.grid()->lattice().points(), before);
    QCOMPARE(open.undo.stack()->count(), steps);
}

void TestWarpCorrection::interruptedFirstDragLeavesNoStep()
{
    OpenWarp open;
    open.undo.resetUndoStack();
    open.undo.createUndoCommand();
    open.click("warpGrid4x4");
    const auto isBent = [&] {
        return open.engine.getCEParameter(CeKeys::GridWarpingActive).AsBool();
    };
    open.press(open.place(7));
    open.moveTo(open.place(7) + QPointF(0, 40));
    QTRY_VERIFY(isBent());
    open.openAnotherWindow();
    QTRY_VERIFY(!isBent());
    open.act(CorrectionIds::Warp, UserAction::CorrectionCancel);
    QCOMPARE(open.undo.stack()->count(), 0);
}

void TestWarpCorrection::interruptedSelectionGoesBack()
{
    OpenWarp open;
    open.click("warpGrid4x4");
    const auto selected = [&] {
        QSet<QGraphicsItem *> found;
        for (QGraphicsItem *item : open.scene.items()) {
            if (auto *point = dynamic_cast<CWarpGridPoint *>(item); point && point->look().selected)
                found.insert(item);
        }
        return found;
    };
    const QPointF aside(15, 15);
    open.drag(open.place(6) - aside, open.place(7) + aside);
    const QSet<QGraphicsItem *> before = selected();
    QCOMPARE(before.size(), 2);
    open.press(open.place(11) - aside);
    open.moveTo(open.place(18) + aside);
    QCOMPARE(selected().size(), 6);
    open.openAnotherWindow();
    QCOMPARE(selected(), before);
    open.moveTo(open.place(13) + aside);
    QCOMPARE(selected(), before);
}

void TestWarpCorrection::interruptedDrawingGoesBack()
{
    OpenWarp open;
    open.click("warpGrid4x4");
    open.click("perspectiveMode");
    open.drag({150, 220}, {400, 200});
    const auto lines = [&] {
        QList<QPointF> ends;
        for (QGraphicsItem *item : open.scene.items()) {
            if (dynamic_cast<CRectangleNode *>(item) && item->isVisible())
                ends.append(item->pos());
        }
        std::sort(ends.begin(), ends.end(), [](QPointF a, QPointF b) { return a.x() < b.x(); });
        return ends;
    };
    const QList<QPointF> before = lines();
    QCOMPARE(before.size(), 2);
    open.press({100, 100});
    open.moveTo({200, 150});
    open.openAnotherWindow();
    QTRY_VERIFY(lines().size() == 2 && distance(lines(), before) < 0.1);
}

void TestWarpCorrection::densityChangesAfterADrag()
{
    OpenWarp open;
    open.undo.resetUndoStack();
    open.undo.createUndoCommand();
    open.click("warpGrid4x4");
    // Each point then has a colour of its own.
    QTest::keyClick(open.window.findChild<QWidget *>("intensitySlider")->findChild<QSlider *>(),
                    Qt::Key_End);
    open.drag(open.place(7), open.place(7) + QPointF(30, 20));
    const auto shows = [&](qint64 cells) {
        open.render();
        open.view.grab();
        return open.grid()->lattice().size() == Warp::GridSize{cells, cells};
    };
    open.click("warpGrid8x8");
    QVERIFY(shows(8));
    open.drag(open.place(70), open.place(70) + QPointF(10, 10));
    open.click("warpGrid4x4");
    QVERIFY(shows(4));
    open.undo.undo();
    QVERIFY(shows(8));
    open.undo.undo();
    open.undo.undo();
    QVERIFY(shows(4));
    open.undo.redo();
    QVERIFY(shows(8));
}

void TestWarpCorrection::resettingABentLatticeAsksFirst()
{
    OpenWarp open;
    open.click("warpGrid4x4");
    open.drag(open.place(7), open.place(7) + QPointF(30, 20));
    const QList<QPointF> bent = open.grid()->lattice().points();
    answerModalDialog("cancelButton");
    open.click("warpGrid16x16");
    QCOMPARE(open.grid()->lattice().points(), bent);
    QVERIFY(open.window.findChild<QAbstractButton *>("warpGrid4x4")->isChecked());
    answerModalDialog("okButton");
    open.click("warpGrid16x16");
    QCOMPARE(open.grid()->lattice().size(), Warp::GridSize({16, 16}));
    QVERIFY(open.grid()->lattice().isEven());
}

void TestWarpCorrection::opensWithoutAPicture()
{
    OpenWarp open;
    // Lines that meet in the middle of the picture can't become parallel.
    open.engine.addCEDictionaryParameters(
        {{"KeystoningActive", true},
         {"KeystoningMode", "Parallel"},
         {"KeystoningPoints", Juv::ValueArray{0.5, 0.5, 0.3, 0.9, 0.52, 0.5, 0.7, 0.9}}});
    open.window.findChild<QAbstractButton *>("warpGrid4x4")->click();
    open.view.grab();
    QVERIFY(!open.item<CWarpGridPoint>());

    open.correct({{"KeystoningActive", false}});
    QVERIFY(open.item<CWarpGridPoint>());
}

void TestWarpCorrection::densityByScreenReader()
{
    OpenWarp open;
    for (const char *name : {"warpGrid8x8", "anamorphosis", "buttonDiagonal"}) {
        QAccessibleInterface *button =
            QAccessible::queryAccessibleInterface(open.window.findChild<QAbstractButton *>(name));
        button->actionInterface()->doAction(QAccessibleActionInterface::toggleAction());
        open.render();
    }
    QCOMPARE(open.grid()->lattice().size(), Warp::GridSize({8, 8}));
    QCOMPARE(open.grid()->editMode(), AbstractWarpGridOptionsWidget::ModeDiagonal);
}

void TestWarpCorrection::rowsAndColumnsAsSeen()
{
    OpenWarp open(6);
    auto *rows = open.window.findChild<QSpinBox *>("spinBoxRows");
    auto *columns = open.window.findChild<QSpinBox *>("spinBoxCols");
    open.click("warpGrid8x8");
    rows->setValue(5);
    open.render();
    QCOMPARE(columns->value(), 8);
    QCOMPARE(open.grid()->lattice().size(), Warp::GridSize({8, 5})); // on the stored picture
}

void TestWarpCorrection::returnKeepsTheNumber()
{
    OpenWarp open;
    QKeyEvent event(QEvent::ShortcutOverride, Qt::Key_Return, Qt::NoModifier);
    event.ignore();
    QCoreApplication::sendEvent(open.window.findChild<QWidget *>("spinBoxRows"), &event);
    QVERIFY(event.isAccepted()); // else the window applies the tool
}

void TestWarpCorrection::optionsKeepClearOfPoints()
{
    const QRect usual(0, 450, 400, 140);
    const auto placeAmong = [&](const QList<QPoint> &points) {
        return FloatingWidget::clearPlace(usual, {{0, 0, 1000, 600}, points});
    };
    QCOMPARE(placeAmong({}), usual.topLeft());
    QCOMPARE(placeAmong({{600, 500}}), usual.topLeft());
    const QPoint above = placeAmong({{100, 560}, {700, 560}});
    QVERIFY(above.x() == 0 && above.y() < 415 && above.y() > 400);

    QList<QPoint> everywhere;
    for (int i = 0; i < 100; ++i)
        everywhere.append({100 * (i % 10), 60 * (i / 10)});
    QCOMPARE(placeAmong(everywhere), usual.topLeft());
}

void TestWarpCorrection::levelsADrawnLine()
{
    OpenWarp open;
    open.correct({{"KeystoningActive", true}, {"KeystoningUpDown", 20}});
    open.click("warpGrid4x4");
    open.click("perspectiveMode");
    const QLineF drawn = QLineF::fromPolar(250, 5).translated(150, 220);
    const QList<QPointF> ends = open.storedAt({drawn.p1(), drawn.p2()});
    open.drag(drawn.p1(), drawn.p2());
    const auto level = [&] {
        const QList<QPointF> shown = open.shownAt(ends);
        return std::abs(std::remainder(QLineF(shown[0], shown[1]).angle(), 180));
    };
    QVERIFY(level() > 4);
    QAbstractButton *apply = open.window.findChild<QWidget *>("WarpPerspectiveOptions")
                                 ->findChild<QAbstractButton *>("applyButton");
    QVERIFY(apply->isEnabled());
    apply->click();
    open.render();
    QVERIFY(level() < 0.2);
    open.scene.resetForNewImage(); // which then measures itself by its items
    QVERIFY(!open.scene.sceneRect().isNull());
}

void TestWarpCorrection::otherCorrectionsLeaveTheLattice()
{
    OpenWarp open;
    open.click("warpGrid4x4");
    open.click("perspectiveMode");
    open.drag({170, 210}, {400, 230});
    open.window.findChild<QWidget *>("WarpPerspectiveOptions")
        ->findChild<QAbstractButton *>("applyButton")
        ->click();
    const QList<QPointF> points = open.grid()->lattice().points();
    QVERIFY(!open.grid()->lattice().isEven());
    open.correct({{"KeystoningActive", true}, {"KeystoningUpDown", 40}});
    const QByteArray state = open.module->serialize();
    open.module->deserialize(state, false, {});
    QVERIFY(distance(open.grid()->lattice().points(), points) < 1e-6);
}

void TestWarpCorrection::undoAndRedo()
{
    OpenWarp open;
    open.undo.resetUndoStack();
    open.undo.createUndoCommand();
    open.click("warpGrid4x4");
    open.drag(open.place(7), open.place(7) + QPointF(30, 20));
    open.render();
    const QList<QPointF> first = open.grid()->lattice().points();
    open.click("anamorphosis");
    open.click("freeTransform");
    open.drag(open.place(12), open.place(12) + QPointF(-20, 10));
    open.render();
    const QList<QPointF> second = open.grid()->lattice().points();

    open.undo.undo();
    QVERIFY(distance(open.grid()->lattice().points(), first) < 1e-6);
    open.undo.undo();
    QVERIFY(open.grid()->lattice().isEven());
    QVERIFY(!open.engine.getCEParameter(CeKeys::GridWarpingActive).AsBool());
    open.undo.redo();
    open.undo.redo();
    QVERIFY(distance(open.grid()->lattice().points(), second) < 1e-6);
    QVERIFY(open.engine.getCEParameter(CeKeys::GridWarpingActive).AsBool());
}

void TestWarpCorrection::undoneSliderGoesOn()
{
    OpenWarp open;
    open.undo.resetUndoStack();
    open.undo.createUndoCommand();
    open.click("warpGrid4x4");
    open.click("anamorphosis");
    open.drag(open.place(6) - QPointF(20, 20), open.place(18) + QPointF(20, 20));
    const auto slider = [&] {
        return open.window.findChild<QWidget *>("horizontalSlider")->findChild<QSlider *>();
    };
    const auto slide = [&](int key) {
        QTest::keyClick(slider(), Qt::Key(key));
        open.render();
    };
    slide(Qt::Key_End);
    const QList<QPointF> strong = open.grid()->lattice().points();
    QTest::qWait(1100); // else both are one step
    slide(Qt::Key_Home);
    QVERIFY(open.grid()->lattice().isEven());
    open.undo.undo();
    QVERIFY(distance(open.grid()->lattice().points(), strong) < 1e-6);
    QCOMPARE(slider()->value(), 200);
    slide(Qt::Key_Home);
    QVERIFY(open.grid()->lattice().isEven());
}

void TestWarpCorrection::onlyDoubleClicksEndTheChangeOfASlider()
{
    OpenWarp open;
    open.click("warpGrid4x4");
    open.click("anamorphosis");
    open.drag(open.place(6) - QPointF(20, 20), open.place(18) + QPointF(20, 20));
    auto *const slider =
        open.window.findChild<QWidget *>("horizontalSlider")->findChild<QSlider *>();
    slider->setValue(100);
    open.drag(open.place(12), open.place(12)); // a click
    slider->setValue(0);
    QVERIFY(open.grid()->lattice().isEven());

    slider->setValue(100);
    for (QGraphicsItem *item : open.scene.items(open.place(12))) {
        if (auto *const point = dynamic_cast<CWarpGridPoint *>(item))
            emit point->doubleClicked();
    }
    QCOMPARE(slider->value(), 0);
    QVERIFY(!open.grid()->lattice().isEven()); // it stays on the other points
    QVERIFY(!open.grid()->lattice().openChange());
}

void TestWarpCorrection::nextPaneBeginsAnew()
{
    OpenWarp open;
    open.click("warpGrid4x4");
    const auto slider = [&] {
        return open.window.findChild<QWidget *>("intensitySlider")->findChild<QSlider *>();
    };
    QTest::keyClick(slider(), Qt::Key_End);
    open.act(CorrectionIds::Warp, UserAction::CorrectionApplyed);
    const std::unique_ptr<QWidget> next(open.module->createToolPaneWidget(nullptr));
    open.click("warpGrid4x4");
    const QList<QPointF> before = open.grid()->lattice().points();
    open.drag(open.place(7), open.place(7) + QPointF(30, 20));
    QCOMPARE(open.grid()->lattice().points().first(), before.first());
    QVERIFY(open.grid()->lattice().points() != before);
}

/// It does while a dialog is open, where voice control still finds its sliders.
void TestWarpCorrection::closedPaneMayLiveOn()
{
    OpenWarp open;
    auto *const slider =
        open.window.findChild<QWidget *>("intensitySlider")->findChild<QSlider *>();
    delete open.module->createToolPaneWidget(&open.window); // the next one has come and gone
    slider->setValue(100);
    QCOMPARE(slider->value(), 100);
}

void TestWarpCorrection::appliedAndOff()
{
    OpenWarp open;
    open.click("warpGrid4x4");
    open.drag(open.place(7), open.place(7) + QPointF(30, 20));
    open.act(CorrectionIds::Warp, UserAction::CorrectionApplyed);
    QVERIFY(!open.grid());
    QVERIFY(open.engine.getCEParameter(CeKeys::GridWarpingActive).AsBool());
    open.act(CorrectionIds::Warp, UserAction::ModuleDeactivate);
    QVERIFY(!open.engine.getCEParameter(CeKeys::GridWarpingActive).AsBool());
    open.act(CorrectionIds::Warp, UserAction::ModuleActivate);
    QVERIFY(open.engine.getCEParameter(CeKeys::GridWarpingActive).AsBool());

    open.act(CorrectionIds::Warp, UserAction::SpecificCorrectionActivated);
    open.drag(open.place(7), open.place(7) + QPointF(30, 20));
    const QList<QPointF> moved = open.grid()->lattice().points();
    open.act(CorrectionIds::Warp, UserAction::CorrectionCancel);
    open.act(CorrectionIds::Warp, UserAction::SpecificCorrectionActivated);
    QVERIFY(!open.grid()->lattice().isEven());
    QVERIFY(distance(open.grid()->lattice().points(), moved) > 0.02);
}

TEST_CLASS(TestWarpCorrection)
#include "tst_warpcorrection.moc"
