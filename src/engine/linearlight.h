#pragma once

#include "framework/pixeldata.h"

#include <span>

namespace Juv {

// Between stored numbers and amounts of light, in which optical blur has to be worked out.

/// The light of every stored number, 0 to 1.
const float *LightOf(SampleType type);
/// Turns light into parts of the highest stored number, in place.
void StoreLight(std::span<float> values);

} // namespace Juv
