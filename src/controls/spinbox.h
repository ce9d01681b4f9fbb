#pragma once

#include "shortcutoverridefilter.h"

#include <QLineEdit>
#include <QSpinBox>

/// A spin box that doesn't select its text after a step, and takes what was typed at Return.
class SpinBox : public QSpinBox
{
    Q_OBJECT

public:
    explicit SpinBox(QWidget *parent = nullptr) : QSpinBox(parent)
    {
        ShortcutOverrideFilter::installAt(*this, {Qt::Key_Return, Qt::Key_Enter});
    }

    void stepBy(int steps) override
    {
        QSpinBox::stepBy(steps);
        lineEdit()->deselect();
        lineEdit()->end(false);
    }
};
