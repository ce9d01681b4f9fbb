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

bool PictureCorrections::add(Juv::Dictionary added)
{
    added.RemoveValueForKey(CeKeys::OutputOrientation);
    bool changes = false;
    added.Apply([&](const std::string &key, const Juv::Value &value) {
        const Juv::Value &current = parameters.GetValueForKey(key);
        changes = changes || !current.IsValid() || !CeUtils::fuzzyEquals(current, value);
    });
    if (!changes)
        return false;
    // Lines have an empty mode while they are switched off, and come back as they were.
    const auto isNew = [&](CCEDualString key) {
        const Juv::Value &value = added.GetValueForKey(key);
        const Juv::Value &present = parameters.GetValueForKey(key);
        return value.IsValid() && !(value == present) && !(value == "") && !(present == "");
    };
    const bool areLinesNew = isNew(CeKeys::KeystoningMode) || isNew(CeKeys::KeystoningAutoMode) ||
                             isNew(CeKeys::KeystoningPoints);
    const bool isLevelled = isNew(CeKeys::KeystoningHorizon) || isNew(CeKeys::KeystoningHorizonAuto);
    const bool areLinesOff = parameters.GetValueForKey(CeKeys::KeystoningMode) == "";
    if (isNew(CeKeys::KeystoningHorizonAuto))
        parameters.RemoveValueForKey(CeKeys::KeystoningHorizonTurned);
    if (areLinesNew)
        parameters.RemoveValueForKey(CeKeys::KeystoningTurned);
    parameters.AddEntriesFromDictionary(added);
    // New lines are plumb or level as the picture is seen now, and so are old ones when it was
    // levelled while they were off. An automatic horizon will find its angle anew.
    if (areLinesNew || (areLinesOff && isLevelled && !isNew(CeKeys::KeystoningHorizonActive)))
        parameters.SetValueForKey(
            CeKeys::KeystoningHorizonBase,
            parameters.GetValueForKey(CeKeys::KeystoningHorizonAuto).AsBool()
                ? 0.0
                : parameters.GetValueForKey(CeKeys::KeystoningHorizon).AsDouble());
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

bool PictureCorrections::setStoredCrop(const Juv::ValueArray &crop)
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

// ---- Changes that a file doesn't have

// A crop ratio that is the picture's own says nothing.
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
    return orientation != kept()->orientation ||
           !(chosen(parameters) == chosen(kept()->parameters));
}

bool PictureCorrections::differsFromBaseline(bool ignoreOrientation) const
{
    return (!ignoreOrientation && orientation != picture.cameraOrientation) ||
           !(chosen(parameters) == withoutNeutral(baseline));
}

} // namespace Processing
