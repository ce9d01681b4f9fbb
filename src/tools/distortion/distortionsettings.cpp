#include "distortionsettings.h"

#include "bridge/enginekeys.h"
#include "cafdeleteundocommand.h"
#include "cafdialog.h"
#include "calibration/afmodulesmanager.h"
#include "controls/bubblesliders.h"
#include "controls/buttons.h"
#include "corrections/correctioninfowidget.h"
#include "corrections/correctionmodulehostinterface.h"
#include "distortioncorrection.h"
#include "kit/messagebox.h"
#include "processing/iprocessengine.h"

#include <QButtonGroup>
#include <QFileInfo>
#include <QLabel>
#include <QToolButton>
#include <QVBoxLayout>

#include <iterator>

namespace {

struct Kind
{
    const char *name;
    QString action;
    const char *undoText;
};
// In the order of `DistortionKind`
const Kind kKinds[] = {
    {"toolButtonBarrel", DistortionActions::Barrel, "Activate barrel distortion"},
    {"toolButtonPincushion", DistortionActions::Pincushion, "Activate pincushion distortion"},
    {"toolButtonFishEye", DistortionActions::FishEye, "Activate fishEye distortion"},
};

void showText(QLabel *label, const QString &text)
{
    constexpr int kRoom = 225;
    const QString shown = label->fontMetrics().elidedText(text, Qt::ElideMiddle, kRoom);
    label->setText(shown);
    label->setToolTip(shown == text ? QString() : text);
    label->setVisible(!text.isEmpty());
}

} // namespace

CDistortionSettings::CDistortionSettings(CDistortionCorrection &module, QWidget *parent)
    : CBaseCorrectionSettings(module, parent),
      m_module(module),
      m_tools(createTools("autoDistortion",
                          {{"manualDistortion", ":/icons/distortion/distortion_manual", 40}})),
      m_info(createInfoWidget()),
      m_options(new QWidget(this)),
      m_kinds(new QButtonGroup(this))
{
    setProperty("ShowHideController", false);
    QVBoxLayout *layout = createColumn(this, {kIndent, 0, 0, 0});
    layout->addWidget(m_tools);
    layout->addWidget(m_info);
    layout->addWidget(m_options);
    layout->addStretch();

    setAdditionalOptions(m_options);
    QVBoxLayout *options = createColumn(m_options, {0, 9, 0, 6});
    options->addWidget(createAutomaticOptions());
    options->addWidget(createManualOptions());

    connect(m_kinds, &QButtonGroup::idToggled, this, [this](int kind, bool on) {
        if (on)
            chooseKind(kind);
    });
    // Before the preview is there, or the panels below would move up until then.
    connect(host()->processEngine(), &IProcessEngine::fileOpenCompleted, this,
            &CDistortionSettings::modulesStateWasChanged);
    retranslate();
}

QWidget *CDistortionSettings::createAutomaticOptions()
{
    m_autoOptions = new QWidget;
    m_autoIntensity = new CFloatBubbleCESlider;
    m_autoIntensity->initialize({{}, 0, 100, 100, 1, 0.0, 1.0});
    m_autoIntensity->setShowPositions(true);
    setUpSlider(*m_autoIntensity, CeKeys::DistortionIntensity,
                "{F233CA2A-0F18-4DA3-9E2E-4159796C3064}");
    m_camera = new QLabel;
    m_lens = new QLabel;
    m_original = new QLabel;

    QVBoxLayout *column = createColumn(m_autoOptions, {});
    column->addWidget(m_autoIntensity);
    column->addSpacing(4);
    for (QLabel *label : {m_camera, m_lens, m_original}) {
        column->addWidget(label);
        column->addSpacing(4);
    }
    return m_autoOptions;
}

QWidget *CDistortionSettings::createManualOptions()
{
    m_manualOptions = new QWidget;
    m_manualIntensity = new CFloatBubbleCESlider;
    m_manualIntensity->initialize({{}, 0, 100, 50, 1, 0.0, 1.0});
    m_manualIntensity->setShowPositions(true);
    setUpSlider(*m_manualIntensity, CeKeys::DistortionIntensity,
                "{A1E3BE72-6D90-4A64-9474-B222A2C8AF08}");

    auto *row = new QHBoxLayout;
    row->setSpacing(0);
    for (int i = 0; i < int(std::size(kKinds)); ++i) {
        auto *button = new QToolButton;
        button->setObjectName(kKinds[i].name);
        button->setFixedSize(90, 28);
        button->setCheckable(true);
        setSegmentedButtonStyle(*button, i == 0, i == int(std::size(kKinds)) - 1);
        m_kinds->addButton(button, i);
        row->addWidget(button);
    }
    row->addStretch();

    QVBoxLayout *column = createColumn(m_manualOptions, {});
    column->addWidget(m_manualIntensity);
    column->addSpacing(8);
    column->addLayout(row);
    return m_manualOptions;
}

// ---- What the user does

void CDistortionSettings::onAutoClicked(bool activate)
{
    if (!activate) {
        act(UserAction::CorrectionApplyed);
        emit onCreateUndoCommand("Apply auto distortion correction");
        return;
    }
    if (!CAFModulesManager::instance().hasLoadedModule() && !chooseCalibrationModule(window())) {
        m_messageDismissed = false;
        modulesStateWasChanged();
        return;
    }
    host()->processEngine()->changeCEPropertyFloat(CeKeys::DistortionIntensity,
                                                   m_autoIntensity->getLogicValue());
    act(UserAction::SpecificCorrectionActivated, DistortionActions::Automatic);
    emit onCreateUndoCommand("Activate auto distortion correction");
}

void CDistortionSettings::onToolClicked(int, bool activate)
{
    if (!activate) {
        act(UserAction::CorrectionApplyed);
        emit onCreateUndoCommand("Apply manual distortion correction");
        return;
    }
    host()->processEngine()->changeCEPropertyFloat(CeKeys::DistortionIntensity,
                                                   m_manualIntensity->getLogicValue());
    act(UserAction::SpecificCorrectionActivated, DistortionActions::Manual);
    emit onCreateUndoCommand("Activate manual distortion correction");
}

void CDistortionSettings::chooseKind(int kind)
{
    if (DistortionKind(kind) == m_module.kind())
        return;
    act(UserAction::AdditionalControlTouched, kKinds[kind].action);
    emit onCreateUndoCommand(kKinds[kind].undoText);
}

void CDistortionSettings::onInfoLinkWasClicked()
{
    CAFModulesManager &manager = CAFModulesManager::instance();
    if (manager.isCurrentImageOriginal() && manager.choices().isEmpty()) {
        manager.forgetChoice(); // another file may do, if the user has chosen this one
        m_messageDismissed = true;
        modulesStateWasChanged();
        return;
    }
    m_tools->automaticButton()->click();
}

void CDistortionSettings::onAdditionalHeaderButtonClicked()
{
    CAFModulesManager &manager = CAFModulesManager::instance();
    if (!host()->processEngine()->isPictureLoaded() || !manager.hasLoadedModule())
        return;
    auto deletion = std::make_unique<CCafDeleteUndoCommand>("Caf module was deleted",
                                                            manager.currentModuleId());
    if (!deletion->hasOtherEffects()) {
        CMessageBox::warning(window(), tr("The calibration module can't be deleted, because no "
                                          "copy can be kept to bring it back."));
        return;
    }
    manager.forgetChoice();
    act(UserAction::CorrectionApplyed);
    emit onPushUndoCommand(deletion.release());
}

// ---- What is shown

void CDistortionSettings::modulesStateWasChanged()
{
    const bool isAutomatic = m_module.mode() == DistortionMode::Automatic;
    const bool isManual = m_module.mode() == DistortionMode::Manual;
    m_tools->showAutomatic(isAutomatic);
    m_tools->showTools(isManual ? 0 : -1, -1);
    setCheckedSilently(*m_kinds->button(int(m_module.kind())), true);
    if (isAutomatic)
        showCalibration();
    showCalibrationMessage();

    m_autoOptions->setVisible(isAutomatic);
    m_manualOptions->setVisible(isManual);
    m_options->setVisible(m_optionsShown && (isAutomatic || isManual));
    emit setBottomControlsVisible(isAutomatic || isManual, !isInfoWidgetIsVisible());
    emit enableAdditionalHeaderControl(isAutomatic);
}

void CDistortionSettings::showCalibration()
{
    const CAFModulesManager &manager = CAFModulesManager::instance();
    const CJuvImageWrapperPtr image = manager.currentImage();
    if (!manager.hasLoadedModule() || !image)
        return;
    const auto exif = image->effectiveMetadata()->GetExifRepresentation();
    const auto names = manager.loadedModule()->LensOf(exif.get());
    showText(m_camera, QString::fromStdString(names.body));
    showText(m_lens, QString::fromStdString(names.lens));
    m_lens->setToolTip(QString::fromStdString(manager.loadedModule()->Description()));
    showText(m_original, QFileInfo(host()->processEngine()->metadataSourcePath()).fileName());
}

void CDistortionSettings::showCalibrationMessage()
{
    CAFModulesManager &manager = CAFModulesManager::instance();
    const auto show = [this](const QString &message, const QString &link, const QString &icon) {
        m_info->setMessage(message);
        m_info->setLink(link, icon);
        m_info->show();
    };
    m_info->hide();
    m_tools->automaticButton()->setEnabled(true);
    if (m_module.mode() == DistortionMode::Automatic || !manager.currentImage() ||
        manager.hasLoadedModule())
        return;
    const bool isOriginal = manager.isCurrentImageOriginal();
    const QList<CalibrationChoice> choices = manager.choices();
    m_tools->automaticButton()->setEnabled(!isOriginal || !choices.isEmpty());
    if (m_module.mode() == DistortionMode::Manual || m_messageDismissed)
        return;
    if (!isOriginal) {
        show(tr("The automated distortion correction needs information from the original image "
                "file before it can be applied."),
             tr("Open original image"), "folder");
        return;
    }
    if (choices.isEmpty()) {
        show(tr("No Calibrum module is available to correct this image."), tr("OK"), "ok");
    } else if (choices.size() > 1) {
        show(tr("Several possible Calibrum Modules are available to correct Distortion on this "
                "image."),
             tr("Choose module"), "folder");
    } else if (choices.first().isRemote) {
        show(tr("A Calibrum Module must be downloaded for this image."), tr("Download module"),
             "download");
    }
}

QString CDistortionSettings::getFileNameInDistortionPalette() const
{
    return m_original->text();
}

void CDistortionSettings::onShowAdditionalOptions(bool show)
{
    m_optionsShown = show;
    modulesStateWasChanged();
}

void CDistortionSettings::actualizeSlidersVAlue()
{
    if (m_module.mode() == DistortionMode::None)
        return;
    const auto *slider =
        m_module.mode() == DistortionMode::Automatic ? m_autoIntensity : m_manualIntensity;
    host()->processEngine()->changeCEPropertyFloat(CeKeys::DistortionIntensity,
                                                   slider->getLogicValue());
}

// ---- Back to the beginning

void CDistortionSettings::moduleReseted()
{
    CAFModulesManager::instance().forgetChoice();
    CBaseCorrectionSettings::moduleReseted();
}

void CDistortionSettings::resetWidgetControls()
{
    modulesStateWasChanged();
}

// Both stand for one parameter, which a correction that is off doesn't need.
void CDistortionSettings::resetColorSliders()
{
    for (CFloatBubbleCESlider *slider : {m_autoIntensity, m_manualIntensity})
        slider->setVisualValue(slider->mapper()->defaultPosition(), false);
    host()->processEngine()->removeCEProperty(CeKeys::DistortionIntensity);
}

void CDistortionSettings::onResetForNewImage()
{
    CBaseCorrectionSettings::onResetForNewImage();
    m_messageDismissed = false;
    modulesStateWasChanged();
}

void CDistortionSettings::retranslate()
{
    m_tools->setTexts(tr("Auto"), {tr("Manual")});
    m_tools->automaticButton()->setToolTip(tr("Automatic with Calibrum Module"));
    m_autoIntensity->setTitle(tr("Intensity"));
    m_manualIntensity->setTitle(tr("Intensity"));
    const QString kinds[] = {tr("Barrel"), tr("Pincushion"), tr("FishEye")};
    for (int i = 0; i < int(std::size(kinds)); ++i)
        m_kinds->button(i)->setText(kinds[i]);
    modulesStateWasChanged();
}
