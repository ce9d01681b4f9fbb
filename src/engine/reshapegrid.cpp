#include "reshapegrid.h"

#include "latticemap.h"
#include "parameternames.h"
#include "reshapetransformations.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace Juv {

namespace {

constexpr double kEven = 1e-3; // by this much, conversions may have moved an even lattice

size_t countOf(Size size)
{
    return static_cast<size_t>(size.width) * size.height;
}

std::vector<PointF> evenPoints(Size size)
{
    std::vector<PointF> points;
    points.reserve(countOf(size));
    for (int row = 0; row < size.height; ++row) {
        for (int column = 0; column < size.width; ++column)
            points.push_back({static_cast<float>(column) / static_cast<float>(size.width - 1),
                              static_cast<float>(row) / static_cast<float>(size.height - 1)});
    }
    return points;
}

bool areNear(const std::vector<PointF> &a, const std::vector<PointF> &b, double tolerance)
{
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [tolerance](PointF p, PointF q) {
        return std::abs(p.x - q.x) <= tolerance && std::abs(p.y - q.y) <= tolerance;
    });
}

// The places of the nodes of a finer lattice, on the curves that the coarse one bends along.
std::vector<PointF> refined(const std::vector<PointF> &points, Size from, Size to)
{
    std::vector<PointD> places;
    for (const PointF point : points)
        places.push_back({point.x, point.y});
    const LatticeMap map(from, places);

    std::vector<PointF> result;
    for (const PointF node : evenPoints(to)) {
        const PointD place = map.forward({node.x, node.y});
        result.push_back({static_cast<float>(place.x), static_cast<float>(place.y)});
    }
    return result;
}

std::vector<PointF> everySecond(const std::vector<PointF> &points, Size from, Size to)
{
    std::vector<PointF> result;
    for (int row = 0; row < to.height; ++row) {
        for (int column = 0; column < to.width; ++column)
            result.push_back(points[static_cast<size_t>(2 * row) * from.width + 2 * column]);
    }
    return result;
}

bool doubles(Size fine, Size coarse)
{
    return IsLattice(fine) && IsLattice(coarse) && fine.width - 1 == 2 * (coarse.width - 1) &&
           fine.height - 1 == 2 * (coarse.height - 1);
}

ValueArray toArray(const std::vector<PointF> &points)
{
    ValueArray array;
    for (const PointF point : points) {
        array.Append(static_cast<double>(point.x));
        array.Append(static_cast<double>(point.y));
    }
    return array;
}

// None when the count is wrong or a number isn't finite.
std::optional<std::vector<PointF>> toPoints(const Value &value, Size size)
{
    const ValueArray &array = value.AsValueArray();
    if (array.Count() != 2 * countOf(size))
        return {};
    std::vector<PointF> points;
    for (size_t i = 0; i < array.Count(); i += 2) {
        const PointF point{static_cast<float>(array[i].AsDouble()),
                           static_cast<float>(array[i + 1].AsDouble())};
        if (!std::isfinite(point.x) || !std::isfinite(point.y))
            return {};
        points.push_back(point);
    }
    return points;
}

std::vector<ReshapeGrid::GridPoint> toRecords(const std::vector<PointF> &points,
                                              const std::vector<float> &weights)
{
    std::vector<ReshapeGrid::GridPoint> records;
    for (size_t i = 0; i < points.size(); ++i)
        records.push_back({i, points[i].x, points[i].y, weights[i]});
    return records;
}

} // namespace

ReshapeGrid::ReshapeGrid(Size size)
{
    if (!IsLattice(size))
        return;
    m_size = size;
    m_input = evenPoints(size);
    Reset();
}

ReshapeGrid::ReshapeGrid(const ReshapeGrid &other, const PointConverter &converter)
    : ReshapeGrid(other)
{
    std::vector<PointF> all = m_input;
    all.insert(all.end(), m_committed.begin(), m_committed.end());
    all.insert(all.end(), m_working.begin(), m_working.end());
    const std::vector<PointF> converted = converter(all);
    if (converted.size() != all.size())
        return;
    const auto count = static_cast<std::ptrdiff_t>(m_input.size());
    m_input.assign(converted.begin(), converted.begin() + count);
    m_committed.assign(converted.begin() + count, converted.end() - count);
    m_working.assign(converted.end() - count, converted.end());
}

std::vector<ReshapeGrid::GridPoint> ReshapeGrid::GetAllInputPoints() const
{
    return toRecords(m_input, m_weights);
}

std::vector<ReshapeGrid::GridPoint> ReshapeGrid::GetAllWorkingPoints() const
{
    return toRecords(m_working, m_weights);
}

void ReshapeGrid::Transform(const TransformationWithPropagation &transformation)
{
    std::vector<float> weights;
    std::vector<PointF> points = transformation.Apply(m_committed, m_size, weights);
    if (points.size() != m_committed.size() || weights.size() != m_committed.size())
        return;
    m_working = std::move(points);
    m_weights = std::move(weights);
}

void ReshapeGrid::Cancel()
{
    m_working = m_committed;
    m_weights.assign(m_working.size(), 0.0f);
}

void ReshapeGrid::Commit()
{
    m_committed = m_working;
    m_weights.assign(m_working.size(), 0.0f);
}

void ReshapeGrid::Reset()
{
    m_committed = m_input;
    Cancel();
}

void ReshapeGrid::ResetSelectedPoints(const GridSelection &indices)
{
    for (const uint64_t index : indices) {
        if (index < m_input.size())
            m_committed[index] = m_working[index] = m_input[index];
    }
}

bool ReshapeGrid::Subdivide(Size from, Size to, double /*aspect*/)
{
    if (from != m_size || !doubles(to, from))
        return false;
    m_committed = refined(m_committed, from, to);
    m_working = refined(m_working, from, to);
    m_input = evenPoints(to);
    m_weights.assign(m_input.size(), 0.0f);
    m_size = to;
    return true;
}

bool ReshapeGrid::Merge(Size from, Size to)
{
    if (from != m_size || !doubles(from, to))
        return false;
    m_committed = everySecond(m_committed, from, to);
    m_working = everySecond(m_working, from, to);
    m_input = evenPoints(to);
    m_weights.assign(m_input.size(), 0.0f);
    m_size = to;
    return true;
}

bool ReshapeGrid::IsIdentity(double tolerance) const
{
    return areNear(m_working, m_input, tolerance);
}

Dictionary ReshapeGrid::ToDict() const
{
    return {{Names::PointsPerRow, m_size.width},
            {Names::PointsPerColumn, m_size.height},
            {Names::InputGrid, toArray(m_input)},
            {Names::CommittedGrid, toArray(m_committed)},
            {Names::OutputGrid, toArray(m_working)}};
}

bool ReshapeGrid::FromDict(const Dictionary &dictionary)
{
    const Size size{dictionary.GetValueForKey(Names::PointsPerRow).AsInt(),
                    dictionary.GetValueForKey(Names::PointsPerColumn).AsInt()};
    if (!IsLattice(size) && size != Size{})
        return false;
    auto input = toPoints(dictionary.GetValueForKey(Names::InputGrid), size);
    auto committed = toPoints(dictionary.GetValueForKey(Names::CommittedGrid), size);
    auto working = toPoints(dictionary.GetValueForKey(Names::OutputGrid), size);
    if (!input || !committed || !working)
        return false;

    // Conversions to pixels and back must neither wear the lattice out nor seem to move a point.
    if (const std::vector<PointF> even = evenPoints(size); areNear(*input, even, kEven)) {
        for (std::vector<PointF> *points : {&*committed, &*working, &*input}) {
            for (size_t i = 0; i < even.size(); ++i) {
                (*points)[i].x += even[i].x - (*input)[i].x;
                (*points)[i].y += even[i].y - (*input)[i].y;
            }
        }
    }
    m_size = size;
    m_input = std::move(*input);
    m_committed = std::move(*committed);
    m_working = std::move(*working);
    m_weights.assign(m_working.size(), 0.0f);
    return true;
}

} // namespace Juv
