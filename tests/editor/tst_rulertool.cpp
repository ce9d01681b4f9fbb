#include "editor/basegraphicsscene.h"
#include "editor/basegraphicsview.h"
#include "editor/rulertool.h"
#include "support/fakeprocessengine.h"
#include "support/testsuite.h"

#include <QShortcut>
#include <QTest>

class TestRulerTool : public QObject
{
    Q_OBJECT

private slots:
    void guidesComeMoveAndGo();
};

void TestRulerTool::guidesComeMoveAndGo()
{
    FakeProcessEngine engine;
    CBaseGraphicsScene scene(false, &engine, nullptr);
    scene.setSceneRect(0, 0, 800, 600);
    CBaseGraphicsView view;
    view.attachScene(&scene);
    view.resize(800, 600);
    view.show();
    view.activateWindow();
    QVERIFY(QTest::qWaitForWindowActive(&view));

    QAction show, clear, ruler;
    for (QAction *action : {&show, &ruler})
        action->setCheckable(true);
    auto *tool = new CRulerTool(&scene, &show, &clear, &ruler);
    scene.addItem(tool);
    tool->setSceneRect(scene.sceneRect());
    QWidget *picture = view.viewport();

    QTest::mouseClick(picture, Qt::LeftButton, {}, {100, 100});
    QCOMPARE(tool->guides().size(), 0); // the ruler is off

    ruler.setChecked(true);
    QTest::mouseClick(picture, Qt::LeftButton, {}, {200, 100});
    tool->horizontalAction()->setChecked(true);
    QTest::mouseClick(picture, Qt::LeftButton, {}, {400, 300});
    QTest::mouseClick(picture, Qt::LeftButton, {}, {400, 500});
    QCOMPARE(tool->guides().size(), 3);
    QVERIFY(clear.isEnabled());

    CRulerItem *level = tool->guides()[1];
    QCOMPARE(qRound(level->y()), 300);
    level->setFocus();
    QTest::keyClick(&view, Qt::Key_Down, Qt::ShiftModifier);
    QCOMPARE(qRound(level->y()), 305);
    const QShortcut otherUse(Qt::Key_Right, &view);
    tool->guides()[0]->setFocus();
    QTest::keyClick(&view, Qt::Key_Right);
    QCOMPARE(qRound(tool->guides()[0]->x()), 201);

    // A drag, and one that no release of the mouse will end
    const auto pressAndMove = [&](QPoint from, QPoint to) {
        QTest::mousePress(picture, Qt::LeftButton, {}, from);
        QMouseEvent move(QEvent::MouseMove, to, picture->mapToGlobal(to), Qt::NoButton,
                         Qt::LeftButton, {});
        QCoreApplication::sendEvent(picture, &move);
    };
    pressAndMove({300, 305}, {310, 345});
    QCOMPARE(qRound(level->y()), 345);
    QTest::mouseRelease(picture, Qt::LeftButton, {}, {300, 305});
    QCOMPARE(qRound(level->y()), 345);
    pressAndMove({300, 345}, {300, 305});
    QCOMPARE(qRound(level->y()), 305);
    QWidget window;
    QEvent deactivated(QEvent::WindowDeactivate);
    QCoreApplication::sendEvent(&window, &deactivated);
    QCoreApplication::processEvents();
    QCOMPARE(qRound(level->y()), 345);

    QTest::mouseClick(picture, Qt::LeftButton, {}, {500, 345});
    QTest::mouseDClick(picture, Qt::LeftButton, {}, {500, 345});
    QCOMPARE(tool->guides().size(), 2);
    QCOMPARE(scene.focusItem(), tool->guides()[1]);

    // They leave the keyboard to the tools once their bar is closed.
    ruler.setChecked(false);
    QTest::mouseClick(picture, Qt::LeftButton, {}, {400, 500});
    QVERIFY(!scene.focusItem());
    ruler.setChecked(true);
    clear.trigger();
    QCOMPARE(tool->guides().size(), 0);
    QVERIFY(!clear.isEnabled());
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

TEST_CLASS(TestRulerTool)
#include "tst_rulertool.moc"
