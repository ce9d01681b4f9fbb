#include "toolstrip.h"

#include "corrections/basecorrectionmodule.h"
#include "corrections/basecorrectiontoolpane.h"
#include "corrections/correctionids.h"
#include "corrections/correctionmodulehostinterface.h"
#include "editor/handtool.h"
#include "editor/rulertool.h"
#include "editor/rulertoolbar.h"

#include <QAction>
#include <QLayout>

ToolStrip::ToolStrip(QWidget &strip, QAction &editGuides, ICorrectionModuleHost &corrections,
                     CRulerTool &ruler)
    : QObject(&strip),
      m_strip(strip),
      m_editGuides(editGuides),
      m_corrections(corrections),
      m_ruler(ruler)
{
    connect(&corrections, &ICorrectionModuleHost::correctionOrModuleStateIsChanged, this,
            &ToolStrip::update);
    connect(&editGuides, &QAction::toggled, this, &ToolStrip::onGuideEditToggled);
    connect(ruler.applyAction(), &QAction::triggered, this,
            [this] { m_editGuides.setChecked(false); });
    clear();
}

void ToolStrip::show(QWidget *controls)
{
    m_strip.layout()->addWidget(controls);
    m_strip.show();
}

void ToolStrip::clear()
{
    while (QLayoutItem *item = m_strip.layout()->takeAt(0)) {
        if (item->widget())
            item->widget()->deleteLater();
        delete item;
    }
    m_strip.hide();
}

void ToolStrip::update()
{
    const QString tool = m_corrections.currentCorrectionID();
    CBaseCorrectionModule *module = m_corrections.currentCorrection();
    if (module && tool == m_activeTool && tool != CorrectionIds::Crop) {
        module->updateToolIcon();
        return;
    }
    m_activeTool = tool;
    if (module)
        m_editGuides.setChecked(false);
    if (!m_editGuides.isChecked())
        clear();
    QWidget *pane = module ? module->createToolPaneWidget(m_strip.window()) : nullptr;
    if (pane) {
        CHandTool::instance().onFastPreview();
        show(pane);
    } else if (!m_editGuides.isChecked()) {
        CHandTool::instance().onHandTool();
    }
}

void ToolStrip::onGuideEditToggled(bool on)
{
    if (on)
        m_corrections.applyCurrentCorrection();
    clear();
    if (!on) {
        if (!m_corrections.isCorrectionToolActive())
            CHandTool::instance().onHandTool();
        return;
    }
    CHandTool::instance().onFastPreview();
    show(new RulerToolbar(&m_ruler));
}
