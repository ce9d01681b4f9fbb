#pragma once

#include <QLineEdit>
#include <QSpinBox>

/// A spin box that doesn't select its text after a step.
class SpinBox : public QSpinBox
{
    Q_OBJECT

public:
    using QSpinBox::QSpinBox;

    void stepBy(int steps) override
    {
        QSpinBox::stepBy(steps);
        lineEdit()->deselect();
        lineEdit()->end(false);
    }
};
