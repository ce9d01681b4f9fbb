#pragma once

#include <QString>
#include <QVariant>

#include <optional>

class QValidator;

/// How a panel describes a slider: its positions, and the values that they stand for.
///
/// A range from high to low reverses the slider. Values from 0 to 0 mean that the positions
/// themselves are the values.
template <typename T>
struct TSliderDescription
{
    QString label;
    int visualFrom = 0;
    int visualTo = 0;
    int defaultPosition = 0;
    int singleStep = 1;
    T logicFrom = 0;
    T logicTo = 0;
};

/// Translates between the positions of a slider and the values of its engine parameter.
class RangeMapper
{
public:
    explicit RangeMapper(const TSliderDescription<int> &description);
    explicit RangeMapper(const TSliderDescription<double> &description);

    int minimum() const { return m_minimum; }
    int maximum() const { return m_maximum; }
    int defaultPosition() const { return m_default; }
    bool isInverted() const { return m_inverted; }
    /// Whether the engine takes the value as a floating-point number.
    bool isDouble() const { return m_isDouble; }

    /// The same range, where the positions are the values.
    RangeMapper withoutScale() const;

    QVariant mapToLogic(int position) const;
    /// Nothing for a value that the slider can't show.
    std::optional<int> mapToVisual(const QVariant &value) const;

    /// Accepts the values, typed as text.
    QValidator *createValidator(QObject *parent) const;

private:
    struct Scale
    {
        double from = 0;
        double to = 0;
    };

    template <typename T>
    RangeMapper(const TSliderDescription<T> &description, bool isDouble);

    int m_minimum = 0;
    int m_maximum = 0;
    int m_default = 0;
    bool m_inverted = false;
    bool m_isDouble = false;
    std::optional<Scale> m_scale; // none: the positions are the values
};
