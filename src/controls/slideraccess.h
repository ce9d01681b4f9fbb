#pragma once

#include <QAccessibleWidget>

class CESlider;

/// What screen readers and voice control get of a slider: the numbers that the user sees. What they
/// set is an undo step, as a drag is.
class SliderAccess : public QAccessibleWidget, public QAccessibleValueInterface
{
public:
    explicit SliderAccess(CESlider &slider);

    void *interface_cast(QAccessible::InterfaceType type) override;

    QVariant currentValue() const override;
    void setCurrentValue(const QVariant &value) override;
    QVariant minimumValue() const override;
    QVariant maximumValue() const override;
    QVariant minimumStepSize() const override;

private:
    double numberAt(int position) const;

    CESlider &m_slider;
};
