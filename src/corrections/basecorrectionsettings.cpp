#include "basecorrectionsettings.h"

#include "basecorrectionmodule.h"
#include "controls/bubblesliders.h"
#include "correctioninfowidget.h"
#include "correctionmodulehostinterface.h"
#include "customundocommands.h"
#include "editor/undocontroller.h"
#include "processing/iprocessengine.h"
#include "utils/log.h"

#include <QEvent>
#include <QScopedValueRollback>
#include <QVBoxLayout>

CBaseCorrectionSettings::CBaseCorrectionSettings(CBaseCorrectionModule &module, QWidget *parent)
    : QWidget(parent), m_host(module.host()), m_name(module.identifier())
{
    setObjectName(m_name + "Settings");
    connect(&module, &CBaseCorrectionModule::resetModuleUI, this,
            &CBaseCorrectionSettings::moduleReseted);
    connect(&module, &CBaseCorrectionModule::resetForNewImageSignal, this,
            &CBaseCorrectionSettings::onResetForNewImage);
    connect(&module, &CBaseCorrectionModule::stateChanged, this,
            &CBaseCorrectionSettings::modulesStateWasChanged);
    connect(m_host, &ICorrectionModuleHost::correctionOrModuleStateIsChanged, this,
            &CBaseCorrectionSettings::modulesStateWasChanged);
    CUndoController &undo = CUndoController::instance();
    connect(this, &CBaseCorrectionSettings::onCreateUndoCommand, &undo,
            &CUndoController::createUndoCommand);
    connect(this, &CBaseCorrectionSettings::onPushUndoCommand, &undo,
            &CUndoController::pushUndoCommand);
}

void CBaseCorrectionSettings::changeEvent(QEvent *event)
{
    QWidget::changeEvent(event);
    if (event->type() == QEvent::LanguageChange)
        retranslate();
}

QVBoxLayout *CBaseCorrectionSettings::createColumn(QWidget *widget, const QMargins &margins)
{
    auto *column = new QVBoxLayout(widget);
    column->setSpacing(0);
    column->setContentsMargins(margins);
    return column;
}

bool CBaseCorrectionSettings::isAdditionalOptionsShown() const
{
    return !m_additionalOptions || m_additionalOptions->isVisible();
}

void CBaseCorrectionSettings::onShowAdditionalOptions(bool show)
{
    if (m_additionalOptions)
        m_additionalOptions->setVisible(show);
}

ToolButtonRow *CBaseCorrectionSettings::createTools(const char *autoName,
                                                    const QList<ToolButtonRow::Tool> &tools)
{
    auto *row = new ToolButtonRow(autoName, tools, this);
    connect(row, &ToolButtonRow::toolClicked, this, [this](int tool, bool on) {
        if (m_host->processEngine()->isPictureLoaded())
            onToolClicked(tool, on);
    });
    connect(row, &ToolButtonRow::automaticClicked, this, [this](bool on) {
        if (m_host->processEngine()->isPictureLoaded())
            onAutoClicked(on);
    });
    return row;
}

CorrectionInfoWidget *CBaseCorrectionSettings::createInfoWidget()
{
    m_infoWidget = new CorrectionInfoWidget(this);
    connect(m_infoWidget, &CorrectionInfoWidget::linkActivated, this,
            &CBaseCorrectionSettings::onInfoLinkWasClicked);
    return m_infoWidget;
}

bool CBaseCorrectionSettings::isInfoWidgetIsVisible() const
{
    return m_infoWidget && m_infoWidget->isVisibleTo(m_infoWidget->parentWidget());
}

QString CBaseCorrectionSettings::infoWidgetMessage() const
{
    return m_infoWidget ? m_infoWidget->message() : QString();
}

void CBaseCorrectionSettings::setUpSlider(CESlider &slider, CCEDualString parameter,
                                          const char *guid)
{
    slider.setProperty("GUID", guid);
    slider.setCEParameter(parameter);
    connect(&slider, qOverload<CCEDualString, int>(&CESlider::parameterChanged), this,
            qOverload<CCEDualString, int>(&CBaseCorrectionSettings::sliderValueChanged));
    connect(&slider, qOverload<CCEDualString, double>(&CESlider::parameterChanged), this,
            qOverload<CCEDualString, double>(&CBaseCorrectionSettings::sliderValueChanged));
    connect(&slider, &CESlider::valueChangedManually, this,
            &CBaseCorrectionSettings::onSliderValueChangedManually);
    connect(&slider, &CESlider::typingCancelled, &CUndoController::instance(),
            &CUndoController::dropChange);
}

void CBaseCorrectionSettings::sliderValueChanged(CCEDualString parameter, int value)
{
    changeParameter(parameter, [&](IProcessEngine &engine) {
        return engine.changeCEPropertyInt(parameter, value);
    });
}

void CBaseCorrectionSettings::sliderValueChanged(CCEDualString parameter, double value)
{
    changeParameter(parameter, [&](IProcessEngine &engine) {
        return engine.changeCEPropertyFloat(parameter, value);
    });
}

template <typename Change>
void CBaseCorrectionSettings::changeParameter(CCEDualString parameter, Change change)
{
    makeUserSliderAction(parameter);
    IProcessEngine *engine = m_host->processEngine();
    // Changes are collected before they are rendered, but the picture should follow the hand.
    if (engine && change(*engine))
        engine->processLoResResultImage(true);
}

void CBaseCorrectionSettings::onSliderValueChangedManually(CCEDualString parameter)
{
    emit onPushUndoCommand(new CSliderCustomUndoCommnd("Slider value changed", parameter));
}

void CBaseCorrectionSettings::actualizeSlidersVAlue()
{
    const QScopedValueRollback byProgram(m_byProgram, true);
    for (ColorBubbleCESlider *slider : findChildren<ColorBubbleCESlider *>())
        slider->actualizeValue();
}

void CBaseCorrectionSettings::moduleReseted()
{
    const QScopedValueRollback byProgram(m_byProgram, true);
    resetWidgetControls();
    resetColorSliders();
}

void CBaseCorrectionSettings::resetColorSliders()
{
    for (ColorBubbleCESlider *slider : findChildren<ColorBubbleCESlider *>())
        slider->reset();
}

void CBaseCorrectionSettings::resetWidgetControls()
{
    hideInfoWidget();
    modulesStateWasChanged();
}

void CBaseCorrectionSettings::hideInfoWidget()
{
    if (!m_infoWidget)
        return;
    m_infoWidget->hide();
    emit showBottomControls();
}

void CBaseCorrectionSettings::onToolWasActivated(bool activated)
{
    if (m_infoWidget)
        m_infoWidget->setVisible(activated && isFieldOfViewInfoNeeded());
}

void CBaseCorrectionSettings::onInfoLinkWasClicked()
{
    m_infoDismissed = true;
    hideInfoWidget();
}

// Only a camera's picture is expected to state its field of view.
bool CBaseCorrectionSettings::isFieldOfViewInfoNeeded() const
{
    const IProcessEngine *engine = m_infoDismissed ? nullptr : m_host->processEngine();
    return engine && !engine->isFieldOfViewWellEstimated() &&
           !engine->getInitialImageMetadataTagValue(Juv::Metadata::TagId::kMaker).isEmpty();
}

void CBaseCorrectionSettings::makeUserSliderAction(CCEDualString parameter)
{
    if (m_byProgram)
        return;
    CHECK("CBaseCorrectionSettings::makeUserSliderAction", !parameter.isEmpty());
    act(UserAction::AdditionalControlTouched, parameter.toString());
}

void CBaseCorrectionSettings::act(UserAction action, const QString &argument)
{
    m_host->makeAction(m_name, action, argument);
}
