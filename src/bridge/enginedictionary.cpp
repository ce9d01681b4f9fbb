#include "enginedictionary.h"

#include "camerapresets.h"
#include "enginekeys.h"
#include "enginevalues.h"
#include "keystoningpoints.h"

#include <atomic>
#include <initializer_list>

using Juv::Dictionary;
using Juv::Value;

namespace {

using Entries = CeUtils::PresetEntries;

// ---- Changes of dictionaries

bool isTrue(const Dictionary &dictionary, CCEDualString key)
{
    return dictionary.GetValueForKey(key).AsBool();
}

void set(Dictionary &dictionary, const Entries &entries)
{
    for (const auto &[key, value] : entries)
        dictionary.SetValueForKey(key, value);
}

void setWhereAbsent(Dictionary &dictionary, const Entries &entries)
{
    for (const auto &[key, value] : entries) {
        if (!dictionary.GetValueForKey(key).IsValid())
            dictionary.SetValueForKey(key, value);
    }
}

void remove(Dictionary &dictionary, std::initializer_list<CCEDualString> keys)
{
    for (const CCEDualString key : keys)
        dictionary.RemoveValueForKey(key);
}

/// Only entries that hold just these values.
void removeSame(Dictionary &dictionary, const Entries &entries)
{
    for (const auto &[key, value] : entries) {
        if (CeUtils::fuzzyEquals(dictionary.GetValueForKey(key), value))
            dictionary.RemoveValueForKey(key);
    }
}

void setPerspectiveOptions(Dictionary &dictionary)
{
    using namespace CeKeys;
    if (!isTrue(dictionary, KeystoningActive))
        return;
    set(dictionary, {{KeystoningKeepCenter, true}, {KeystoningScale, 100}});
    setWhereAbsent(dictionary,
                   {{CropAuto, true}, {CropRatio, -1}, {KeystoningBlendingIntensity, 100.0}});
}

// ---- The sections of a compact preset

void compactWarpAndDistortion(Dictionary &dictionary)
{
    using namespace CeKeys;
    if (!isTrue(dictionary, GridWarpingActive))
        remove(dictionary,
               {GridWarpingGrids, PointsPerRow, PointsPerColumn, InputGrid, OutputGrid});
    if (!isTrue(dictionary, DistortionActive))
        remove(dictionary, {DistortionIntensity, DistortionType});
    remove(dictionary, {GridWarpingActive, DistortionActive});
}

void compactAnamorphosis(Dictionary &dictionary)
{
    using namespace CeKeys;
    if (isTrue(dictionary, AnamorphosisActive))
        removeSame(
            dictionary,
            {{AnamorphosisRadial, 150}, {AnamorphosisHorizontal, 100}, {AnamorphosisVertical, 0}});
    else
        remove(dictionary, {AnamorphosisType, AnamorphosisRadial, AnamorphosisHorizontal,
                            AnamorphosisVertical});
    remove(dictionary,
           {AnamorphosisActive, DistortionKeepRatio, DistortionAnamorphosisKeepEntireImage});
}

void compactCrop(Dictionary &dictionary)
{
    using namespace CeKeys;
    if (!isTrue(dictionary, CropActive)) {
        remove(dictionary, {CropActive, CropRatio, CropRect, CropAuto});
        return;
    }
    if (isTrue(dictionary, CropAuto))
        remove(dictionary, {CropRect});
    removeSame(dictionary, {{CropRect, CeUtils::fullImageRectArray()}, {CropRatio, -1}});
    const Value &automatic = dictionary.GetValueForKey(CropAuto);
    if (automatic == false && !dictionary.GetValueForKey(CropRect).IsValid())
        remove(dictionary, {CropRatio, CropAuto});
    removeSame(dictionary, {{CropAuto, true}});
    remove(dictionary, {CropActive});
}

void compactPerspective(Dictionary &dictionary)
{
    using namespace CeKeys;
    removeSame(dictionary, {{KeystoningBlendingIntensity, 100},
                            {KeystoningKeepCenter, true},
                            {KeystoningUpDown, 0},
                            {KeystoningLeftRight, 0},
                            {KeystoningScale, 100},
                            {KeystoningHVRatio, 0}});

    const bool isAutomatic = dictionary.GetValueForKey(KeystoningMode) == Auto;
    const Juv::ValueArray &points = dictionary.GetValueForKey(KeystoningPoints).AsValueArray();
    // In automatic mode the points are what a rendering found, not what the user set.
    if (isAutomatic || points.Count() == 0 || CeUtils::isDefaultKeystoningPoints(points))
        remove(dictionary, {KeystoningPoints});
    if (isAutomatic)
        removeSame(dictionary, {{KeystoningAutoMode, Full}});
    else if (!dictionary.GetValueForKey(KeystoningPoints).IsValid())
        remove(dictionary, {KeystoningMode});

    removeSame(dictionary, {{KeystoningMode, ""}});
    if (!dictionary.GetValueForKey(KeystoningMode).IsValid())
        remove(dictionary,
               {KeystoningAutoMode, KeystoningPoints, KeystoningHorizonBase, KeystoningTurned});
    removeSame(dictionary, {{KeystoningHorizonBase, 0}});
}

void compactHorizon(Dictionary &dictionary)
{
    using namespace CeKeys;
    if (isTrue(dictionary, KeystoningHorizonAuto)) {
        remove(dictionary, {KeystoningHorizon});
    } else {
        removeSame(dictionary, {{KeystoningHorizon, 0}});
        remove(dictionary, {KeystoningHorizonAuto, KeystoningHorizonTurned});
    }
}

void compactKeystoning(Dictionary &dictionary)
{
    using namespace CeKeys;
    const bool isActive = isTrue(dictionary, KeystoningActive);
    if (isActive)
        compactPerspective(dictionary);
    else
        remove(dictionary,
               {KeystoningBlendingIntensity, KeystoningMode, KeystoningAutoMode, KeystoningUpDown,
                KeystoningLeftRight, KeystoningScale, KeystoningHVRatio, KeystoningKeepCenter,
                KeystoningPoints, KeystoningHorizonBase, KeystoningTurned});
    // A picture can be levelled without a perspective.
    if (isActive || isTrue(dictionary, KeystoningHorizonActive))
        compactHorizon(dictionary);
    else
        remove(dictionary, {KeystoningHorizon, KeystoningHorizonAuto, KeystoningHorizonTurned});

    remove(dictionary, {KeystoningActive, KeystoningHorizonActive, KeystoningKeepOriginalSize,
                        KeystoningChangedByTool, KeystoningChangedBySlider, HorizonChangedByTool,
                        HorizonChangedBySlider});
    removeSame(dictionary, {{Intensity, 100}});
}

void compactTiltShift(Dictionary &dictionary)
{
    using namespace CeKeys;
    if (isTrue(dictionary, TiltShiftActive))
        removeSame(dictionary, {{TiltShiftBlurShapeID, ""}});
    else
        remove(dictionary, {TiltShiftGradient1, TiltShiftGradient2, TiltShiftBlurShapeID});
    remove(dictionary, {TiltShiftActive});
}

// ---- Hooks

std::atomic<CeUtils::DictionaryHook> s_preprocessor = nullptr;
std::atomic<CeUtils::DictionaryHook> s_compactor = nullptr;

} // namespace

namespace CeUtils {

void installDictionaryHooks(DictionaryHook preprocessor, DictionaryHook compactor)
{
    s_preprocessor = preprocessor;
    s_compactor = compactor;
}

Dictionary preprocessDictionary(const Dictionary &input, ImageCategory category,
                                ProcessingFlags flags)
{
    const DictionaryHook preprocessor = s_preprocessor;
    return preprocessor ? preprocessor(input, category, flags) : input;
}

Dictionary compactDictionary(const Dictionary &input, ImageCategory category, ProcessingFlags flags)
{
    const DictionaryHook compactor = s_compactor;
    return compactor ? compactor(input, category, flags) : input;
}

} // namespace CeUtils

namespace OTCEUtils {

Dictionary prepareEngineDictionary(const Dictionary &input, ImageCategory category,
                                   ProcessingFlags flags)
{
    using namespace CeKeys;
    Dictionary result = input;
    set(result, {{HistogramActive, false}});
    setPerspectiveOptions(result);

    if (isTrue(result, DistortionActive))
        set(result, {{DistortionAnamorphosisKeepEntireImage, true}, {DistortionKeepRatio, false}});
    else if (isTrue(result, AnamorphosisActive))
        set(result, {{DistortionAnamorphosisKeepEntireImage,
                      result.GetValueForKey(AnamorphosisType) == Spherical},
                     {DistortionKeepRatio, false}});

    removeSame(result, {{TiltShiftBlurShapeID, ""}});
    set(result, CeUtils::cameraPreset(category, flags));
    return result;
}

Dictionary compactPreset(const Dictionary &input, ImageCategory category, ProcessingFlags flags)
{
    using namespace CeKeys;
    Dictionary result = input;
    setPerspectiveOptions(result); // so that what was rendered and what was set end up the same
    compactWarpAndDistortion(result);
    compactAnamorphosis(result);
    compactCrop(result);
    compactKeystoning(result);
    compactTiltShift(result);
    remove(result, {OutputICCProfile, DisplayICCProfile, DisplayICCProfilePath, EngineUseCPU,
                    HistogramActive, HLRActive});
    removeSame(result, CeUtils::cameraPreset(category, flags));
    return result;
}

} // namespace OTCEUtils
