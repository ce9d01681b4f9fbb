#pragma once

#include <QApplication>
#include <QDialog>
#include <QTest>
#include <QTimer>

/// Acts on the next modal dialog as soon as it shows, while its caller waits for the answer.
template <typename Action>
void onModalDialog(Action action)
{
    auto *timer = new QTimer(qApp);
    QObject::connect(timer, &QTimer::timeout, timer, [timer, action] {
        auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
        if (!dialog)
            return;
        timer->deleteLater();
        timer->stop();
        action(*dialog);
    });
    timer->start(1);
}

/// Clicks a button of the next modal dialog. "Enter" presses that key, an empty name Escape.
inline void answerModalDialog(const QString &buttonName)
{
    onModalDialog([buttonName](QDialog &dialog) {
        if (buttonName.isEmpty())
            QTest::keyClick(&dialog, Qt::Key_Escape);
        else if (buttonName == "Enter")
            QTest::keyClick(dialog.focusWidget() ? dialog.focusWidget() : &dialog, Qt::Key_Return);
        else if (auto *button = dialog.findChild<QWidget *>(buttonName))
            QTest::mouseClick(button, Qt::LeftButton);
        else
            dialog.reject();
    });
}
