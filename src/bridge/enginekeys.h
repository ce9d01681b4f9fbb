#pragma once

#include "cedualstring.h"

/// The words in which program and engine talk: names of parameters, and the words that some of them
/// hold as values. Each constant is named as its text.
///
///     Juv::Dictionary{{CeKeys::DistortionType, CeKeys::Barrel}}
///
/// Words for corrections that the engine doesn't have are in storedkeys.h.
namespace CeKeys {

// What the engine knows
#define NAME(constant, text) inline constexpr CCEDualString constant{text};
#include "engine/parameternames.inc"
#undef NAME

// What only the program knows
#define KEY(text) inline constexpr CCEDualString text{#text};

// Who changed perspective and horizon last
KEY(KeystoningChangedByTool)
KEY(KeystoningChangedBySlider)
KEY(HorizonChangedByTool)
KEY(HorizonChangedBySlider)

// Options that go along with a rendering
KEY(KeystoningKeepCenter)
KEY(OutputInterpolation)
KEY(Working)
KEY(HistogramActive)
KEY(HLRActive)
KEY(EngineUseCPU)
KEY(Intensity)

#undef KEY

} // namespace CeKeys
