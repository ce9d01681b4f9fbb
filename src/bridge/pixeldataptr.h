#pragma once

#include "framework/pixeldata.h"

#include <QImage>
#include <QMetaType>

#include <memory>

enum class PixelLayout {
    Default = 0, ///< as the screen has it
    Rgb24 = 1,
    Argb32Premultiplied = 2,
};

/// Pixels that the engine renders into and the user interface shows. Copies share them.
class PixelDataPtr : public std::shared_ptr<Juv::PixelData>
{
public:
    PixelDataPtr() = default;
    /// The buffer's status isn't 0 when there is no memory for this size.
    PixelDataPtr(int width, int height, Juv::SampleType sampleType, PixelLayout layout);

    /// An image on the same memory, which it keeps alive. Null when there are no 8-bit pixels.
    QImage qImageRef() const;
};
Q_DECLARE_METATYPE(PixelDataPtr)
