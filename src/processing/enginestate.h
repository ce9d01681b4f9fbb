#pragma once

#include "bridge/imageorientation.h"
#include "framework/value.h"

#include <QByteArray>
#include <QList>
#include <QPointF>

#include <optional>

namespace Processing {

/// The lattice of the free warp, as its tool left it in the engine.
struct WarpGrid
{
    QList<QPointF> displayPoints; ///< input points as displayed
    QList<QPointF> inPoints;
    QList<QPointF> outPoints;
    qlonglong pointsPerRow = 0;
    qlonglong pointsPerColumn = 0;

    bool operator==(const WarpGrid &) const = default;
};

/// What undo steps and saved sessions keep of the process engine.
struct EngineState
{
    Juv::Dictionary before;
    Juv::Dictionary after;
    Juv::ValueArray resultKeystoningPoints; ///< for other readers; worked out anew here
    ImageOrientation orientation;
    ImageOrientation cameraOrientation;
    WarpGrid warp;

    QByteArray toBytes() const;
    /// None when the bytes are damaged or something else.
    static std::optional<EngineState> fromBytes(const QByteArray &bytes);
};

/// Whether pictures rendered from two serialized states can differ. Unreadable ones always do.
bool looksDifferent(const QByteArray &oldState, const QByteArray &newState);

} // namespace Processing
