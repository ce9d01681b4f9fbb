#include "balloonshape.h"

#include <QPolygonF>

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

QList<BalloonAlignment> alternatives(BalloonAlignment alignment)
{
    switch (alignment) {
    case BalloonAlignment::Start:
        return {BalloonAlignment::End};
    case BalloonAlignment::End:
        return {BalloonAlignment::Start};
    default:
        return {BalloonAlignment::Start, BalloonAlignment::End};
    }
}

std::optional<BalloonPlacement> findPlace(const QSize &balloon, const QRect &target,
                                          const QRect &screens, Qt::ArrowType arrow,
                                          BalloonAlignment alignment)
{
    const QList<Qt::ArrowType> arrows{arrow, opposite(arrow)};
    QList<std::pair<Qt::ArrowType, BalloonAlignment>> attempts;
    for (const Qt::ArrowType attempt : arrows)
        attempts.append({attempt, alignment});
    for (const Qt::ArrowType attempt : arrows) {
        for (const BalloonAlignment alternative : alternatives(alignment))
            attempts.append({attempt, alternative});
    }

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

} // namespace

QRectF BalloonShape::arrowRect(const QSize &balloon) const
{
    const int edge = isVertical(arrow) ? balloon.width() : balloon.height();
    const double center = arrowPos < 0 ? edge / 2.0 : std::min(arrowPos, edge);
    const double from = center - arrowSize.width() / 2.0;
    const double base = arrowSize.width();
    const double depth = arrowSize.height();
    switch (arrow) {
    case Qt::UpArrow:
        return {from, 0, base, depth};
    case Qt::DownArrow:
        return {from, balloon.height() - depth, base, depth};
    case Qt::LeftArrow:
        return {0, from, depth, base};
    default:
        return {balloon.width() - depth, from, depth, base};
    }
}

QPainterPath BalloonShape::outline(const QSize &balloon) const
{
    // Half a pixel inside, where a thin pen draws sharply. The arrow reaches into the body, so that
    // no line separates them.
    const QRectF tip = arrowRect(balloon);
    QRectF body = QRectF({}, balloon).adjusted(0.5, 0.5, -0.5, -0.5);
    QPolygonF triangle;
    switch (arrow) {
    case Qt::UpArrow:
        body.setTop(tip.bottom() + 0.5);
        triangle << tip.bottomLeft() << QPointF(tip.center().x(), 0.5) << tip.bottomRight();
        triangle.translate(0, 1);
        break;
    case Qt::DownArrow:
        body.setBottom(tip.top() - 0.5);
        triangle << tip.topLeft() << QPointF(tip.center().x(), tip.bottom() - 0.5)
                 << tip.topRight();
        triangle.translate(0, -1);
        break;
    case Qt::LeftArrow:
        body.setLeft(tip.right() + 0.5);
        triangle << tip.topRight() << QPointF(0.5, tip.center().y()) << tip.bottomRight();
        triangle.translate(1, 0);
        break;
    default:
        body.setRight(tip.left() - 0.5);
        triangle << tip.topLeft() << QPointF(tip.right() - 0.5, tip.center().y())
                 << tip.bottomLeft();
        triangle.translate(-1, 0);
        break;
    }
    QPainterPath path;
    path.addRoundedRect(body, borderRadius, borderRadius);
    QPainterPath arrowPath;
    arrowPath.addPolygon(triangle);
    arrowPath.closeSubpath();
    return path.united(arrowPath);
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
