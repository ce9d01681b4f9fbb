#include "croprect.h"

#include "kit/drawing.h"
#include "tools/common/arrowkeys.h"

#include <QCursor>
#include <QKeyEvent>
#include <QPainter>

namespace {

const QColor kFocusColor(61, 166, 231);

// Dashes over a dark line are seen on any picture.
void drawLine(QPainter *painter, const QLine &line, const QPen &pen)
{
    painter->setPen(QColor(0, 0, 0, 160));
    painter->drawLine(line);
    painter->setPen(pen);
    painter->drawLine(line);
}

QPen dashedPen(qreal length)
{
    QPen pen(Qt::white, 1, Qt::CustomDashLine, Qt::FlatCap);
    pen.setDashPattern({length, length});
    return pen;
}

} // namespace

CCropRect::CCropRect(QGraphicsItem *parent) : DragItem(parent)
{
    setObjectName("CropRect");
    setZValue(501);
    setFlag(ItemIsFocusable);
    setCursor(QCursor(toolCursorPixmap(ArrowSquare)));
}

void CCropRect::setCropRect(const QRectF &rect)
{
    prepareGeometryChange();
    setPos(rect.topLeft());
    m_size = rect.size();
}

void CCropRect::setHighlighted(bool highlighted)
{
    m_highlighted = highlighted;
    update();
}

void CCropRect::setGridVisible(bool visible)
{
    m_gridVisible = visible;
    update();
}

QRectF CCropRect::boundingRect() const
{
    return {{}, m_size};
}

void CCropRect::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    // One pixel of the screen wide at every zoom, and never between two.
    const QRect rect = painter->transform().mapRect(boundingRect()).toRect().adjusted(0, 0, -1, -1);
    painter->save();
    painter->resetTransform();
    painter->setRenderHint(QPainter::Antialiasing, false);
    if (m_gridVisible) {
        const QPen pen = dashedPen(2);
        for (const int third : {1, 2}) {
            const int x = rect.left() + rect.width() * third / 3;
            const int y = rect.top() + rect.height() * third / 3;
            drawLine(painter, {rect.left(), y, rect.right(), y}, pen);
            drawLine(painter, {x, rect.top(), x, rect.bottom()}, pen);
        }
    }
    const QPen pen = hasFocus()      ? QPen(kFocusColor)
                     : m_highlighted ? QPen(Qt::white)
                                     : dashedPen(5);
    drawLine(painter, {rect.topLeft(), rect.topRight()}, pen);
    drawLine(painter, {rect.bottomLeft(), rect.bottomRight()}, pen);
    drawLine(painter, {rect.topLeft(), rect.bottomLeft()}, pen);
    drawLine(painter, {rect.topRight(), rect.bottomRight()}, pen);
    painter->restore();
}

bool CCropRect::sceneEvent(QEvent *event)
{
    if (event->type() == QEvent::ShortcutOverride &&
        !arrowStep(static_cast<QKeyEvent *>(event)->key()).isNull()) {
        event->accept(); // the window has other uses for these keys
        return true;
    }
    return DragItem::sceneEvent(event);
}

void CCropRect::keyPressEvent(QKeyEvent *event)
{
    const QPoint step = arrowStep(event->key());
    if (step.isNull()) {
        event->ignore();
        return;
    }
    if (step.x() != 0)
        m_step.setX(step.x());
    else
        m_step.setY(step.y());
    if (!m_nudge)
        m_nudge.emplace();
    emit nudged(m_step);
}

void CCropRect::keyReleaseEvent(QKeyEvent *event)
{
    const QPoint step = arrowStep(event->key());
    if (step.isNull()) {
        event->ignore();
        return;
    }
    if (step.x() != 0)
        m_step.setX(0);
    else
        m_step.setY(0);
    if (m_step.isNull())
        m_nudge.reset();
    emit nudgeEnded();
}

void CCropRect::focusOutEvent(QFocusEvent *event)
{
    DragItem::focusOutEvent(event);
    m_step = {};
    if (m_nudge) {
        m_nudge.reset();
        emit nudgeEnded();
    }
    update();
}
