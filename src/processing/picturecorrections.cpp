#include "picturecorrections.h"

#include "bridge/enginedictionary.h"
#include "bridge/enginekeys.h"
#include "bridge/enginevalues.h"
#include "bridge/keystoningpoints.h"
#include "pointconversion.h"

#include <cmath>

namespace Processing {

Juv::Dictionary WarpGrid::parameters() const
{
    if (inPoints.isEmpty() || inPoints.size() != outPoints.size())
        return {};
    const Juv::Dictionary grids{{CeKeys::PointsPerRow, int(pointsPerRow)},
                                {CeKeys::PointsPerColumn, int(pointsPerColumn)},
                                {CeKeys::InputGrid, flattened(inPoints)},
                                {CeKeys::OutputGrid, flattened(outPoints)}};
    return {{CeKeys::GridWarpingActive, true}, {CeKeys::GridWarpingGrids, grids}};
}

// ---- Parameters

namespace {

bool hasNewValues(const Juv::Dictionary &added, const Juv::Dictionary &present)
{
    bool found = false;
    added.Apply([&](const std::string &key, const Juv::Value &value) {
        const Juv::Value &old = present.GetValueForKey(key);
        found = found || !old.IsValid() || !CeUtils::fuzzyEquals(old, value);
    });
    return found;
}

bool isNew(CCEDualString key, const Juv::Dictionary &before, const Juv::Dictionary &after)
{
    return !(before.GetValueForKey(key) == after.GetValueForKey(key));
}

// Switched off, they lose only their mode, and can come back as they were.
bool areLinesOff(const Juv::Dictionary &parameters)
{
    return parameters.GetValueForKey(CeKeys::KeystoningMode) == "";
}

bool areLinesNew(const Juv::Dictionary &before, const Juv::Dictionary &after)
{
    const bool isSwitched = areLinesOff(before) || areLinesOff(after);
    return (!isSwitched && isNew(CeKeys::KeystoningMode, before, after)) ||
           isNew(CeKeys::KeystoningAutoMode, before, after) ||
           isNew(CeKeys::KeystoningPoints, before, after);
}

// Its angle, or "Auto"; invalid while it is off.
Juv::Value horizonOf(const Juv::Dictionary &parameters)
{
    if (!parameters.GetValueForKey(CeKeys::KeystoningHorizonActive).AsBool())
        return {};
    if (parameters.GetValueForKey(CeKeys::KeystoningHorizonAuto).AsBool())
        return CeKeys::Auto;
    return parameters.GetValueForKey(CeKeys::KeystoningHorizon).AsDouble();
}

// The angle of the horizon at which lines are plumb or level: the one that was shown when they were
// set, so 0 when the horizon was set later. Switching either off and on changes nothing.
Juv::Value horizonBase(const Juv::Dictionary &before, const Juv::Dictionary &after)
{
    const Juv::Value old = horizonOf(before);
    const Juv::Value now = horizonOf(after);
    const Juv::Value &mode = after.GetValueForKey(CeKeys::KeystoningMode);
    const Juv::Value &base = after.GetValueForKey(CeKeys::KeystoningHorizonBase);

    const bool isSet = old.IsValid() && now.IsValid() && !(old == now);
    if (isSet && areLinesOff(before))
        return now.AsDouble();
    // Beside an automatic perspective, an automatic horizon has nothing to do and starts from 0.
    if (isSet && now == CeKeys::Auto && mode == CeKeys::Auto)
        return 0.0;
    if (base.IsValid() && !areLinesNew(before, after))
        return base;
    const bool areTogether = now.IsValid() && !mode.AsString().empty();
    return areTogether ? Juv::Value(old.AsDouble()) : Juv::Value();
}

} // namespace

bool PictureCorrections::add(Juv::Dictionary added)
{
    added.RemoveValueForKey(CeKeys::OutputOrientation);
    if (!hasNewValues(added, parameters))
        return false;
    const Juv::Dictionary before = parameters;
    parameters.AddEntriesFromDictionary(added);

    // New values belong to the picture as it is turned now.
    if (areLinesNew(before, parameters))
        parameters.RemoveValueForKey(CeKeys::KeystoningTurned);
    if (isNew(CeKeys::KeystoningHorizonAuto, before, parameters))
        parameters.RemoveValueForKey(CeKeys::KeystoningHorizonTurned);
    parameters.SetValueForKey(CeKeys::KeystoningHorizonBase, horizonBase(before, parameters));
    return true;
}

bool PictureCorrections::remove(CCEDualString key)
{
    if (!parameters.GetValueForKey(key).IsValid())
        return false;
    parameters.RemoveValueForKey(key);
    return true;
}

bool PictureCorrections::replace(const Juv::Dictionary &newParameters)
{
    if (parameters == newParameters)
        return false;
    parameters = newParameters;
    return true;
}

void PictureCorrections::turn(ImageOrientation newOrientation)
{
    const auto keep = [this](bool isUsed, CCEDualString isTurned) {
        if (isUsed && !parameters.GetValueForKey(isTurned).AsBool())
            parameters.SetValueForKey(isTurned, true);
        else
            parameters.RemoveValueForKey(isTurned);
    };
    if (newOrientation.isTransposed() != orientation.isTransposed()) {
        keep(parameters.GetValueForKey(CeKeys::KeystoningMode).IsValid(), CeKeys::KeystoningTurned);
        keep(parameters.GetValueForKey(CeKeys::KeystoningHorizonAuto).AsBool(),
             CeKeys::KeystoningHorizonTurned);
    }
    orientation = newOrientation;
}

bool PictureCorrections::setPerspectivePoints(const QList<QPointF> &points)
{
    const Juv::ValueArray array = CeUtils::keystoingPointsToArray(points);
    Juv::Dictionary changed = parameters;
    if (CeUtils::isDefaultKeystoningPoints(array))
        changed.RemoveValueForKey(CeKeys::KeystoningPoints);
    else
        changed.SetValueForKey(CeKeys::KeystoningPoints, array);
    return replace(changed);
}

QList<QPointF> PictureCorrections::perspectivePoints() const
{
    return CeUtils::arrayToKeystoingPoints(
        parameters.GetValueForKey(CeKeys::KeystoningPoints).AsValueArray());
}

// ---- Crop

bool PictureCorrections::setEngineCrop(const Juv::ValueArray &crop)
{
    Juv::Dictionary changed = parameters;
    if (!(crop == CeUtils::fullImageRectArray())) {
        changed.SetValueForKey(CeKeys::CropAuto, false);
        changed.SetValueForKey(CeKeys::CropRect, crop);
    } else if (parameters.GetValueForKey(CeKeys::CropRect).IsValid()) {
        changed.RemoveValueForKey(CeKeys::CropAuto);
        changed.RemoveValueForKey(CeKeys::CropRect);
    }
    return replace(changed);
}

bool PictureCorrections::setCropRect(const QRectF &rect)
{
    const QRectF stored = orientation.mapNormalizedRect(rect);
    // Turning there and back leaves tiny differences, which are no change.
    const auto rounded = [](double value) { return std::round(value * 1e10) / 1e10; };
    Juv::Dictionary changed = parameters;
    changed.SetValueForKey(CeKeys::CropRect,
                           Juv::ValueArray{rounded(stored.x()), rounded(stored.y()),
                                           rounded(stored.width()), rounded(stored.height())});
    return replace(changed);
}

QRectF PictureCorrections::cropRect() const
{
    const Juv::ValueArray &crop = parameters.GetValueForKey(CeKeys::CropRect).AsValueArray();
    return crop.Count() == 4 ? orientation.mapToTarget(CeUtils::juvCropToQRectF(crop, 10))
                             : QRectF(0, 0, 1, 1);
}

// ---- Unsaved changes

// A crop ratio that is the picture's own changes nothing.
Juv::Dictionary PictureCorrections::withoutNeutral(Juv::Dictionary dictionary) const
{
    if (CeUtils::isOriginalAspectRatio(dictionary.GetValueForKey(CeKeys::CropRatio).AsDouble(),
                                       picture.size))
        dictionary.RemoveValueForKey(CeKeys::CropRatio);
    return dictionary;
}

Juv::Dictionary PictureCorrections::chosen(const Juv::Dictionary &dictionary) const
{
    return withoutNeutral(CeUtils::compactDictionary(dictionary, picture.category, picture.flags));
}

bool PictureCorrections::isChanged() const
{
    if (!kept())
        return differsFromBaseline(false);
    return orientation != kept()->orientation || calibration != kept()->calibration ||
           !(chosen(parameters) == chosen(kept()->parameters));
}

bool PictureCorrections::differsFromBaseline(bool ignoreOrientation) const
{
    return (!ignoreOrientation && orientation != picture.cameraOrientation) ||
           !(chosen(parameters) == withoutNeutral(baseline));
}

} // namespace Processing
