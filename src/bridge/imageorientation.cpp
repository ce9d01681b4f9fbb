#include "imageorientation.h"

#include "framework/orientation.h"
#include "juvimagewrapper.h"
#include "utils/log.h"

namespace {

// By the number of the orientation, from 1.
constexpr ImageOrientation::Modifiers kModifiers[] = {
    {0, false, false}, {0, true, false},  {2, false, false}, {0, false, true},
    {3, true, false},  {1, false, false}, {1, true, false},  {3, false, false},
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
    return Juv::OrientationNumber(name).value_or(1);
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
    return std::string(Juv::OrientationName(m_value));
}

ImageOrientation::Modifiers ImageOrientation::modifiers() const
{
    return kModifiers[m_value - 1];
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
    // The flip comes after the rotation and so reverses its direction.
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

QRectF ImageOrientation::mapToTarget(const QRectF &rect) const
{
    const QRectF turned(turnedClockwise(rect.topLeft(), modifiers().rotation),
                        turnedClockwise(rect.bottomRight(), modifiers().rotation));
    return QRectF(flippedPoint(turned.topLeft(), modifiers()),
                  flippedPoint(turned.bottomRight(), modifiers()))
        .normalized();
}

QRectF ImageOrientation::mapNormalizedRect(const QRectF &rect) const
{
    return QRectF(mapNormalizedPoint(rect.topLeft()), mapNormalizedPoint(rect.bottomRight()))
        .normalized();
}
