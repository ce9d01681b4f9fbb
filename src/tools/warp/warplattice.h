#pragma once

#include "gridsize.h"
#include "latticechange.h"

#include <QVariantMap>

namespace Warp {

/// The lattice of points that bends the picture, and the change of it that is still open.
///
/// Its points are 0 to 1 across the stored picture, which is all that is ever kept: they outlast
/// every other correction. The open change can still be computed again, with other numbers or
/// options; committing makes it a part of the lattice.
class WarpLattice
{
public:
    GridSize size() const { return GridSize::ofPoints(m_grid.GetGridSize()); }
    /// Keeps how the picture is bent when the cells double or halve, else starts evenly.
    void setSize(GridSize size, double aspect);
    void clear() { *this = {}; }

    QList<QPointF> inputPoints() const;
    QList<QPointF> points() const;
    /// Whether the picture isn't bent.
    bool isEven() const { return m_grid.IsIdentity(kSame); }

    /// Commits the open change first if this one is of another kind or of other points. False,
    /// and all points where they were, when the change can't be made.
    bool apply(const Change &change, const Options &options, const Picture &picture);
    /// Computes the open change again, with other options.
    bool reapply(const Options &options, const Picture &picture);
    void commit();
    const std::optional<Change> &openChange() const { return m_change; }
    /// Those that the open change was made with.
    const Options &openOptions() const { return m_options; }

    void reset();
    /// Takes the point out of the open change; a point that isn't in it goes back to its input.
    void resetPoint(uint64_t index, const Picture &picture);

    /// How much of a change each point would take.
    std::vector<float> influence(const Juv::GridSelection &selection, float propagation,
                                 QSize picture) const;

    QVariantMap serialize(QSize picture) const;
    void deserialize(const QVariantMap &state);

private:
    static constexpr double kSame = 1e-6;

    Juv::ReshapeGrid m_grid;
    std::optional<Change> m_change;
    Options m_options;
};

} // namespace Warp
