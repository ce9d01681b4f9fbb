#pragma once

#include "perspectivemodes.h"

#include <QList>
#include <QPointF>
#include <QSize>

namespace Keystoning {

/// The points of a tool, 0 to 1 across the stored picture.
///
/// Four points are the corners left top, left bottom, right bottom, right top. Eight are the ends
/// of the left, right, lower and upper line, in the same direction round the picture.
using ToolPoints = QList<QPointF>;

struct PictureShape
{
    QSize size; ///< as stored
    ImageOrientation orientation;
};

// From one tool to another with the same effect; empty when that isn't possible.
ToolPoints convert8PointsTo4Points(const ToolPoints &eight, Mode tool, const PictureShape &picture);
ToolPoints convert4PointsTo8Points(const ToolPoints &four, Mode tool, const PictureShape &picture);

/// The same lines in the order of the eight-point tool; empty unless there are four.
ToolPoints orderedEightPoints(const ToolPoints &lines, QSize pictureSize);
/// Turned clockwise about the middle of the picture.
ToolPoints turnedPoints(const ToolPoints &points, double degrees, QSize pictureSize);
/// In the order that the engine expects, which takes two lines one after the other.
ToolPoints inEngineOrder(const ToolPoints &points, Mode tool);

} // namespace Keystoning
