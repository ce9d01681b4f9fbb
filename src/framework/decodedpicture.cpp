#include "decodedpicture.h"

#include "imagejob.h"

#include <algorithm>

namespace Juv {

int DecodingRequest::Halvings(Size size, int maximum) const
{
    const int longest = std::max(size.width, size.height);
    int count = 0;
    while (longerSide > 0 && count < maximum && longest >> (count + 1) >= longerSide)
        ++count;
    return count;
}

std::shared_ptr<PixelData> AllocatePixels(SampleType type, Size size)
{
    auto pixels = std::make_shared<PixelData>(type, SampleLayout::kRgb, size.width, size.height);
    if (pixels->Status() != 0)
        throw ImageError(ImageStatusCode::TooLarge);
    return pixels;
}

} // namespace Juv
