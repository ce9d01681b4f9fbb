#include "toolstrip.h"

#include "controls/clickfocus.h"
#include "corrections/basecorrectionmodule.h"
#include "corrections/basecorrectiontoolpane.h"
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
    leaveKeyboardOnClick(*controls);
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
    CBaseCorrectionModule *tool = m_corrections.currentCorrection();
    if (tool && tool == m_openTool && m_controls) {
        tool->updateToolIcon();
        return;
    }
    m_openTool = tool;
    if (tool)
        m_editGuides.setChecked(false);
    if (!m_editGuides.isChecked())
        clear();
    m_controls = tool ? tool->createToolPaneWidget(m_strip.window()) : nullptr;
    if (m_controls) {
        CHandTool::instance().onFastPreview();
        show(m_controls);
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
