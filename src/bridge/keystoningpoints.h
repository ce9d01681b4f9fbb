#pragma once

#include "framework/value.h"

#include <QList>
#include <QPointF>
#include <QSize>

// The control points of the perspective tools. "Normalised" points are 0 to 1 across the picture;
// the engine has them as one flat list of numbers: x0, y0, x1, y1 ...

/// Where the tools' points stand before the user moves them.
struct DefaultKeystoningPoints
{
    Juv::ValueArray clockwise;   ///< four, clockwise as seen
    Juv::ValueArray fourPoints;  ///< four, in the order of the engine
    Juv::ValueArray eightPoints; ///< the ends of four lines
};

namespace CeUtils {

Juv::ValueArray keystoingPointsToArray(const QList<QPointF> &normalizedPoints);
/// Empty when the numbers don't pair up.
QList<QPointF> arrayToKeystoingPoints(const Juv::ValueArray &array);
/// From pixels to 0..1; empty without points or size.
QList<QPointF> normolizeKeystoningPoints(const QList<QPointF> &pixelPoints, QSize imageSize);
/// Puts four or eight points, as tools have them, into the order that the engine expects. Empty for
/// any other count.
///
/// Four points: top left, bottom left, bottom right, top right. Eight: the right line (from below),
/// the left line (from above), the upper and the lower line (both from the left).
QList<QPointF> orderKeystoningPoints(const QList<QPointF> &points);

/// On the stored picture, however it is turned.
const DefaultKeystoningPoints &defaultKeystoningPoints();
bool isDefaultKeystoningPoints(const Juv::ValueArray &points);

/// Whether the perspective in these parameters can be rendered; true when there is none.
bool hasValidKeystoningPoints(const Juv::Dictionary &parameters, QSize imageSize);

} // namespace CeUtils
