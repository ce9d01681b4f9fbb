#include "horizonsettings.h"

#include "bridge/enginekeys.h"
#include "controls/bubblesliders.h"
#include "corrections/correctionmodulehostinterface.h"
#include "horizoncorrection.h"
#include "kit/messagebox.h"
#include "processing/iprocessengine.h"

#include <QApplication>
#include <QVBoxLayout>

using Horizon::Tool;

namespace {

struct LineTool
{
    QString action;
    const char *direction; // as the undo steps call it
};
// In the order of their buttons
const LineTool kLineTools[] = {{HorizonActions::LevelLine, "horizontal"},
                               {HorizonActions::PlumbLine, "vertical"}};

} // namespace

CHorizonSettings::CHorizonSettings(CHorizonCorrection &module, QWidget *parent)
    : CBaseCorrectionSettings(module, parent),
      m_module(module),
      m_tools(createTools("horizonAutoTool",
                          {{"horizonHTool", ":/icons/horizon/horizon_horizontal", 56},
                           {"horizonVTool", ":/icons/horizon/horizon_vertical", 55}})),
      m_angle(new CFloatBubbleCESlider)
{
    m_angle->setObjectName("angleSlider");
    m_angle->initialize({{}, -900, 900, 0, 1, -90.0, 90.0});
    setUpSlider(*m_angle, CeKeys::KeystoningHorizon, "{458CC6CE-F79A-4561-A117-E4151AE9F56D}");
    setAdditionalOptions(m_angle);

    QVBoxLayout *layout = createColumn(this, {kIndent, 0, 0, 6});
    layout->addWidget(m_tools);
    layout->addSpacing(9);
    layout->addWidget(m_angle);
    layout->addStretch();

    connect(&module, &CHorizonCorrection::onRotationAngleWasChanged, this,
            &CHorizonSettings::setRotationAngle);
    retranslate();
}

void CHorizonSettings::modulesStateWasChanged()
{
    const Tool tool = m_module.isModuleEnabled() ? m_module.tool() : Tool::None;
    const int button = tool == Tool::LevelLine ? 0 : tool == Tool::PlumbLine ? 1 : -1;
    const bool isCurrent = m_module.isCurrentCorrection();
    m_tools->showTools(isCurrent ? button : -1, isCurrent ? -1 : button);
    m_tools->showAutomatic(tool == Tool::Automatic);
}

void CHorizonSettings::setRotationAngle(double angle)
{
    m_angle->setValue(angle, false);
}

void CHorizonSettings::sliderValueChanged(CCEDualString parameter, double angle)
{
    makeUserSliderAction(parameter);
    m_module.setRotationAngle(angle);
}

void CHorizonSettings::onToolClicked(int tool, bool on)
{
    if (on)
        act(UserAction::SpecificCorrectionActivated, kLineTools[tool].action);
    else
        act(UserAction::CorrectionCancel);
    emit onCreateUndoCommand(
        QString("%1 %2 correction").arg(on ? "Activate" : "Apply", kLineTools[tool].direction));
}

void CHorizonSettings::onAutoClicked(bool on)
{
    if (on && !m_module.isAutoAngleAvailable()) {
        CMessageBox::warning(QApplication::activeWindow(),
                             tr("The horizon of this image could not be automatically corrected."));
        return;
    }
    act(UserAction::SpecificCorrectionActivated,
        on ? HorizonActions::Automatic : HorizonActions::None);
    act(UserAction::CorrectionApplyed);
    emit onCreateUndoCommand(on ? "Activate auto correction" : "Deactivate auto correction");
}

void CHorizonSettings::retranslate()
{
    m_tools->setTexts(tr("Auto"), {tr("Horizontal level"), tr("Vertical level")});
    m_angle->setTitle(tr("Rotation"));
}
