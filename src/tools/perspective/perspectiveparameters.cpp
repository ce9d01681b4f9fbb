#include "perspectiveparameters.h"

#include "bridge/enginekeys.h"
#include "bridge/keystoningpoints.h"
#include "tools/common/horizoninforce.h"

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
    Juv::Dictionary lines{{CeKeys::KeystoningMode, engineMode(mode)}};
    if (isAutomatic(mode))
        lines.SetValueForKey(CeKeys::KeystoningAutoMode, engineAutoMode(mode));
    else
        lines.SetValueForKey(CeKeys::KeystoningPoints,
                             CeUtils::keystoingPointsToArray(inEngineOrder(points, mode)));

    Juv::Dictionary present = engine.afterDictionaryCopy();
    if (present.GetValueForKey(CeKeys::KeystoningMode) == "") // switched off, which keeps the lines
        present.SetValueForKey(CeKeys::KeystoningMode, engineMode(mode));
    bool areNew = false;
    lines.Apply([&](const std::string &key, const Juv::Value &value) {
        areNew = areNew || !(present.GetValueForKey(key) == value);
    });
    // They are plumb or level as the picture is seen now. An automatic horizon will find its angle
    // anew.
    if (areNew)
        lines.SetValueForKey(CeKeys::KeystoningHorizonBase,
                             isHorizonAutomatic(engine) ? 0.0 : horizonAngle(engine));
    more.AddEntriesFromDictionary(lines);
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
