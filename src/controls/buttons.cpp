#include "buttons.h"

#include "kit/colors.h"

#include <QSignalBlocker>
#include <QToolButton>

#include <algorithm>

void setButtonIconSet(QAbstractButton &button, const QString &normalOff, const QString &activeOff,
                      const QString &disabledOff, const QString &selectedOff,
                      const QString &normalOn, const QString &activeOn, const QString &disabledOn,
                      const QString &selectedOn)
{
    const struct
    {
        QIcon::Mode mode;
        QIcon::State state;
        QStringList names; // the first that there is
    } kStates[] = {
        {QIcon::Normal, QIcon::Off, {normalOff}},
        {QIcon::Disabled, QIcon::Off, {disabledOff, normalOff}},
        {QIcon::Active, QIcon::Off, {activeOff, activeOn, normalOff}},
        {QIcon::Selected, QIcon::Off, {selectedOff, activeOff, normalOff}},
        {QIcon::Normal, QIcon::On, {normalOn, normalOff}},
        {QIcon::Disabled, QIcon::On, {disabledOn, normalOn, normalOff}},
        {QIcon::Active, QIcon::On, {activeOn, activeOff, normalOn, normalOff}},
        {QIcon::Selected, QIcon::On, {selectedOn, activeOn, normalOn, selectedOff, normalOff}},
    };
    QIcon icon;
    for (const auto &[mode, state, names] : kStates) {
        const auto name = std::find_if(names.begin(), names.end(),
                                       [](const QString &text) { return !text.isEmpty(); });
        if (name != names.end())
            icon.addFile(*name, {}, mode, state);
    }
    button.setIcon(icon);
}

void setSegmentedButtonStyle(QToolButton &button, bool roundLeftEnd, bool roundRightEnd)
{
    // Neighbours share the line between them.
    button.setStyleSheet(QString("QToolButton { border: 1px solid #666666; %1"
                                 " border-top-left-radius: %2px; border-bottom-left-radius: %2px;"
                                 " border-top-right-radius: %3px;"
                                 " border-bottom-right-radius: %3px; }"
                                 "QToolButton:checked { background-color: #666666; }"
                                 "QToolButton:focus { border: 1px solid %4; }")
                             .arg(roundLeftEnd ? "" : "border-left-width: 0px;")
                             .arg(roundLeftEnd ? 4 : 0)
                             .arg(roundRightEnd ? 4 : 0)
                             .arg(Colors::Accent.name()));
}

QSize textSizeOf(const QAbstractButton &button)
{
    return button.text().isEmpty() ? QSize(0, 0)
                                   : button.fontMetrics().size(Qt::TextHideMnemonic, button.text());
}

QSize iconSizeOf(const QAbstractButton &button)
{
    return button.icon().isNull() ? QSize(0, 0) : button.iconSize();
}

void setCheckedSilently(QAbstractButton &button, bool checked)
{
    const QSignalBlocker blocker(button);
    button.setChecked(checked);
}
