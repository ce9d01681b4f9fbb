#include "displaycolors.h"

#include "framework/lcmsprofile.h"
#include "framework/logging.h"

namespace Juv {

namespace {

cmsUInt32Number formatOf(SampleType type, SampleLayout layout)
{
    const bool isRgb = layout == SampleLayout::kRgb;
    if (type == SampleType::kUInt8)
        return isRgb ? TYPE_RGB_8 : TYPE_BGRA_8;
    return isRgb ? TYPE_RGB_16 : TYPE_BGRA_16;
}

} // namespace

std::shared_ptr<const DisplayColors> DisplayColors::between(const ColorSpace &picture,
                                                            const std::string &displayProfile,
                                                            SampleType type, SampleLayout layout)
{
    const ColorSpacePtr display =
        displayProfile.empty() ? ColorSpace::sRGB() : ColorSpace::FromFile(displayProfile);
    if (!display || !display->IsValidForReadingData()) {
        Log(LogLevel::kWarning, "Display profile can't be used: %s", displayProfile.c_str());
        return nullptr;
    }
    if (!picture.IsValidForReadingData() || picture.IccBytes() == display->IccBytes())
        return nullptr;

    const cmsUInt32Number format = formatOf(type, layout);
    // Without its cache of the last colour, a transform can be shared between threads.
    void *const transform = cmsCreateTransform(
        OpenProfile(picture.IccBytes()).get(), format, OpenProfile(display->IccBytes()).get(),
        format, INTENT_RELATIVE_COLORIMETRIC,
        cmsFLAGS_NOCACHE | cmsFLAGS_COPY_ALPHA | cmsFLAGS_BLACKPOINTCOMPENSATION);
    return transform ? std::shared_ptr<const DisplayColors>(new DisplayColors(transform)) : nullptr;
}

DisplayColors::~DisplayColors()
{
    cmsDeleteTransform(m_transform);
}

void DisplayColors::convert(PixelData &pixels) const
{
    for (int y = 0; y < pixels.Height(); ++y) {
        char *const line = static_cast<char *>(pixels.Buffer()) + y * pixels.BytesPerLine();
        cmsDoTransform(m_transform, line, line, pixels.Width());
    }
}

} // namespace Juv
