#pragma once

#include "framework/image.h"

#include <QFileInfo>

#include <functional>
#include <optional>

/// Called when a picture's camera isn't supported, on the thread that checked it.
using UnsupportedImageObserver =
    std::function<void(const QFileInfo &, Juv::ImageFormatStatus,
                       const std::optional<Juv::UnifiedCameraIdentifier> &)>;

namespace CeUtils {

/// 0 when the picture can be read.
Juv::ImageFormatStatus imageSupportStatus(const QString &path);
/// Install it before the first picture is opened.
void setUnsupportedImageObserver(UnsupportedImageObserver observer);

} // namespace CeUtils
