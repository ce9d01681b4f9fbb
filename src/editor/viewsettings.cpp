#include "viewsettings.h"

#include "utils/settings.h"

#include <algorithm>

using JUV_NAMESPACE::CSettings;

namespace ViewSettings {

namespace {

const QString kBackgroundKey = QStringLiteral("sceneBackgroundColor");
const QString kGridCellKey = QStringLiteral("gridOverlay.size");
const QString kImageSizeKey = QStringLiteral("showImageSize");

} // namespace

int background()
{
    return CSettings().value(kBackgroundKey, kUsualBackground).toInt();
}

void setBackground(int level)
{
    CSettings().setValue(kBackgroundKey, level);
}

int gridCell()
{
    const int side = CSettings().value(kGridCellKey, kUsualGridCell).toInt();
    return std::clamp(side, kSmallestGridCell, kLargestGridCell);
}

void setGridCell(int side)
{
    CSettings().setValue(kGridCellKey, side);
}

bool isImageSizeShown()
{
    return CSettings().value(kImageSizeKey, true).toBool();
}

void showImageSize(bool shown)
{
    CSettings().setValue(kImageSizeKey, shown);
}

} // namespace ViewSettings
