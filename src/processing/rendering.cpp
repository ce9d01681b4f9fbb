#include "rendering.h"

#include "bridge/enginekeys.h"
#include "framework/imagejob.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace Processing {

namespace {

constexpr double kSmallestSide = 32;

int failureOf(Juv::Target &target, unsigned scale, Juv::Progress &progress)
{
    Juv::TargetStatus status = target.GetError(scale, &progress);
    if (status.IsOk())
        status = target.GetError(0, &progress);
    if (status.IsOk())
        return GeneralError;
    const bool hasPerspective =
        target.Parameters().GetValueForKey(CeKeys::KeystoningActive).AsBool();
    return status.code == Juv::TargetStatusCode::Geometry && hasPerspective ? int(PerspectiveError)
                                                                            : int(status.code);
}

} // namespace

QSize fullSize(Juv::Target &target)
{
    Juv::Size size;
    return target.ComputeScaledOutputSize(0, size) ? QSize(size.width, size.height) : QSize();
}

RenderedPicture render(Juv::Target &target, const RenderRequest &request, Juv::Progress &progress)
try {
    RenderedPicture rendered;
    const auto failed = [&] {
        rendered.pixels = {};
        if (!progress.TestCancel())
            rendered.error = failureOf(target, request.scale, progress);
        return rendered;
    };

    const QRect whole({}, fullSize(target));
    rendered.area = request.area.isEmpty() ? whole : whole & request.area;
    if (whole.isEmpty())
        return failed();
    if (rendered.area.isEmpty())
        return rendered; // the picture has become smaller since the user saw that place
    const Juv::Rect area{rendered.area.x(), rendered.area.y(), rendered.area.width(),
                         rendered.area.height()};
    Juv::Rect scaled;
    if (!target.ComputeScaledDownOutputRect(request.scale, area, scaled))
        return failed();

    rendered.pixels = PixelDataPtr(scaled.width, scaled.height, request.sampleType, request.layout);
    if (rendered.pixels->Status() != 0)
        return {.error = OutOfMemory};
    if (!target.ComputeScaledOutputSubImage(*rendered.pixels, request.scale, area, &progress) ||
        progress.TestCancel())
        return failed();
    return rendered;
} catch (const Juv::ImageError &error) {
    if (error.Code() != Juv::ImageStatusCode::TooLarge)
        throw;
    return {.error = OutOfMemory};
}

unsigned previewScale(QSize picture, QSize area)
{
    if (picture.isEmpty() || area.isEmpty())
        return 0;
    const double ratio =
        std::max(double(picture.width()) / area.width(), double(picture.height()) / area.height());
    unsigned scale = std::bit_width(std::max(1u, unsigned(std::round(ratio))) - 1);
    if (scale > 0 &&
        (picture.width() >> scale < area.width() || picture.height() >> scale < area.height()))
        --scale;
    const int shorter = std::min(picture.width(), picture.height());
    while (scale > 0 && std::round(std::ldexp(shorter, -int(scale))) < kSmallestSide)
        --scale;
    return scale;
}

unsigned scaleForDisplay(double displayScale)
{
    if (!(displayScale > 0 && displayScale < 1))
        return 0;
    return unsigned(std::log2(1 / displayScale) + 1e-6);
}

} // namespace Processing
