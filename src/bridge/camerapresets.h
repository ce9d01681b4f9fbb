#pragma once

#include "cedualstring.h"
#include "imagecategory.h"

#include <utility>
#include <vector>

namespace CeUtils {

using PresetEntries = std::vector<std::pair<CCEDualString, Juv::Value>>;

/// How noise, lighting, haze and blur are treated in pictures of cameras. Dictionaries hold it for
/// other programs; our engine ignores it. A later entry replaces an earlier one.
PresetEntries cameraPreset(ImageCategory category, ProcessingFlags flags);

} // namespace CeUtils
