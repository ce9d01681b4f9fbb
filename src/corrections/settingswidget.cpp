#include "settingswidget.h"

#include "basecorrectionmodule.h"
#include "basecorrectionsettings.h"
#include "controls/bubblesliders.h"
#include "controls/ceslider.h"
#include "correctionmodulehostinterface.h"
#include "focuscontroller.h"
#include "outsidepanelwidget.h"
#include "utils/log.h"

#include <QMap>
#include <QVBoxLayout>

#include <algorithm>
#include <functional>

CSettingsWidget::CSettingsWidget(QWidget *parent)
    : QWidget(parent), m_content(new QWidget), m_panels(new QVBoxLayout(m_content))
{
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(m_content);
    m_content->setObjectName("contentWidget");
    m_panels->setContentsMargins(0, 0, 0, 0);
    m_panels->setSpacing(0);
}

void CSettingsWidget::addCorrectionModules(ICorrectionModuleHost *host)
{
    for (CBaseCorrectionModule *module : host->modules()) {
        COutsidePanelWidget *panel = module->createOutsidePanelWidget(this);
        if (!CHECK("CSettingsWidget::addCorrectionModules", panel, module->identifier()))
            continue;
        // All panels are alike, so their states are told apart by the module.
        panel->setProperty("GUID", panel->property("GUID").toString() + module->identifier());
        connect(panel, &COutsidePanelWidget::heightIsChanged, this,
                &CSettingsWidget::onChildWidgetHeightIsChanged);
        panel->setCorrectionModule(module, host);
        m_panels->addWidget(panel);
    }
    m_panels->addStretch();

    const QList<QWidget *> controls = orderedControls();
    new FocusController({controls.begin(), controls.end()}, this);
    for (ColorBubbleCESlider *slider : findChildren<ColorBubbleCESlider *>())
        slider->setBubbleParent(m_content);
}

void CSettingsWidget::onChildWidgetHeightIsChanged()
{
    int height = 2;
    for (const COutsidePanelWidget *panel : findChildren<COutsidePanelWidget *>())
        height += panel->height();
    emit heightIsChanged(height);
}

QList<QWidget *> CSettingsWidget::orderedControls() const
{
    QMap<int, QWidget *> controls;
    for (QWidget *widget : findChildren<QWidget *>()) {
        if (const QVariant number = widget->property(kSettingsFocusNumber); number.isValid())
            controls[number.toInt()] = widget;
    }
    return controls.values();
}

void CSettingsWidget::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    const QList<QWidget *> controls = orderedControls();
    if (std::any_of(controls.begin(), controls.end(), std::mem_fn(&QWidget::hasFocus)))
        return;
    const auto first =
        std::find_if(controls.begin(), controls.end(), std::mem_fn(&QWidget::isVisible));
    if (first != controls.end())
        (*first)->setFocus();
}
