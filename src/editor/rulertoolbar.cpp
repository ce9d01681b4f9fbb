#include "rulertoolbar.h"

#include "controls/buttons.h"
#include "controls/colorswatch.h"
#include "controls/hidpipalettetoolbutton.h"
#include "rulertool.h"

#include <QEvent>
#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>

namespace {

CHiDpiPaletteToolButton *createDirectionButton(const char *name, QAction *action,
                                               const QString &icon)
{
    auto *button = new CHiDpiPaletteToolButton;
    button->setObjectName(name);
    button->setDefaultAction(action);
    button->setFixedSize(48, 31);
    button->setIcons(":/icons/ruler/" + icon + ".svg", ":/icons/ruler/" + icon + "_pressed.svg",
                     QSize(15, 15));
    return button;
}

QPushButton *createButton(const char *name)
{
    auto *button = new QPushButton;
    button->setObjectName(name);
    button->setFixedSize(130, 32);
    return button;
}

} // namespace

RulerToolbar::RulerToolbar(CRulerTool *rulerTool, QWidget *parent)
    : QFrame(parent),
      m_rulerTool(rulerTool),
      m_caption(new QLabel),
      m_color(new ColorSwatch("colorPicker")),
      m_vertical(
          createDirectionButton("vertical_button", rulerTool->verticalAction(), "ruler_vertical")),
      m_horizontal(createDirectionButton("horizontal_button", rulerTool->horizontalAction(),
                                         "ruler_horizontal")),
      m_apply(createButton("applyButton")),
      m_reset(createButton("resetButton"))
{
    setObjectName("rulerToolbar");
    m_color->setColor(RulerParams::color());
    setSegmentedButtonStyle(*m_vertical, true, false);
    setSegmentedButtonStyle(*m_horizontal, false, true);

    auto *directions = new QHBoxLayout;
    directions->setSpacing(0);
    directions->addWidget(m_vertical);
    directions->addWidget(m_horizontal);
    auto *row = new QHBoxLayout(this);
    row->addWidget(m_caption);
    row->addWidget(m_color);
    row->addSpacing(10);
    row->addLayout(directions);
    row->addStretch();
    row->addWidget(m_reset);
    row->addWidget(m_apply);

    connect(m_apply, &QPushButton::clicked, rulerTool->applyAction(), &QAction::trigger);
    connect(m_reset, &QPushButton::clicked, rulerTool, &CRulerTool::clearGuides);
    connect(m_color, &ColorSwatch::colorChosen, rulerTool, [rulerTool](const QColor &color) {
        RulerParams::setColor(color);
        rulerTool->repaintGuides();
    });
    retranslate();
}

void RulerToolbar::changeEvent(QEvent *event)
{
    QFrame::changeEvent(event);
    if (event->type() == QEvent::LanguageChange)
        retranslate();
}

void RulerToolbar::retranslate()
{
    m_caption->setText(tr("Line color"));
    m_color->setName(tr("Line color"));
    m_vertical->setToolTip(tr("Vertical level"));
    m_horizontal->setToolTip(tr("Horizontal level"));
    for (QToolButton *direction : {m_vertical, m_horizontal})
        direction->setAccessibleName(direction->toolTip());
    m_apply->setText(tr("Apply"));
    m_reset->setText(tr("Reset"));
}
