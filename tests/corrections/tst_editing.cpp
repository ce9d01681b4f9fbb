#include "bridge/enginekeys.h"
#include "corrections/correctionids.h"
#include "corrections/correctionmodulehost.h"
#include "corrections/customundocommands.h"
#include "editor/undocontroller.h"
#include "plainmodule.h"
#include "processing/opened.h"
#include "support/testsuite.h"

namespace {

const CCEDualString kSlider = CeKeys::KeystoningUpDown;

/// A tool with one slider.
class SliderModule : public PlainModule
{
public:
    using PlainModule::PlainModule;

    QByteArray serialize() const override
    {
        return QByteArray::number(host()->processEngine()->getCEParameter(kSlider).AsInt());
    }
    void deserialize(const QByteArray &state, bool, const QString &) override
    {
        host()->processEngine()->changeCEPropertyInt(kSlider, state.toInt());
    }
};

} // namespace

/// Steps, tools and the engine together, while pictures are rendered.
class TestEditing : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();
    void dragIsOneStep();
    void cancelledToolLeavesNoTrace();

private:
    QImage picture()
    {
        m_opened->settle();
        m_opened->engine.processLoResResultImage(true);
        return m_opened->nextResult().pixmap.toImage();
    }
    /// Each value is rendered before the next one comes.
    void drag(std::initializer_list<int> values)
    {
        for (const int value : values) {
            m_opened->engine.changeCEPropertyInt(kSlider, value);
            m_opened->nextResult();
            QTest::qWait(60); // for the values that the engine computes
        }
    }
    int value() const { return m_opened->engine.getCEParameter(kSlider).AsInt(); }

    CUndoController &m_undo = CUndoController::instance();
    std::unique_ptr<Opened> m_opened;
    std::unique_ptr<CCorrectionModuleHost> m_host;
};

void TestEditing::init()
{
    m_opened = std::make_unique<Opened>(1, Juv::Size{600, 400});
    CProcessEngine &engine = m_opened->engine;
    engine.addCEDictionaryParameters({{"KeystoningActive", true}, {"KeystoningUpDown", 0}});
    m_opened->nextResult();
    m_host = std::make_unique<CCorrectionModuleHost>(&engine, nullptr);
    m_host->addCorrectionModule(std::make_unique<SliderModule>(CorrectionIds::Keystoning));

    m_undo.setProcessEngine(&engine);
    m_undo.registerObject(&engine);
    m_undo.registerObject(m_host.get());
    m_undo.resetUndoStack();
    m_undo.createUndoCommand();
    connect(&engine, &IProcessEngine::transformOutParamsChanged, &m_undo,
            &CUndoController::onUpdateLastCommand);
}

void TestEditing::cleanup()
{
    m_undo.resetUndoStack();
    m_undo.unregisterObject(m_host.get());
    m_undo.unregisterObject(&m_opened->engine);
    m_undo.setProcessEngine(nullptr);
    m_host.reset();
    m_opened.reset();
}

void TestEditing::dragIsOneStep()
{
    const QImage before = picture();
    drag({20, 50});
    m_undo.pushUndoCommand(new CSliderCustomUndoCommnd("Slider value changed", kSlider));
    QCOMPARE(value(), 50);
    QCOMPARE(m_undo.stack()->count(), 1);
    const QImage after = picture();
    QVERIFY(after != before);

    m_undo.undo();
    QCOMPARE(value(), 0);
    QCOMPARE(picture(), before);
    m_undo.redo();
    QCOMPARE(value(), 50);
    QCOMPARE(picture(), after);
}

void TestEditing::cancelledToolLeavesNoTrace()
{
    drag({20});
    m_undo.createUndoCommand("Earlier");
    const QImage before = picture();
    const auto act = [this](UserAction action) {
        m_host->makeAction(CorrectionIds::Keystoning, action, {});
    };
    act(UserAction::SpecificCorrectionActivated);
    m_undo.createUndoCommand("Opened");
    drag({40});
    m_undo.createUndoCommand("Moved");
    m_undo.undo();
    drag({60});
    QVERIFY(m_host->cancelCurrentCorrection());
    QCOMPARE(value(), 20);
    QCOMPARE(picture(), before);
    QCOMPARE(m_host->currentCorrectionID(), CorrectionIds::None);
}

TEST_CLASS(TestEditing)
#include "tst_editing.moc"
