#include "automaticvalues.h"

#include "bridge/enginekeys.h"
#include "bridge/keystoningpoints.h"
#include "pointconversion.h"
#include "renderparameters.h"
#include "targetcache.h"

namespace Processing {

namespace {

Juv::Dictionary findOut(const PictureState &state, TargetCache &targets)
{
    Juv::Target *const target =
        targets.target("automatic", Juv::CorrectionMode::Preview, afterParameters(state, targets));
    return target && target->EnsurePrepared() ? target->GetOutputParams() : Juv::Dictionary();
}

// A new value is found in the picture as it is turned now, one in use as it was turned at first.

QVariant automaticHorizon(PictureState &state, TargetCache &targets)
{
    if (!state.parameters.GetValueForKey(CeKeys::KeystoningHorizonAuto).AsBool())
        state.parameters.RemoveValueForKey(CeKeys::KeystoningHorizonTurned);
    state.parameters.SetValueForKey(CeKeys::KeystoningHorizonActive, true);
    state.parameters.SetValueForKey(CeKeys::KeystoningHorizonAuto, true);
    state.parameters.RemoveValueForKey(CeKeys::KeystoningHorizon);

    const Juv::Dictionary found = findOut(state, targets);
    const Juv::Value &status = found.GetValueForKey(CeKeys::HorizonAutoStatus);
    if (status == CeKeys::Ok)
        return found.GetValueForKey(CeKeys::KeystoningHorizon).AsDouble();
    // Automatic perspective levels the picture too.
    return status == CeKeys::DisabledWithKeystoningAuto ? QVariant(0.0) : QVariant();
}

CCEDualString perspectiveMode(AutoValueType type)
{
    switch (type) {
    case AutoValueType::HorizontalPerspective:
        return CeKeys::Horizontal;
    case AutoValueType::VerticalPerspective:
        return CeKeys::Vertical;
    default:
        return CeKeys::Full;
    }
}

QVariant automaticPerspective(AutoValueType type, PictureState &state, TargetCache &targets)
{
    const CCEDualString mode = perspectiveMode(type);
    if (!(state.parameters.GetValueForKey(CeKeys::KeystoningMode) == CeKeys::Auto &&
          state.parameters.GetValueForKey(CeKeys::KeystoningAutoMode) == mode))
        state.parameters.RemoveValueForKey(CeKeys::KeystoningTurned);
    state.parameters.SetValueForKey(CeKeys::KeystoningMode, CeKeys::Auto);
    state.parameters.SetValueForKey(CeKeys::KeystoningAutoMode, mode);

    const Juv::Dictionary found = findOut(state, targets);
    const Juv::Value &status = found.GetValueForKey(CeKeys::KeystoningAutoStatus);
    if (!status.IsValid() || status == CeKeys::NotEnoughLines)
        return {};
    // Found in the picture without distortion, but needed on the stored one.
    const QList<QPointF> points =
        projectPoints(targets.converter("distortion", distortionParameters(state)),
                      CeUtils::arrayToKeystoingPoints(
                          found.GetValueForKey(CeKeys::KeystoningPoints).AsValueArray()),
                      Projection::ToStored, {.normalized = true});
    return points.size() == 8 ? QVariant::fromValue(points) : QVariant();
}

} // namespace

QVariant automaticValue(AutoValueType type, PictureState state, TargetCache &targets)
{
    state.parameters.SetValueForKey(CeKeys::KeystoningActive, true);
    return type == AutoValueType::Horizon ? automaticHorizon(state, targets)
                                          : automaticPerspective(type, state, targets);
}

} // namespace Processing
