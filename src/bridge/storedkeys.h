#pragma once

#include "cedualstring.h"

/// Words that stored dictionaries may hold, for corrections that this system doesn't have: colours,
/// noise, grain, toning, frames and more. They are kept as they are, and the engine ignores them.
/// The words that it knows are in enginekeys.h.
namespace CeKeys {

#define KEY(text) inline constexpr CCEDualString text{#text};

// What tools were doing
KEY(ActiveCorrectionID)
KEY(AutoCropCalculations)
KEY(HorizonAutoIsPressed)

// Distortion
KEY(DistortionFocus)
KEY(DistortionFocal)

// Vignetting
KEY(VignettingActive)
KEY(VignettingType)
KEY(VignettingIntensity)
KEY(VignettingIntensityAuto)
KEY(VignettingClipping)
KEY(VignettingClippingAuto)
KEY(VignettingMidFieldIntensity)

// Chromatic aberration
KEY(ChromaticAberrationActive)
KEY(ChromaticAberrationIntensity)
KEY(ChromaticAberrationIntensityAuto)
KEY(ChromaticAberrationPurpleActive)
KEY(ChromaticAberrationSize)
KEY(ChromaticAberrationSizeAuto)
KEY(ChromaticAberrationLateralActive)

// Perspective
KEY(KeystoningOutputMaxSize)
KEY(KeystoningOutputCornerPoints)

// Artistic vignetting
KEY(ArtisticVignettingActive)
KEY(ArtisticVignettingCornerAttenuation)
KEY(ArtisticVignettingRoundness)
KEY(ArtisticVignettingTransition)
KEY(ArtisticVignettingMidFieldAttenuation)
KEY(ArtisticVignettingCenterPoint)

// Channel mixer
KEY(ChannelMixerActive)
KEY(ChannelMixerRed)
KEY(ChannelMixerYellow)
KEY(ChannelMixerGreen)
KEY(ChannelMixerCyan)
KEY(ChannelMixerBlue)
KEY(ChannelMixerMagenta)

// Colour and contrast
KEY(ColorAccentuationActive)
KEY(ColorModeSaturation)
KEY(VibrancyIntensity)
KEY(ColorFilterActive)
KEY(ColorModeFilter)
KEY(ColorModeFilterIntensity)
KEY(ColorRenderingActive)
KEY(ColorRenderingType)
KEY(ColorRenderingIntensity)
KEY(ColorRenderingIntent)
KEY(ColorIntentAutoActive)
KEY(ColorModeActive)
KEY(ContrastControlGroupActive)
KEY(ColorModeContrast)
KEY(LightingV2LocalContrastAmount)
KEY(MicroContrastAuto)

// HSL
KEY(HSLActive)
KEY(HSLMasterHue)
KEY(HSLMasterSaturation)
KEY(HSLMasterLuminance)
KEY(HSLRedHue)
KEY(HSLRedSaturation)
KEY(HSLRedLuminance)
KEY(HSLYellowHue)
KEY(HSLYellowSaturation)
KEY(HSLYellowLuminance)
KEY(HSLGreenHue)
KEY(HSLGreenSaturation)
KEY(HSLGreenLuminance)
KEY(HSLCyanHue)
KEY(HSLCyanSaturation)
KEY(HSLCyanLuminance)
KEY(HSLBlueHue)
KEY(HSLBlueSaturation)
KEY(HSLBlueLuminance)
KEY(HSLMagentaHue)
KEY(HSLMagentaSaturation)
KEY(HSLMagentaLuminance)

// Grain
KEY(GrainActive)
KEY(GrainType)
KEY(GrainIntensity)
KEY(GrainFilmFormat)
KEY(GrainSize)

// Colour-rendering values
KEY(CurrentColorRendering)
KEY(Astia)
KEY(Provia)
KEY(Velvia)
KEY(Ekta100VS)
KEY(Kod64)

// Noise
KEY(NoiseActive)
KEY(NoiseCrossTalkAuto)
KEY(NoiseRemovalMethod)
KEY(NoiseLuminance)
KEY(NoiseChrominance)
KEY(NoiseChrominanceAuto)
KEY(NoiseLuminanceAuto)
KEY(NoiseLuminanceContrastAuto)
KEY(NoiseDeadPixelAuto)
KEY(standard)
KEY(ultra)

// Toning
KEY(ToningActive)
KEY(ToningMode)
KEY(split)
KEY(ToningDisableDesaturation)
KEY(HighlightToningDisableDesaturation)
KEY(LowlightToningDisableDesaturation)
KEY(HighlightToningStyle)
KEY(HighlightToningIntensity)
KEY(LowlightToningStyle)
KEY(LowlightToningIntensity)
KEY(HighlighsLowlightsSeparation)
KEY(FramingApplyToning)
KEY(TexturingApplyToning)
KEY(EdgeTexturingApplyToning)

// Texturing, edge texturing and framing
KEY(TexturingActive)
KEY(TexturingOpacity)
KEY(TextureID)
KEY(TexturingSeed)
KEY(EdgeTexturingActive)
KEY(EdgeTexturingPosition)
KEY(Random)
KEY(EdgeTexturingOpacity)
KEY(EdgeTextureID)
KEY(EdgeTexturingSeed)
KEY(FramingActive)
KEY(FrameID)
KEY(FramingOutside)
KEY(FramingSeed)
KEY(FramingScaleFactor)

// Vignetted blur
KEY(VignettedBlurActive)
KEY(VignettedBlurMode)
KEY(Vignette)
KEY(SoftFocus)
KEY(VignettedBlurRadius)
KEY(VignettedBlurVignetteSize)
KEY(VignettedBlurTransition)
KEY(VignettedBlurRoundness)
KEY(VignettedBlurBlendFactor)
KEY(VignettedBlurCenterPoint)

// Contrast enhancement
KEY(ContrastEnhancementActive)
KEY(ContrastEnhancementGlobalIntensity)
KEY(ContrastEnhancementHighlightIntensity)
KEY(ContrastEnhancementMidlightIntensity)
KEY(ContrastEnhancementLowlightIntensity)

// Black and white, tone curve, intensity
KEY(BlackAndWhiteActive)
KEY(ToneCurveActive)
KEY(ToneCurveMasterPoints)
KEY(ToneCurveRedPoints)
KEY(ToneCurveGreenPoints)
KEY(ToneCurveBluePoints)

// Preset types
KEY(PresetType)
inline constexpr CCEDualString Default{"default"};
KEY(autoCorrection)
KEY(noCorrection)
KEY(ColorPreset)
KEY(BWPreset)

// Histogram
KEY(HistogramData)
KEY(Peak)
KEY(Red)
KEY(Green)
KEY(Blue)

// Output size
KEY(OutputWidth)
KEY(OutputHeight)
KEY(OutputResolution)
KEY(OutputResolutionUnit)

// Processing switches
KEY(EISActive)
KEY(TNRActive)
KEY(UnsharpMaskActive)
KEY(BlurActive)
KEY(BlurDetails)
KEY(BlurIntensity)
KEY(BlurSmoothTransitions)
KEY(HazeRemovalActive)
KEY(DehazingValue)

// Lighting
KEY(LightingActive)
KEY(SelectiveTonalControlActive)
KEY(LightingMode)
KEY(LightingV1AutoMode)
KEY(LightingIntensity)
KEY(LightingIntensityAuto)
KEY(LightingBWPointAuto)
KEY(LightingV3Intensity)
KEY(LightingV3BlackPoint)
KEY(LightingV3Shadows)
KEY(LightingV3MidTones)
KEY(LightingV3Highlights)
KEY(LightingV3WhitePoint)
KEY(Legacy)
KEY(Manual)
KEY(Medium)
KEY(Slight)
KEY(Strong)
KEY(V3Custom)
KEY(V3Medium)
KEY(V3Slight)
KEY(V3Strong)

// Exposure
KEY(ExposureActive)
KEY(ExposureBias)

// Engine options
KEY(CoordinateConverter)
KEY(UseLocalCorrections)
KEY(ImprovedCrossTalk)
KEY(DNGConversionActive)
KEY(FinalSubsampleActive)
KEY(FinalScale)

#undef KEY

} // namespace CeKeys
