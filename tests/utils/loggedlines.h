#pragma once

#include "utils/loggerstate.h"

#include <QStringList>

/// The lines that were logged since the last call, as no logger runs in the tests.
inline QStringList loggedLines()
{
    QStringList lines;
    for (const auto &[level, text] : JUV_NAMESPACE::takeCollectedLines())
        lines += QString("%1 %2").arg(level).arg(QString::fromStdString(text));
    return lines;
}
