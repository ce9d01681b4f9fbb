#pragma once

#include "bridge/pixeldataptr.h"
#include "engine/agent.h"

#include <QRect>
#include <QSize>

namespace Processing {

/// How a rendering ended, beside the engine's own codes. The program chooses its messages by these
/// numbers.
enum ProcessingError {
    NoError = 0,
    GeneralError = 4,
    PerspectiveError = 7, ///< the perspective points fit no picture
    OutOfMemory = -1,     ///< reported by a signal of its own
};

struct RenderRequest
{
    unsigned scale = 0; ///< halvings of the full size
    QRect area{};       ///< in pixels of the full size; the whole picture when empty
    Juv::SampleType sampleType = Juv::SampleType::kUInt8;
    PixelLayout layout = PixelLayout::Default;
};

struct RenderedPicture
{
    PixelDataPtr pixels{}; ///< null when cancelled, failed or beside the picture
    QRect area{};          ///< what they show, in pixels of the full size
    int error = NoError;
};

/// The size of the whole picture, empty when the target's parameters yield none.
QSize fullSize(Juv::Target &target);
RenderedPicture render(Juv::Target &target, const RenderRequest &request, Juv::Progress &progress);

/// How often a picture can be halved and still cover an area. Sides below 32 pixels are useless.
unsigned previewScale(QSize picture, QSize area);
/// How often a picture can be halved and still have a pixel for each one of the screen.
unsigned scaleForDisplay(double displayScale);

} // namespace Processing
