#include "capture.h"

namespace {

QString textOf(const Juv::Exif &exif, const char *key)
{
    const auto item = exif.GetValue(key);
    const auto *text = item ? std::get_if<std::string>(&*item) : nullptr;
    return text ? QString::fromStdString(*text).trimmed() : QString();
}

} // namespace

Capture Capture::of(const Juv::Metadata &metadata)
{
    const auto exif = metadata.GetExifRepresentation();
    if (!exif)
        return {};
    return {.maker = textOf(*exif, "Exif.Image.Make"),
            .camera = textOf(*exif, "Exif.Image.Model"),
            .lens = QString::fromStdString(exif->LensName()).trimmed(),
            .focalLength = metadata.FocalLength().value_or(0.0)};
}
