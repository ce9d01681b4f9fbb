#pragma once

#include "kit/basedialog.h"

#include <QMessageBox>

/// The message boxes of the suite: each function asks, waits, and returns the answer.
///
/// A box is 520 pixels wide and as high as the caller says, or higher when its text needs it.
/// Closing it without a button gives the answer that changes nothing.
class CMessageBox : public JUV_NAMESPACE::CBaseDialog
{
    Q_OBJECT

public:
    static constexpr int kUsualHeight = 165;

    static void information(QWidget *parent, const QString &text, int height = kUsualHeight);
    static void warning(QWidget *parent, const QString &text, int height = kUsualHeight);
    static void critical(QWidget *parent, const QString &text, int height = kUsualHeight);

    /// Yes or No.
    static QMessageBox::StandardButton yesNoMessage(QWidget *parent, const QString &text,
                                                    int height = kUsualHeight);
    /// Ok or Cancel. Once the user has asked to be remembered it is Ok at once, without a box.
    static QMessageBox::StandardButton okCancelRememberMessage(QWidget *parent, const QString &text,
                                                               int height = kUsualHeight);
    /// Save, Discard or Cancel.
    static QMessageBox::StandardButton
    saveDiscardCancelMessage(QWidget *parent, const QString &text, int height = kUsualHeight);
    /// True to rotate.
    static bool rotateQuestion(QWidget *parent, const QString &text, int height = kUsualHeight);
    /// Discard to quit without saving, or Cancel.
    static QMessageBox::StandardButton backgroundProcessingCancelMessage(QWidget *parent,
                                                                         const QString &text);

    /// The remembered choice of `okCancelRememberMessage`.
    static void saveWarpCheckboxState(bool remember);
    static bool loadWarpCheckboxState();
};
