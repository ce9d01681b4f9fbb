#pragma once

#include "picturestate.h"

namespace Processing {

class TargetCache;

// The parameters for rendering the opened picture, made from the state of its tools.

/// The part of the corrections that moves points before perspective is corrected.
Juv::Dictionary distortionParameters(const PictureState &state);
/// The user's perspective points where the distortion correction puts them, as the engine wants
/// them; empty when there are none.
Juv::ValueArray resultKeystoningPoints(const PictureState &state, TargetCache &targets);

Juv::Dictionary beforeParameters(const PictureState &state);
Juv::Dictionary afterParameters(const PictureState &state, TargetCache &targets);
/// The same without the crop: tools and views work with the whole corrected picture.
Juv::Dictionary uncroppedParameters(const PictureState &state, TargetCache &targets);

/// Whether the corrected view is the same. A crop that isn't applied is ignored.
bool looksSame(const PictureState &a, const PictureState &b);

} // namespace Processing
