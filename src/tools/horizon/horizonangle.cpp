#include "horizonangle.h"

#include "engine/corrections.h"

#include <QtMath>

#include <cmath>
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
    const auto perspective = Juv::Corrections::fromParameters(parameters).perspective;
    double across = perspective.growthAcross();
    double down = perspective.growthDown();
    if (orientation.isTransposed())
        std::swap(across, down);
    return {line.x1() / across, line.y1() / down, line.x2() / across, line.y2() / down};
}

} // namespace Horizon
