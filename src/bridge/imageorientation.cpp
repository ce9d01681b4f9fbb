#include "imageorientation.h"

#include "juvimagewrapper.h"
#include "utils/log.h"

namespace {

struct Orientation
{
    std::string_view name;
    ImageOrientation::Modifiers modifiers;
};

constexpr Orientation kOrientations[] = {
    {"None", {0, false, false}},
    {"HorizontalFlip", {0, true, false}},
    {"180CW", {2, false, false}},
    {"VerticalFlip", {0, false, true}},
    {"270CWAndHorizontalFlip", {3, true, false}},
    {"90CW", {1, false, false}},
    {"90CWAndHorizontalFlip", {1, true, false}},
    {"270CW", {3, false, false}},
};

ImageOrientation fromModifiers(ImageOrientation::Modifiers modifiers)
{
    constexpr int kTurned[] = {1, 6, 3, 8};
    constexpr int kTurnedAndMirrored[] = {2, 7, 4, 5};
    // A vertical flip is a horizontal one and half a turn.
    const int turns = (modifiers.rotation + (modifiers.verticalFlip ? 2 : 0)) % 4;
    return modifiers.horizontalFlip != modifiers.verticalFlip ? kTurnedAndMirrored[turns]
                                                              : kTurned[turns];
}

QPointF turnedClockwise(QPointF point, int quarterTurns)
{
    for (; quarterTurns > 0; --quarterTurns)
        point = {1 - point.y(), point.x()};
    return point;
}

QPointF flippedPoint(QPointF point, ImageOrientation::Modifiers modifiers)
{
    return {modifiers.horizontalFlip ? 1 - point.x() : point.x(),
            modifiers.verticalFlip ? 1 - point.y() : point.y()};
}

bool isNormalized(QPointF point)
{
    return point.x() >= 0 && point.x() <= 1 && point.y() >= 0 && point.y() <= 1;
}

} // namespace

ImageOrientation ImageOrientation::fromString(std::string_view name)
{
    for (int value = 1; value <= 8; ++value) {
        if (kOrientations[value - 1].name == name)
            return value;
    }
    return {};
}

ImageOrientation ImageOrientation::fromMetadata(const Juv::MetadataPtr &metadata)
{
    return metadata ? fromString(metadata->GetOutputOrientation().value_or(""))
                    : ImageOrientation();
}

ImageOrientation ImageOrientation::fromImageWrapper(const CJuvImageWrapperPtr &picture)
{
    return picture ? fromMetadata(picture->effectiveMetadata()) : ImageOrientation();
}

std::string ImageOrientation::toString() const
{
    return std::string(kOrientations[m_value - 1].name);
}

ImageOrientation::Modifiers ImageOrientation::modifiers() const
{
    return kOrientations[m_value - 1].modifiers;
}

ImageOrientation ImageOrientation::transformed(Action action) const
{
    switch (action) {
    case Action::RotateLeft:
        return rotated(false);
    case Action::RotateRight:
        return rotated(true);
    case Action::FlipHorizontally:
        return flipped(true);
    case Action::FlipVertically:
        return flipped(false);
    }
    CHECK("ImageOrientation::transformed", false, "Unknown orientation change action");
    return *this;
}

ImageOrientation ImageOrientation::rotated(bool clockwise) const
{
    Modifiers changed = modifiers();
    // The flip comes after the rotation and so turns its sense round.
    changed.rotation = (changed.rotation + (clockwise != isMirrored() ? 1 : 3)) % 4;
    return fromModifiers(changed);
}

ImageOrientation ImageOrientation::flipped(bool horizontally) const
{
    Modifiers changed = modifiers();
    bool &flip = horizontally ? changed.horizontalFlip : changed.verticalFlip;
    flip = !flip;
    return fromModifiers(changed);
}

QPointF ImageOrientation::mapToTarget(QPointF point) const
{
    CHECK("ImageOrientation::mapToTarget", isNormalized(point));
    return flippedPoint(turnedClockwise(point, modifiers().rotation), modifiers());
}

QPointF ImageOrientation::mapNormalizedPoint(QPointF point) const
{
    return turnedClockwise(flippedPoint(point, modifiers()), 4 - modifiers().rotation);
}

int metadataTimeZoneOffsetToUtcOffsetSeconds(const Juv::Metadata::TimeZoneOffset &offset)
{
    if (!offset.present)
        return 0;
    const int seconds = (offset.hours * 60 + offset.minutes) * 60;
    if (offset.sign == 0)
        return seconds;
    return CHECK("metadataTimeZoneOffsetToUtcOffsetSeconds", offset.sign == 1) ? -seconds : 0;
}
