#include "cropgeometry.h"

#include <QLineF>

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

namespace Crop {

namespace {

constexpr double kTolerance = 0.05; // no pixel becomes empty by that
constexpr int kHalvings = 16;

bool isFree(double ratio)
{
    return ratio <= 0;
}

QSizeF smallestSize(const Rules &rules)
{
    if (isFree(rules.ratio))
        return {rules.minimum, rules.minimum};
    return rules.ratio > 1 ? QSizeF(rules.minimum * rules.ratio, rules.minimum)
                           : QSizeF(rules.minimum, rules.minimum / rules.ratio);
}

QPointF nearestPoint(const QPolygonF &polygon, QPointF point)
{
    if (polygon.containsPoint(point, Qt::OddEvenFill))
        return point;
    QPointF nearest = point;
    double shortest = std::numeric_limits<double>::infinity();
    for (qsizetype i = 0; i < polygon.size(); ++i) {
        const QPointF from = polygon[i];
        const QPointF along = polygon[(i + 1) % polygon.size()] - from;
        const double length = QPointF::dotProduct(along, along);
        const double place = length > 0 ? QPointF::dotProduct(point - from, along) / length : 0;
        const QPointF foot = from + std::clamp(place, 0.0, 1.0) * along;
        if (const double distance = QLineF(foot, point).length(); distance < shortest) {
            shortest = distance;
            nearest = foot;
        }
    }
    return nearest;
}

std::array<QPointF, 4> cornersOf(const QRectF &rect)
{
    return {rect.topLeft(), rect.topRight(), rect.bottomRight(), rect.bottomLeft()};
}

// As far from one place to another as the crop fits, given that it does at the start.
QRectF towards(const QRectF &from, const QRectF &to, const Rules &rules)
{
    if (fits(to, rules))
        return to;
    const auto between = [&](double part) {
        const auto mix = [part](QPointF a, QPointF b) { return a + part * (b - a); };
        return QRectF(mix(from.topLeft(), to.topLeft()), mix(from.bottomRight(), to.bottomRight()));
    };
    double good = 0;
    double bad = 1;
    for (int i = 0; i < kHalvings; ++i) {
        const double middle = (good + bad) / 2;
        (fits(between(middle), rules) ? good : bad) = middle;
    }
    return good > 0 ? between(good) : from;
}

// What can't go the straight way may still slide along the picture's border.
QRectF slidTowards(const QRectF &from, const QRectF &to, const Rules &rules)
{
    QRectF rect = towards(from, to, rules);
    if (rect == to || !isFree(rules.ratio))
        return rect;
    QRectF sideways = rect;
    sideways.setLeft(to.left());
    sideways.setRight(to.right());
    rect = towards(rect, sideways, rules);
    QRectF upright = rect;
    upright.setTop(to.top());
    upright.setBottom(to.bottom());
    return towards(rect, upright, rules);
}

// From the fixed end of a side to its dragged one, kept in the frame and not too short.
double draggedEdge(double fixed, int direction, double wanted, double minimum, double frame)
{
    return direction < 0 ? std::max(0.0, std::min(wanted, fixed - minimum))
                         : std::min(frame, std::max(wanted, fixed + minimum));
}

QRectF freelyResized(QRectF rect, Handle handle, QPointF point, const Rules &rules)
{
    const QSizeF frame = rules.frame;
    if (handle.x < 0)
        rect.setLeft(draggedEdge(rect.right(), -1, point.x(), rules.minimum, frame.width()));
    else if (handle.x > 0)
        rect.setRight(draggedEdge(rect.left(), 1, point.x(), rules.minimum, frame.width()));
    if (handle.y < 0)
        rect.setTop(draggedEdge(rect.bottom(), -1, point.y(), rules.minimum, frame.height()));
    else if (handle.y > 0)
        rect.setBottom(draggedEdge(rect.top(), 1, point.y(), rules.minimum, frame.height()));
    return rect;
}

// The room on one side of the fixed end, or about the middle when neither end is dragged.
double roomFor(int direction, double start, double end, double frame)
{
    if (direction == 0)
        return std::min(start + end, 2 * frame - start - end);
    return direction < 0 ? end : frame - start;
}

QRectF resizedInRatio(const QRectF &rect, Handle handle, QPointF point, const Rules &rules)
{
    const double ratio = rules.ratio;
    const QPointF anchor = Handle{-handle.x, -handle.y}.pointOf(rect);
    const QPointF drag = point - anchor;
    // A corner keeps to the diagonal, and follows the mouse across it.
    double height = handle.isCorner() ? (handle.x * drag.x() + handle.y * drag.y()) / (ratio + 1)
                    : handle.x != 0   ? handle.x * drag.x() / ratio
                                      : handle.y * drag.y();
    height = std::max(height, smallestSize(rules).height());
    height =
        std::min({height, roomFor(handle.x, rect.left(), rect.right(), rules.frame.width()) / ratio,
                  roomFor(handle.y, rect.top(), rect.bottom(), rules.frame.height())});
    const QSizeF size(height * ratio, height);
    return {QPointF(anchor.x() + (handle.x - 1) * size.width() / 2,
                    anchor.y() + (handle.y - 1) * size.height() / 2),
            size};
}

QRectF withinFrame(QRectF rect, QSizeF frame)
{
    rect.moveLeft(std::clamp(rect.x(), 0.0, std::max(0.0, frame.width() - rect.width())));
    rect.moveTop(std::clamp(rect.y(), 0.0, std::max(0.0, frame.height() - rect.height())));
    return rect;
}

// Made smaller until it fits, with one of its places fixed. Unchanged when no size does.
QRectF shrunkAbout(QPointF anchor, const QRectF &rect, const Rules &rules)
{
    const double shorter = std::min(rect.width(), rect.height());
    if (shorter <= rules.minimum)
        return rect;
    const double factor = rules.minimum / shorter;
    const QRectF smallest(anchor + factor * (rect.topLeft() - anchor), rect.size() * factor);
    return fits(smallest, rules) ? towards(smallest, rect, rules) : rect;
}

// The place in a crop opposite to where it reaches beyond the picture. A mean of all such places:
// the best of a few would jump about while a slider moves.
QPointF safestPlace(const QRectF &rect, const QPolygonF &picture)
{
    constexpr int kPointsPerSide = 16;
    constexpr double kOutwards = 0.75; // the opposite border may be just outside, too
    QPointF beyond;
    double depths = 0;
    for (const QPointF point : borderOf(rect, kPointsPerSide)) {
        const double depth = QLineF(point, nearestPoint(picture, point)).length();
        beyond += depth * (point - rect.center());
        depths += depth;
    }
    return depths > 0 ? rect.center() - kOutwards * beyond / depths : rect.center();
}

} // namespace

QPointF Handle::pointOf(const QRectF &rect) const
{
    return rect.center() + QPointF(x * rect.width() / 2, y * rect.height() / 2);
}

QRectF toPixels(const QRectF &rect, QSizeF frame)
{
    return {rect.x() * frame.width(), rect.y() * frame.height(), rect.width() * frame.width(),
            rect.height() * frame.height()};
}

QRectF toFractions(const QRectF &rect, QSizeF frame)
{
    return frame.isEmpty() ? QRectF(0, 0, 1, 1)
                           : toPixels(rect, {1 / frame.width(), 1 / frame.height()});
}

QList<QPointF> borderOf(const QRectF &rect, int pointsPerSide)
{
    QList<QPointF> points;
    const QPolygonF corners(rect); // closed
    for (qsizetype side = 0; side < 4; ++side) {
        for (int i = 0; i < pointsPerSide; ++i)
            points.append(corners[side] +
                          (corners[side + 1] - corners[side]) * i / double(pointsPerSide));
    }
    return points;
}

double minimumSide(QSize picture)
{
    return std::max(32, std::min(int(picture.width() * 0.02), int(picture.height() * 0.02)));
}

bool fits(const QRectF &rect, const Rules &rules)
{
    const QRectF frame({}, rules.frame);
    const QRectF inner = rect.adjusted(kTolerance, kTolerance, -kTolerance, -kTolerance);
    if (!frame.contains(inner))
        return false;
    if (rules.picture.isEmpty())
        return true;
    const auto corners = cornersOf(inner);
    const auto isInPicture = [&](QPointF point) {
        return rules.picture.containsPoint(point, Qt::OddEvenFill);
    };
    // The border of a distorted picture can also bulge in between the corners.
    const auto isInCrop = [&](QPointF point) { return inner.contains(point); };
    return std::all_of(corners.begin(), corners.end(), isInPicture) &&
           std::none_of(rules.picture.begin(), rules.picture.end(), isInCrop);
}

QRectF resized(const QRectF &rect, Handle handle, QPointF point, const Rules &rules)
{
    if (!isFree(rules.ratio)) {
        const QRectF wanted = resizedInRatio(rect, handle, point, rules);
        const double ratio = rect.height() > 0 ? rect.width() / rect.height() : 0;
        if (std::abs(ratio - rules.ratio) < 1e-3 * rules.ratio)
            return towards(rect, wanted, rules);
        // The crop has just been turned, so its present shape is no place to start from.
        const QPointF anchor = Handle{-handle.x, -handle.y}.pointOf(rect);
        const QRectF smallest = resizedInRatio(rect, handle, anchor, rules);
        return fits(smallest, rules) ? towards(smallest, wanted, rules) : rect;
    }
    if (!rules.picture.isEmpty() && handle.isCorner())
        point = nearestPoint(rules.picture, point);
    return slidTowards(rect, freelyResized(rect, handle, point, rules), rules);
}

bool isTurnedBy(const QRectF &rect, Handle corner, QPointF point, double ratio)
{
    if (!corner.isCorner() || isFree(ratio) || qFuzzyCompare(ratio, 1))
        return false;
    const QPointF drag = point - Handle{-corner.x, -corner.y}.pointOf(rect);
    const double width = corner.x * drag.x();
    const double height = corner.y * drag.y();
    return width >= 0 && height >= 0 && (ratio > 1 ? width < height : width > height);
}

QRectF moved(const QRectF &rect, QPointF position, const Rules &rules)
{
    QRectF wanted = withinFrame({position, rect.size()}, rules.frame);
    if (rules.picture.isEmpty() || fits(wanted, rules))
        return wanted;
    // Each corner in turn is drawn back into the picture; a few rounds settle all four.
    for (int round = 0; round < 8; ++round) {
        for (size_t i = 0; i < 4; ++i) {
            const QPointF corner = cornersOf(wanted)[i];
            wanted.translate(nearestPoint(rules.picture, corner) - corner);
        }
    }
    return towards(rect, wanted, rules);
}

QRectF refitted(const QRectF &rect, const Rules &rules)
{
    if (isFree(rules.ratio))
        return rect;
    const double ratio = rules.ratio;
    const double longer = std::max(rect.width(), rect.height());
    QSizeF size = ratio >= 1 ? QSizeF(longer, longer / ratio) : QSizeF(longer * ratio, longer);
    size = size.expandedTo(smallestSize(rules));
    if (size.width() > rules.frame.width() || size.height() > rules.frame.height())
        size.scale(rules.frame, Qt::KeepAspectRatio);
    QRectF fitted({}, size);
    fitted.moveCenter(rect.center());
    return shrunk(withinFrame(fitted, rules.frame), rules);
}

QRectF shrunk(const QRectF &rect, const Rules &rules)
{
    return shrunkAbout(rect.center(), rect, rules);
}

QRectF fittingPart(const QRectF &rect, const Rules &rules)
{
    const QRectF part = shrunkAbout(safestPlace(rect, rules.picture), rect, rules);
    return fits(part, rules) ? part : QRectF();
}

QRectF keptInPlace(const QRectF &rect, QSizeF oldFrame, const Rules &rules)
{
    QSizeF size = rect.size().boundedTo(rules.frame);
    if (!isFree(rules.ratio))
        size = rect.size().scaled(size, Qt::KeepAspectRatio);
    const QSizeF grown = (rules.frame - oldFrame) / 2;
    QRectF kept({}, size);
    kept.moveCenter(rect.center() + QPointF(grown.width(), grown.height()));
    return withinFrame(kept, rules.frame);
}

} // namespace Crop
