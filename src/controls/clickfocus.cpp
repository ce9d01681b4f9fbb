#include "clickfocus.h"

#include <QApplication>
#include <QWidget>

static bool isField(const QWidget &widget)
{
    return widget.testAttribute(Qt::WA_InputMethodEnabled);
}

void leaveKeyboardOnClick(QWidget &controls)
{
    for (QWidget *control : controls.findChildren<QWidget *>()) {
        const bool isInPopup = control->window() != controls.window();
        if (control->focusPolicy() & Qt::ClickFocus && !isField(*control) && !isInPopup)
            control->setFocusPolicy(Qt::TabFocus);
    }
}

bool isTyping()
{
    const QWidget *const focused = QApplication::focusWidget();
    return focused && isField(*focused);
}
