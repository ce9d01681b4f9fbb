#include "bridge/enginekeys.h"
#include "controls/bubblesliders.h"
#include "corrections/basecorrectionsettings.h"
#include "corrections/correctionids.h"
#include "corrections/correctionmodulehost.h"
#include "corrections/outsidepanelwidget.h"
#include "plainmodule.h"
#include "support/fakeprocessengine.h"
#include "support/testsuite.h"
#include "utils/settings.h"

#include <QCheckBox>
#include <QLabel>
#include <QPushButton>
#include <QSignalSpy>
#include <QTest>
#include <QToolButton>

using JUV_NAMESPACE::CSettings;

namespace {

class FakePanel : public CBaseCorrectionSettings
{
public:
    using CBaseCorrectionSettings::CBaseCorrectionSettings;

    bool optionsShown = false;

    void modulesStateWasChanged() override {}
    void onShowAdditionalOptions(bool show) override { optionsShown = show; }
};

class FakeModule : public PlainModule
{
public:
    using PlainModule::PlainModule;

    QString language = "English";
    int resets = 0;

    QString title() const override { return language; }
    void resetModule(bool) override { ++resets; }
    CBaseCorrectionSettings *createSettingsWidget(QWidget *parent) override
    {
        return new FakePanel(*this, parent);
    }
};

} // namespace

class TestOutsidePanelWidget : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();
    void clicksBecomeActionsAndSteps();
    void foldingSurvivesARestart();
    void statesSurviveALanguageChange();
    void damagedStatesChangeNothing();
    void pictureFollowsTheSlider();

private:
    void createFrame();
    template <typename Widget>
    Widget *control(const char *name) const
    {
        return m_frame->findChild<Widget *>(name);
    }

    std::unique_ptr<FakeProcessEngine> m_engine;
    std::unique_ptr<CCorrectionModuleHost> m_host;
    std::unique_ptr<COutsidePanelWidget> m_frame;
    FakeModule *m_module;
    FakePanel *m_panel;
};

void TestOutsidePanelWidget::init()
{
    for (const char *folded : {"app_correctionExpanded", "app_correctionAdditionalOptions"})
        CSettings().remove(folded + CorrectionIds::Distortion);
    m_engine = std::make_unique<FakeProcessEngine>();
    m_host = std::make_unique<CCorrectionModuleHost>(m_engine.get(), nullptr);
    auto module = std::make_unique<FakeModule>(CorrectionIds::Distortion);
    m_module = module.get();
    m_host->addCorrectionModule(std::move(module));
    createFrame();
}

void TestOutsidePanelWidget::cleanup()
{
    m_frame.reset();
    m_host.reset();
}

void TestOutsidePanelWidget::createFrame()
{
    m_frame.reset();
    m_frame = std::make_unique<COutsidePanelWidget>();
    m_panel = static_cast<FakePanel *>(m_frame->setCorrectionModule(m_module, m_host.get()));
    m_frame->show();
}

void TestOutsidePanelWidget::clicksBecomeActionsAndSteps()
{
    const QSignalSpy steps(m_frame.get(), &COutsidePanelWidget::onCreateUndoCommand);
    control<QCheckBox>("checkBoxEnabled")->toggle(); // as screen readers do
    QVERIFY(m_module->isModuleEnabled() && m_frame->isModuleEnabled());
    control<QPushButton>("pushButtonReset")->click();
    QCOMPARE(m_module->resets, 1);

    m_module->setModuleEnabled(false, false);
    m_frame->onCorrectionOrModuleStateChanged();
    QVERIFY(!control<QCheckBox>("checkBoxEnabled")->isChecked());
    QCOMPARE(steps, (QList<QVariantList>{{"Module enabled"}, {"Reset module"}}));
}

void TestOutsidePanelWidget::foldingSurvivesARestart()
{
    QVERIFY(m_panel->isVisible() && m_panel->optionsShown);
    control<QToolButton>("toolButtonAdditionalOptions")->click();
    control<QCheckBox>("checkBoxExpanded")->click();
    QVERIFY(!m_panel->isVisible());
    createFrame();
    QVERIFY(!m_panel->isVisible() && !m_panel->optionsShown);
    emit m_panel->showBottomControls(); // as each reset does
    QVERIFY(!control<QToolButton>("toolButtonAdditionalOptions")->isVisible());
    control<QToolButton>("toolButtonAdditionalOptions")->click();
    control<QCheckBox>("checkBoxExpanded")->click();
    QVERIFY(m_panel->isVisible() && m_panel->optionsShown);
}

void TestOutsidePanelWidget::statesSurviveALanguageChange()
{
    m_frame->setProperty("GUID", m_frame->property("GUID").toString() + "Distortion");
    m_frame->onHideShowAdditionalOptions();
    const QByteArray state = m_frame->serialize();
    m_frame->onHideShowAdditionalOptions();

    m_module->language = "Deutsch";
    QEvent change(QEvent::LanguageChange);
    QApplication::sendEvent(m_frame.get(), &change);
    QCOMPARE(control<QLabel>("labelWidgetName")->text(), "Deutsch");
    m_frame->deserialize(state, false, {});
    QVERIFY(!m_panel->optionsShown);
}

void TestOutsidePanelWidget::damagedStatesChangeNothing()
{
    control<QCheckBox>("checkBoxEnabled")->setChecked(true);
    const QByteArray before = m_frame->serializeExclusive();
    for (const QByteArray &damaged : {QByteArray(), before.left(20), writeStates({{"other", 1}})}) {
        m_frame->deserializeExclusive(damaged, false, {});
        QCOMPARE(m_frame->serializeExclusive(), before);
    }
}

void TestOutsidePanelWidget::pictureFollowsTheSlider()
{
    FakePanel panel(*m_module, nullptr);
    CFloatBubbleCESlider slider(&panel);
    slider.initialize({"Intensity", 0, 100, 100, 1, 0.0, 1.0});
    slider.setCEParameter(CeKeys::DistortionIntensity);
    connect(&slider, qOverload<CCEDualString, double>(&CESlider::parameterChanged), &panel,
            qOverload<CCEDualString, double>(&CBaseCorrectionSettings::sliderValueChanged));
    QSignalSpy actions(m_host.get(), &CCorrectionModuleHost::correctionOrModuleStateIsChanged);

    slider.setVisualValue(40);
    QCOMPARE(m_engine->getCEParameter(CeKeys::DistortionIntensity).AsDouble(), 0.4);
    QVERIFY(m_engine->requests.contains("processLoResResultImage"));
    QCOMPARE(actions.count(), 1);

    panel.moduleReseted(); // moves the slider, but isn't the user
    QCOMPARE(m_engine->getCEParameter(CeKeys::DistortionIntensity).AsDouble(), 1.0);
    QCOMPARE(actions.count(), 1);

    m_engine->requests.clear();
    panel.sliderValueChanged(CeKeys::DistortionIntensity, 1.0);
    QVERIFY(m_engine->requests.isEmpty()); // nothing new to see
}

TEST_CLASS(TestOutsidePanelWidget)
#include "tst_outsidepanelwidget.moc"
