#include "ruleritem.h"

#include "kit/drawing.h"
#include "linepatterns.h"
#include "utils/log.h"
#include "viewscale.h"

#include <QKeyEvent>
#include <QPainter>
#include <QWidget>

namespace {

constexpr double kGrabPixels = 10;

struct Pattern
{
    QColor color;
    QPixmap pixmap;
};

QColor &currentColor()
{
    static QColor s_color(3, 252, 240);
    return s_color;
}

QPixmap coloredPattern(bool focused)
{
    const QIcon icon(focused ? ":/icons/ruler/line_solid_hover.svg"
                             : ":/icons/ruler/line_solid_idle.svg");
    CHECK("RulerParams::getPixmap", !icon.isNull(), "icon is invalid");
    return tintedIconPixmap(icon, currentColor(), focused);
}

} // namespace

QColor RulerParams::color()
{
    return currentColor();
}

void RulerParams::setColor(const QColor &color)
{
    currentColor() = color;
}

const QPixmap &RulerParams::guidePattern(bool focused)
{
    static Pattern s_patterns[2];
    Pattern &pattern = s_patterns[focused];
    if (pattern.color != currentColor())
        pattern = {currentColor(), coloredPattern(focused)};
    return pattern.pixmap;
}

CRulerItem::CRulerItem(Orientation orientation, QPointF position, QGraphicsItem *parent)
    : DragItem(parent), m_orientation(orientation)
{
    setInteractive(true);
    setCursor(orientation == Horizontal ? Qt::SplitVCursor : Qt::SplitHCursor);
    setZValue(500);
    setPos(orientation == Horizontal ? QPointF(0, position.y()) : QPointF(position.x(), 0));
    connect(this, &DragItem::dragged, this, [this](QPointF way) {
        setPos(m_start + (m_orientation == Horizontal ? QPointF(0, way.y()) : QPointF(way.x(), 0)));
    });
    connect(this, &DragItem::dragCancelled, this, [this] { setPos(m_start); });
}

void CRulerItem::setFrameSize(QSizeF size)
{
    prepareGeometryChange();
    m_frameSize = size;
}

void CRulerItem::setInteractive(bool interactive)
{
    setAcceptedMouseButtons(interactive ? Qt::LeftButton : Qt::NoButton);
    setAcceptHoverEvents(interactive);
    if (!interactive)
        clearFocus();
    setFlag(ItemIsFocusable, interactive); // a press focuses even what takes no mouse buttons
}

// Equally wide on the screen at every zoom, or it would be hard to grab in a large picture.
double CRulerItem::thickness() const
{
    return kGrabPixels / viewScale(scene());
}

QRectF CRulerItem::boundingRect() const
{
    // Long enough to leave the view on both sides.
    const double length = 10 * std::max(m_frameSize.width(), m_frameSize.height());
    QRectF band = m_orientation == Horizontal ? QRectF(0, 0, length, thickness())
                                              : QRectF(0, 0, thickness(), length);
    band.moveCenter(m_orientation == Horizontal ? QPointF(m_frameSize.width() / 2, 0)
                                                : QPointF(0, m_frameSize.height() / 2));
    return band;
}

void CRulerItem::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *widget)
{
    const QRectF band = boundingRect();
    const QLineF line = m_orientation == Horizontal ? QLineF(band.left(), 0, band.right(), 0)
                                                    : QLineF(0, band.top(), 0, band.bottom());
    const QLineF onScreen = painter->transform().map(line);
    painter->save();
    painter->resetTransform();
    drawToolLine(onScreen.p1(), onScreen.p2(), RulerParams::guidePattern(hasFocus()), true, painter,
                 widget ? QRectF(widget->rect()) : QRectF());
    painter->restore();
}

void CRulerItem::startDrag(QGraphicsSceneMouseEvent *)
{
    m_start = pos();
    setFocus(Qt::MouseFocusReason);
}

void CRulerItem::mouseDoubleClickEvent(QGraphicsSceneMouseEvent *)
{
    emit removeRequested(this);
}

bool CRulerItem::sceneEvent(QEvent *event)
{
    if (event->type() == QEvent::ShortcutOverride) {
        const int key = static_cast<QKeyEvent *>(event)->key();
        if (key == Qt::Key_Left || key == Qt::Key_Right) {
            event->accept(); // they move the guide
            return true;
        }
    }
    return DragItem::sceneEvent(event);
}

void CRulerItem::keyPressEvent(QKeyEvent *event)
{
    const bool horizontal = m_orientation == Horizontal;
    const double step = event->modifiers() & (Qt::ShiftModifier | Qt::ControlModifier) ? 5 : 1;
    switch (event->key()) {
    case Qt::Key_Backspace:
    case Qt::Key_Delete:
        if (!event->isAutoRepeat()) // the next guide has the focus by then
            emit removeRequested(this);
        return;
    case Qt::Key_Escape:
        clearFocus();
        break;
    case Qt::Key_Left:
    case Qt::Key_Right:
        if (horizontal)
            break;
        moveAcross(event->key() == Qt::Key_Left ? -step : step);
        return;
    case Qt::Key_Up:
    case Qt::Key_Down:
        if (!horizontal)
            break;
        moveAcross(event->key() == Qt::Key_Up ? -step : step);
        return;
    case Qt::Key_PageUp:
    case Qt::Key_PageDown:
        if (!horizontal)
            break;
        moveAcross(event->key() == Qt::Key_PageUp ? -5 : 5);
        return;
    }
    DragItem::keyPressEvent(event);
}

void CRulerItem::moveAcross(double distance)
{
    if (m_orientation == Horizontal)
        setY(y() + distance);
    else
        setX(x() + distance);
}
