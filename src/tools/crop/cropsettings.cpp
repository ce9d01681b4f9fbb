#include "cropsettings.h"

#include "controls/arwidget.h"
#include "controls/buttons.h"
#include "corrections/correctionmodulehostinterface.h"
#include "cropcorrection.h"
#include "processing/iprocessengine.h"
#include "utils/log.h"

#include <QCheckBox>
#include <QComboBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QToolButton>

CCropSettings::CCropSettings(CCropCorrection &module, QWidget *parent)
    : CBaseCorrectionSettings(module, parent),
      m_module(module),
      m_tools(createTools("cropAutoTool", {{"cropTool", ":/icons/crop/crop", 40}})),
      m_ratioLabel(new QLabel(this)),
      m_ratio(new ARWidget(this)),
      m_constrain(new QCheckBox(this))
{
    setProperty("ShowHideController", false);
    createControls();
    retranslate();
    connect(m_ratio, &ARWidget::aspectRatioChanged, this,
            &CCropSettings::onAspectRatioChangedManually);
    connect(m_constrain, &QCheckBox::toggled, this,
            &CCropSettings::onConstrainToImageChangedManually);
}

void CCropSettings::createControls()
{
    m_ratio->setObjectName("comboBoxAspectRatio");
    m_ratio->setFixedWidth(187);
    m_ratioLabel->setBuddy(m_ratio->comboBox()); // names it for screen readers
    m_constrain->setObjectName("cbConstrainToImage");

    auto *ratio = new QHBoxLayout;
    ratio->setSpacing(0);
    ratio->addWidget(m_ratioLabel);
    ratio->addStretch();
    ratio->addWidget(m_ratio);
    QVBoxLayout *layout = createColumn(this, {kIndent, 0, 0, 0});
    layout->setSpacing(14);
    layout->addWidget(m_tools);
    layout->addLayout(ratio);
    layout->addWidget(m_constrain);
    layout->addStretch();
}

void CCropSettings::retranslate()
{
    m_tools->setTexts(tr("Auto"), {tr("Crop (C)")});
    m_ratioLabel->setText(tr("Aspect Ratio"));
    m_constrain->setText(tr("Constrain to image"));

    m_ratio->setAspectRatios({{tr("Unconstrained"), AspectRatio::kUnconstrained},
                              {tr("Preserve"), AspectRatio::kPreserve},
                              {"16/9", 16.0 / 9},
                              {"5/4", 5.0 / 4},
                              {"5/2", 5.0 / 2},
                              {"2/1", 2},
                              {"3/2", 3.0 / 2},
                              {"4/3", 4.0 / 3},
                              {"1/1", 1}});
    modulesStateWasChanged();
}

QString CCropSettings::aspectRatioText() const
{
    return m_ratio->currentAspectRatioToString();
}

// ---- What the user does

void CCropSettings::onAutoClicked(bool activate)
{
    if (activate)
        act(UserAction::AdditionalControlTouched, CropActions::AutoCrop);
    else
        act(UserAction::SpecificCorrectionActivated, CropActions::NoneCrop);
    act(UserAction::CorrectionApplyed);
    emit onCreateUndoCommand(activate ? "Correction type changed" : "Reset auto correction");
}

void CCropSettings::onToolClicked(int, bool activate)
{
    if (activate)
        act(UserAction::SpecificCorrectionActivated, CropActions::ManualCrop);
    else
        act(UserAction::CorrectionCancel);
    emit onCreateUndoCommand(activate ? "Crop correction is activated"
                                      : "Crop correction is applied");
}

void CCropSettings::onAspectRatioChangedManually(double ratio)
{
    if (!CHECK("CCropSettings::onAspectRatioChangedManually",
               ratio >= 0 || ratio == AspectRatio::kUnconstrained, "Invalid ratio"))
        return;
    act(UserAction::AdditionalControlTouched, QString::number(ratio));
    if (!m_ratio->comboBox()->hasFocus()) // else it was reached by Tab, and is used by keys
        m_module.takeKeyboard();
    emit onCreateUndoCommand("Aspect ratio changed");
}

void CCropSettings::onConstrainToImageChangedManually(bool constrain)
{
    act(UserAction::AdditionalControlTouched,
        constrain ? CropActions::ConstrainToImage : CropActions::FreeToImage);
    emit onCreateUndoCommand(constrain ? "Crop constrain to image - on"
                                       : "Crop constrain to image - off");
}

// ---- What the module is like

void CCropSettings::modulesStateWasChanged()
{
    const bool isShapeChanging = m_module.isShapeChanging();
    m_tools->automaticButton()->setEnabled(!isShapeChanging);
    m_tools->automaticButton()->setToolTip(
        isShapeChanging ? tr("Automatic mode is only available for Perspective and Horizon tool")
                        : QString());
    m_constrain->setEnabled(!isShapeChanging && m_module.canConstrainToImage());

    m_tools->showAutomatic(m_module.isModuleEnabled() &&
                           m_module.cropType() == CropType::Automatic);
    const bool isOpen = m_module.isCurrentCorrection() && m_module.cropType() == CropType::Manual;
    m_tools->showTools(isOpen ? 0 : -1, -1);
    setCheckedSilently(*m_constrain, m_module.isConstrainedToImage());
    showRatio();
}

// The list has each shape once, mostly lying.
void CCropSettings::showRatio()
{
    const double ratio = m_module.currentRatio();
    m_ratio->setCurrentAspectRatio(ratio);
    if (ratio > 0 && !m_module.isRatioEqual(m_ratio->currentAspectRatio(), ratio))
        m_ratio->setCurrentAspectRatio(1 / ratio);
}
