#include "bridge/enginekeys.h"
#include "bridge/sharednames.h"
#include "editor/basecorrectionmodule.h"
#include "editor/basegraphicsscene.h"
#include "editor/correctionmodulehost.h"
#include "editor/undocontroller.h"
#include "support/fakeprocessengine.h"
#include "support/testsuite.h"

#include <QGraphicsItemGroup>
#include <QSignalSpy>
#include <QTest>

namespace {

/// Its whole state is one number.
class FakeModule : public CBaseCorrectionModule
{
public:
    explicit FakeModule(const QString &id) : CBaseCorrectionModule(0), m_id(id) {}

    int value = 0;
    int applied = 0;

    QString identifier() const override { return m_id; }
    QString title() const override { return m_id; }
    bool isToolBasedCorrection() const override { return true; }
    QByteArray serialize() const override { return QByteArray::number(value); }
    void deserialize(const QByteArray &state, bool, const QString &) override
    {
        value = state.toInt();
    }
    void setModuleEnabled(bool enabled, const QStringList &) override
    {
        storeModuleEnabled(enabled);
    }
    void activateCorrection(const QString &) override {}
    void apply(bool *) override { ++applied; }
    void resetModule(bool) override { value = 0; }
    CBaseCorrectionSettings *createSettingsWidget(QWidget *) override { return nullptr; }

protected:
    void doInitialize() override {}

private:
    QString m_id;
};

} // namespace

class TestCorrectionModuleHost : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();
    void takingOverAppliesOnce();
    void cancelGoesBackToTheOpening();
    void cancelAfterUndo();
    void itemsOutliveNoScene();

private:
    void act(const QString &module, const QString &action)
    {
        m_host->makeAction(module, action, {});
    }

    std::unique_ptr<FakeProcessEngine> m_engine;
    std::unique_ptr<CBaseGraphicsScene> m_scene;
    std::unique_ptr<CCorrectionModuleHost> m_host;
    FakeModule *m_horizon = nullptr;
    FakeModule *m_perspective = nullptr;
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
    m_perspective = static_cast<FakeModule *>(m_host->module(CorrectionIds::Keystoning));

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

void TestCorrectionModuleHost::takingOverAppliesOnce()
{
    QSignalSpy changed(m_horizon, &CBaseCorrectionModule::correctionOrModuleStateIsChanged);
    act(CorrectionIds::Keystoning, UserActions::SpecificCorrectionActivated);
    act(CorrectionIds::Horizon, UserActions::SpecificCorrectionActivated);
    QCOMPARE(m_perspective->applied, 1);
    QCOMPARE(m_host->currentCorrectionID(), CorrectionIds::Horizon);
    QVERIFY(m_perspective->isModuleEnabled());
    QCOMPARE(changed.count(), 2);

    act(CorrectionIds::Horizon, UserActions::CorrectionApplyed);
    QCOMPARE(m_horizon->applied, 1);
    QCOMPARE(m_host->currentCorrectionID(), CorrectionIds::None);

    act(CorrectionIds::None, UserActions::ResetAll);
    QVERIFY(!m_host->isAnyModuleEnabled());
}

void TestCorrectionModuleHost::cancelGoesBackToTheOpening()
{
    m_horizon->value = 3;
    act(CorrectionIds::Horizon, UserActions::SpecificCorrectionActivated);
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
    act(CorrectionIds::Horizon, UserActions::SpecificCorrectionActivated);
    undo.createUndoCommand("Opened");
    m_horizon->value = 8;
    act(CorrectionIds::Horizon, UserActions::CorrectionApplyed);
    undo.createUndoCommand("Applied");

    undo.undo(); // opens the tool again, with 3
    QCOMPARE(m_host->currentCorrectionID(), CorrectionIds::Horizon);
    m_horizon->value = 5;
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

TEST_CLASS(TestCorrectionModuleHost)
#include "tst_correctionmodulehost.moc"
