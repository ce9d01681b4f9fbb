#include "controls/bubblesliders.h"
#include "controls/internalslider.h"
#include "corrections/correctionids.h"
#include "editor/handtool.h"
#include "editor/ruleritem.h"
#include "editor/undocontroller.h"
#include "program.h"
#include "support/testsuite.h"
#include "utils/storagelocation.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QDialog>
#include <QDockWidget>
#include <QGraphicsView>
#include <QMenuBar>
#include <QSignalSpy>
#include <QSpinBox>
#include <QToolButton>
#include <QWindow>

using Deeds = std::function<void(Program &)>;
Q_DECLARE_METATYPE(Deeds)

namespace {

/// As the system does: the window decides who gets it.
void press(const Program &program, int key, Qt::KeyboardModifiers modifiers = {})
{
    QTest::keyClick(program.window.windowHandle(), Qt::Key(key), modifiers);
}

int stepCount()
{
    return CUndoController::instance().stack()->index();
}

void click(QWidget &control, QPoint at)
{
    QTest::mouseClick(&control, Qt::LeftButton, {}, at);
}

CInternalSlider *sliderIn(const Program &program, const QString &panel, int index = 0)
{
    const auto *const widget = program.window.findChild<QWidget *>(panel);
    const auto sliders =
        widget ? widget->findChildren<CInternalSlider *>() : QList<CInternalSlider *>();
    return sliders.value(index);
}

/// Into the bubble over the handle.
void typeNumber(const Program &program, CInternalSlider &slider, const QList<Qt::Key> &keys)
{
    click(slider, slider.handleRect().center());
    auto *const bubble = program.window.findChild<QWidget *>("bubbleWidget");
    QVERIFY(bubble->isVisible());
    // As if another control had been used, and the mouse was only over this one.
    program.window.findChild<QToolButton *>("warpGrid8x8")->setFocus();
    click(*bubble, bubble->rect().center());
    for (const Qt::Key key : keys)
        press(program, key);
}

/// From the list of the crop, after another control was used.
QComboBox &chooseRatio(const Program &program, const char *entry)
{
    sliderIn(program, "HorizonSettings")->setFocus();
    auto &ratios =
        *program.window.findChild<QWidget *>("comboBoxAspectRatio")->findChild<QComboBox *>();
    click(ratios, ratios.rect().center());
    ratios.view()->setCurrentIndex(ratios.model()->index(ratios.findText(entry), 0));
    QTest::keyClick(ratios.view(), Qt::Key_Return);
    return ratios;
}

/// As some virtual machines report a key that is held.
void hold(const Program &program, Qt::Key key)
{
    using Event = QEvent::Type;
    for (const Event event :
         {Event::KeyPress, Event::KeyPress, Event::KeyRelease, Event::KeyPress, Event::KeyRelease})
        qt_handleKeyEvent(program.window.windowHandle(), event, key, {});
}

QGraphicsView &picture(const Program &program)
{
    return *program.window.findChild<QGraphicsView *>("graphicsViewSingle");
}

void focusSlider(const Program &program, const QString &around)
{
    QVERIFY(QTest::qWaitFor([&] { return sliderIn(program, around); }));
    sliderIn(program, around)->setFocus();
    QVERIFY(!picture(program).hasFocus());
}

void holdSpaceOverPicture(const Program &program)
{
    picture(program).setAttribute(Qt::WA_UnderMouse);
    QVERIFY(!CHandTool::instance().isOn());
    QTest::keyPress(program.window.windowHandle(), Qt::Key_Space);
    QVERIFY(CHandTool::instance().isOn());
}

} // namespace

/// Which widget gets the keys, depending on what was used before.
class TestKeys : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void afterDeeds_data();
    void afterDeeds();
};

void TestKeys::initTestCase()
{
    JUV_NAMESPACE::CStorageLocation::initializeFromPreferencesFile();
}

void TestKeys::afterDeeds_data()
{
    QTest::addColumn<Deeds>("deeds"); // and what they lead to
    const auto add = [](const char *name, const Deeds &deeds) { QTest::newRow(name) << deeds; };

    add("undoing and redoing", [](Program &program) {
        QVERIFY(program.rotate());
        const int steps = stepCount();
        for (const auto &[key, modifiers] :
             {std::pair{Qt::Key_Y, Qt::KeyboardModifiers(Qt::ControlModifier)},
              {Qt::Key_Z, Qt::ControlModifier | Qt::ShiftModifier}}) {
            press(program, Qt::Key_Z, Qt::ControlModifier);
            QCOMPARE(stepCount(), steps - 1);
            press(program, key, modifiers);
            QCOMPARE(stepCount(), steps);
        }
    });
    add("panels hide with a slider in use", [](Program &program) {
        focusSlider(program, "dockWidgetSettings");
        press(program, Qt::Key_P);
        QVERIFY(picture(program).hasFocus());
    });
    add("a tool closes with a slider in use", [](Program &program) {
        press(program, Qt::Key_C);
        focusSlider(program, "correctionToolPane");
        press(program, Qt::Key_Return);
        QVERIFY(picture(program).hasFocus());
    });
    add("minimized with the picture in use", [](Program &program) {
        program.window.showMinimized();
        program.window.showNormal();
        QVERIFY(QTest::qWaitForWindowActive(&program.window));
        QVERIFY(picture(program).hasFocus());
    });
    add("menus by keys", [](Program &program) {
        QMenuBar &bar = *program.window.menuBar();
        const QSignalSpy turned(program.action("actionSwitchToNextFile"), &QAction::triggered);
        press(program, Qt::Key_Alt);
        press(program, Qt::Key_Right);
        QCOMPARE(bar.activeAction(), bar.actions().at(1));
        QVERIFY(turned.isEmpty());
        QTest::mouseClick(program.window.windowHandle(), Qt::LeftButton);
        QVERIFY(picture(program).hasFocus());
    });
    add("a tool opened among the menus, and undone", [](Program &program) {
        press(program, Qt::Key_Alt);
        press(program, Qt::Key_C);
        QTest::mouseClick(program.window.windowHandle(), Qt::LeftButton);
        press(program, Qt::Key_Escape);
        QVERIFY(picture(program).hasFocus());
    });
    add("a menu by the mouse, and Escape", [](Program &program) {
        QMenuBar &bar = *program.window.menuBar();
        QAction *const edit = bar.actions().at(1);
        QTest::mouseClick(&bar, Qt::LeftButton, {}, bar.actionGeometry(edit).center());
        QTRY_VERIFY(edit->menu()->isVisible());
        QTest::keyClick(edit->menu(), Qt::Key_Escape);
        QTRY_COMPARE(program.window.focusWidget(), &picture(program));
    });
    add("a held key", [](Program &program) {
        const QSignalSpy toggled(program.action("actionShowGridOverlay"), &QAction::toggled);
        hold(program, Qt::Key_G);
        QCOMPARE(toggled.count(), 1);
    });
    add("a release lost with the window of the panels", [](Program &program) {
        auto *const panels = program.window.findChild<QDockWidget *>();
        panels->setFloating(true);
        panels->activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(panels));
        QTest::keyPress(panels->windowHandle(), Qt::Key_P);
        QVERIFY(panels->isHidden());
        program.window.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&program.window));
        QTest::qWait(50); // no finger is quicker
        press(program, Qt::Key_P);
        QVERIFY(panels->isVisible());
    });
    add("Delete held on a guide", [](Program &program) {
        program.action("actionGuideEdit")->trigger();
        const QGraphicsView &view = picture(program);
        for (const int x : {-50, 0, 50})
            QTest::mouseClick(view.viewport(), Qt::LeftButton, {},
                              view.rect().center() + QPoint(x, 0));
        const auto guides = [&] {
            return std::ranges::count_if(view.items(), [](const QGraphicsItem *item) {
                return dynamic_cast<const CRulerItem *>(item);
            });
        };
        QCOMPARE(guides(), 3);
        hold(program, Qt::Key_Delete);
        QTRY_COMPARE(guides(), 2);
    });
    add("Space among guides", [](Program &program) {
        program.action("actionGuideEdit")->trigger();
        holdSpaceOverPicture(program);
        QTest::keyRelease(program.window.windowHandle(), Qt::Key_Space);
        QTRY_VERIFY(!CHandTool::instance().isOn());
    });
    add("Space held while a dialog comes", [](Program &program) {
        press(program, Qt::Key_C);
        holdSpaceOverPicture(program);
        QDialog dialog(&program.window);
        dialog.open();
        QTRY_VERIFY(!CHandTool::instance().isOn());
    });
    add("Escape in a number", [](Program &program) {
        const CInternalSlider *const slider = sliderIn(program, "HorizonSettings");
        typeNumber(program, *sliderIn(program, "HorizonSettings"), {Qt::Key_4, Qt::Key_5});
        QCOMPARE(slider->value(), 450);
        QVERIFY(program.corrections.isModuleEnabled(CorrectionIds::Horizon));
        press(program, Qt::Key_Escape);
        QCOMPARE(slider->value(), 0);
        QVERIFY(!program.corrections.isModuleEnabled(CorrectionIds::Horizon));
        QCOMPARE(stepCount(), 0);
    });
    add("Tab in a number", [](Program &program) {
        CInternalSlider *const slider = sliderIn(program, "KeystoningSettings", 1);
        typeNumber(program, *slider, {Qt::Key_9, Qt::Key_Tab});
        QCOMPARE(program.window.focusWidget(), sliderIn(program, "KeystoningSettings", 2));
        press(program, Qt::Key_Z, Qt::ControlModifier);
        QCOMPARE(program.window.focusWidget(), slider);
    });
    add("a number undone", [](Program &program) {
        CInternalSlider *const slider = sliderIn(program, "HorizonSettings");
        typeNumber(program, *slider, {Qt::Key_4, Qt::Key_Return});
        press(program, Qt::Key_Z, Qt::ControlModifier);
        QCOMPARE(slider->value(), 0);
        press(program, Qt::Key_Right);
        QCOMPARE(slider->value(), 1);
    });
    add("a lattice's rows changed twice, and undone", [](Program &program) {
        program.window.findChild<QToolButton *>("warpGrid8x8")->click();
        auto *const rows = program.window.findChild<QSpinBox *>("spinBoxRows");
        rows->setFocus();
        press(program, Qt::Key_Up);
        press(program, Qt::Key_Up);
        // On a busy machine the key may seem to be held, and counts more often.
        QVERIFY(rows->value() > 9);
        for (int left = rows->value() - 1; left >= 8; --left) {
            press(program, Qt::Key_Z, Qt::ControlModifier);
            QCOMPARE(rows->value(), left);
        }
    });
    add("a click on a slider of the lattice", [](Program &program) {
        program.window.findChild<QToolButton *>("warpGrid8x8")->click();
        const QWidget *const before = program.window.focusWidget();
        CInternalSlider *const propagation = sliderIn(program, "WarpFreeTransformOptions");
        click(*propagation, propagation->rect().center());
        QVERIFY(propagation->value() > 0);
        QCOMPARE(program.window.focusWidget(), before);
    });
    add("a ratio chosen for the crop", [](Program &program) {
        press(program, Qt::Key_C);
        const QComboBox &ratios = chooseRatio(program, "1/1");
        QCOMPARE(ratios.currentText(), "1/1");
        const int steps = stepCount();
        press(program, Qt::Key_Right);
        QCOMPARE(ratios.currentText(), "1/1");
        QTRY_COMPARE(CUndoController::instance().stack()->text(steps),
                     "Crop rect moved by keyboard");
    });
    add("Tab in a typed ratio", [](Program &program) {
        const QComboBox &ratios = chooseRatio(program, "Add Custom...");
        press(program, Qt::Key_Tab);
        press(program, Qt::Key_Backtab);
        QCOMPARE(program.window.focusWidget(), &ratios);
    });
    add("a click on the slider for the size of thumbnails", [](Program &program) {
        program.action("action_Close")->trigger();
        program.window.findChild<QWidget *>("dirView")->setFocus();
        CInternalSlider *const size = sliderIn(program, "thumbnailSizeSlider");
        click(*size, {1, 1});
        QCOMPARE(program.window.focusWidget()->objectName(), "imageBrowserView");
    });
}

void TestKeys::afterDeeds()
{
    QFETCH(const Deeds, deeds);
    Program program;
    QVERIFY(program.open("a.jpg"));
    program.window.activateWindow();
    QVERIFY(QTest::qWaitForWindowActive(&program.window));
    deeds(program);
}

TEST_CLASS(TestKeys)
#include "tst_keys.moc"
