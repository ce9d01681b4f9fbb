#include "filetexts.h"

#include "bridge/imageformats.h"
#include "fileitem.h"

#include <cmath>

QString fileTypeLabel(const CFileItem &item)
{
    if (item.stackState() == StackState::Leader)
        return QStringLiteral("RAW+JPG");
    return OTCEUtils::fileFormatToString(item.format());
}

QString isoText(int isoLevel)
{
    return isoLevel > 0 ? QStringLiteral("ISO %1").arg(isoLevel) : QString();
}

QString apertureText(double aperture)
{
    return aperture > 0 ? QStringLiteral("f/%1f").arg(aperture, 0, 'f', 1) : QString();
}

QString exposureTimeText(double seconds)
{
    if (!(seconds > 0))
        return {};
    return seconds < 1 ? QStringLiteral("1/%1\"").arg(std::round(1 / seconds), 0, 'f', 0)
                       : QStringLiteral("%1\"").arg(seconds, 0, 'f', 2);
}
