#include "linetoolpane.h"

#include "controls/colorswatch.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>

LineToolPane::LineToolPane(QWidget *parent, ICorrectionModuleHost *host, const QString &moduleId)
    : CBaseCorrectionToolPane(parent, host, moduleId),
      m_caption(new QLabel),
      m_color(new ColorSwatch("colorPicker")),
      m_preview(addButton("previewButton"))
{
    m_caption->setContentsMargins(0, 0, 14, 0);
    hideWhenNarrow(m_caption);
    controls()->addWidget(m_caption);
    controls()->addWidget(m_color);
    m_preview->setEnabled(false);

    connect(m_color, &ColorSwatch::colorChosen, this, &LineToolPane::onColorChanged);
    connect(m_preview, &QPushButton::clicked, this, &LineToolPane::preview);
    retranslate();
}

int LineToolPane::colorPlace() const
{
    return controls()->indexOf(m_color);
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

void LineToolPane::retranslate()
{
    CBaseCorrectionToolPane::retranslate();
    m_caption->setText(tr("Line Color"));
    m_color->setName(tr("Line Color"));
    m_preview->setText(tr("Preview"));
}
