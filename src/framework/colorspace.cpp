#include "colorspace.h"

#include "lcmsprofile.h"

#include <fstream>
#include <string_view>

namespace Juv {

namespace {

constexpr std::streamoff kMaximumProfileBytes = 64 << 20;

bool isReadableRgb(const std::vector<char> &bytes)
{
    const LcmsProfile profile = OpenProfile(bytes);
    // Those of scanners mostly have one table for all intents, the perceptual one.
    return profile && cmsGetColorSpace(profile.get()) == cmsSigRgbData &&
           (cmsIsIntentSupported(profile.get(), INTENT_RELATIVE_COLORIMETRIC, LCMS_USED_AS_INPUT) ||
            cmsIsIntentSupported(profile.get(), INTENT_PERCEPTUAL, LCMS_USED_AS_INPUT));
}

std::vector<char> bytesOf(const LcmsProfile &profile)
{
    cmsUInt32Number length = 0;
    cmsSaveProfileToMem(profile.get(), nullptr, &length);
    std::vector<char> bytes(length);
    cmsSaveProfileToMem(profile.get(), bytes.data(), &length);
    return bytes;
}

/// The primaries of Adobe RGB, with any tone curve.
LcmsProfile createRgb(cmsToneCurve *tones)
{
    constexpr cmsCIExyY kD65 = {0.3127, 0.3290, 1.0};
    constexpr cmsCIExyYTRIPLE kPrimaries = {
        {0.64, 0.33, 1.0}, {0.21, 0.71, 1.0}, {0.15, 0.06, 1.0}};
    cmsToneCurve *const curves[] = {tones, tones, tones};
    return {cmsCreateRGBProfile(&kD65, &kPrimaries, curves), cmsCloseProfile};
}

std::vector<char> readFile(const std::string &path)
{
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    const std::streamoff length = file ? std::streamoff(file.tellg()) : 0;
    if (length <= 0 || length > kMaximumProfileBytes)
        return {};
    std::vector<char> bytes(length);
    file.seekg(0);
    return file.read(bytes.data(), length) ? bytes : std::vector<char>();
}

} // namespace

ColorSpace::ColorSpace(const void *iccBytes, size_t length)
    : ColorSpace(std::vector<char>(static_cast<const char *>(iccBytes),
                                   static_cast<const char *>(iccBytes) + length))
{
}

ColorSpace::ColorSpace(std::vector<char> iccBytes)
    : m_iccBytes(std::move(iccBytes)), m_valid(isReadableRgb(m_iccBytes))
{
}

ColorSpacePtr ColorSpace::FromPicture(std::vector<char> iccBytes)
{
    if (const LcmsProfile profile = OpenProfile(iccBytes);
        profile && cmsGetColorSpace(profile.get()) == cmsSigGrayData) {
        auto *const tones =
            static_cast<cmsToneCurve *>(cmsReadTag(profile.get(), cmsSigGrayTRCTag));
        if (!tones || cmsGetPCS(profile.get()) != cmsSigXYZData)
            return nullptr;
        iccBytes = bytesOf(createRgb(tones));
    }
    const auto colorSpace = std::make_shared<ColorSpace>(std::move(iccBytes));
    return colorSpace->IsValidForReadingData() ? colorSpace : nullptr;
}

ColorSpacePtr ColorSpace::FromFile(const std::string &iccProfilePath)
{
    return std::make_shared<ColorSpace>(readFile(iccProfilePath));
}

ColorSpacePtr ColorSpace::sRGB()
{
    static const ColorSpacePtr s_sRgb =
        std::make_shared<ColorSpace>(bytesOf({cmsCreate_sRGBProfile(), cmsCloseProfile}));
    return s_sRgb;
}

ColorSpacePtr ColorSpace::AdobeRGB()
{
    static const ColorSpacePtr s_adobeRgb = [] {
        const std::unique_ptr<cmsToneCurve, decltype(&cmsFreeToneCurve)> tones(
            cmsBuildGamma(nullptr, 563.0 / 256), cmsFreeToneCurve);
        return std::make_shared<ColorSpace>(bytesOf(createRgb(tones.get())));
    }();
    return s_adobeRgb;
}

bool ColorSpace::IsSRgb() const
{
    char name[64] = {};
    if (const LcmsProfile profile = OpenProfile(m_iccBytes))
        cmsGetProfileInfoASCII(profile.get(), cmsInfoDescription, "en", "US", name, sizeof(name));
    return std::string_view(name).find("sRGB") != std::string_view::npos;
}

} // namespace Juv
