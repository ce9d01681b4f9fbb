#include "tiltshifthandle.h"

#include "kit/drawing.h"

#include <QCursor>
#include <QPainter>

namespace {

constexpr int kReach = 5; // beside the icon

QIcon iconOf(const QString &kind, const char *state)
{
    return QIcon(QString(":/icons/tiltshift/tilt_button_%1_%2.svg").arg(kind, state));
}

} // namespace

TiltShiftHandle::TiltShiftHandle(const QString &name, const QString &kind, int size,
                                 QGraphicsItem *parent)
    : DragItem(parent), m_idle(iconOf(kind, "idle")), m_hovered(iconOf(kind, "hover")), m_size(size)
{
    setObjectName(name);
    setFlag(ItemIgnoresTransformations);
    setCursor(QCursor(toolCursorPixmap(ArrowSquare)));
    connect(this, &DragItem::hoverChanged, this, [this] { update(); });
}

QRectF TiltShiftHandle::boundingRect() const
{
    const double reach = m_size / 2.0 + kReach;
    return {-reach, -reach, 2 * reach, 2 * reach};
}

void TiltShiftHandle::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    painter->setRenderHint(QPainter::SmoothPixmapTransform);
    const QIcon &icon = isHovered() ? m_hovered : m_idle;
    icon.paint(painter, QRect(-m_size / 2, -m_size / 2, m_size, m_size));
}

void TiltShiftHandle::mouseDoubleClickEvent(QGraphicsSceneMouseEvent *)
{
    emit doubleClicked();
}
