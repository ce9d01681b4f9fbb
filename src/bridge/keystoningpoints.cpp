#include "keystoningpoints.h"

#include "engine/keystoning.h"
#include "enginekeys.h"
#include "utils/log.h"

#include <QLineF>

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace {

bool isNormalized(double coordinate)
{
    return coordinate >= 0 && coordinate <= 1;
}

bool isSteep(const QLineF &line)
{
    return std::abs(line.dy()) > std::abs(line.dx());
}

QLineF reversed(const QLineF &line)
{
    return {line.p2(), line.p1()};
}

QList<QPointF> orderEightPoints(const QList<QPointF> &points)
{
    std::array<QLineF, 4> lines;
    for (int i = 0; i < 4; ++i)
        lines[i] = {points[2 * i], points[2 * i + 1]};
    std::stable_partition(lines.begin(), lines.end(), isSteep);

    auto &[right, left, upper, lower] = lines;
    if (left.center().x() > right.center().x())
        std::swap(left, right);
    if (upper.center().y() > lower.center().y())
        std::swap(upper, lower);

    if (right.y2() > right.y1())
        right = reversed(right);
    if (left.y1() > left.y2())
        left = reversed(left);
    if (upper.x1() > upper.x2())
        upper = reversed(upper);
    if (lower.x1() > lower.x2())
        lower = reversed(lower);

    QList<QPointF> ordered;
    for (const QLineF &line : lines)
        ordered << line.p1() << line.p2();
    return ordered;
}

QList<QPointF> orderFourPoints(QList<QPointF> points)
{
    const QPointF middle = (points[0] + points[1] + points[2] + points[3]) / 4;
    const auto angle = [middle](QPointF point) {
        return std::atan2(point.y() - middle.y(), point.x() - middle.x());
    };
    std::sort(points.begin(), points.end(),
              [&](QPointF a, QPointF b) { return angle(a) > angle(b); });
    // From the top left, one diagonal leads right and down; from the next point, right and up.
    const auto fitsAsTopLeft = [&](int i) {
        const QPointF falling = points[(i + 2) % 4] - points[i];
        const QPointF rising = points[(i + 3) % 4] - points[(i + 1) % 4];
        return falling.x() + falling.y() + rising.x() - rising.y();
    };
    int first = 0;
    for (int i = 1; i < 4; ++i) {
        if (fitsAsTopLeft(i) > fitsAsTopLeft(first))
            first = i;
    }
    std::rotate(points.begin(), points.begin() + first, points.end());
    return points;
}

Juv::KeystoningTool toolOfMode(const std::string &mode)
{
    if (mode == CeKeys::Parallel)
        return Juv::KeystoningTool::Parallel;
    return mode == CeKeys::FourLines ? Juv::KeystoningTool::FourLines
                                     : Juv::KeystoningTool::Rectangle;
}

} // namespace

namespace CeUtils {

Juv::ValueArray keystoingPointsToArray(const QList<QPointF> &normalizedPoints)
{
    Juv::ValueArray array;
    for (const QPointF &point : normalizedPoints) {
        CHECK("CeUtils::keystoingPointsToArray", isNormalized(point.x()) && isNormalized(point.y()),
              "Point must be normalized");
        array.Append(point.x());
        array.Append(point.y());
    }
    return array;
}

QList<QPointF> arrayToKeystoingPoints(const Juv::ValueArray &array)
{
    if (!CHECK("CeUtils::arrayToKeystoingPoints", array.Count() % 2 == 0))
        return {};
    QList<QPointF> points;
    for (size_t i = 0; i < array.Count(); i += 2) {
        if (CHECK("CeUtils::arrayToKeystoingPoints",
                  array[i].IsNumber() && array[i + 1].IsNumber()))
            points << QPointF(array[i].AsDouble(), array[i + 1].AsDouble());
    }
    return points;
}

QList<QPointF> normolizeKeystoningPoints(const QList<QPointF> &pixelPoints, QSize imageSize)
{
    if (!CHECK("CeUtils::normolizeKeystoningPoints", !imageSize.isEmpty()) ||
        !CHECK("CeUtils::normolizeKeystoningPoints", !pixelPoints.isEmpty()))
        return {};
    QList<QPointF> points;
    for (const QPointF &point : pixelPoints)
        points << QPointF(point.x() / imageSize.width(), point.y() / imageSize.height());
    return points;
}

QList<QPointF> orderKeystoningPoints(const QList<QPointF> &points)
{
    if (points.size() == 8)
        return orderEightPoints(points);
    return points.size() == 4 ? orderFourPoints(points) : QList<QPointF>();
}

const DefaultKeystoningPoints &defaultKeystoningPoints()
{
    static const DefaultKeystoningPoints s_points{
        {0.25, 0.25, 0.75, 0.25, 0.75, 0.75, 0.25, 0.75},
        {0.25, 0.25, 0.25, 0.75, 0.75, 0.75, 0.75, 0.25},
        {0.25, 0.375, 0.25, 0.625, 0.75, 0.625, 0.75, 0.375,  // left, right
         0.625, 0.75, 0.375, 0.75, 0.625, 0.25, 0.375, 0.25}, // lower, upper
    };
    return s_points;
}

bool isDefaultKeystoningPoints(const Juv::ValueArray &points)
{
    const DefaultKeystoningPoints &defaults = defaultKeystoningPoints();
    return points == defaults.clockwise || points == defaults.fourPoints ||
           points == defaults.eightPoints;
}

bool hasValidKeystoningPoints(const Juv::Dictionary &parameters, QSize imageSize)
{
    const std::string &mode = parameters.GetValueForKey(CeKeys::KeystoningMode).AsString();
    const Juv::ValueArray &points =
        parameters.GetValueForKey(CeKeys::KeystoningPoints).AsValueArray();
    if (!parameters.GetValueForKey(CeKeys::KeystoningActive).AsBool() || mode.empty() ||
        points.Count() == 0)
        return true;

    std::vector<double> pixels;
    for (size_t i = 0; i < points.Count(); ++i)
        pixels.push_back(points[i].AsDouble() *
                         (i % 2 == 0 ? imageSize.width() : imageSize.height()));
    return Juv::IsPointsConfigurationValid(toolOfMode(mode), pixels, imageSize.width(),
                                           imageSize.height());
}

} // namespace CeUtils
