#include "processhelpers.h"

#include <QCoreApplication>
#include <QFileInfo>

namespace UtilsDll {

QString currentProcessName()
{
    return QFileInfo(QCoreApplication::applicationFilePath()).fileName();
}

BinaryVersion binaryFileVersionByProcessName(const QString & /*name*/)
{
    return {};
}

} // namespace UtilsDll
