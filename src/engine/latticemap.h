#pragma once

#include "points.h"

#include <vector>

namespace Juv {

/// A lattice whose nodes lie farther out than this, in sizes of the picture, can't be used.
constexpr double kFarthestNode = 1000;

/// Whether a lattice may have this many nodes across and down.
bool IsLattice(Size nodes);

/// Bends the plane by an even lattice over 0 to 1, whose nodes move to given places.
///
/// Between the nodes the displacement is interpolated smoothly, outside it is that of the nearest
/// edge.
class LatticeMap
{
public:
    /// One place a node, row by row; at least two nodes in each direction.
    LatticeMap(Size nodes, const std::vector<PointD> &places);

    PointD forward(PointD point) const;
    /// The nearest that can be found where a folded lattice has several solutions.
    PointD back(PointD point) const;

    /// Whether no node moves by more than this.
    bool isIdentity(double tolerance) const;

private:
    struct Sample;
    Sample sampleAt(PointD point) const;

    Size m_nodes;
    std::vector<PointD> m_displacements; // with a ring of extrapolated nodes around
};

} // namespace Juv
