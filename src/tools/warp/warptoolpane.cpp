#include "warptoolpane.h"

#include "controls/buttons.h"
#include "controls/clickfocus.h"
#include "controls/colorswatch.h"
#include "controls/hidpipalettetoolbutton.h"
#include "warpanamorphosisoptions.h"
#include "warpfreetransformoptions.h"
#include "warpperspectiveoptions.h"
#include "warpsettings.h"

#include <QCheckBox>
#include <QHBoxLayout>
#include <QLabel>

CWarpToolPane::CWarpToolPane(QWidget *parent, ICorrectionModuleHost *host, const QString &moduleId)
    : CBaseCorrectionToolPane(parent, host, moduleId),
      m_colorLabel(new QLabel),
      m_color(new ColorSwatch("colorPicker")),
      m_modeLabel(new QLabel),
      m_showOptions(new QCheckBox),
      m_freeTransform(new WarpFreeTransformOptions(this)),
      m_perspective(new WarpPerspectiveOptions(this)),
      m_anamorphosis(new WarpAnamorphosisOptions(this))
{
    addGroup("freeTransform", m_freeTransform);
    addGroup("perspectiveMode", m_perspective);
    addGroup("anamorphosis", m_anamorphosis);
    createControls();
    retranslate();
    connect(m_color, &ColorSwatch::colorChosen, this, &CWarpToolPane::onColorChanged);
    connect(m_showOptions, &QCheckBox::toggled, this, &CWarpToolPane::updateOptionsVisibility);
    setMode(EditMode::ModeMove);
}

CWarpToolPane::~CWarpToolPane()
{
    for (const Group &group : std::as_const(m_groups))
        delete group.options;
}

void CWarpToolPane::addGroup(const char *name, AbstractWarpGridOptionsWidget *options)
{
    auto *button = new CHiDpiPaletteToolButton;
    button->setObjectName(name);
    button->setCheckable(true);
    button->setFixedSize(40, 28);
    leaveKeyboardOnClick(*options);
    m_groups.append({button, options});
    connect(button, &QToolButton::toggled, this, [this, options] {
        const EditMode mode = options->editMode();
        setMode(mode);
        emit modeChosen(mode);
    });
    connect(options, &AbstractWarpGridOptionsWidget::modeChosen, this, &CWarpToolPane::modeChosen);
    connect(options, &FloatingWidget::hovered, this, &CWarpToolPane::hovered);
}

void CWarpToolPane::createControls()
{
    m_showOptions->setObjectName("showHideCheckbox");
    m_showOptions->setChecked(true);

    hideWhenNarrow(m_colorLabel);
    hideWhenNarrow(m_modeLabel);
    QHBoxLayout *row = controls();
    row->addWidget(m_colorLabel);
    row->addSpacing(14);
    row->addWidget(m_color);
    row->addSpacing(14);
    row->addWidget(m_modeLabel);
    row->addSpacing(14);
    for (const Group &group : std::as_const(m_groups))
        row->addWidget(group.button);
    row->addSpacing(28);
    row->addWidget(m_showOptions);
}

QList<AbstractWarpGridOptionsWidget *> CWarpToolPane::allOptions() const
{
    return {m_freeTransform, m_perspective, m_anamorphosis};
}

void CWarpToolPane::setMode(EditMode mode)
{
    for (const auto &[button, options] : std::as_const(m_groups)) {
        const bool isCurrent = options->hasMode(mode);
        setCheckedSilently(*button, isCurrent);
        if (!isCurrent)
            continue;
        m_current = options;
        if (options->editMode() != mode)
            options->setEditMode(mode);
    }
    updateOptionsVisibility();
}

void CWarpToolPane::updateOptionsVisibility()
{
    for (const Group &group : std::as_const(m_groups)) {
        if (group.options)
            group.options->setVisible(group.options == m_current && isVisible() &&
                                      m_showOptions->isChecked());
    }
}

void CWarpToolPane::setGridColor(const QColor &color)
{
    m_color->setColor(color);
}

void CWarpToolPane::setGridSizeIcon(Warp::GridSize size)
{
    if (size.isValid())
        setIcon(CWarpSettings::iconOf(size));
}

void CWarpToolPane::enterEvent(QEnterEvent *event)
{
    CBaseCorrectionToolPane::enterEvent(event);
    emit hovered(true);
}

void CWarpToolPane::leaveEvent(QEvent *event)
{
    CBaseCorrectionToolPane::leaveEvent(event);
    emit hovered(false);
}

void CWarpToolPane::showEvent(QShowEvent *event)
{
    CBaseCorrectionToolPane::showEvent(event);
    updateOptionsVisibility();
}

void CWarpToolPane::hideEvent(QHideEvent *event)
{
    CBaseCorrectionToolPane::hideEvent(event);
    updateOptionsVisibility();
}

void CWarpToolPane::retranslate()
{
    CBaseCorrectionToolPane::retranslate();
    m_colorLabel->setText(tr("Grid Color"));
    m_color->setName(tr("Grid Color"));
    m_modeLabel->setText(tr("Mode"));
    const QStringList texts{tr("Free Transform"), tr("Perspective"), tr("Volume Deformation")};
    for (qsizetype i = 0; i < m_groups.size(); ++i) {
        m_groups[i].button->setToolTip(texts[i]);
        m_groups[i].button->setAccessibleName(texts[i]);
    }
    m_showOptions->setText(tr("Show settings"));
}
