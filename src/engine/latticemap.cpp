#include "latticemap.h"

#include <algorithm>

namespace Juv {

namespace {

constexpr int kMaximumSteps = 30;
constexpr double kExactEnough = 1e-9;

// The cell that a coordinate falls into, the weights of its four nodes and how they change.
struct Span
{
    int cell = 0;
    std::array<double, 4> weights{};
    std::array<double, 4> slopes{};

    Span(double coordinate, int nodes)
    {
        const int cells = nodes - 1;
        const double position = std::clamp(coordinate, 0.0, 1.0) * cells;
        cell = std::min(static_cast<int>(position), cells - 1);
        const double t = position - cell;
        const double t2 = t * t;
        const double t3 = t2 * t;
        weights = {0.5 * (-t + 2 * t2 - t3), 0.5 * (2 - 5 * t2 + 3 * t3),
                   0.5 * (t + 4 * t2 - 3 * t3), 0.5 * (t3 - t2)};
        if (coordinate < 0.0 || coordinate > 1.0)
            return; // the displacement stays that of the edge
        const double scale = 0.5 * cells;
        slopes = {scale * (-1 + 4 * t - 3 * t2), scale * (-10 * t + 9 * t2),
                  scale * (1 + 8 * t - 9 * t2), scale * (3 * t2 - 2 * t)};
    }
};

double squaredLength(PointD point)
{
    return point.x * point.x + point.y * point.y;
}

} // namespace

bool IsLattice(Size nodes)
{
    constexpr int kFewestNodes = 2;
    constexpr int kMostNodes = 65;
    return std::min(nodes.width, nodes.height) >= kFewestNodes &&
           std::max(nodes.width, nodes.height) <= kMostNodes;
}

struct LatticeMap::Sample
{
    PointD displacement;
    PointD alongX; // how the displacement changes
    PointD alongY;
};

LatticeMap::LatticeMap(Size nodes, const std::vector<PointD> &places) : m_nodes(nodes)
{
    const int stride = nodes.width + 2;
    m_displacements.resize(static_cast<size_t>(stride) * (nodes.height + 2));
    const auto node = [&](int column, int row) -> PointD & {
        return m_displacements[static_cast<size_t>(row + 1) * stride + column + 1];
    };
    const auto beyond = [](PointD edge, PointD inner) {
        return PointD{2 * edge.x - inner.x, 2 * edge.y - inner.y};
    };

    for (int row = 0; row < nodes.height; ++row) {
        for (int column = 0; column < nodes.width; ++column) {
            const PointD place = places[static_cast<size_t>(row) * nodes.width + column];
            node(column, row) = {place.x - static_cast<double>(column) / (nodes.width - 1),
                                 place.y - static_cast<double>(row) / (nodes.height - 1)};
        }
        node(-1, row) = beyond(node(0, row), node(1, row));
        node(nodes.width, row) = beyond(node(nodes.width - 1, row), node(nodes.width - 2, row));
    }
    for (int column = -1; column <= nodes.width; ++column) {
        node(column, -1) = beyond(node(column, 0), node(column, 1));
        node(column, nodes.height) =
            beyond(node(column, nodes.height - 1), node(column, nodes.height - 2));
    }
}

LatticeMap::Sample LatticeMap::sampleAt(PointD point) const
{
    const Span across(point.x, m_nodes.width);
    const Span down(point.y, m_nodes.height);
    const int stride = m_nodes.width + 2;
    const PointD *line = &m_displacements[static_cast<size_t>(down.cell) * stride + across.cell];

    Sample sample;
    for (int row = 0; row < 4; ++row, line += stride) {
        PointD sum;
        PointD slope;
        for (int column = 0; column < 4; ++column) {
            sum.x += across.weights[column] * line[column].x;
            sum.y += across.weights[column] * line[column].y;
            slope.x += across.slopes[column] * line[column].x;
            slope.y += across.slopes[column] * line[column].y;
        }
        sample.displacement.x += down.weights[row] * sum.x;
        sample.displacement.y += down.weights[row] * sum.y;
        sample.alongX.x += down.weights[row] * slope.x;
        sample.alongX.y += down.weights[row] * slope.y;
        sample.alongY.x += down.slopes[row] * sum.x;
        sample.alongY.y += down.slopes[row] * sum.y;
    }
    return sample;
}

PointD LatticeMap::forward(PointD point) const
{
    const PointD displacement = sampleAt(point).displacement;
    return {point.x + displacement.x, point.y + displacement.y};
}

// Newton's method, with shorter steps where a full one would lead away.
PointD LatticeMap::back(PointD point) const
{
    const auto missBy = [&](PointD guess, const Sample &sample) {
        return PointD{guess.x + sample.displacement.x - point.x,
                      guess.y + sample.displacement.y - point.y};
    };
    const PointD first = sampleAt(point).displacement;
    PointD guess{point.x - first.x, point.y - first.y};
    Sample sample = sampleAt(guess);
    PointD miss = missBy(guess, sample);

    for (int step = 0; step < kMaximumSteps; ++step) {
        if (squaredLength(miss) < kExactEnough * kExactEnough)
            break;
        const double a = 1 + sample.alongX.x;
        const double b = sample.alongY.x;
        const double c = sample.alongX.y;
        const double d = 1 + sample.alongY.y;
        const double determinant = a * d - b * c;
        PointD change = miss; // on a fold, where Newton's step has no direction
        if (std::abs(determinant) > 1e-6)
            change = {(d * miss.x - b * miss.y) / determinant,
                      (a * miss.y - c * miss.x) / determinant};

        double reach = 1.0;
        for (; reach > 1e-3; reach /= 2) {
            const PointD next{guess.x - reach * change.x, guess.y - reach * change.y};
            const Sample nextSample = sampleAt(next);
            const PointD nextMiss = missBy(next, nextSample);
            if (squaredLength(nextMiss) < squaredLength(miss)) {
                guess = next;
                sample = nextSample;
                miss = nextMiss;
                break;
            }
        }
        if (reach <= 1e-3)
            break;
    }
    return guess;
}

bool LatticeMap::isIdentity(double tolerance) const
{
    return std::all_of(m_displacements.begin(), m_displacements.end(), [=](PointD displacement) {
        return std::abs(displacement.x) <= tolerance && std::abs(displacement.y) <= tolerance;
    });
}

} // namespace Juv
