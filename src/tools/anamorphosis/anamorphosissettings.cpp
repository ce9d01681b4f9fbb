#include "anamorphosissettings.h"

#include "anamorphosiscorrection.h"
#include "bridge/enginekeys.h"
#include "controls/bubblesliders.h"
#include "corrections/correctioninfowidget.h"
#include "corrections/correctionmodulehostinterface.h"
#include "processing/iprocessengine.h"

#include <QVBoxLayout>

namespace {

struct Tool
{
    QString action;
    const char *undoName;
};
// In the order of their buttons
const Tool kTools[] = {{AnamorphosisActions::HorizontalVertical, "HV"},
                       {AnamorphosisActions::Diagonal, "Fisheye"}};

} // namespace

CAnamorphosisSettings::CAnamorphosisSettings(CAnamorphosisCorrection &module, QWidget *parent)
    : CBaseCorrectionSettings(module, parent),
      m_module(module),
      m_tools(createTools(
          nullptr, {{"hvTool", ":/icons/anamorphose/volume_deformation_HV", 56},
                    {"fisheyeTool", ":/icons/anamorphose/volume_deformation_diagonal", 56}})),
      m_info(createInfoWidget()),
      m_options(new QWidget(this)),
      m_horizontalIntensity(createSlider(CeKeys::AnamorphosisHorizontal, 100,
                                         "{105A8099-E32F-434D-B23F-14A39B9B434B}")),
      m_verticalIntensity(
          createSlider(CeKeys::AnamorphosisVertical, 0, "{AE477CD7-7C01-4915-94CD-05A7EAD6F925}")),
      m_diagonalIntensity(
          createSlider(CeKeys::AnamorphosisRadial, 150, "{B9B0DDD7-40C8-4E06-8477-206BE07CB7D3}"))
{
    setProperty("ShowHideController", false);

    setAdditionalOptions(m_options);
    QVBoxLayout *options = createColumn(m_options, {0, 9, 0, 6});
    for (CIntegerBubbleCESlider *slider :
         {m_horizontalIntensity, m_verticalIntensity, m_diagonalIntensity})
        options->addWidget(slider);

    QVBoxLayout *layout = createColumn(this, {kIndent, 0, 0, 0});
    layout->addWidget(m_tools);
    layout->addWidget(m_info);
    layout->addWidget(m_options);
    layout->addStretch();
    retranslate();
    modulesStateWasChanged();
}

CIntegerBubbleCESlider *CAnamorphosisSettings::createSlider(CCEDualString parameter,
                                                            int defaultValue, const char *guid)
{
    auto *slider = new CIntegerBubbleCESlider(this);
    slider->initialize({{}, 0, 200, defaultValue});
    setUpSlider(*slider, parameter, guid);
    return slider;
}

void CAnamorphosisSettings::onToolClicked(int tool, bool on)
{
    if (on)
        act(UserAction::SpecificCorrectionActivated, kTools[tool].action);
    else
        act(UserAction::CorrectionApplyed);
    emit onCreateUndoCommand(
        QString("Anamorphosis %1 tool %2").arg(kTools[tool].undoName, on ? "enabled" : "disabled"));
}

void CAnamorphosisSettings::modulesStateWasChanged()
{
    const QString tool = m_module.tool();
    const bool isDiagonal = tool == AnamorphosisActions::Diagonal;
    const bool isHorizontalVertical = tool == AnamorphosisActions::HorizontalVertical;
    m_tools->showTools(isHorizontalVertical ? 0 : isDiagonal ? 1 : -1, -1);
    m_horizontalIntensity->setVisible(isHorizontalVertical);
    m_verticalIntensity->setVisible(isHorizontalVertical);
    m_diagonalIntensity->setVisible(isDiagonal);
    m_options->setVisible(m_optionsShown && !tool.isEmpty());
    emit setBottomControlsVisible(!tool.isEmpty(), !tool.isEmpty() || !isInfoWidgetIsVisible());
}

void CAnamorphosisSettings::onShowAdditionalOptions(bool show)
{
    m_optionsShown = show;
    modulesStateWasChanged();
}

void CAnamorphosisSettings::retranslate()
{
    m_tools->setTexts({}, {tr("Horizontal/Vertical"), tr("Diagonal")});
    m_horizontalIntensity->setTitle(tr("Horizontal intensity"));
    m_verticalIntensity->setTitle(tr("Vertical intensity"));
    m_diagonalIntensity->setTitle(tr("Intensity"));
    m_info->setMessage(tr("EXIF data present in this image did not allow for a fully automated "
                          "correction. Please use the \"Intensity\" slider to more accurately "
                          "recover the proportions of the image."));
    m_info->setLink(tr("OK"), "ok");
}
