#pragma once

#include "engine/coordconverter.h"
#include "iprocessengine.h"
#include "picturestate.h"

namespace Processing {

class TargetCache;

enum class Projection { ToCorrected, ToStored };

/// How points are given, and which corrections apply to them.
struct ProjectionOptions
{
    bool normalized = false; ///< 0 to 1 across either picture instead of pixels
    bool skipWarp = true;
};

/// One point for each; none when the converter is null.
QList<QPointF> projectPoints(const Juv::ICoordConverter *converter, const QList<QPointF> &points,
                             Projection projection, ProjectionOptions options = {});

/// x0, y0, x1, y1 ...
Juv::ValueArray flattened(const QList<QPointF> &points);

/// In pixels, without the free warp. Empty when the corrections yield no picture.
QList<QPointF> convertPoints(const PictureState &state, TargetCache &targets,
                             const QList<QPointF> &points, ConversionDirection direction);

} // namespace Processing
