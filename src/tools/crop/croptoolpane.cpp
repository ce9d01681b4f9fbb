#include "croptoolpane.h"

#include "controls/bubblesliders.h"
#include "controls/internalslider.h"
#include "utils/settings.h"

#include <QCheckBox>
#include <QHBoxLayout>
#include <QLabel>

using JUV_NAMESPACE::CSettings;

namespace {

const QString kMaskOpacity = "CropOverlayOpacity";
const QString kShowGrid = "cropPanelShowGrid";

} // namespace

int currentMaskOpacity()
{
    return CSettings().value(kMaskOpacity, 102).toInt();
}

CCropToolPane::CCropToolPane(QWidget *parent, ICorrectionModuleHost *host, const QString &moduleId)
    : CBaseCorrectionToolPane(parent, host, moduleId),
      m_showGrid(new QCheckBox(this)),
      m_opacityLabel(new QLabel(this)),
      m_opacity(new CIntegerBubbleCESlider(this))
{
    createControls();
    retranslate();
    m_opacity->markNotSerializable(); // it is a setting, no part of the picture
    connect(m_showGrid, &QCheckBox::toggled, this, [this](bool show) {
        CSettings().setValue(kShowGrid, show);
        emit showGrid(show);
    });
    connect(m_opacity, qOverload<CCEDualString, int>(&CESlider::parameterChanged), this,
            [this](const CCEDualString &, int value) {
                CSettings().setValue(kMaskOpacity, value);
                emit backgroundOpacityChanged(value);
            });
}

void CCropToolPane::createControls()
{
    setIcon(":/icons/crop/crop_idle.svg");
    m_showGrid->setObjectName("checkBoxShowGrid");
    m_showGrid->setChecked(CSettings().value(kShowGrid, true).toBool());
    m_opacity->setObjectName("slBackgroundOpacity");
    m_opacity->setFixedWidth(111);
    m_opacity->initialize({{}, 0, 100, 40, 1, 0, 255});
    m_opacity->setShowPositions(true);
    m_opacity->setValue(currentMaskOpacity(), false);

    hideWhenNarrow(m_showGrid);
    controls()->addWidget(m_showGrid);
    controls()->addSpacing(58);
    controls()->addWidget(m_opacityLabel);
    controls()->addSpacing(17);
    controls()->addWidget(m_opacity);
}

void CCropToolPane::retranslate()
{
    CBaseCorrectionToolPane::retranslate();
    m_showGrid->setText(tr("Show grid"));
    m_opacityLabel->setText(tr("Mask opacity"));
    m_opacity->slider()->setAccessibleName(tr("Mask opacity"));
}

bool CCropToolPane::isGridShown() const
{
    return m_showGrid->isChecked();
}
