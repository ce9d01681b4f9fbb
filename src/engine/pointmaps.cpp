#include "pointmaps.h"

#include "framework/logging.h"
#include "framework/value.h"
#include "matrices.h"
#include "parameternames.h"

#include <algorithm>

namespace Juv {

namespace {

constexpr double kVanishing = 1e-3; // depth, with 1 at the origin, from which on places are far
constexpr double kUnmoved = 1e-9;
constexpr double kMiddle = 1e-9; // nearer than this, nothing has a direction

PointD projected(const Matrix3 &m, PointD point)
{
    double depth = m[6] * point.x + m[7] * point.y + m[8];
    if (depth < kVanishing) // nears zero, but never gets there
        depth = kVanishing * kVanishing / (2 * kVanishing - depth);
    return {(m[0] * point.x + m[1] * point.y + m[2]) / depth,
            (m[3] * point.x + m[4] * point.y + m[5]) / depth};
}

PointD scaled(PointD point, double factor)
{
    return {point.x * factor, point.y * factor};
}

std::optional<std::vector<PointD>> readPoints(const Value &value, size_t count)
{
    const ValueArray &numbers = value.AsValueArray();
    if (numbers.Count() != 2 * count)
        return {};
    // False for what isn't a number, too.
    const auto isNear = [](double value) { return std::abs(value) < kFarthestNode; };
    std::vector<PointD> points(count);
    for (size_t i = 0; i < count; ++i) {
        points[i] = {numbers[2 * i].AsDouble(), numbers[2 * i + 1].AsDouble()};
        if (!isNear(points[i].x) || !isNear(points[i].y))
            return {};
    }
    return points;
}

} // namespace

PlaneMap::PlaneMap(const Matrix3 &matrix)
{
    // With depth 1 at the origin, all places that can be seen have a positive one, there and back.
    const cv::Matx33d forward = cv::Matx33d(matrix.data()) * (1 / matrix[8]);
    m_forward = Plain(forward);
    m_back = Plain(forward.inv());
}

PointD PlaneMap::forward(PointD point) const
{
    return projected(m_forward, point);
}

PointD PlaneMap::back(PointD point) const
{
    return projected(m_back, point);
}

PointD ScaledCurve::forward(PointD point) const
{
    if (curve.isIdentity())
        return point;
    const double radius = std::hypot(point.x, point.y) / unit;
    return radius < kMiddle ? point : scaled(point, curve.forward(radius) / radius);
}

PointD ScaledCurve::back(PointD point) const
{
    if (curve.isIdentity())
        return point;
    const double radius = std::hypot(point.x, point.y) / unit;
    return radius < kMiddle ? point : scaled(point, curve.back(radius) / radius);
}

std::shared_ptr<const WarpMap> WarpMap::fromGrids(const Dictionary &grids, Size picture)
{
    if (grids.Count() == 0)
        return nullptr;
    const Size nodes{grids.GetValueForKey(Names::PointsPerRow).AsInt(),
                     grids.GetValueForKey(Names::PointsPerColumn).AsInt()};
    if (!IsLattice(nodes) || picture.IsEmpty()) {
        Log(LogLevel::kWarning, "Warp left out: a lattice of %d by %d points", nodes.width,
            nodes.height);
        return nullptr;
    }
    const size_t count = static_cast<size_t>(nodes.width) * nodes.height;
    const auto from = readPoints(grids.GetValueForKey(Names::InputGrid), count);
    const auto to = readPoints(grids.GetValueForKey(Names::OutputGrid), count);
    if (!from || !to) {
        Log(LogLevel::kWarning, "Warp left out: its points are missing or make no sense");
        return nullptr;
    }
    const auto stays = [](PointD a, PointD b) {
        return std::abs(a.x - b.x) < kUnmoved && std::abs(a.y - b.y) < kUnmoved;
    };
    if (std::equal(from->begin(), from->end(), to->begin(), stays))
        return nullptr;

    std::shared_ptr<WarpMap> warp(new WarpMap(picture, LatticeMap(nodes, *to)));
    LatticeMap input(nodes, *from);
    if (!input.isIdentity(1e-6)) // callers may have kept the points in single precision
        warp->m_input = std::move(input);
    return warp;
}

PointD WarpMap::forward(PointD point) const
{
    PointD place{point.x / m_picture.width, point.y / m_picture.height};
    if (m_input)
        place = m_input->back(place);
    place = m_output.forward(place);
    return {place.x * m_picture.width, place.y * m_picture.height};
}

PointD WarpMap::back(PointD point) const
{
    PointD place{point.x / m_picture.width, point.y / m_picture.height};
    place = m_output.back(place);
    if (m_input)
        place = m_input->forward(place);
    return {place.x * m_picture.width, place.y * m_picture.height};
}

} // namespace Juv
