#pragma once

#include "basedialog.h"

#include <QMessageBox>

#include <functional>

class QHBoxLayout;
class QPushButton;

/// The message boxes of the suite: each function asks, waits, and returns the answer.
///
/// A box is 520 pixels wide and as high as the caller says, or larger when its text needs it.
/// Closing it without a button gives the answer that changes nothing.
class CMessageBox : public JUV_NAMESPACE::CBaseDialog
{
    Q_OBJECT

public:
    using Answer = QMessageBox::StandardButton;
    static constexpr int kUsualHeight = 165;

    static void information(QWidget *parent, const QString &text, int height = kUsualHeight);
    static void warning(QWidget *parent, const QString &text, int height = kUsualHeight);
    static void critical(QWidget *parent, const QString &text, int height = kUsualHeight);

    /// Yes or No.
    static Answer yesNoMessage(QWidget *parent, const QString &text, int height = kUsualHeight,
                               Answer byDefault = QMessageBox::Yes);
    /// Ok or Cancel. Once the user has chosen to remember it, Ok is returned without a box.
    static Answer okCancelRememberMessage(QWidget *parent, const QString &text,
                                          int height = kUsualHeight);
    /// Save, Discard or Cancel.
    static Answer saveDiscardCancelMessage(QWidget *parent, const QString &text,
                                           int height = kUsualHeight);
    /// Yes to overwrite a file, Save to write a copy instead where that is offered, or Cancel.
    static Answer overwriteMessage(QWidget *parent, const QString &text, bool offerCopy,
                                   int height = kUsualHeight);
    /// Yes to put the safety copy of a picture back, Discard to delete it, or Cancel.
    static Answer putBackMessage(QWidget *parent, const QString &text, int height = kUsualHeight);
    /// True to rotate.
    static bool rotateQuestion(QWidget *parent, const QString &text, int height = kUsualHeight);
    /// Discard to quit without saving, or Cancel. Closes by itself, with Discard, once the
    /// predicate says that all is saved.
    static Answer backgroundProcessingCancelMessage(QWidget *parent, const QString &text,
                                                    const std::function<bool()> &isSaved);

    /// Stays until the predicate holds. False when the user doesn't want to wait for that.
    static bool waitMessage(QWidget *parent, const QString &text,
                            const std::function<bool()> &isDone);

    /// The remembered choice of `okCancelRememberMessage`.
    static void saveWarpCheckboxState(bool remember);
    static bool loadWarpCheckboxState();

private:
    enum class Icon { Information, Alert, Question };
    enum class RowPlace { BesideIcon, FullWidth };

    CMessageBox(QWidget *parent, const QString &text, Icon icon, RowPlace place);
    static void showSimpleMessageBox(QWidget *parent, const QString &text, Icon icon,
                                     const QString &buttonText, int height);

    QPushButton *addButton(const QString &name, const QString &text, Answer answer);
    Answer ask(int height, Answer whenClosed);
    /// Closes by itself with the answer once the predicate holds.
    Answer askUntil(const std::function<bool()> &isDone, Answer answer);

    QHBoxLayout *m_buttons = nullptr;
};
