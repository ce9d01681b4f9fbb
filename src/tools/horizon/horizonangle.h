#pragma once

#include "bridge/imageorientation.h"
#include "framework/value.h"

#include <QLineF>

namespace Horizon {

enum class Tool {
    None = 0,
    LevelLine = 1,
    PlumbLine = 2,
    Automatic = 3,
};

/// The degrees by which the picture must be turned clockwise to make a line level or plumb.
double angleFromLine(const QLineF &line, Tool tool);

/// The line as it would be seen without the ratio of the perspective correction, which stretches
/// the picture after it is turned.
QLineF aspectCorrectedLine(const QLineF &line, const Juv::Dictionary &parameters,
                           ImageOrientation orientation);

} // namespace Horizon
