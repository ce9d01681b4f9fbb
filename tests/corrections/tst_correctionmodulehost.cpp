#include "bridge/enginekeys.h"
#include "corrections/basecorrectiontoolpane.h"
#include "corrections/correctionids.h"
#include "corrections/correctionmodulehost.h"
#include "editor/basegraphicsscene.h"
#include "editor/undocontroller.h"
#include "plainmodule.h"
#include "support/fakeprocessengine.h"
#include "support/testsuite.h"

#include <QGraphicsItemGroup>
#include <QPushButton>
#include <QSignalSpy>
#include <QTest>

namespace {

/// Its whole state is one number.
class FakeModule : public PlainModule
{
public:
    using PlainModule::PlainModule;

    int value = 0;
    int applied = 0;

    QByteArray serialize() const override { return QByteArray::number(value); }
    void deserialize(const QByteArray &state, bool, const QString &) override
    {
        value = state.toInt();
    }
    void apply(bool *) override { ++applied; }
    void resetModule(bool) override { value = 0; }
};

} // namespace

class TestCorrectionModuleHost : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();
    void takingOverAppliesOnce_data();
    void takingOverAppliesOnce();
    void resetAllSwitchesOff();
    void cancelGoesBackToTheOpening();
    void cancelAfterUndo();
    void itemsOutliveNoScene();
    void plainBarHasItsTexts();

private:
    void act(const QString &module, UserAction action) { m_host->makeAction(module, action, {}); }

    std::unique_ptr<FakeProcessEngine> m_engine;
    std::unique_ptr<CBaseGraphicsScene> m_scene;
    std::unique_ptr<CCorrectionModuleHost> m_host;
    FakeModule *m_horizon = nullptr;
};

void TestCorrectionModuleHost::init()
{
    m_engine = std::make_unique<FakeProcessEngine>();
    m_scene = std::make_unique<CBaseGraphicsScene>(false, m_engine.get(), nullptr);
    m_host = std::make_unique<CCorrectionModuleHost>(m_engine.get(), nullptr);
    m_host->setAfterScene(m_scene.get());
    for (const QString &id : {CorrectionIds::Keystoning, CorrectionIds::Horizon,
                              CorrectionIds::Crop, CorrectionIds::Warp, CorrectionIds::Anamorphosis,
                              CorrectionIds::TiltShift, CorrectionIds::Distortion})
        m_host->addCorrectionModule(std::make_unique<FakeModule>(id));
    m_horizon = static_cast<FakeModule *>(m_host->module(CorrectionIds::Horizon));

    CUndoController &undo = CUndoController::instance();
    undo.setProcessEngine(m_engine.get());
    undo.registerObject(m_host.get());
    undo.resetUndoStack();
    undo.createUndoCommand();
}

void TestCorrectionModuleHost::cleanup()
{
    CUndoController &undo = CUndoController::instance();
    undo.resetUndoStack();
    undo.unregisterObject(m_host.get());
    undo.setProcessEngine(nullptr);
    m_host.reset();
    m_scene.reset();
}

void TestCorrectionModuleHost::takingOverAppliesOnce_data()
{
    QTest::addColumn<QString>("from");
    QTest::addColumn<QString>("to");
    QTest::addColumn<int>("applied");

    using namespace CorrectionIds;
    const QStringList tools{Horizon, Keystoning, Warp, TiltShift, Crop};
    for (const QString &from : tools) {
        for (const QString &to : tools) {
            if (from == to)
                continue;
            // Lines can be drawn while these two go on.
            const bool isKept =
                (from == Crop || from == TiltShift) && (to == Horizon || to == Keystoning);
            QTest::addRow("%s to %s", qPrintable(from), qPrintable(to))
                << from << to << (isKept ? 0 : 1);
        }
    }
}

void TestCorrectionModuleHost::takingOverAppliesOnce()
{
    QFETCH(QString, from);
    QFETCH(QString, to);
    const auto *first = static_cast<FakeModule *>(m_host->module(from));
    const auto *second = static_cast<FakeModule *>(m_host->module(to));
    QSignalSpy changed(m_host.get(), &CCorrectionModuleHost::correctionOrModuleStateIsChanged);
    act(from, UserAction::SpecificCorrectionActivated);
    act(to, UserAction::SpecificCorrectionActivated);
    QTEST(first->applied, "applied");
    QCOMPARE(m_host->currentCorrectionID(), to);
    QVERIFY(first->isModuleEnabled() && second->isModuleEnabled());
    QCOMPARE(changed.count(), 2);

    act(to, UserAction::CorrectionApplyed);
    QCOMPARE(second->applied, 1);
    QCOMPARE(m_host->currentCorrectionID(), CorrectionIds::None);
}

void TestCorrectionModuleHost::resetAllSwitchesOff()
{
    act(CorrectionIds::Horizon, UserAction::SpecificCorrectionActivated);
    m_horizon->value = 3;
    act(CorrectionIds::None, UserAction::ResetAll);
    QVERIFY(!m_host->isAnyModuleEnabled());
    QCOMPARE(m_horizon->value, 0);
    QCOMPARE(m_horizon->applied, 0);
}

void TestCorrectionModuleHost::cancelGoesBackToTheOpening()
{
    m_horizon->value = 3;
    act(CorrectionIds::Horizon, UserAction::SpecificCorrectionActivated);
    m_horizon->value = 8;
    QVERIFY(m_host->cancelCurrentCorrection());
    QCOMPARE(m_horizon->value, 3);
    QCOMPARE(m_host->currentCorrectionID(), CorrectionIds::None);
    QCOMPARE(CUndoController::instance().stack()->undoText(), "Cancel of Horizon");
    QVERIFY(!m_host->cancelCurrentCorrection());
}

void TestCorrectionModuleHost::cancelAfterUndo()
{
    CUndoController &undo = CUndoController::instance();
    m_horizon->value = 3;
    act(CorrectionIds::Horizon, UserAction::SpecificCorrectionActivated);
    undo.createUndoCommand("Opened");
    m_horizon->value = 8;
    undo.createUndoCommand("Moved");
    act(CorrectionIds::Horizon, UserAction::CorrectionApplyed);
    undo.createUndoCommand("Applied");

    undo.undo(); // opens the tool again
    QCOMPARE(m_host->currentCorrectionID(), CorrectionIds::Horizon);
    QCOMPARE(m_horizon->value, 8);
    QVERIFY(m_host->cancelCurrentCorrection());
    QCOMPARE(m_horizon->value, 3);
}

void TestCorrectionModuleHost::itemsOutliveNoScene()
{
    QGraphicsItemGroup *group = m_host->sceneItemGroup(CorrectionIds::Horizon);
    QVERIFY(group && !group->isVisible());
    QCOMPARE(m_host->sceneItemGroup(CorrectionIds::Horizon), group);
    m_scene.reset();
    QVERIFY(!m_host->sceneItemGroup(CorrectionIds::Horizon));
    m_host->resetForNewImage();
}

void TestCorrectionModuleHost::plainBarHasItsTexts()
{
    const CBaseCorrectionToolPane bar(nullptr, m_host.get(), CorrectionIds::Horizon);
    QCOMPARE(bar.findChild<QPushButton *>("applyButton")->text(), "Apply");
    QCOMPARE(bar.findChild<QPushButton *>("resetButton")->text(), "Reset");
}

TEST_CLASS(TestCorrectionModuleHost)
#include "tst_correctionmodulehost.moc"
