#include "abstractwarpgridoptionswidget.h"

#include "controls/bubblesliders.h"
#include "controls/buttons.h"
#include "controls/hidpipalettetoolbutton.h"
#include "controls/serializablecheckbox.h"

#include <QEvent>
#include <QHBoxLayout>
#include <QLabel>

#include <algorithm>

namespace {

constexpr int kWidth = 400;
constexpr int kCaptionWidth = 140;

} // namespace

AbstractWarpGridOptionsWidget::AbstractWarpGridOptionsWidget(QWidget *anchor,
                                                             const QList<Mode> &modes,
                                                             const char *stickyBordersId)
    : FloatingWidget(anchor),
      m_mode(modes.first().mode),
      m_rows(new QVBoxLayout(this)),
      m_titleRow(new QHBoxLayout),
      m_title(new QLabel),
      m_bordersLabel(new QLabel),
      m_borders(new SerializableCheckBox)
{
    m_title->setObjectName("lblTitle");
    m_title->setTextInteractionFlags(Qt::NoTextInteraction); // the frame can be dragged by it
    m_title->setCursor(Qt::SizeAllCursor);
    m_titleRow->addWidget(m_title);
    m_titleRow->addStretch();
    m_rows->addLayout(m_titleRow);
    m_rows->addLayout(createModes(modes));
    m_rows->addLayout(createBorders(stickyBordersId));
    m_propagation = addSlider("intensitySlider", m_rows->count(), 1);
    setFixedWidth(kWidth);

    connect(m_borders, &QCheckBox::toggled, this,
            &AbstractWarpGridOptionsWidget::stickyBordersChanged);
    connect(m_propagation, qOverload<CCEDualString, double>(&CESlider::parameterChanged), this,
            &AbstractWarpGridOptionsWidget::propagationValueChanged);
    connect(m_propagation, &CESlider::valueChangedManually, this,
            &AbstractWarpGridOptionsWidget::propagationValueChosen);
}

QLayout *AbstractWarpGridOptionsWidget::createModes(const QList<Mode> &modes)
{
    auto *row = new QHBoxLayout;
    row->setSpacing(0);
    for (const Mode &mode : modes) {
        auto *button = new CHiDpiPaletteToolButton;
        button->setObjectName(mode.name);
        button->setCheckable(true);
        button->setMinimumHeight(30);
        button->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
        button->setIcons(mode.idleIcon, mode.selectedIcon, mode.iconSize);
        row->addWidget(button);
        m_modes.append({mode.mode, button});
        connect(button, &QToolButton::toggled, this, [this, chosen = mode.mode] {
            setEditMode(chosen);
            emit modeChosen(chosen);
        });
    }
    return row;
}

QLayout *AbstractWarpGridOptionsWidget::createBorders(const char *id)
{
    m_borders->setObjectName("checkBorder");
    m_borders->markNotSerializable(); // the lattice remembers it
    m_borders->setProperty("GUID", id);
    m_bordersLabel->setObjectName("sliderLabel"); // it looks like one
    m_bordersLabel->setFixedWidth(kCaptionWidth);
    auto *row = new QHBoxLayout;
    row->addWidget(m_bordersLabel);
    row->addWidget(m_borders);
    row->addStretch();
    return row;
}

CFloatBubbleCESlider *AbstractWarpGridOptionsWidget::addSlider(const char *name, int row, double to)
{
    auto *slider = new CFloatBubbleCESlider(this);
    slider->setObjectName(name);
    slider->initialize({{}, 0, 200, 0, 1, 0, to});
    slider->setNotShowBubble();
    slider->markNotSerializable();
    m_rows->insertWidget(row, slider);
    return slider;
}

void AbstractWarpGridOptionsWidget::hidePropagation()
{
    m_propagation->hide();
}

bool AbstractWarpGridOptionsWidget::hasMode(EditMode mode) const
{
    return std::any_of(m_modes.begin(), m_modes.end(),
                       [mode](const ModeButton &entry) { return entry.mode == mode; });
}

void AbstractWarpGridOptionsWidget::setEditMode(EditMode mode)
{
    m_mode = mode;
    for (const auto &[buttonMode, button] : std::as_const(m_modes))
        setCheckedSilently(*button, buttonMode == mode);
    setWarning({});
}

Warp::Options AbstractWarpGridOptionsWidget::options() const
{
    return {float(m_propagation->getLogicValue()), m_borders->isChecked()};
}

void AbstractWarpGridOptionsWidget::setOptions(const Warp::Options &options)
{
    m_propagation->setValue(double(options.propagation), false);
    setCheckedSilently(*m_borders, options.stickyBorders);
}

void AbstractWarpGridOptionsWidget::setWarning(const QString &text)
{
    m_warning = text;
    showTitle();
}

void AbstractWarpGridOptionsWidget::showTitle()
{
    QString text = QString("<b>%1</b>").arg(title());
    if (!m_warning.isEmpty())
        text += QString(" <font color=\"red\">%1</font>").arg(m_warning.toHtmlEscaped());
    m_title->setText(text);
    m_title->setToolTip(m_warning);
}

void AbstractWarpGridOptionsWidget::retranslate()
{
    showTitle();
    for (const auto &[mode, button] : std::as_const(m_modes)) {
        button->setToolTip(modeText(mode));
        button->setAccessibleName(modeText(mode));
    }
    m_bordersLabel->setText(tr("Sticky border"));
    m_borders->setAccessibleName(tr("Sticky border"));
    m_propagation->setTitle(tr("Propagation"));
}

void AbstractWarpGridOptionsWidget::changeEvent(QEvent *event)
{
    FloatingWidget::changeEvent(event);
    if (event->type() == QEvent::LanguageChange)
        retranslate();
}
