#pragma once

#include <QString>

namespace UtilsDll {

struct BinaryVersion
{
    QString text;
    int major = 0;
    int minor = 0;
    int build = 0;
    int revision = 0;
};

/// The file name of the running program.
QString currentProcessName();
/// Always empty: programs carry no version here, and aren't run just to ask for it.
BinaryVersion binaryFileVersionByProcessName(const QString &name);

} // namespace UtilsDll
