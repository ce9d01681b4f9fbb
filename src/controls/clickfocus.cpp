#include "clickfocus.h"

#include <QWidget>

void leaveKeyboardOnClick(QWidget &controls)
{
    for (QWidget *control : controls.findChildren<QWidget *>()) {
        const bool isField = control->testAttribute(Qt::WA_InputMethodEnabled);
        const bool isInPopup = control->window() != controls.window();
        if (control->focusPolicy() & Qt::ClickFocus && !isField && !isInPopup)
            control->setFocusPolicy(Qt::TabFocus);
    }
}
