#include "balloonshape.h"

#include <QTransform>

#include <algorithm>

namespace {

bool isVertical(Qt::ArrowType arrow)
{
    return arrow == Qt::UpArrow || arrow == Qt::DownArrow;
}

Qt::ArrowType opposite(Qt::ArrowType arrow)
{
    switch (arrow) {
    case Qt::UpArrow:
        return Qt::DownArrow;
    case Qt::DownArrow:
        return Qt::UpArrow;
    case Qt::LeftArrow:
        return Qt::RightArrow;
    default:
        return Qt::LeftArrow;
    }
}

int aligned(int targetFrom, int targetLength, int length, BalloonAlignment alignment)
{
    switch (alignment) {
    case BalloonAlignment::Start:
        return targetFrom;
    case BalloonAlignment::End:
        return targetFrom + targetLength - length;
    default:
        return targetFrom + (targetLength - length) / 2;
    }
}

QRect geometryFor(const QSize &balloon, const QRect &target, Qt::ArrowType arrow,
                  BalloonAlignment alignment)
{
    const int x = aligned(target.x(), target.width(), balloon.width(), alignment);
    const int y = aligned(target.y(), target.height(), balloon.height(), alignment);
    switch (arrow) {
    case Qt::UpArrow:
        return {{x, target.y() + target.height()}, balloon};
    case Qt::DownArrow:
        return {{x, target.y() - balloon.height()}, balloon};
    case Qt::LeftArrow:
        return {{target.x() + target.width(), y}, balloon};
    default:
        return {{target.x() - balloon.width(), y}, balloon};
    }
}

std::optional<BalloonPlacement> findPlace(const QSize &balloon, const QRect &target,
                                          const QRect &screens, Qt::ArrowType arrow,
                                          BalloonAlignment alignment)
{
    const Qt::ArrowType other = opposite(arrow);
    const std::pair<Qt::ArrowType, BalloonAlignment> attempts[] = {
        {arrow, alignment},
        {other, alignment},
        {arrow, BalloonAlignment::Start},
        {arrow, BalloonAlignment::End},
        {other, BalloonAlignment::Start},
        {other, BalloonAlignment::End},
    };
    for (const auto &[attempt, where] : attempts) {
        const QRect geometry = geometryFor(balloon, target, attempt, where);
        if (!screens.contains(geometry))
            continue;
        const QPoint tip = target.center() - geometry.topLeft();
        const int position = where == BalloonAlignment::Center ? -1
                             : isVertical(attempt)             ? tip.x()
                                                               : tip.y();
        return BalloonPlacement{attempt, geometry, position};
    }
    return {};
}

// Turns a balloon whose arrow points up.
QTransform turnTo(Qt::ArrowType arrow, const QSize &balloon)
{
    switch (arrow) {
    case Qt::UpArrow:
        return {};
    case Qt::DownArrow:
        return {1, 0, 0, -1, 0, double(balloon.height())};
    case Qt::LeftArrow:
        return {0, 1, 1, 0, 0, 0};
    default:
        return {0, 1, -1, 0, double(balloon.width()), 0};
    }
}

} // namespace

QPainterPath BalloonShape::outline(const QSize &balloon) const
{
    // With the arrow on top at first, then turned. Half a pixel inside, where a thin pen draws
    // sharply. The arrow reaches into the body, so that no line separates them.
    const QTransform turn = turnTo(arrow, balloon);
    const QSize upright = isVertical(arrow) ? balloon : balloon.transposed();
    const double center =
        arrowPos < 0 ? upright.width() / 2.0 : std::min(arrowPos, upright.width());
    const double halfBase = arrowSize.width() / 2.0;
    const double depth = arrowSize.height();
    const QRectF body = QRectF({}, upright).adjusted(0.5, depth + 0.5, -0.5, -0.5);
    QPainterPath tip({center - halfBase, depth + 1});
    tip.lineTo(center, 1.5);
    tip.lineTo(center + halfBase, depth + 1);
    tip.closeSubpath();

    QPainterPath path;
    path.addRoundedRect(turn.mapRect(body), borderRadius, borderRadius);
    return path.united(turn.map(tip));
}

std::optional<BalloonPlacement> placeBalloon(const QSize &balloon, const QRect &target,
                                             const QRect &screens, Qt::ArrowType arrow,
                                             BalloonAlignment alignment)
{
    if (const auto place = findPlace(balloon, target, screens, arrow, alignment))
        return place;
    // Points at what can be seen of the target.
    const QRect visible = target & screens;
    if (visible.isEmpty() || visible == target)
        return {};
    return findPlace(balloon, visible, screens, arrow, alignment);
}
