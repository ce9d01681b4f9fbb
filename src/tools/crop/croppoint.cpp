#include "croppoint.h"

#include "editor/viewscale.h"
#include "kit/drawing.h"

#include <QCursor>
#include <QPainter>

namespace {

// In pixels of the screen
constexpr QRectF kSquare(-4, -4, 8, 8);
constexpr double kReach = 12;

ToolCursorType cursorFor(Crop::Handle handle)
{
    if (!handle.isCorner())
        return handle.x != 0 ? ArrowHorizontal : ArrowVertical;
    return handle.x == handle.y ? ArrowDiagonalLeft : ArrowDiagonalRight;
}

} // namespace

CCropPoint::CCropPoint(const QString &name, Crop::Handle handle, QGraphicsItem *parent)
    : DragItem(parent), m_handle(handle)
{
    setObjectName(name);
    setZValue(handle.isCorner() ? 503 : 502);
    setFlags(ItemIgnoresTransformations | ItemIsFocusable);
    setCursor(QCursor(toolCursorPixmap(cursorFor(handle))));
}

void CCropPoint::setCropRect(const QRectF &rect)
{
    prepareGeometryChange();
    m_cropSize = rect.size();
    setPos(m_handle.pointOf(rect));
}

void CCropPoint::setHighlighted(bool highlighted)
{
    m_highlighted = highlighted;
    update();
}

QRectF CCropPoint::boundingRect() const
{
    const QSizeF side = m_cropSize * viewScale(scene());
    const double x = m_handle.x == 0 ? std::max(side.width() / 2 - kReach, 4.0) : kReach;
    const double y = m_handle.y == 0 ? std::max(side.height() / 2 - kReach, 4.0) : kReach;
    return {-x, -y, 2 * x, 2 * y};
}

void CCropPoint::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    painter->setPen(Qt::white);
    painter->setBrush(m_highlighted ? QColor(255, 255, 255, 150) : QColor(Qt::transparent));
    painter->drawRect(kSquare);
}
