#include "productname.h"

QString productVersion()
{
    return QStringLiteral(JUV_VERSION);
}
