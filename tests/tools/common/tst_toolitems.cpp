#include "editor/basegraphicsscene.h"
#include "support/fakeprocessengine.h"
#include "support/testsuite.h"
#include "tools/common/correctionitems.h"
#include "tools/common/edge.h"

#include <QGraphicsView>
#include <QSignalSpy>
#include <QTest>

namespace {

const QRectF kPicture(0, 0, 400, 300);
const CCorrectionItems::Layout kLine{{"Start", "End"}, {{"Line", 0, 1}}, {0, 1}};

} // namespace

class TestToolItems : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void dragsOfPoints();
    void shiftSlowsADrag();
    void dragsOfLines_data();
    void dragsOfLines();
    void interruptedDrags_data();
    void interruptedDrags();
    void arrowKeys();

private:
    void press(QPoint place)
    {
        QTest::mousePress(m_view->viewport(), Qt::LeftButton, Qt::NoModifier, place);
    }
    void move(QPoint place, Qt::KeyboardModifiers modifiers = {})
    {
        QMouseEvent event(QEvent::MouseMove, place, m_view->viewport()->mapToGlobal(place),
                          Qt::NoButton, Qt::LeftButton, modifiers);
        QCoreApplication::sendEvent(m_view->viewport(), &event);
    }
    void release(QPoint place)
    {
        QTest::mouseRelease(m_view->viewport(), Qt::LeftButton, Qt::NoModifier, place);
    }

    FakeProcessEngine m_engine;
    std::unique_ptr<CBaseGraphicsScene> m_scene;
    std::unique_ptr<QGraphicsView> m_view;
    CCorrectionItems *m_items = nullptr;
    QList<QPointF> m_start{{100, 100}, {300, 100}};
};

void TestToolItems::init()
{
    m_view.reset();
    m_engine.facts.size = kPicture.size().toSize();
    m_engine.correction = {};
    m_scene = std::make_unique<CBaseGraphicsScene>(false, &m_engine, nullptr);
    m_scene->setSceneRect(kPicture);
    m_items = new CCorrectionItems(kLine, "Test", m_engine, nullptr);
    m_scene->addItem(m_items);
    m_items->setScenePoints(m_start);
    m_view = std::make_unique<QGraphicsView>(m_scene.get());
    m_view->setFrameShape(QFrame::NoFrame);
    m_view->setFixedSize(kPicture.size().toSize());
    m_view->show();
    QVERIFY(QTest::qWaitForWindowExposed(m_view.get()));
}

void TestToolItems::dragsOfPoints()
{
    QSignalSpy moved(m_items, &CCorrectionItems::moved);
    press({102, 101});
    release({102, 101});
    QCOMPARE(moved.size(), 0);

    press({102, 101});
    QVERIFY(QApplication::overrideCursor());
    move({152, 131});
    QCOMPARE(m_items->allPoints().first(), QPointF(150, 130));
    move({-50, 131});
    QCOMPARE(m_items->allPoints().first(), QPointF(0, 130));
    release({-50, 131});
    QCOMPARE(moved.size(), 1);
    QVERIFY(!QApplication::overrideCursor());
}

void TestToolItems::shiftSlowsADrag()
{
    const QWidget *viewport = m_view->viewport();
    press({100, 100});
    QCursor::setPos(viewport->mapToGlobal(QPoint(140, 120)));
    move({140, 120}, Qt::ShiftModifier);
    QCOMPARE(m_items->allPoints().first(), QPointF(110, 105));
    QCOMPARE(viewport->mapFromGlobal(QCursor::pos()), QPoint(110, 105));
    move({130, 105}); // without Shift it goes on from there
    QCOMPARE(m_items->allPoints().first(), QPointF(130, 105));
    release({130, 105});
}

void TestToolItems::dragsOfLines_data()
{
    QTest::addColumn<QPoint>("way");
    QTest::addColumn<QPointF>("moved");
    QTest::newRow("inside") << QPoint(20, 50) << QPointF(20, 50);
    QTest::newRow("one point at the border") << QPoint(150, 50) << QPointF(100, 50);
    QTest::newRow("into the corner") << QPoint(-150, -150) << QPointF(-100, -100);
}

void TestToolItems::dragsOfLines()
{
    QFETCH(QPoint, way);
    QFETCH(QPointF, moved);
    const QPoint pressed(200, 102);
    press(pressed);
    move(pressed + way);
    release(pressed + way);
    QCOMPARE(m_items->allPoints(), QList<QPointF>({m_start[0] + moved, m_start[1] + moved}));
}

void TestToolItems::interruptedDrags_data()
{
    QTest::addColumn<QPoint>("pressed");
    QTest::addColumn<bool>("hidden");
    QTest::newRow("point, hidden") << QPoint(100, 100) << true;
    QTest::newRow("point, another window opened") << QPoint(100, 100) << false;
    QTest::newRow("line, hidden") << QPoint(200, 100) << true;
    QTest::newRow("line, another window opened") << QPoint(200, 100) << false;
}

// No release of the mouse will come.
void TestToolItems::interruptedDrags()
{
    QFETCH(QPoint, pressed);
    QFETCH(bool, hidden);
    QSignalSpy moved(m_items, &CCorrectionItems::moved);
    press(pressed);
    move({150, 150});
    QVERIFY(m_items->allPoints() != m_start);
    if (hidden) {
        m_items->hide();
    } else {
        QEvent event(QEvent::WindowDeactivate);
        QCoreApplication::sendEvent(m_view.get(), &event);
        QCoreApplication::processEvents();
    }
    QCOMPARE(m_items->allPoints(), m_start);
    QVERIFY(!QApplication::overrideCursor());
    move({160, 160});
    QCOMPARE(m_items->allPoints(), m_start);
    QCOMPARE(moved.size(), 0);
}

void TestToolItems::arrowKeys()
{
    QSignalSpy moved(m_items, &CCorrectionItems::moved);
    press({100, 100});
    release({100, 100});
    QTest::keyPress(m_view->viewport(), Qt::Key_Right);
    QTest::keyPress(m_view->viewport(), Qt::Key_Right);
    QCOMPARE(m_items->allPoints().first(), QPointF(102, 100));
    QCOMPARE(moved.size(), 0);
    QTest::keyRelease(m_view->viewport(), Qt::Key_Right);
    QCOMPARE(moved.size(), 1);
    QTest::keyClick(m_view->viewport(), Qt::Key_Down, Qt::ShiftModifier);
    QCOMPARE(m_items->allPoints().first(), QPointF(102, 100.25));
}

TEST_CLASS(TestToolItems)
#include "tst_toolitems.moc"
