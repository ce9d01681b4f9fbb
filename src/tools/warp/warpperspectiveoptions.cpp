#include "warpperspectiveoptions.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>
#include <QSvgWidget>

namespace {

QPushButton *makeButton(const char *name)
{
    auto *button = new QPushButton;
    button->setObjectName(name);
    button->setMinimumSize(75, 32);
    return button;
}

} // namespace

WarpPerspectiveOptions::WarpPerspectiveOptions(QWidget *anchor)
    : AbstractWarpGridOptionsWidget(anchor,
                                    {{ModeHorizon,
                                      "buttonHorizon",
                                      ":/icons/horizon/horizon_horizontal_idle.svg",
                                      ":/icons/horizon/horizon_horizontal_selected.svg",
                                      {45, 25}},
                                     {ModeForceParallel,
                                      "buttonForceParallel",
                                      ":/icons/perspective/perspective_verticals_idle.svg",
                                      ":/icons/perspective/perspective_verticals_selected.svg",
                                      {28, 25}},
                                     {ModeEightPoint,
                                      "buttonPoints",
                                      ":/icons/perspective/perspective_8points_idle.svg",
                                      ":/icons/perspective/perspective_8points_selected.svg",
                                      {31, 22}}},
                                    "{75B6CFB9-4A6A-434C-A32C-9CA155F22485}"),
      m_help(new QLabel),
      m_warningIcon(new QSvgWidget(":/icons/warp/warp_warning_icon.svg")),
      m_reset(makeButton("resetButton")),
      m_apply(makeButton("applyButton"))
{
    setObjectName("WarpPerspectiveOptions");
    m_help->setObjectName("helpLabel");
    m_warningIcon->setFixedSize(16, 16);
    titleRow()->addWidget(m_help);
    titleRow()->addWidget(m_warningIcon);
    auto *buttons = new QHBoxLayout;
    buttons->addStretch();
    buttons->addWidget(m_reset);
    buttons->addWidget(m_apply);
    rows()->addLayout(buttons);
    hidePropagation();

    connect(m_reset, &QPushButton::clicked, this, &WarpPerspectiveOptions::resetRequested);
    connect(m_apply, &QPushButton::clicked, this, &WarpPerspectiveOptions::applyRequested);
    setApplyDisabled(true);
    setEditMode(ModeHorizon);
    retranslate();
}

void WarpPerspectiveOptions::setWarning(const QString &text)
{
    AbstractWarpGridOptionsWidget::setWarning({});
    m_warningIcon->setVisible(!text.isEmpty());
    m_help->setText(text.isEmpty()
                        ? help()
                        : QString("<font color=\"red\">%1</font>").arg(text.toHtmlEscaped()));
    m_help->setToolTip(text);
}

void WarpPerspectiveOptions::setApplyDisabled(bool disabled)
{
    m_apply->setEnabled(!disabled);
}

void WarpPerspectiveOptions::onShowGeometryWarning(bool hasWarning)
{
    setWarning(hasWarning ? tr("Invalid configuration") : QString());
}

QString WarpPerspectiveOptions::modeText(EditMode mode) const
{
    switch (mode) {
    case ModeForceParallel:
        return tr("Force parallel");
    case ModeEightPoint:
        return tr("8 points");
    default:
        return tr("Horizon");
    }
}

QString WarpPerspectiveOptions::help() const
{
    switch (editMode()) {
    case ModeForceParallel:
        return tr("Draw 2 lines");
    case ModeEightPoint:
        return tr("Draw 4 lines");
    default:
        return tr("Draw a line");
    }
}

void WarpPerspectiveOptions::retranslate()
{
    AbstractWarpGridOptionsWidget::retranslate();
    setWarning({});
    m_reset->setText(tr("Reset"));
    m_apply->setText(tr("Apply"));
}
