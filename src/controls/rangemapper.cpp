#include "rangemapper.h"

#include "numbervalidators.h"
#include "utils/log.h"

#include <algorithm>
#include <cmath>

template <typename T>
RangeMapper::RangeMapper(const TSliderDescription<T> &description, bool isDouble)
    : m_minimum(std::min(description.visualFrom, description.visualTo)),
      m_maximum(std::max(description.visualFrom, description.visualTo)),
      m_default(std::clamp(description.defaultPosition, m_minimum, m_maximum)),
      m_inverted(description.visualTo < description.visualFrom),
      m_isDouble(isDouble)
{
    const double from = description.logicFrom;
    const double to = description.logicTo;
    if ((from != 0 || to != 0) && (from != description.visualFrom || to != description.visualTo))
        m_scale = Scale{std::min(from, to), std::max(from, to)};
}

RangeMapper::RangeMapper(const TSliderDescription<int> &description)
    : RangeMapper(description, false)
{
}

RangeMapper::RangeMapper(const TSliderDescription<double> &description)
    : RangeMapper(description, true)
{
}

RangeMapper RangeMapper::withoutScale() const
{
    RangeMapper plain = *this;
    plain.m_isDouble = false;
    plain.m_scale.reset();
    return plain;
}

QVariant RangeMapper::mapToLogic(int position) const
{
    const int inRange = std::clamp(position, m_minimum, m_maximum);
    if (!m_scale)
        return inRange;
    const double span = double(m_maximum) - m_minimum;
    // By way of percents, as the values that users have saved were computed: another order of the
    // factors rounds some of them to the neighbour.
    const double percent = span == 0 ? 0 : (double(inRange) - m_minimum) / span * 100;
    const double value = percent * ((m_scale->to - m_scale->from) / 100) + m_scale->from;
    return m_isDouble ? QVariant(value) : QVariant(int(std::round(value)));
}

std::optional<int> RangeMapper::mapToVisual(const QVariant &value) const
{
    bool isNumber = false;
    const double number = value.toDouble(&isNumber);
    if (!CHECK("RangeMapper::mapToVisual", isNumber) || !std::isfinite(number))
        return {};
    if (!m_scale)
        return int(std::clamp<double>(std::round(number), m_minimum, m_maximum));

    const double span = m_scale->to - m_scale->from;
    if (span == 0)
        return m_minimum;
    const double percent = (number - m_scale->from) / span * 100;
    const double position =
        m_minimum + std::round(percent * ((double(m_maximum) - m_minimum) / 100));
    if (position < m_minimum || position > m_maximum)
        return {};
    return int(position);
}

QValidator *RangeMapper::createValidator(QObject *parent) const
{
    const Scale range = m_scale.value_or(Scale{double(m_minimum), double(m_maximum)});
    if (m_isDouble)
        return new CDoubleValidator(range.from, range.to, 1, parent);
    return new CIntValidator(int(range.from), int(range.to), parent);
}
