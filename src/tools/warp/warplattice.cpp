#include "warplattice.h"

#include "changerecord.h"
#include "engine/reshapetransformations.h"
#include "framework/luaserializer.h"
#include "utils/log.h"

#include <algorithm>

namespace Warp {

namespace {

const std::string kGrid = "grid";

// Hands a grid what was computed elsewhere.
class Placement : public Juv::TransformationWithPropagation
{
public:
    explicit Placement(ChangedPoints changed)
        : TransformationWithPropagation({}), m_changed(std::move(changed))
    {
    }
    std::vector<Juv::PointF> Apply(const std::vector<Juv::PointF> &, Juv::Size,
                                   std::vector<float> &weights) const override
    {
        weights = m_changed.weights;
        return m_changed.points;
    }

private:
    const ChangedPoints m_changed;
};

QList<QPointF> placesOf(const std::vector<Juv::ReshapeGrid::GridPoint> &points)
{
    QList<QPointF> places;
    for (const Juv::ReshapeGrid::GridPoint &point : points)
        places.append({point.x, point.y});
    return places;
}

bool isContinued(const Change &open, const Change &next)
{
    if (open.index() != next.index())
        return false;
    const Juv::GridSelection *before = selectionOf(open);
    const Juv::GridSelection *after = selectionOf(next);
    return !before || *before == *after;
}

} // namespace

void WarpLattice::setSize(GridSize wanted, double aspect)
{
    if (wanted == size())
        return;
    commit();
    const Juv::Size from = m_grid.GetGridSize();
    const Juv::Size to = wanted.points();
    if (wanted.doubles(size()) && m_grid.Subdivide(from, to, aspect))
        return;
    if (size().doubles(wanted) && m_grid.Merge(from, to))
        return;
    m_grid = Juv::ReshapeGrid(to);
}

QList<QPointF> WarpLattice::inputPoints() const
{
    return placesOf(m_grid.GetAllInputPoints());
}

QList<QPointF> WarpLattice::points() const
{
    return placesOf(m_grid.GetAllWorkingPoints());
}

bool WarpLattice::apply(const Change &change, const Options &options, const Picture &picture)
{
    if (m_change && !isContinued(*m_change, change))
        commit();
    std::optional<ChangedPoints> changed =
        changedPoints(m_grid.CommittedPoints(), m_grid.GetGridSize(), change, options, picture);
    if (!changed)
        return false;
    m_grid.Transform(Placement(*std::move(changed)));
    m_change = change;
    m_options = options;
    return true;
}

bool WarpLattice::reapply(const Options &options, const Picture &picture)
{
    return m_change && apply(Change(*m_change), options, picture);
}

void WarpLattice::commit()
{
    if (m_change)
        m_grid.Commit();
    m_change.reset();
}

void WarpLattice::reset()
{
    m_grid.Reset();
    m_change.reset();
}

void WarpLattice::resetPoint(uint64_t index, const Picture &picture)
{
    if (m_change) {
        Change rest = *m_change;
        auto *selection = const_cast<Juv::GridSelection *>(selectionOf(rest));
        if (selection && std::erase(*selection, index) > 0) {
            m_grid.Cancel();
            m_change.reset();
            if (!selection->empty())
                apply(rest, m_options, picture);
            return;
        }
    }
    commit();
    m_grid.ResetSelectedPoints({index});
}

std::vector<float> WarpLattice::influence(const Juv::GridSelection &selection, float propagation,
                                          QSize picture) const
{
    const auto width = float(picture.width());
    const auto height = float(picture.height());
    const Juv::ReshapeGrid pixels(m_grid, [=](std::vector<Juv::PointF> points) {
        for (Juv::PointF &point : points)
            point = {point.x * width, point.y * height};
        return points;
    });
    return Juv::FreeTransform::GetPreWeights(pixels, selection, propagation,
                                             std::max(width, height));
}

QVariantMap WarpLattice::serialize(QSize picture) const
{
    QVariantMap state{{"empty", !size().isValid()},
                      {"transform", QVariant()},
                      {"transformFinished", m_change.has_value()}};
    if (m_change)
        state["transform"] = recordOf(*m_change, m_options, picture, m_grid.GetGridSize());
    std::string text;
    if (size().isValid() &&
        CHECK("CWarpGrid::serialize", Juv::LuaSerializer().Write(kGrid, m_grid.ToDict(), text)))
        state["grid"] = QString::fromStdString(text);
    return state;
}

void WarpLattice::deserialize(const QVariantMap &state)
{
    if (!CHECK("CWarpGrid::deserialize", state.contains("empty"), "no key empty"))
        return;
    clear();
    if (state["empty"].toBool())
        return;
    const std::unique_ptr<Juv::Value> grid =
        Juv::LuaSerializer().Read(kGrid, state["grid"].toString().toStdString());
    if (!CHECK("CWarpGrid::deserialize", grid && m_grid.FromDict(grid->AsDictionary())))
        return;
    if (const auto record = changeFromRecord(state["transform"].toMap())) {
        m_change = record->change;
        m_options = record->options;
    } else {
        m_grid.Commit();
    }
}

} // namespace Warp
