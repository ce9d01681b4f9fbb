#include "croptoolpane.h"

#include "controls/bubblesliders.h"
#include "controls/internalslider.h"
#include "utils/settings.h"

#include <QCheckBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>
#include <QResizeEvent>
#include <QSvgWidget>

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
      m_opacity(new CIntegerBubbleCESlider(this)),
      m_reset(createButton("resetButton")),
      m_apply(createButton("applyButton"))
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
    connect(m_reset, &QPushButton::clicked, this, &CCropToolPane::reset);
    connect(m_apply, &QPushButton::clicked, this, &CCropToolPane::apply);
}

void CCropToolPane::createControls()
{
    setFrameShadow(Sunken);
    auto *icon = new QSvgWidget(":/icons/crop/crop_idle.svg", this);
    icon->setObjectName("correctionIcon");
    icon->setFixedSize(24, 24);
    auto *line = new QFrame(this);
    line->setObjectName("verticalLine");
    line->setFrameStyle(VLine | Sunken);

    m_showGrid->setObjectName("checkBoxShowGrid");
    m_showGrid->setChecked(CSettings().value(kShowGrid, true).toBool());
    m_opacity->setObjectName("slBackgroundOpacity");
    m_opacity->setFixedWidth(111);
    m_opacity->initialize({{}, 0, 100, 40, 1, 0, 255});
    m_opacity->setShowPositions(true);
    m_opacity->setValue(currentMaskOpacity(), false);

    auto *row = new QHBoxLayout(this);
    row->setSpacing(0);
    row->setContentsMargins(3, 0, 18, 0);
    row->addWidget(icon);
    row->addSpacing(13);
    row->addWidget(line);
    row->addSpacing(17);
    row->addWidget(m_showGrid);
    row->addSpacing(58);
    row->addWidget(m_opacityLabel);
    row->addSpacing(17);
    row->addWidget(m_opacity);
    row->addStretch();
    row->addWidget(m_reset);
    row->addSpacing(9);
    row->addWidget(m_apply);
}

void CCropToolPane::retranslate()
{
    m_showGrid->setText(tr("Show grid"));
    m_opacityLabel->setText(tr("Mask opacity"));
    m_opacity->slider()->setAccessibleName(tr("Mask opacity"));
    m_reset->setText(tr("Reset"));
    m_apply->setText(tr("Apply"));
}

bool CCropToolPane::isGridShown() const
{
    return m_showGrid->isChecked();
}

void CCropToolPane::resizeEvent(QResizeEvent *event)
{
    CBaseCorrectionToolPane::resizeEvent(event);
    m_showGrid->setVisible(event->size().width() > kWidthForAll);
}
