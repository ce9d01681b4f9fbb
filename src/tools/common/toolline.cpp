#include "toolline.h"

#include "editor/viewscale.h"
#include "kit/drawing.h"

namespace {

constexpr double kGrabPixels = 10; // to each side

} // namespace

std::optional<QLineF> lineAcross(const QRectF &picture, const QLineF &line)
{
    if (line.isNull())
        return {};
    // Far enough beyond both points to leave the picture, wherever they lie
    const double reach = picture.width() + picture.height() + line.length() +
                         QLineF(line.p1(), picture.center()).length();
    const QPointF along = reach / line.length() * (line.p2() - line.p1());
    return clippedLine({line.p1() - along, line.p2() + along}, picture);
}

QPainterPath grabStrip(const std::optional<QLineF> &line, const QGraphicsScene *scene)
{
    QPainterPath path;
    if (!line || line->length() == 0)
        return path;
    const QLineF normal = line->normalVector().unitVector();
    const QPointF aside = kGrabPixels / viewScale(scene) * (normal.p2() - normal.p1());
    path.addPolygon(QPolygonF(
        {line->p1() - aside, line->p1() + aside, line->p2() + aside, line->p2() - aside}));
    path.closeSubpath();
    return path;
}
