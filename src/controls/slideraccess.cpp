#include "slideraccess.h"

#include "ceslider.h"
#include "internalslider.h"

#include <algorithm>
#include <cmath>

namespace {

/// Computing leaves 3.299999999999997 of 3.3.
double rounded(double number)
{
    return std::round(number * 1000) / 1000;
}

} // namespace

SliderAccess::SliderAccess(CESlider &slider)
    : QAccessibleWidget(slider.slider(), QAccessible::Slider), m_slider(slider)
{
}

void *SliderAccess::interface_cast(QAccessible::InterfaceType type)
{
    return type == QAccessible::ValueInterface ? static_cast<QAccessibleValueInterface *>(this)
                                               : QAccessibleWidget::interface_cast(type);
}

QVariant SliderAccess::currentValue() const
{
    return numberAt(m_slider.slider()->value());
}

void SliderAccess::setCurrentValue(const QVariant &value)
{
    const double inRange =
        std::clamp(value.toDouble(), minimumValue().toDouble(), maximumValue().toDouble());
    const std::optional<int> position = m_slider.shownNumbers().mapToVisual(inRange);
    if (!position || *position == m_slider.slider()->value())
        return;
    m_slider.setVisualValue(*position);
    emit m_slider.slider()->changedManually();
}

QVariant SliderAccess::minimumValue() const
{
    return numberAt(m_slider.slider()->minimum());
}

QVariant SliderAccess::maximumValue() const
{
    return numberAt(m_slider.slider()->maximum());
}

QVariant SliderAccess::minimumStepSize() const
{
    const CInternalSlider &slider = *m_slider.slider();
    return rounded(numberAt(slider.minimum() + slider.singleStep()) - numberAt(slider.minimum()));
}

double SliderAccess::numberAt(int position) const
{
    return rounded(m_slider.shownNumbers().mapToLogic(position).toDouble());
}
