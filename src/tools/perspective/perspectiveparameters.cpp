#include "perspectiveparameters.h"

#include "bridge/enginekeys.h"
#include "bridge/keystoningpoints.h"

namespace Keystoning {

namespace {

CCEDualString engineMode(Mode mode)
{
    switch (mode) {
    case Mode::HorizontalLines:
    case Mode::VerticalLines:
        return CeKeys::Parallel;
    case Mode::Rectangle:
        return CeKeys::Rectangle;
    case Mode::EightPoints:
        return CeKeys::FourLines;
    default:
        return CeKeys::Auto;
    }
}

CCEDualString engineAutoMode(Mode mode)
{
    return mode == Mode::AutoHorizontal ? CeKeys::Horizontal
           : mode == Mode::AutoVertical ? CeKeys::Vertical
                                        : CeKeys::Full;
}

} // namespace

Sliders Sliders::fromEngine(const IProcessEngine &engine)
{
    const Juv::Value intensity = engine.getCEParameter(CeKeys::KeystoningBlendingIntensity);
    return {engine.getCEParameter(CeKeys::KeystoningUpDown).AsInt(),
            engine.getCEParameter(CeKeys::KeystoningLeftRight).AsInt(),
            engine.getCEParameter(CeKeys::KeystoningHVRatio).AsInt(),
            intensity.IsNumber() ? intensity.AsInt() : 100};
}

Juv::Dictionary Sliders::toParameters() const
{
    return {{CeKeys::KeystoningUpDown, upDown},
            {CeKeys::KeystoningLeftRight, leftRight},
            {CeKeys::KeystoningHVRatio, ratio},
            {CeKeys::KeystoningBlendingIntensity, intensity}};
}

bool applyLines(IProcessEngine &engine, Mode mode, const ToolPoints &points, Juv::Dictionary more)
{
    more.SetValueForKey(CeKeys::KeystoningMode, engineMode(mode));
    if (isAutomatic(mode))
        more.SetValueForKey(CeKeys::KeystoningAutoMode, engineAutoMode(mode));
    else
        more.SetValueForKey(CeKeys::KeystoningPoints,
                            CeUtils::keystoingPointsToArray(inEngineOrder(points, mode)));
    more.SetValueForKey(CeKeys::KeystoningActive, true);
    return engine.addCEDictionaryParameters(more);
}

bool removeLines(IProcessEngine &engine)
{
    bool changed = false;
    for (const CCEDualString key : {CeKeys::KeystoningMode, CeKeys::KeystoningAutoMode,
                                    CeKeys::KeystoningPoints, CeKeys::KeystoningHorizonBase})
        changed |= engine.removeCEProperty(key);
    return changed;
}

ImageOrientation orientationOfLines(const IProcessEngine &engine)
{
    const ImageOrientation shown = engine.currentImageOrientation();
    return engine.getCEParameter(CeKeys::KeystoningTurned).AsBool() ? shown.rotated(true) : shown;
}

} // namespace Keystoning
