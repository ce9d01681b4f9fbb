#include "toolbuttonrow.h"

#include "controls/buttons.h"
#include "controls/hidpipalettetoolbutton.h"

#include <QHBoxLayout>

ToolButtonRow::ToolButtonRow(const char *autoName, const QList<Tool> &tools, QWidget *parent)
    : QWidget(parent), m_tools(tools)
{
    auto *row = new QHBoxLayout(this);
    row->setSpacing(0);
    row->setContentsMargins(0, 0, 0, 0);
    if (autoName) {
        createAutomatic(autoName);
        row->addWidget(m_automatic);
        row->addSpacing(14);
    }
    for (int i = 0; i < tools.size(); ++i) {
        createTool(i);
        row->addWidget(m_buttons[i]);
    }
    row->addStretch();
}

void ToolButtonRow::createAutomatic(const char *name)
{
    m_automatic = new QToolButton;
    m_automatic->setObjectName(name);
    m_automatic->setFixedSize(60, 28);
    m_automatic->setCheckable(true);
    if (m_tools.size() > 1) // to look like the tools
        setSegmentedButtonStyle(*m_automatic, true, true);
    connect(m_automatic, &QToolButton::toggled, this, [this](bool on) {
        showAutomatic(!on);
        emit automaticClicked(on);
    });
}

void ToolButtonRow::createTool(int index)
{
    auto *button = new CHiDpiPaletteToolButton;
    button->setObjectName(m_tools[index].name);
    button->setFixedSize(m_tools[index].width, 28);
    button->setCheckable(true);
    if (m_tools.size() > 1 && !m_tools[index].standsApart)
        setSegmentedButtonStyle(*button, index == 0, index == m_tools.size() - 1);
    m_buttons.append(button);
    setIcons(index, false);
    connect(button, &QToolButton::toggled, this, [=, this](bool on) {
        setCheckedSilently(*button, !on);
        emit toolClicked(index, on);
    });
}

void ToolButtonRow::setIcons(int tool, bool inForce)
{
    const QString icon = m_tools[tool].icon;
    const int size = m_tools[tool].iconSize;
    m_buttons[tool]->setIcons(icon + (inForce ? "_active.svg" : "_idle.svg"),
                              icon + "_selected.svg", {size, size});
}

void ToolButtonRow::setTexts(const QString &automatic, const QStringList &toolTips)
{
    if (m_automatic)
        m_automatic->setText(automatic);
    for (qsizetype i = 0; i < m_buttons.size(); ++i) {
        m_buttons[i]->setToolTip(toolTips[i]);
        m_buttons[i]->setAccessibleName(toolTips[i]);
    }
}

void ToolButtonRow::showTools(int open, int inForce)
{
    for (int i = 0; i < m_buttons.size(); ++i) {
        setCheckedSilently(*m_buttons[i], i == open);
        setIcons(i, i == inForce);
    }
}

void ToolButtonRow::showAutomatic(bool on)
{
    setCheckedSilently(*m_automatic, on);
}
