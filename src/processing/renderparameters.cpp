#include "renderparameters.h"

#include "bridge/enginedictionary.h"
#include "bridge/enginekeys.h"
#include "bridge/keystoningpoints.h"
#include "pointconversion.h"
#include "targetcache.h"

namespace Processing {

namespace {

Juv::Dictionary visibleParameters(const PictureState &state)
{
    Juv::Dictionary parameters = state.parameters;
    if (parameters.GetValueForKey(CeKeys::CropActive).AsBool())
        return parameters;
    for (const CCEDualString key :
         {CeKeys::CropActive, CeKeys::CropRect, CeKeys::CropAuto, CeKeys::CropRatio})
        parameters.RemoveValueForKey(key);
    return parameters;
}

} // namespace

Juv::Dictionary distortionParameters(const PictureState &state)
{
    static constexpr CCEDualString s_keys[] = {
        CeKeys::AnamorphosisActive,     CeKeys::AnamorphosisType,
        CeKeys::AnamorphosisHorizontal, CeKeys::AnamorphosisVertical,
        CeKeys::AnamorphosisRadial,     CeKeys::DistortionActive,
        CeKeys::DistortionKeepRatio,    CeKeys::DistortionAnamorphosisKeepEntireImage,
        CeKeys::DistortionType,         CeKeys::DistortionIntensity,
    };
    Juv::Dictionary parameters;
    for (const CCEDualString key : s_keys) {
        if (const Juv::Value &value = state.parameters.GetValueForKey(key); value.IsValid())
            parameters.SetValueForKey(key, value);
    }
    return CeUtils::preprocessDictionary(parameters, state.category, state.flags);
}

Juv::ValueArray resultKeystoningPoints(const PictureState &state, TargetCache &targets)
{
    const Juv::ValueArray &points =
        state.parameters.GetValueForKey(CeKeys::KeystoningPoints).AsValueArray();
    if (points.Count() == 0 || CeUtils::isDefaultKeystoningPoints(points))
        return {};
    return flattened(projectPoints(targets.converter("distortion", distortionParameters(state)),
                                   CeUtils::arrayToKeystoingPoints(points), Projection::ToCorrected,
                                   {.normalized = true}));
}

Juv::Dictionary beforeParameters(const PictureState &state)
{
    return {{CeKeys::OutputOrientation, state.orientation.toString()}};
}

Juv::Dictionary afterParameters(const PictureState &state, TargetCache &targets)
{
    Juv::Dictionary parameters = state.parameters;
    if (parameters.GetValueForKey(CeKeys::KeystoningMode) == CeKeys::Auto) {
        parameters.RemoveValueForKey(CeKeys::KeystoningPoints);
    } else if (const Juv::ValueArray points = resultKeystoningPoints(state, targets);
               points.Count() > 0) {
        parameters.SetValueForKey(CeKeys::KeystoningPoints, points);
    } else {
        parameters.RemoveValueForKey(CeKeys::KeystoningPoints);
        parameters.RemoveValueForKey(CeKeys::KeystoningMode);
    }
    parameters.SetValueForKey(CeKeys::OutputOrientation, state.orientation.toString());
    return CeUtils::preprocessDictionary(parameters, state.category, state.flags);
}

Juv::Dictionary uncroppedParameters(const PictureState &state, TargetCache &targets)
{
    Juv::Dictionary parameters = afterParameters(state, targets);
    parameters.SetValueForKey(CeKeys::CropActive, false);
    return parameters;
}

bool looksSame(const PictureState &a, const PictureState &b)
{
    return a.orientation == b.orientation && a.category == b.category && a.flags == b.flags &&
           visibleParameters(a) == visibleParameters(b);
}

} // namespace Processing
