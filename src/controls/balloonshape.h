#pragma once

#include <QPainterPath>
#include <QRect>
#include <Qt>

#include <optional>

/// A rectangle with an arrow on one edge, which points at what the balloon belongs to.
struct BalloonShape
{
    Qt::ArrowType arrow = Qt::UpArrow;
    QSize arrowSize{17, 9}; ///< width of its base, and depth
    int arrowPos = -1;      ///< of its centre along the edge; -1 for the middle
    int borderRadius = 6;

    QPainterPath outline(const QSize &balloon) const;
};

/// Which edges, or centres, of balloon and target lie on one line.
enum class BalloonAlignment { Start, Center, End };

struct BalloonPlacement
{
    Qt::ArrowType arrow;
    QRect geometry;
    int arrowPos;
};

/// Finds a place for a balloon that points at the target and lies wholly on the screens. Keeps as
/// near as it can to the wanted arrow and alignment; the arrow never leaves its axis.
std::optional<BalloonPlacement> placeBalloon(const QSize &balloon, const QRect &target,
                                             const QRect &screens, Qt::ArrowType arrow,
                                             BalloonAlignment alignment);
