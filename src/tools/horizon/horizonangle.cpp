#include "horizonangle.h"

#include "bridge/enginekeys.h"

#include <QtMath>

#include <algorithm>
#include <utility>

namespace Horizon {

double angleFromLine(const QLineF &line, Tool tool)
{
    QPointF way = line.p2() - line.p1();
    if (tool == Tool::PlumbLine) {
        if (way.y() < 0)
            way = -way;
        return qRadiansToDegrees(std::atan2(way.x(), way.y()));
    }
    if (way.x() < 0)
        way = -way;
    return qRadiansToDegrees(std::atan2(-way.y(), way.x()));
}

QLineF aspectCorrectedLine(const QLineF &line, const Juv::Dictionary &parameters,
                           ImageOrientation orientation)
{
    const auto percentage = [&](CCEDualString key, double usual) {
        const Juv::Value &value = parameters.GetValueForKey(key);
        return (value.IsNumber() ? value.AsDouble() : usual) / 100;
    };
    const double setting = percentage(CeKeys::KeystoningHVRatio, 0);
    const double ratio = setting < 0 ? 1 / (1 - setting) : 1 + setting;
    const double intensity = percentage(CeKeys::KeystoningBlendingIntensity, 100);
    const double scale = std::max(0.01, percentage(CeKeys::KeystoningScale, 100));
    double across = intensity / scale + 1 - intensity;
    double down = intensity / (scale * ratio) + 1 - intensity;
    if (orientation.isTransposed())
        std::swap(across, down);
    return {line.x1() * across, line.y1() * down, line.x2() * across, line.y2() * down};
}

} // namespace Horizon
