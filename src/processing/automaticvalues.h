#pragma once

#include "iprocessengine.h"
#include "picturestate.h"

namespace Processing {

class TargetCache;

/// The engine's proposal for the picture as it is corrected now, as `getAutoValue` returns it.
/// Invalid when there is none.
QVariant automaticValue(AutoValueType type, PictureState state, TargetCache &targets);

} // namespace Processing
