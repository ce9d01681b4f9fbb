#include "keystoningsettings.h"

#include "bridge/enginekeys.h"
#include "controls/bubblesliders.h"
#include "controls/styledcombobox.h"
#include "corrections/correctioninfowidget.h"
#include "corrections/correctionmodulehostinterface.h"
#include "keystoningcorrection.h"
#include "kit/messagebox.h"

#include <QApplication>
#include <QLabel>
#include <QScopedValueRollback>
#include <QVBoxLayout>

#include <algorithm>
#include <iterator>

using namespace Keystoning;

namespace {

const QString kAutoModeKey = "ui.autoMode";
const TSliderDescription<int> kTilt{{}, -125, 125};

struct Tool
{
    Mode displayedMode;
    const char *direction; // as the undo steps call it
};
constexpr Tool kTools[] = {
    {Mode::VerticalLines, "vertical"},
    {Mode::HorizontalLines, "horizontal"},
    {Mode::Rectangle, "rectangle"},
    {Mode::EightPoints, "8 points"},
};
constexpr Mode kAutoModes[] = {Mode::AutoFull, Mode::AutoVertical, Mode::AutoHorizontal};

int toolOf(Mode displayedMode)
{
    const auto found = std::find_if(std::begin(kTools), std::end(kTools), [=](const Tool &tool) {
        return tool.displayedMode == displayedMode;
    });
    return found == std::end(kTools) ? -1 : int(found - kTools);
}

} // namespace

CKeystoningSettings::CKeystoningSettings(CKeystoningCorrection &module, QWidget *parent)
    : CBaseCorrectionSettings(module, parent),
      m_module(module),
      m_tools(createTools("keystoningAutoTool",
                          {{"verticalTool", ":/icons/perspective/perspective_verticals", 53},
                           {"horizontalTool", ":/icons/perspective/perspective_horizontals", 52},
                           {"rectTool", ":/icons/perspective/perspective_4points", 52},
                           {"pointTool", ":/icons/perspective/perspective_8points", 53}})),
      m_info(createInfoWidget()),
      m_autoModeLabel(new QLabel),
      m_autoMode(new CStyledComboBox)
{
    setProperty("GUID", "{29BF2760-C65B-4834-95DC-34C98D54025B}");
    QVBoxLayout *layout = createColumn(this, {kIndent, 0, 0, 0});
    layout->addWidget(m_tools);
    layout->addSpacing(9);
    layout->addWidget(m_info);
    addSlider(CeKeys::KeystoningBlendingIntensity, {{}, 0, 100, 100},
              "{AA0878D1-300A-4C8F-809B-B13CF149BB1F}", layout);
    layout->addSpacing(11);
    createAutoModes(layout);

    auto *additional = new QWidget;
    setAdditionalOptions(additional);
    layout->addWidget(additional);
    QVBoxLayout *options = createColumn(additional, {0, 11, 0, 6});
    addSlider(CeKeys::KeystoningUpDown, kTilt, "{4AF511D8-2266-496C-B94E-D5B821F36D71}", options);
    addSlider(CeKeys::KeystoningLeftRight, kTilt, "{0A2CB85E-2C2E-4C11-B509-A83EB75BFDB6}",
              options);
    addSlider(CeKeys::KeystoningHVRatio, {{}, -100, 100}, "{60EB1476-43AE-435F-81AC-EFCC139420A6}",
              options);
    layout->addStretch();

    retranslate();
}

void CKeystoningSettings::addSlider(CCEDualString parameter, const TSliderDescription<int> &range,
                                    const char *guid, QVBoxLayout *layout)
{
    auto *slider = new CIntegerBubbleCESlider;
    slider->initialize(range);
    setUpSlider(*slider, parameter, guid);
    layout->addWidget(slider);
    m_sliders.append(slider);
}

void CKeystoningSettings::createAutoModes(QVBoxLayout *layout)
{
    m_autoMode->setObjectName("cbAutoCorrectMode");
    m_autoMode->setFixedWidth(187);
    m_autoMode->addItems(QStringList(std::size(kAutoModes)));
    m_autoModeLabel->setBuddy(m_autoMode);
    auto *row = new QHBoxLayout;
    row->addWidget(m_autoModeLabel);
    row->addStretch();
    row->addWidget(m_autoMode);
    layout->addLayout(row);
    connect(m_autoMode, &QComboBox::activated, this, &CKeystoningSettings::onAutoModeChosen);
}

// ---- What is shown

void CKeystoningSettings::modulesStateWasChanged()
{
    const Mode mode = m_module.displayedMode();
    const int tool = m_module.isModuleEnabled() ? toolOf(mode) : -1;
    const bool isCurrent = m_module.isCurrentCorrection();
    m_tools->showTools(isCurrent ? tool : -1, isCurrent ? -1 : tool);

    m_tools->showAutomatic(isAutomaticInForce());
    if (isAutomaticInForce())
        setCurrentAutoMode(mode);
    if (!m_sliderMoves)
        showSliderValues();
}

// False when a slider has changed what it found.
bool CKeystoningSettings::isAutomaticInForce() const
{
    return m_module.isModuleEnabled() && isAutomatic(m_module.displayedMode()) &&
           !host()->processEngine()->getCEParameter(CeKeys::KeystoningChangedBySlider).AsBool();
}

void CKeystoningSettings::showSliderValues()
{
    if (!m_module.isModuleEnabled())
        return; // the module keeps the values until it is on again
    const IProcessEngine &engine = *host()->processEngine();
    for (CIntegerBubbleCESlider *slider : m_sliders) {
        const auto [key, sign] = mapSliderParamsAccordingRotation(slider->getCEParameter(),
                                                                  engine.currentImageOrientation());
        if (const Juv::Value value = engine.getCEParameter(key); value.IsNumber())
            slider->setValue(sign * value.AsInt(), false);
    }
}

void CKeystoningSettings::resetWidgetControls()
{
    setCurrentAutoMode(Mode::AutoFull);
    CBaseCorrectionSettings::resetWidgetControls();
}

// ---- What the user does

void CKeystoningSettings::onToolClicked(int tool, bool on)
{
    const Mode mode =
        turned(kTools[tool].displayedMode, host()->processEngine()->currentImageOrientation());
    if (on)
        act(UserAction::SpecificCorrectionActivated, toString(mode));
    else
        act(UserAction::CorrectionCancel);
    emit onCreateUndoCommand(
        QString("%1 %2 correction").arg(on ? "Activate" : "Apply", kTools[tool].direction));
}

void CKeystoningSettings::onAutoClicked(bool on)
{
    if (on) {
        if (applyAutoCorrection())
            emit onCreateUndoCommand("Apply auto correction");
        return;
    }
    act(UserAction::SpecificCorrectionActivated, toString(Mode::None));
    act(UserAction::CorrectionApplyed);
    emit onCreateUndoCommand("Reset auto correction");
}

void CKeystoningSettings::onAutoModeChosen()
{
    if (isAutomaticInForce() && !applyAutoCorrection()) {
        setCurrentAutoMode(m_module.displayedMode());
        return;
    }
    emit onCreateUndoCommand(
        QString("Perspective auto mode changed to %1").arg(m_autoMode->currentText()));
}

bool CKeystoningSettings::applyAutoCorrection()
{
    const Mode mode = currentAutoMode();
    if (!m_module.isAutoCorrectionAvalable(mode)) {
        CMessageBox::warning(
            QApplication::activeWindow(),
            tr("The perspective of this image could not be automatically corrected."));
        return false;
    }
    if (!m_module.isModuleEnabled()) // else the lines found earlier come back, and may lean by now
        act(UserAction::SpecificCorrectionActivated, toString(Mode::None));
    act(UserAction::SpecificCorrectionActivated, toString(mode));
    act(UserAction::CorrectionApplyed);
    return true;
}

void CKeystoningSettings::sliderValueChanged(CCEDualString parameter, int value)
{
    {
        const QScopedValueRollback moves(m_sliderMoves, true);
        const auto [key, sign] = mapSliderParamsAccordingRotation(
            parameter, host()->processEngine()->currentImageOrientation());
        CBaseCorrectionSettings::sliderValueChanged(key, sign * value);
    }
    modulesStateWasChanged();
}

Mode CKeystoningSettings::currentAutoMode() const
{
    return kAutoModes[std::max(0, m_autoMode->currentIndex())];
}

void CKeystoningSettings::setCurrentAutoMode(Mode mode)
{
    const auto found = std::find(std::begin(kAutoModes), std::end(kAutoModes), mode);
    if (found != std::end(kAutoModes))
        m_autoMode->setCurrentIndex(int(found - kAutoModes));
}

// ---- Texts and state

void CKeystoningSettings::retranslate()
{
    m_tools->setTexts(tr("Auto"), {tr("Force vertical parallel"), tr("Force horizontal parallel"),
                                   tr("Force Rectangle"), tr("8 points")});
    m_autoModeLabel->setText(tr("Auto correct"));
    const QStringList modes{tr("Verticals & Horizontals"), tr("Verticals only"),
                            tr("Horizontals only")};
    for (int i = 0; i < modes.size(); ++i)
        m_autoMode->setItemText(i, modes[i]);
    const QStringList titles{tr("Intensity"), tr("Up / Down"), tr("Left / Right"),
                             tr("Horizontal / Vertical Ratio")};
    for (int i = 0; i < titles.size(); ++i)
        m_sliders[i]->setTitle(titles[i]);
    m_info->setMessage(tr("EXIF data present in this image did not allow for a fully automated "
                          "correction. Please use the \"Ratio\" slider to more accurately recover "
                          "the proportions of the image."));
    m_info->setLink(tr("OK"), "ok");
}

QByteArray CKeystoningSettings::serializeExclusive()
{
    return writeStates({{kAutoModeKey, m_autoMode->currentIndex()}});
}

void CKeystoningSettings::deserializeExclusive(const QByteArray &data, bool, const QString &)
{
    const int index = readStates(data).value(kAutoModeKey, -1).toInt();
    if (index >= 0 && index < m_autoMode->count())
        m_autoMode->setCurrentIndex(index);
}
