#include "perspectivemodes.h"

#include "bridge/enginekeys.h"

#include <array>

namespace Keystoning {

namespace {

constexpr std::array<const char *, 8> kWords{"NoCorrection",
                                             "HorizontalCorrection",
                                             "VerticalCorrection",
                                             "RectangleCorrection",
                                             "8PointsCorrection",
                                             "AutoFullCorrection",
                                             "AutoHorizontalCorrection",
                                             "AutoVerticalCorrection"};

} // namespace

Mode turned(Mode mode, ImageOrientation orientation)
{
    if (!orientation.isTransposed())
        return mode;
    switch (mode) {
    case Mode::HorizontalLines:
        return Mode::VerticalLines;
    case Mode::VerticalLines:
        return Mode::HorizontalLines;
    case Mode::AutoHorizontal:
        return Mode::AutoVertical;
    case Mode::AutoVertical:
        return Mode::AutoHorizontal;
    default:
        return mode;
    }
}

QString toString(Mode mode)
{
    return kWords[size_t(mode)];
}

Mode keystoningModeFromString(const QString &word)
{
    for (size_t i = 0; i < kWords.size(); ++i) {
        if (word == kWords[i])
            return Mode(i);
    }
    return Mode::None;
}

Juv::KeystoningMode toJuvKeystoningMode(Mode tool)
{
    switch (tool) {
    case Mode::HorizontalLines:
        return Juv::KeystoningMode::HorizontalLines;
    case Mode::VerticalLines:
        return Juv::KeystoningMode::VerticalLines;
    case Mode::Rectangle:
        return Juv::KeystoningMode::Rectangle;
    default:
        return Juv::KeystoningMode::FourLines;
    }
}

AutoValueType automaticValueType(Mode automatic)
{
    switch (automatic) {
    case Mode::AutoHorizontal:
        return AutoValueType::HorizontalPerspective;
    case Mode::AutoVertical:
        return AutoValueType::VerticalPerspective;
    default:
        return AutoValueType::Perspective;
    }
}

SliderParameter mapSliderParamsAccordingRotation(CCEDualString slider, ImageOrientation orientation)
{
    using namespace CeKeys;
    struct Signs
    {
        int upDown;
        int leftRight;
    };
    constexpr std::array<Signs, 8> kSigns{
        {{1, 1}, {1, -1}, {-1, -1}, {-1, 1}, {-1, -1}, {1, -1}, {1, 1}, {-1, 1}}};
    const Signs signs = kSigns[orientation.value() - 1];
    const bool isTransposed = orientation.isTransposed();
    if (slider == KeystoningUpDown)
        return {isTransposed ? KeystoningLeftRight : KeystoningUpDown, signs.upDown};
    if (slider == KeystoningLeftRight)
        return {isTransposed ? KeystoningUpDown : KeystoningLeftRight, signs.leftRight};
    if (slider == KeystoningHVRatio)
        return {slider, isTransposed ? -1 : 1};
    return {slider};
}

} // namespace Keystoning
