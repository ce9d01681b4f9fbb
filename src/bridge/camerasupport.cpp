#include "camerasupport.h"

#include "utils/log.h"

#include <utility>

namespace {

UnsupportedImageObserver s_unsupportedImageObserver;

} // namespace

namespace CeUtils {

Juv::ImageFormatStatus imageSupportStatus(const QString &path)
{
    constexpr int kWholePictures = 1;
    const Juv::ImageSupport support =
        Juv::IsImageSupportedWithCamera(path.toStdString(), {kWholePictures});
    if (support.status != 0 && s_unsupportedImageObserver)
        s_unsupportedImageObserver(QFileInfo(path), support.status, support.camera);
    return support.status;
}

void setUnsupportedImageObserver(UnsupportedImageObserver observer)
{
    CHECK("CeUtils::setUnsupportedImageObserver", !observer || !s_unsupportedImageObserver);
    s_unsupportedImageObserver = std::move(observer);
}

} // namespace CeUtils
