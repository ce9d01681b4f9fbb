#pragma once

#include "program.h"

/// One thing that somebody does in the window, as a line of text: "click Horizon.Auto 1234".
struct WalkStep
{
    QString verb;
    QString target;     ///< the control, where there are several
    quint32 number = 0; ///< decides all the rest: how far, which way, what is answered

    QString toString() const { return QString("%1\t%2\t%3").arg(verb, target).arg(number); }
    static WalkStep fromString(const QString &line)
    {
        const QStringList parts = line.split('\t');
        return {parts.value(0), parts.value(1), parts.value(2).toUInt()};
    }
};

/// Something that can be done now, chosen by the numbers.
WalkStep chooseWalkStep(const Program &program, quint32 verb, quint32 target, quint32 number);
/// False when it can't be done now.
bool takeWalkStep(Program &program, const WalkStep &step);

/// Some answer to an open dialog, decided by the number.
void answerDialog(quint32 number);

/// What the buttons, lists and sliders of the panels show.
QStringList shownByPanels(const Program &program);
