#include "colorspace.h"

#include <lcms2.h>

#include <fstream>
#include <iterator>

namespace Juv {

namespace {

constexpr std::streamoff kMaximumProfileBytes = 64 << 20;

using Profile = std::unique_ptr<void, decltype(&cmsCloseProfile)>;

bool isReadableRgb(const std::vector<char> &bytes)
{
    if (bytes.empty())
        return false;
    const Profile profile(cmsOpenProfileFromMem(bytes.data(), bytes.size()), cmsCloseProfile);
    return profile && cmsGetColorSpace(profile.get()) == cmsSigRgbData &&
           cmsIsIntentSupported(profile.get(), INTENT_RELATIVE_COLORIMETRIC, LCMS_USED_AS_INPUT);
}

std::vector<char> bytesOf(const Profile &profile)
{
    cmsUInt32Number length = 0;
    cmsSaveProfileToMem(profile.get(), nullptr, &length);
    std::vector<char> bytes(length);
    cmsSaveProfileToMem(profile.get(), bytes.data(), &length);
    return bytes;
}

Profile createAdobeRgb()
{
    constexpr cmsCIExyY kD65 = {0.3127, 0.3290, 1.0};
    constexpr cmsCIExyYTRIPLE kPrimaries = {
        {0.64, 0.33, 1.0}, {0.21, 0.71, 1.0}, {0.15, 0.06, 1.0}};
    const std::unique_ptr<cmsToneCurve, decltype(&cmsFreeToneCurve)> curve(
        cmsBuildGamma(nullptr, 563.0 / 256), cmsFreeToneCurve);
    cmsToneCurve *const curves[] = {curve.get(), curve.get(), curve.get()};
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
    static const ColorSpacePtr s_adobeRgb = std::make_shared<ColorSpace>(bytesOf(createAdobeRgb()));
    return s_adobeRgb;
}

} // namespace Juv
