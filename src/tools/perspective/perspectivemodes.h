#pragma once

#include "bridge/cedualstring.h"
#include "bridge/imageorientation.h"
#include "engine/keystoning.h"
#include "processing/iprocessengine.h"

#include <QString>

namespace Keystoning {

/// The tools and automatic corrections. Directions are those of the stored picture.
enum class Mode {
    None = 0,
    HorizontalLines = 1,
    VerticalLines = 2,
    Rectangle = 3,
    EightPoints = 4,
    AutoFull = 5,
    AutoHorizontal = 6,
    AutoVertical = 7,
};

/// Whether the user draws the lines.
constexpr bool isManual(Mode mode)
{
    return mode >= Mode::HorizontalLines && mode <= Mode::EightPoints;
}
constexpr bool isAutomatic(Mode mode)
{
    return mode >= Mode::AutoFull;
}

/// From the stored to the displayed picture, or back: turned by a quarter, level lines are plumb.
Mode turned(Mode mode, ImageOrientation orientation);

// The words that panels and host use
QString toString(Mode mode);
/// None for an unknown word.
Mode keystoningModeFromString(const QString &word);

Juv::KeystoningMode toJuvKeystoningMode(Mode tool);
AutoValueType automaticValueType(Mode automatic);

/// The engine's parameter that a slider stands for, which depends on how the picture is turned.
struct SliderParameter
{
    CCEDualString key;
    int sign = 1; ///< between the values of slider and engine
    bool operator==(const SliderParameter &) const = default;
};
SliderParameter mapSliderParamsAccordingRotation(CCEDualString slider,
                                                 ImageOrientation orientation);

} // namespace Keystoning
