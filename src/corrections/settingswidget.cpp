#include "settingswidget.h"

#include "basecorrectionmodule.h"
#include "basecorrectionsettings.h"
#include "controls/bubblesliders.h"
#include "controls/clickfocus.h"
#include "controls/internalslider.h"
#include "correctionmodulehostinterface.h"
#include "focuscontroller.h"
#include "outsidepanelwidget.h"
#include "utils/log.h"

#include <QShowEvent>
#include <QVBoxLayout>

#include <algorithm>
#include <functional>

namespace {

// As they are read: from the top, each row from its beginning.
QList<QWidget *> controlsOf(const QLayout &layout)
{
    QList<QWidget *> controls;
    for (int i = 0; i < layout.count(); ++i) {
        QLayoutItem *item = layout.itemAt(i);
        QWidget *widget = item->widget();
        if (widget && widget->focusPolicy() & Qt::TabFocus)
            controls.append(widget);
        else if (const QLayout *inner = widget ? widget->layout() : item->layout())
            controls.append(controlsOf(*inner));
    }
    return controls;
}

} // namespace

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
    QList<CBaseCorrectionModule *> modules = host->modules();
    std::ranges::sort(modules, {}, &CBaseCorrectionModule::moduleType);
    for (CBaseCorrectionModule *module : std::as_const(modules)) {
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

    leaveKeyboardOnClick(*this);
    for (ColorBubbleCESlider *slider : findChildren<ColorBubbleCESlider *>()) {
        slider->slider()->setFocusPolicy(Qt::StrongFocus); // the arrow keys nudge it
        slider->setBubbleParent(m_content);
    }
    const QList<QWidget *> controls = controlsOf(*m_panels);
    new FocusController({controls.begin(), controls.end()}, this);
}

void CSettingsWidget::onChildWidgetHeightIsChanged()
{
    int height = 2;
    for (const COutsidePanelWidget *panel : findChildren<COutsidePanelWidget *>())
        height += panel->height();
    emit heightIsChanged(height);
}

void CSettingsWidget::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    if (event->spontaneous()) // the window was minimized, and keeps the focus where it was
        return;
    const QList<QWidget *> controls = controlsOf(*m_panels);
    if (std::any_of(controls.begin(), controls.end(), std::mem_fn(&QWidget::hasFocus)))
        return;
    const auto first =
        std::find_if(controls.begin(), controls.end(), std::mem_fn(&QWidget::isVisible));
    if (first != controls.end())
        (*first)->setFocus();
}
