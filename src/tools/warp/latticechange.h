#pragma once

#include "engine/reshapegrid.h"
#include "framework/metadata.h"

#include <QLineF>
#include <QList>
#include <QPointF>
#include <QSize>

#include <functional>
#include <optional>
#include <variant>
#include <vector>

// What the user does with the lattice of the free warp. Each change is a total: the same one,
// computed again with other numbers, replaces what it did before.

namespace Warp {

/// Moves, turns and scales points, in pixels of the stored picture.
struct FreeChange
{
    Juv::GridSelection selection = {};
    QPointF translation = {};
    float rotation = 0; ///< radians, clockwise
    QPointF scale{1, 1};
};

/// Gives stretched things their proportions back. The sliders go from 0 to 200.
struct AnamorphosisChange
{
    Juv::GridSelection selection;
    float horizontal = 0;
    float vertical = 0;
    float diagonal = 0;
};

/// Straightens the whole picture by one line (a horizon), two (that become parallel) or four (that
/// become a rectangle), in pixels of the stored picture.
struct PerspectiveChange
{
    QList<QLineF> lines;
};

using Change = std::variant<FreeChange, AnamorphosisChange, PerspectiveChange>;

/// Null for a perspective, which moves all points.
const Juv::GridSelection *selectionOf(const Change &change);

struct Options
{
    float propagation = 0; ///< 0 to 1: how far a change reaches
    bool stickyBorders = false;
};

/// What changes need to know of the opened picture.
struct Picture
{
    using Map = std::function<QList<QPointF>(const QList<QPointF> &)>;

    QSize size; ///< as stored
    Juv::MetadataPtr metadata;
    // From places 0 to 1 across the stored picture to pixels of the corrected one, without the
    // warp, and back. They return an empty list when that can't be.
    Map toCorrected;
    Map toStored;

    QList<QLineF> toCorrectedLines(const QList<QLineF> &storedPixels) const;
    QList<QLineF> toStoredLines(const QList<QLineF> &correctedPixels) const;
};

struct ChangedPoints
{
    std::vector<Juv::PointF> points;
    std::vector<float> weights; ///< how much of the change each took
};

/// Computes a change from the committed points, 0 to 1 across the stored picture. Points that it
/// doesn't move stay exactly as they were. None when it can't be.
std::optional<ChangedPoints> changedPoints(const std::vector<Juv::PointF> &committed,
                                           Juv::Size gridSize, const Change &change,
                                           const Options &options, const Picture &picture);

/// Where the lines of a perspective change lie once it is made; none when they define none.
std::optional<QList<QLineF>> straightened(const QList<QLineF> &lines, const Picture &picture);

} // namespace Warp
