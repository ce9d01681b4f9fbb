#include "bridge/enginekeys.h"
#include "corrections/customundocommands.h"
#include "editor/undocontroller.h"
#include "support/fakeprocessengine.h"
#include "support/testsuite.h"

#include <QSignalSpy>
#include <QTest>

class TestUndo : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();
    void sliderDragIsOneStep();
    void whatFollowsFromAStepIsLeftByTheNext();
    void computedValuesJoinTheLastStep();
    void bursts_data();
    void bursts();
    void burstThatLeadsBackIsNoStep();
    void failedStepIsTakenOut();
    void failedDragLeavesTheStepsBefore();
    void unchangedStepKeepsRedo();

private:
    void drag(int value);
    int sliderValue() const { return m_engine->getCEParameter(CeKeys::KeystoningUpDown).AsInt(); }

    CUndoController &m_undo = CUndoController::instance();
    std::unique_ptr<FakeProcessEngine> m_engine;
};

void TestUndo::init()
{
    m_engine = std::make_unique<FakeProcessEngine>();
    m_undo.setProcessEngine(m_engine.get());
    m_undo.registerObject(m_engine.get());
    m_undo.resetUndoStack();
    m_engine->changeCEPropertyInt(CeKeys::KeystoningUpDown, 0);
    m_undo.createUndoCommand(); // the state that the history begins with
}

void TestUndo::cleanup()
{
    m_undo.resetUndoStack();
    m_undo.unregisterObject(m_engine.get());
    m_undo.setProcessEngine(nullptr);
}

void TestUndo::drag(int value)
{
    m_engine->changeCEPropertyInt(CeKeys::KeystoningUpDown, value);
    m_undo.onUpdateLastCommand(); // a preview finished meanwhile
}

void TestUndo::sliderDragIsOneStep()
{
    drag(-10);
    m_undo.pushUndoCommand(new CUndoCommand("First"));
    for (int value = 0; value <= 50; value += 10)
        drag(value);
    m_undo.pushUndoCommand(
        new CSliderCustomUndoCommnd("Slider value changed", CeKeys::KeystoningUpDown));

    QCOMPARE(m_undo.stack()->count(), 2);
    m_undo.undo();
    QCOMPARE(sliderValue(), -10);
    m_undo.undo();
    QCOMPARE(sliderValue(), 0);
    m_undo.redo();
    m_undo.redo();
    QCOMPARE(sliderValue(), 50);
}

void TestUndo::whatFollowsFromAStepIsLeftByTheNext()
{
    for (const int value : {10, 20}) {
        drag(value);
        m_undo.pushUndoCommand(new CUndoCommand("Moved"));
    }
    m_undo.undo();
    m_undo.amendLastStep([this] { drag(12); });
    m_undo.redo();
    m_undo.undo();
    QCOMPARE(sliderValue(), 12);
}

void TestUndo::computedValuesJoinTheLastStep()
{
    drag(20);
    m_undo.createUndoCommand("Step");
    const auto *step = static_cast<const CUndoCommand *>(m_undo.stack()->command(0));
    const EditingState recorded = step->finalState();
    drag(30); // looks different, so it must wait for its own step
    QCOMPARE(step->finalState(), recorded);
}

void TestUndo::bursts_data()
{
    QTest::addColumn<CCEDualString>("parameter");
    QTest::addColumn<int>("pause");
    QTest::addColumn<int>("steps");

    QTest::newRow("one slider, at once") << CeKeys::KeystoningUpDown << 0 << 1;
    QTest::newRow("another slider") << CeKeys::KeystoningLeftRight << 0 << 2;
    QTest::newRow("one slider, later") << CeKeys::KeystoningUpDown << 520 << 2;
}

void TestUndo::bursts()
{
    QFETCH(CCEDualString, parameter);
    QFETCH(int, pause);
    drag(10);
    m_undo.pushUndoCommand(new CSliderCustomUndoCommnd("Slider", CeKeys::KeystoningUpDown));
    QTest::qWait(pause);
    drag(20);
    m_undo.pushUndoCommand(new CSliderCustomUndoCommnd("Slider", parameter));
    QTEST(m_undo.stack()->count(), "steps");
    m_undo.undo();
    QCOMPARE(sliderValue(), m_undo.stack()->count() == 1 ? 0 : 10);
}

void TestUndo::burstThatLeadsBackIsNoStep()
{
    for (const int value : {10, 0}) {
        drag(value);
        m_undo.pushUndoCommand(new CSliderCustomUndoCommnd("Slider", CeKeys::KeystoningUpDown));
    }
    QCOMPARE(m_undo.stack()->count(), 0);
}

void TestUndo::failedStepIsTakenOut()
{
    for (int value = 1; value <= 3; ++value) {
        drag(value);
        m_undo.createUndoCommand("Step");
    }
    m_undo.removeLastStep();
    QCOMPARE(m_undo.stack()->count(), 2);
    QCOMPARE(sliderValue(), 2);
    m_undo.undo();
    m_undo.removeLastStep(); // what could be redone would lead back to it
    QCOMPARE(m_undo.stack()->count(), 0);
    QCOMPARE(sliderValue(), 0);
}

void TestUndo::failedDragLeavesTheStepsBefore()
{
    drag(10);
    m_undo.createUndoCommand("Step");
    drag(20);
    m_undo.takeBackLastChange();
    QCOMPARE(m_undo.stack()->count(), 1);
    QCOMPARE(sliderValue(), 10);
    m_undo.takeBackLastChange(); // now it is the step
    QCOMPARE(m_undo.stack()->count(), 0);
    QCOMPARE(sliderValue(), 0);
}

void TestUndo::unchangedStepKeepsRedo()
{
    drag(10);
    m_undo.createUndoCommand("Step");
    m_undo.undo();
    m_undo.createUndoCommand("Nothing changed");
    QVERIFY(m_undo.stack()->canRedo());
}

TEST_CLASS(TestUndo)
#include "tst_undo.moc"
