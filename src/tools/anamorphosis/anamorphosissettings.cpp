#include "anamorphosissettings.h"

#include "anamorphosiscorrection.h"
#include "bridge/enginekeys.h"
#include "controls/bubblesliders.h"
#include "controls/hidpipalettetoolbutton.h"
#include "corrections/correctionmodulehostinterface.h"
#include "processing/iprocessengine.h"
#include "tools/common/correctioninfowidget.h"

#include <QHBoxLayout>

CAnamorphosisSettings::CAnamorphosisSettings(CAnamorphosisCorrection &module, QWidget *parent)
    : CBaseCorrectionSettings(module, parent),
      m_module(module),
      m_horizontalVertical(createTool("hvTool", AnamorphosisTools::HorizontalVertical, "HV",
                                      ":/icons/anamorphose/volume_deformation_HV_%1.svg")),
      m_diagonal(createTool("fisheyeTool", AnamorphosisTools::Diagonal, "Fisheye",
                            ":/icons/anamorphose/volume_deformation_diagonal_%1.svg")),
      m_infoPlace(new QVBoxLayout),
      m_options(new QWidget(this)),
      m_horizontalIntensity(createSlider(CeKeys::AnamorphosisHorizontal, 100,
                                         "{105A8099-E32F-434D-B23F-14A39B9B434B}")),
      m_verticalIntensity(
          createSlider(CeKeys::AnamorphosisVertical, 0, "{AE477CD7-7C01-4915-94CD-05A7EAD6F925}")),
      m_diagonalIntensity(
          createSlider(CeKeys::AnamorphosisRadial, 150, "{B9B0DDD7-40C8-4E06-8477-206BE07CB7D3}"))
{
    setProperty("ShowHideController", false);
    setSegmentedButtonStyle(*m_horizontalVertical, true, false);
    setSegmentedButtonStyle(*m_diagonal, false, true);
    auto *tools = new QHBoxLayout;
    tools->setSpacing(0);
    tools->addWidget(m_horizontalVertical);
    tools->addWidget(m_diagonal);
    tools->addStretch();

    auto *options = new QVBoxLayout(m_options);
    options->setSpacing(0);
    options->setContentsMargins(0, 9, 0, 6);
    for (CIntegerBubbleCESlider *slider :
         {m_horizontalIntensity, m_verticalIntensity, m_diagonalIntensity})
        options->addWidget(slider);

    auto *layout = new QVBoxLayout(this);
    layout->setSpacing(0);
    layout->setContentsMargins(19, 0, 0, 0);
    layout->addLayout(tools);
    layout->addLayout(m_infoPlace);
    layout->addWidget(m_options);
    layout->addStretch();
    retranslate();
    modulesStateWasChanged();
}

CHiDpiPaletteToolButton *CAnamorphosisSettings::createTool(const char *name, const QString &tool,
                                                           const char *undoName, const char *icon)
{
    auto *button = new CHiDpiPaletteToolButton(this);
    button->setObjectName(name);
    button->setFixedSize(56, 28);
    button->setCheckable(true);
    button->setIcons(QString(icon).arg("idle"), QString(icon).arg("selected"), {24, 24});
    connect(button, &QToolButton::toggled, this,
            [=, this](bool on) { onToolToggled(tool, undoName, on); });
    return button;
}

CIntegerBubbleCESlider *CAnamorphosisSettings::createSlider(CCEDualString parameter,
                                                            int defaultValue, const char *guid)
{
    auto *slider = new CIntegerBubbleCESlider(this);
    slider->initialize({{}, 0, 200, defaultValue});
    setUpSlider(*slider, parameter, guid);
    return slider;
}

void CAnamorphosisSettings::onToolToggled(const QString &tool, const QString &undoName, bool on)
{
    if (!host()->processEngine()->isPictureLoaded()) {
        modulesStateWasChanged();
        return;
    }
    if (on)
        host()->makeAction(name(), UserAction::SpecificCorrectionActivated, tool);
    else
        host()->makeAction(name(), UserAction::CorrectionApplyed, {});
    emit onCreateUndoCommand(
        QString("Anamorphosis %1 tool %2").arg(undoName, on ? "enabled" : "disabled"));
}

void CAnamorphosisSettings::modulesStateWasChanged()
{
    const QString tool = m_module.tool();
    const bool isDiagonal = tool == AnamorphosisTools::Diagonal;
    const bool isHorizontalVertical = tool == AnamorphosisTools::HorizontalVertical;
    setCheckedSilently(*m_horizontalVertical, isHorizontalVertical);
    setCheckedSilently(*m_diagonal, isDiagonal);
    m_horizontalIntensity->setVisible(isHorizontalVertical);
    m_verticalIntensity->setVisible(isHorizontalVertical);
    m_diagonalIntensity->setVisible(isDiagonal);
    m_options->setVisible(m_optionsShown && !tool.isEmpty());
    emit setBottomControlsVisible(!tool.isEmpty(), !tool.isEmpty() || !isInfoWidgetIsVisible());
}

void CAnamorphosisSettings::resetWidgetControls()
{
    CBaseCorrectionSettings::resetWidgetControls();
    modulesStateWasChanged();
}

bool CAnamorphosisSettings::isAdditionalOptionsShown() const
{
    return m_options->isVisible();
}

void CAnamorphosisSettings::onShowAdditionalOptions(bool show)
{
    m_optionsShown = show;
    modulesStateWasChanged();
}

void CAnamorphosisSettings::createFieldOfViewNotWellEstimatedInfoWidget()
{
    m_info = new CorrectionInfoWidget(this);
    setInfoWidget(m_info);
    m_infoPlace->addWidget(m_info);
    connect(m_info, &CorrectionInfoWidget::linkActivated, this,
            &CAnamorphosisSettings::onInfoLinkWasClicked);
    retranslateInfo();
}

void CAnamorphosisSettings::retranslate()
{
    m_horizontalVertical->setToolTip(tr("Horizontal/Vertical"));
    m_horizontalVertical->setAccessibleName(tr("Horizontal/Vertical"));
    m_diagonal->setToolTip(tr("Diagonal"));
    m_diagonal->setAccessibleName(tr("Diagonal"));
    m_horizontalIntensity->setTitle(tr("Horizontal intensity"));
    m_verticalIntensity->setTitle(tr("Vertical intensity"));
    m_diagonalIntensity->setTitle(tr("Intensity"));
    retranslateInfo();
}

void CAnamorphosisSettings::retranslateInfo()
{
    if (!m_info)
        return;
    m_info->setMessage(tr("EXIF data present in this image did not allow for a fully automated "
                          "correction. Please use the \"Intensity\" slider to more accurately "
                          "recover the proportions of the image."));
    m_info->setLink(tr("OK"), "ok");
}
