#include "printingcolors.h"

#include "lcmsprofile.h"

#include <limits>

namespace Juv {

PrintingColors::PrintingColors(const std::vector<char> &iccProfile, SampleType type,
                               int otherSamples)
    : m_samples(4 + otherSamples)
{
    const LcmsProfile press = OpenProfile(iccProfile);
    if (!press || cmsGetColorSpace(press.get()) != cmsSigCmykData)
        return;
    const bool isDeep = type == SampleType::kUInt16;
    const LcmsProfile screen(cmsCreate_sRGBProfile(), cmsCloseProfile);
    const cmsHTRANSFORM transform = cmsCreateTransform(
        press.get(), (isDeep ? TYPE_CMYK_16 : TYPE_CMYK_8) | EXTRA_SH(otherSamples), screen.get(),
        isDeep ? TYPE_RGB_16 : TYPE_RGB_8, INTENT_RELATIVE_COLORIMETRIC,
        cmsFLAGS_BLACKPOINTCOMPENSATION);
    if (transform)
        m_transform.reset(transform, cmsDeleteTransform);
}

template <typename T>
void PrintingColors::ToRgb(const T *inks, T *rgb, int pixels) const
{
    if (m_transform)
        return cmsDoTransform(m_transform.get(), inks, rgb, pixels);
    constexpr uint32_t kFull = std::numeric_limits<T>::max();
    for (int x = 0; x < pixels; ++x, inks += m_samples, rgb += 3) {
        for (int channel = 0; channel < 3; ++channel)
            rgb[channel] = (kFull - inks[channel]) * (kFull - inks[3]) / kFull;
    }
}

template void PrintingColors::ToRgb(const uint8_t *, uint8_t *, int) const;
template void PrintingColors::ToRgb(const uint16_t *, uint16_t *, int) const;

} // namespace Juv
