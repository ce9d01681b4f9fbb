#pragma once

#include "shortcutoverridefilter.h"

#include <QLineEdit>
#include <QSpinBox>
#include <QWheelEvent>

/// A spin box that doesn't select its text after a step, and takes what was typed at Return.
///
/// Without the focus it leaves the wheel to the panel, so that nobody changes it in passing.
class SpinBox : public QSpinBox
{
    Q_OBJECT

public:
    explicit SpinBox(QWidget *parent = nullptr) : QSpinBox(parent)
    {
        ShortcutOverrideFilter::installAt(*this, {Qt::Key_Return, Qt::Key_Enter});
        setFocusPolicy(Qt::StrongFocus);
    }

    void stepBy(int steps) override
    {
        QSpinBox::stepBy(steps);
        lineEdit()->deselect();
        lineEdit()->end(false);
    }

protected:
    void wheelEvent(QWheelEvent *event) override
    {
        if (hasFocus())
            QSpinBox::wheelEvent(event);
        else
            event->ignore();
    }
};
