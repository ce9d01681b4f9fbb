#include "toolbuttonrow.h"

#include "controls/hidpipalettetoolbutton.h"

#include <QHBoxLayout>

ToolButtonRow::ToolButtonRow(const char *autoName, const QList<Tool> &tools, QWidget *parent)
    : QWidget(parent), m_tools(tools), m_automatic(new QToolButton)
{
    auto *row = new QHBoxLayout(this);
    row->setSpacing(0);
    row->setContentsMargins(0, 0, 0, 0);
    m_automatic->setObjectName(autoName);
    m_automatic->setFixedSize(60, 28);
    m_automatic->setCheckable(true);
    setSegmentedButtonStyle(*m_automatic, true, true);
    row->addWidget(m_automatic);
    row->addSpacing(14);
    connect(m_automatic, &QToolButton::toggled, this, [this](bool on) {
        showAutomatic(!on);
        emit automaticClicked(on);
    });

    for (int i = 0; i < tools.size(); ++i) {
        auto *button = new CHiDpiPaletteToolButton;
        button->setObjectName(tools[i].name);
        button->setFixedSize(tools[i].width, 28);
        button->setCheckable(true);
        setSegmentedButtonStyle(*button, i == 0, i == tools.size() - 1);
        row->addWidget(button);
        m_buttons.append(button);
        setIcons(i, false);
        connect(button, &QToolButton::toggled, this, [=, this](bool on) {
            setCheckedSilently(*button, !on);
            emit toolClicked(i, on);
        });
    }
    row->addStretch();
}

void ToolButtonRow::setIcons(int tool, bool inForce)
{
    const QString icon = m_tools[tool].icon;
    m_buttons[tool]->setIcons(icon + (inForce ? "_active.svg" : "_idle.svg"),
                              icon + "_selected.svg", {24, 24});
}

void ToolButtonRow::setTexts(const QString &automatic, const QStringList &toolTips)
{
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
