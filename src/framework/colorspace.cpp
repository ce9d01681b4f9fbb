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

std::vector<char> sRgbBytes()
{
    const Profile profile(cmsCreate_sRGBProfile(), cmsCloseProfile);
    cmsUInt32Number length = 0;
    cmsSaveProfileToMem(profile.get(), nullptr, &length);
    std::vector<char> bytes(length);
    cmsSaveProfileToMem(profile.get(), bytes.data(), &length);
    return bytes;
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
    static const ColorSpacePtr s_sRgb = std::make_shared<ColorSpace>(sRgbBytes());
    return s_sRgb;
}

} // namespace Juv
