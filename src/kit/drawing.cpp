#include "drawing.h"

#include "utils/log.h"

#include <QImage>
#include <QPainter>
#include <QStyle>

#include <cmath>

namespace {

constexpr const char *kToolCursors[] = {
    "arrow_diagonal_left", "arrow_diagonal_right", "arrow_horizontal", "arrow_square",
    "arrow_vertical",      "rotation_000",         "rotation_045",     "rotation_090",
    "rotation_135",        "rotation_180",         "rotation_225",     "rotation_270",
    "rotation_315",
};

} // namespace

QPixmap toolCursorPixmap(ToolCursorType type)
{
    if (!CHECK("toolCursorPixmap", type >= 0 && size_t(type) < std::size(kToolCursors)))
        return {};
    const QSize size = type < Rotation000 ? QSize(23, 24) : QSize(18, 18);
    return QIcon(QString(":/icons/cursors/cursors_%1.svg").arg(kToolCursors[type])).pixmap(size);
}

// Each side of the rectangle may cut one end of the line.
std::optional<QLineF> clippedLine(const QLineF &line, const QRectF &clip)
{
    double begin = 0;
    double end = 1;
    const auto cut = [&](double slope, double room) {
        if (slope == 0)
            return room >= 0;
        if (slope < 0)
            begin = std::max(begin, room / slope);
        else
            end = std::min(end, room / slope);
        return begin <= end;
    };
    if (!cut(-line.dx(), line.x1() - clip.left()) || !cut(line.dx(), clip.right() - line.x1()) ||
        !cut(-line.dy(), line.y1() - clip.top()) || !cut(line.dy(), clip.bottom() - line.y1()))
        return {};
    return QLineF(line.pointAt(begin), line.pointAt(end));
}

void drawToolLine(const QPointF &from, const QPointF &to, const QPixmap &pixmap, bool stretch,
                  QPainter *painter, const QRectF &clip)
{
    if (!painter || pixmap.isNull())
        return;
    std::optional<QLineF> line(QLineF(from, to));
    if (!clip.isEmpty())
        line = clippedLine(*line, clip);
    if (!line)
        return;

    // The pixmap's light and shaded sides keep their place whichever way the line was drawn.
    if (line->angle() > 135 && line->angle() < 315)
        line->setPoints(line->p2(), line->p1());
    const QSizeF size = pixmap.deviceIndependentSize();
    if (line->dx() != 0 && line->dy() != 0)
        line->translate(0, -size.height() / 2);

    painter->save();
    const QPoint start = line->p1().toPoint();
    painter->setTransform(QTransform::fromTranslate(start.x(), start.y()).rotate(-line->angle()));
    painter->setRenderHint(QPainter::SmoothPixmapTransform);
    if (stretch) {
        painter->drawPixmap(QRectF(0, 0, line->length(), size.height()).toRect(), pixmap);
    } else {
        for (double x = 0; x <= std::round(line->length()); x += size.width())
            painter->drawPixmap(QPointF(x, 0), pixmap);
    }
    painter->restore();
}

QSize sizeOfIcon(const QIcon &icon, QIcon::Mode mode, QIcon::State state)
{
    QSize largest(0, 0);
    for (const QSize &size : icon.availableSizes(mode, state))
        largest = largest.expandedTo(size);
    return largest;
}

void paintIcon(QPainter *painter, const QIcon &icon, const QRect &target,
               Qt::AspectRatioMode aspect, QIcon::Mode mode, QIcon::State state)
{
    if (!painter || icon.isNull())
        return;
    QRect rect = target;
    if (aspect != Qt::IgnoreAspectRatio) {
        const QSize size = sizeOfIcon(icon, mode, state).scaled(target.size(), aspect);
        // Unlike `moveCenter`, also correct for negative coordinates
        rect = QStyle::alignedRect(Qt::LeftToRight, Qt::AlignCenter, size, target);
    }
    icon.paint(painter, rect, Qt::AlignCenter, mode, state);
}

namespace JUV_NAMESPACE {

imgCmpResult compareImages(const QImage &first, const QImage &second, double tolerance,
                           double *difference)
{
    if (first.isNull() || second.isNull())
        return NullImage;
    if (first.size() != second.size())
        return DifferentSizes;

    const QImage one = first.convertToFormat(QImage::Format_RGB32);
    const QImage other = second.convertToFormat(QImage::Format_RGB32);
    qint64 sum = 0;
    for (int y = 0; y < one.height(); ++y) {
        const auto *a = reinterpret_cast<const QRgb *>(one.constScanLine(y));
        const auto *b = reinterpret_cast<const QRgb *>(other.constScanLine(y));
        for (int x = 0; x < one.width(); ++x)
            sum += std::abs(qRed(a[x]) - qRed(b[x])) + std::abs(qGreen(a[x]) - qGreen(b[x])) +
                   std::abs(qBlue(a[x]) - qBlue(b[x]));
    }
    const double percent = double(sum) * 100 / 255 / (double(one.width()) * one.height() * 3);
    if (difference)
        *difference = percent;
    return percent > tolerance ? OverTolerance : WithinTolerance;
}

QList<QPointF> lineAndCircleIntersectionPoints(double x1, double y1, double x2, double y2,
                                               double centerX, double centerY, double radius)
{
    const QPointF start(x1, y1);
    const QPointF center(centerX, centerY);
    const double length = std::hypot(x2 - x1, y2 - y1);
    if (length <= 1e-12)
        return {};

    const QPointF direction = QPointF(x2 - x1, y2 - y1) / length;
    const double along = QPointF::dotProduct(center - start, direction);
    const QPointF foot = start + along * direction;
    const double distance = std::hypot(foot.x() - centerX, foot.y() - centerY);
    if (qFuzzyCompare(distance, radius))
        return {foot};
    if (radius < distance)
        return {};
    const double half = std::sqrt(radius * radius - distance * distance);
    return {foot - half * direction, foot + half * direction};
}

} // namespace JUV_NAMESPACE
