#include "linetoolpane.h"

#include "controls/colorswatch.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>
#include <QSvgWidget>

LineToolPane::LineToolPane(QWidget *parent, ICorrectionModuleHost *host, const QString &moduleId)
    : CBaseCorrectionToolPane(parent, host, moduleId),
      m_row(new QHBoxLayout(this)),
      m_head(new QWidget),
      m_icon(new QSvgWidget),
      m_caption(new QLabel),
      m_color(new ColorSwatch("colorPicker"))
{
    m_icon->setObjectName("correctionIcon");
    m_icon->setFixedSize(24, 24);
    auto *line = new QFrame;
    line->setFrameStyle(QFrame::VLine | QFrame::Sunken);

    m_row->setSpacing(0);
    m_row->setContentsMargins(3, 0, 18, 0);
    auto *head = new QHBoxLayout(m_head);
    head->setSpacing(13);
    head->setContentsMargins(0, 0, 17, 0);
    head->addWidget(m_icon);
    head->addWidget(line);
    m_row->addWidget(m_head);
    m_row->addWidget(m_caption);
    m_caption->setContentsMargins(0, 0, 14, 0);
    m_row->addWidget(m_color);
    m_row->addStretch();
    m_preview = addButton("previewButton");
    m_reset = addButton("resetButton");
    m_apply = addButton("applyButton");
    m_preview->setEnabled(false);

    connect(m_color, &ColorSwatch::colorChosen, this, &LineToolPane::onColorChanged);
    connect(m_preview, &QPushButton::clicked, this, &LineToolPane::preview);
    connect(m_reset, &QPushButton::clicked, this, &LineToolPane::reset);
    connect(m_apply, &QPushButton::clicked, this, &LineToolPane::apply);
    retranslate();
}

QPushButton *LineToolPane::addButton(const char *name)
{
    QPushButton *button = createButton(name);
    m_row->addSpacing(9);
    m_row->addWidget(button);
    return button;
}

int LineToolPane::optionsPlace() const
{
    return m_row->indexOf(m_color) + 1;
}

void LineToolPane::setIcon(const QString &resource)
{
    m_icon->load(resource);
}

void LineToolPane::setLineColor(const QColor &color)
{
    m_color->setColor(color);
}

void LineToolPane::setPreviewButtonEnabled(bool enabled)
{
    m_preview->setEnabled(enabled);
}

void LineToolPane::hidePreviewButton()
{
    m_preview->hide();
}

void LineToolPane::resizeEvent(QResizeEvent *event)
{
    CBaseCorrectionToolPane::resizeEvent(event);
    const bool isNarrow = width() <= kWidthForAll;
    m_head->setVisible(!isNarrow); // the panel shows the open tool, too
    m_caption->setVisible(!isNarrow);
    for (QPushButton *button : {m_preview, m_reset, m_apply})
        button->setMinimumWidth(isNarrow ? 0 : kButtonWidth);
}

void LineToolPane::retranslate()
{
    m_caption->setText(tr("Line Color"));
    m_color->setName(tr("Line Color"));
    m_preview->setText(tr("Preview"));
    m_reset->setText(tr("Reset"));
    m_apply->setText(tr("Apply"));
}
