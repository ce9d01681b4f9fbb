#include "ceslider.h"

#include "internalslider.h"
#include "utils/log.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QLocale>
#include <QScopedValueRollback>
#include <QWheelEvent>

CESlider::CESlider(QWidget *parent, bool wideCaption, int captionMargin)
    : QWidget(parent), m_label(new QLabel(this)), m_slider(new CInternalSlider(this))
{
    setFocusPolicy(Qt::NoFocus);
    m_label->setObjectName("sliderLabel");
    m_label->setAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    if (wideCaption)
        m_label->setMinimumWidth(146); // holds the longest one of all panels
    else if (captionMargin > 0)
        m_label->setContentsMargins(0, 0, captionMargin, 4);

    auto *layout = new QHBoxLayout(this);
    layout->setSpacing(0);
    layout->setContentsMargins({});
    layout->addWidget(m_label);
    layout->addWidget(m_slider);

    connect(m_slider, &QSlider::valueChanged, this, [this] {
        if (!m_silent)
            actualizeValue();
    });
    connect(m_slider, &CInternalSlider::changedManually, this,
            [this] { emit valueChangedManually(m_parameter, identifier()); });
}

void CESlider::initAs(const QString &title, int singleStep, const RangeMapper &mapper)
{
    setFixedHeight(30);
    m_label->setText(title);
    m_label->setVisible(!title.isEmpty());
    m_slider->setObjectName(objectName() + "_Slider");
    m_slider->setAccessibleName(title);

    m_mapper = mapper;
    const QScopedValueRollback silence(m_silent, true);
    m_slider->setRange(mapper.minimum(), mapper.maximum());
    m_slider->setInvertedAppearance(mapper.isInverted());
    m_slider->setSingleStep(singleStep);
    m_slider->setPageStep((mapper.maximum() - mapper.minimum()) / 20);
    m_slider->setDefaultPosition(mapper.defaultPosition());
    m_slider->setValue(mapper.defaultPosition());
}

void CESlider::setTitle(const QString &title)
{
    m_label->setText(title);
    m_label->show();
    m_slider->setAccessibleName(title);
}

void CESlider::setCEParameter(const CCEDualString &parameter)
{
    CHECK("CESlider::setCEParameter", m_parameter.isEmpty());
    m_parameter = parameter;
}

QVariant CESlider::getValue() const
{
    if (!CHECK("CESlider::getValue", m_mapper.has_value()))
        return {};
    return m_mapper->mapToLogic(m_slider->value());
}

void CESlider::reset()
{
    if (CHECK("CESlider::reset", m_mapper.has_value()))
        m_slider->setValue(m_mapper->defaultPosition());
}

void CESlider::setShowPositions(bool show)
{
    m_showPositions = show;
}

QString CESlider::visualValueToBubbleString(int position) const
{
    const QVariant number = shownNumbers().mapToLogic(position);
    if (number.typeId() == QMetaType::Double)
        return QLocale().toString(number.toDouble(), 'f', 1);
    return QString::number(number.toInt());
}

RangeMapper CESlider::shownNumbers() const
{
    return m_showPositions ? m_mapper->withoutScale() : *m_mapper;
}

void CESlider::setVisible(bool visible)
{
    m_visible = visible && !property("Hidden").toBool();
    QWidget::setVisible(m_visible);
}

QByteArray CESlider::serializeExclusive()
{
    return writeValues(qint32(m_slider->value()), m_visible);
}

void CESlider::deserializeExclusive(const QByteArray &data, bool /*needProcessing*/,
                                    const QString & /*actionText*/)
{
    const auto state = readValues<qint32, bool>(data);
    if (!state)
        return;
    const auto &[position, visible] = *state;
    setVisualValue(position, false);
    setVisible(visible);
}

void CESlider::setVisualValue(int position, bool emitSignals)
{
    if (!CHECK("CESlider::setVisualValue", m_mapper.has_value()))
        return;
    if (position < m_slider->minimum() || position > m_slider->maximum())
        return;
    const QScopedValueRollback silence(m_silent, !emitSignals);
    m_slider->setValue(position);
}

void CESlider::setValue(const QVariant &value, bool emitSignals)
{
    if (!CHECK("CESlider::setValue", m_mapper.has_value()))
        return;
    if (const std::optional<int> position = m_mapper->mapToVisual(value))
        setVisualValue(*position, emitSignals);
}

void CESlider::actualizeValue()
{
    if (!CHECK("CESlider::actualizeValue", m_mapper.has_value()))
        return;
    const QVariant value = getValue();
    if (m_mapper->isDouble())
        emit parameterChanged(m_parameter, value.toDouble());
    else
        emit parameterChanged(m_parameter, value.toInt());
}

// Only events over the caption arrive here: it stands for its slider.
void CESlider::mousePressEvent(QMouseEvent *)
{
    m_slider->focusByClick();
    m_slider->grabWheel();
}

void CESlider::wheelEvent(QWheelEvent *event)
{
    if (m_slider->hasWheel())
        m_slider->turnWheel(event);
    else
        event->ignore();
}
