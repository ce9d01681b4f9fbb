#include "image.h"

namespace Juv {

ImagePtr LoadInfoImage(const std::string &, const Dictionary &, ImageStatus *status, Progress *)
{
    if (status)
        *status = {ImageStatusCode::UnknownFormat, "not yet"};
    return nullptr;
}
ImagePtr LoadSmallImage(const std::string &, ImageStatus *status, Progress *)
{
    return LoadInfoImage({}, {}, status, nullptr);
}
ImagePtr LoadFullImage(const std::string &, const Dictionary &, ImageStatus *status, Progress *)
{
    return LoadInfoImage({}, {}, status, nullptr);
}
bool Image::SaveDeduceFormat(const std::string &, const Dictionary &, const MetadataPtr &,
                             ImageStatus *status, Progress *) const
{
    LoadInfoImage({}, {}, status, nullptr);
    return false;
}
bool SavePixelDataWithExifDeduceFormat(const PixelData &, const MetadataPtr &, const std::string &,
                                       const Dictionary &, ImageStatus *status, Progress *,
                                       const ColorSpacePtr &)
{
    LoadInfoImage({}, {}, status, nullptr);
    return false;
}
ImageSupport IsImageSupportedWithCamera(const std::string &, const std::set<int> &)
{
    return {};
}

} // namespace Juv
