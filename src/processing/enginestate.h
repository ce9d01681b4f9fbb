#pragma once

#include "picturecorrections.h"

#include <QByteArray>

namespace Processing {

/// The corrections as undo steps keep them.
struct EngineState
{
    Juv::Dictionary parameters;
    ImageOrientation orientation;
    ImageOrientation cameraOrientation;
    WarpGrid warp;

    QByteArray toBytes() const;
    /// None when the bytes are damaged or hold something else.
    static std::optional<EngineState> fromBytes(const QByteArray &bytes);
};

/// Whether pictures rendered from two serialized states can differ. Unreadable ones always do.
bool looksDifferent(const QByteArray &oldState, const QByteArray &newState);

} // namespace Processing
