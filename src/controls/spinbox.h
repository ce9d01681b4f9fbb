#pragma once

#include "shortcutoverridefilter.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QSpinBox>
#include <QWheelEvent>

/// A spin box that doesn't select its text after a step, and takes what was typed at Return.
///
/// Without the focus it leaves the wheel to the panel, so that nobody changes it in passing.
/// Undoing is left to the window, which has a step for each change.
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
    bool event(QEvent *event) override
    {
        if (event->type() == QEvent::ShortcutOverride) {
            const auto *key = static_cast<QKeyEvent *>(event);
            if (key->matches(QKeySequence::Undo) || key->matches(QKeySequence::Redo)) {
                event->ignore();
                return true;
            }
        }
        return QSpinBox::event(event);
    }
    void wheelEvent(QWheelEvent *event) override
    {
        if (hasFocus())
            QSpinBox::wheelEvent(event);
        else
            event->ignore();
    }
};
