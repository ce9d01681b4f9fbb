#pragma once

#include "framework/metadata.h"

#include <QMetaType>
#include <QPointF>
#include <QRectF>

#include <memory>
#include <string>
#include <string_view>

class CJuvImageWrapper;

/// What the user does to the displayed picture.
enum class OrientationChangeAction {
    RotateLeft = 0,
    RotateRight = 1,
    FlipHorizontally = 2,
    FlipVertically = 3,
};

/// How a stored picture is turned and mirrored for display: a number from 1 to 8. 1 changes
/// nothing.
class ImageOrientation
{
public:
    using Action = OrientationChangeAction;

    /// The picture is turned first, then mirrored.
    struct Modifiers
    {
        int rotation = 0; ///< quarter turns clockwise
        bool horizontalFlip = false;
        bool verticalFlip = false;
        bool operator==(const Modifiers &) const = default;
    };

    /// Any other number counts as 1.
    constexpr ImageOrientation(int value = 1) : m_value(value >= 1 && value <= 8 ? value : 1) {}
    /// From the name that framework and engine use, for example "90CW"; 1 when it is unknown.
    static ImageOrientation fromString(std::string_view name);
    /// 1 without metadata.
    static ImageOrientation fromMetadata(const Juv::MetadataPtr &metadata);
    /// By the attached metadata when there is any; 1 without a picture.
    static ImageOrientation fromImageWrapper(const std::shared_ptr<CJuvImageWrapper> &picture);

    constexpr int value() const { return m_value; }
    std::string toString() const;
    Modifiers modifiers() const;
    constexpr bool isMirrored() const
    {
        return m_value == 2 || m_value == 4 || m_value == 5 || m_value == 7;
    }
    /// Whether width and height change places.
    constexpr bool isTransposed() const { return m_value >= 5; }
    constexpr bool operator==(const ImageOrientation &) const = default;

    /// The orientation after the user turned or mirrored the displayed picture.
    ImageOrientation transformed(Action action) const;
    ImageOrientation rotated(bool clockwise) const;
    ImageOrientation flipped(bool horizontally) const;

    // Points are 0 to 1 across the picture.

    /// From the stored to the displayed picture.
    QPointF mapToTarget(QPointF point) const;
    /// From the displayed to the stored picture.
    QPointF mapNormalizedPoint(QPointF point) const;

    // The same for rectangles
    QRectF mapToTarget(const QRectF &rect) const;
    QRectF mapNormalizedRect(const QRectF &rect) const;

private:
    int m_value;
};
Q_DECLARE_METATYPE(ImageOrientation)
