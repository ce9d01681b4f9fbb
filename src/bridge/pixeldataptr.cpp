#include "pixeldataptr.h"

#include "utils/log.h"

#include <QPixmap>

namespace {

Juv::SampleLayout sampleLayout(PixelLayout layout)
{
    if (layout == PixelLayout::Default)
        layout =
            QPixmap::defaultDepth() >= 24 ? PixelLayout::Argb32Premultiplied : PixelLayout::Rgb24;
    return layout == PixelLayout::Rgb24 ? Juv::SampleLayout::kRgb : Juv::SampleLayout::kBgra;
}

} // namespace

PixelDataPtr::PixelDataPtr(int width, int height, Juv::SampleType sampleType, PixelLayout layout)
    : std::shared_ptr<Juv::PixelData>(
          std::make_shared<Juv::PixelData>(sampleType, sampleLayout(layout), width, height))
{
    CHECK("PixelDataPtr::PixelDataPtr", get()->Status() == 0);
}

QImage PixelDataPtr::qImageRef() const
{
    const Juv::PixelData *pixels = get();
    if (!pixels || pixels->Status() != 0 ||
        !CHECK("PixelDataPtr::qImageRef", pixels->Type() == Juv::SampleType::kUInt8))
        return {};

    const QImage::Format format = pixels->Layout() == Juv::SampleLayout::kRgb
                                      ? QImage::Format_RGB888
                                      : QImage::Format_ARGB32_Premultiplied;
    const auto release = [](void *owner) { delete static_cast<PixelDataPtr *>(owner); };
    return QImage(static_cast<const uchar *>(pixels->Buffer()), pixels->Width(), pixels->Height(),
                  pixels->BytesPerLine(), format, release, new PixelDataPtr(*this));
}
