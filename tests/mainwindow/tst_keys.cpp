#include "controls/internalslider.h"
#include "editor/handtool.h"
#include "editor/ruleritem.h"
#include "editor/undocontroller.h"
#include "program.h"
#include "support/testsuite.h"
#include "utils/storagelocation.h"

#include <QDialog>
#include <QGraphicsView>
#include <QMenuBar>
#include <QSignalSpy>
#include <QWindow>

using Deeds = std::function<void(Program &)>;
Q_DECLARE_METATYPE(Deeds)

namespace {

/// As the system does: the window decides who gets it.
void press(const Program &program, int key, Qt::KeyboardModifiers modifiers = {})
{
    QTest::keyClick(program.window.windowHandle(), Qt::Key(key), modifiers);
}

/// As some virtual machines tell of a key that is held.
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

void focusSlider(const Program &program, const char *around)
{
    const auto *const place = program.window.findChild<QWidget *>(around);
    QVERIFY(QTest::qWaitFor([&] { return place->findChild<CInternalSlider *>(); }));
    place->findChild<CInternalSlider *>()->setFocus();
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

/// Where keys go after what people did before.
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
        const QUndoStack &steps = *CUndoController::instance().stack();
        const int index = steps.index();
        for (const auto &[key, modifiers] :
             {std::pair{Qt::Key_Y, Qt::KeyboardModifiers(Qt::ControlModifier)},
              {Qt::Key_Z, Qt::ControlModifier | Qt::ShiftModifier}}) {
            press(program, Qt::Key_Z, Qt::ControlModifier);
            QCOMPARE(steps.index(), index - 1);
            press(program, key, modifiers);
            QCOMPARE(steps.index(), index);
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
