#include "camerapresets.h"

#include "enginekeys.h"
#include "storedkeys.h"

namespace CeUtils {

namespace {

PresetEntries noiseAndColorPreset(ImageCategory category, ProcessingFlags flags)
{
    using namespace CeKeys;
    PresetEntries preset{{HLRActive, true},
                         {LightingMode, V3Custom},
                         {ColorRenderingActive, true},
                         {ColorIntentAutoActive, true}};
    if (!flags.testFlag(ProcessingFlag::CalibratedSource))
        return preset;

    const bool isRawSource = isRaw(category) && flags.testFlag(ProcessingFlag::RawCategory);
    preset.insert(preset.end(), {{NoiseActive, true},
                                 {NoiseChrominanceAuto, true},
                                 {NoiseRemovalMethod, isRawSource ? ultra : standard},
                                 {NoiseCrossTalkAuto, true},
                                 {NoiseLuminanceContrastAuto, true},
                                 {NoiseDeadPixelAuto, true}});
    if (isRaw(category) && !flags.testFlag(ProcessingFlag::LandscapeProgram))
        preset.push_back({NoiseLuminance, 60});
    else
        preset.push_back({NoiseLuminanceAuto, true});
    if (category == ImageCategory::Raw && isRawSource)
        preset.insert(preset.end(), {{TNRActive, true}, {EISActive, true}});
    return preset;
}

double blurIntensity(ImageCategory category, ProcessingFlags flags)
{
    if (!isRaw(category))
        return 0;
    if (flags.testFlag(ProcessingFlag::NightScene))
        return 0.5;
    const ProcessingFlags programs =
        ProcessingFlag::PortraitProgram | ProcessingFlag::LandscapeProgram;
    return flags.testAnyFlags(programs) ? 1.0 : 0.0;
}

PresetEntries blurAndLightingPreset(ImageCategory category, ProcessingFlags flags)
{
    using namespace CeKeys;
    PresetEntries preset;
    if (!flags.testFlag(ProcessingFlag::KeepBlur))
        preset = {{BlurActive, true},
                  {BlurIntensity, blurIntensity(category, flags)},
                  {BlurDetails, 50.0},
                  {BlurSmoothTransitions, 50.0}};
    if (!isRaw(category))
        return preset;

    const bool isLandscape = flags.testFlag(ProcessingFlag::LandscapeProgram);
    preset.insert(preset.end(), {{LightingActive, true},
                                 {LightingMode, V3Slight},
                                 {LightingV3Intensity, 25.0},
                                 {MicroContrastAuto, true},
                                 {LightingV2LocalContrastAmount, isLandscape ? 18 : 0}});
    if (flags.testFlag(ProcessingFlag::NightScene))
        preset.insert(preset.end(), {{SelectiveTonalControlActive, true},
                                     {LightingV3Highlights, -10.0},
                                     {LightingV3MidTones, 0.0},
                                     {LightingV3Shadows, -15.0},
                                     {LightingV3BlackPoint, 0.0}});
    if (isLandscape)
        preset.insert(preset.end(), {{HazeRemovalActive, true}, {DehazingValue, 15}});
    return preset;
}

} // namespace

PresetEntries cameraPreset(ImageCategory category, ProcessingFlags flags)
{
    if (category == ImageCategory::Other)
        return {};
    PresetEntries preset = noiseAndColorPreset(category, flags);
    const PresetEntries more = blurAndLightingPreset(category, flags);
    preset.insert(preset.end(), more.begin(), more.end());
    return preset;
}

} // namespace CeUtils
