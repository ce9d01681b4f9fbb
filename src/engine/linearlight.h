#pragma once

#include "framework/pixeldata.h"

#include <cstdint>

namespace Juv {

// Between stored numbers and amounts of light, in which optical blur has to be worked out.

/// The light of every stored number, 0 to 1.
const float *LightOf(SampleType type);
/// The part of the highest stored number that shows this light.
float StoredOf(float light);

} // namespace Juv
