#pragma once

#include "iprocessengine.h"
#include "picturestate.h"

namespace Processing {

class TargetCache;

/// What the engine proposes for the picture as it is corrected now, as `getAutoValue` answers it.
/// Invalid when it finds nothing.
QVariant automaticValue(AutoValueType type, PictureState state, TargetCache &targets);

} // namespace Processing
