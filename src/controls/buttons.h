#pragma once

#include <QSize>
#include <QString>

class QAbstractButton;
class QToolButton;

// Helpers for buttons of any kind.

/// The icons of a button in all its states. Each state falls back to a similar one if it has none.
void setButtonIconSet(QAbstractButton &button, const QString &normalOff, const QString &activeOff,
                      const QString &disabledOff, const QString &selectedOff,
                      const QString &normalOn = {}, const QString &activeOn = {},
                      const QString &disabledOn = {}, const QString &selectedOn = {});

/// Makes a tool button one of several joined in a row.
void setSegmentedButtonStyle(QToolButton &button, bool roundLeftEnd, bool roundRightEnd);

/// The room that a button's text takes in one line; none without a text.
QSize textSizeOf(const QAbstractButton &button);
/// The room for its icon; none without an icon.
QSize iconSizeOf(const QAbstractButton &button);

/// Without the signals of a click.
void setCheckedSilently(QAbstractButton &button, bool checked);
