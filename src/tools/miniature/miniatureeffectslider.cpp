#include "miniatureeffectslider.h"

#include "editor/basegraphicsscene.h"
#include "textbadge.h"
#include "tiltshiftparams.h"

#include <QGraphicsSceneMouseEvent>
#include <QIcon>
#include <QKeyEvent>
#include <QPainter>

#include <algorithm>
#include <cmath>

namespace {

// In pixels of the screen; the middle of the button is the origin.
constexpr QRectF kButton(-11, -11, 22, 22);
constexpr QRectF kGroove(-53, 11, 106, 10);
constexpr QSizeF kHandle(6, 6);
constexpr double kFirst = -48; // where the handle stands at 0
constexpr double kLast = 48;
constexpr QRectF kCounter(-11, 23, 22, 15);
constexpr double kBesideButton = 80;

QIcon iconOf(const char *name)
{
    return QIcon(QString(":/icons/tiltshift/slider/%1.svg").arg(name));
}

int stepOf(const QKeyEvent &event)
{
    const bool isLarge =
        event.modifiers() == Qt::ControlModifier || event.modifiers() == Qt::ShiftModifier;
    switch (event.key()) {
    case Qt::Key_Up:
    case Qt::Key_Right:
        return isLarge ? 5 : 1;
    case Qt::Key_Down:
    case Qt::Key_Left:
        return isLarge ? -5 : -1;
    case Qt::Key_PageUp:
        return 5;
    case Qt::Key_PageDown:
        return -5;
    default:
        return 0;
    }
}

} // namespace

MiniatureEffectSlider::MiniatureEffectSlider(const QString &name, QGraphicsItem *parent)
    : DragItem(parent)
{
    setObjectName(name);
    setFlags(ItemIgnoresTransformations | ItemIsFocusable);
    setCursor(Qt::ArrowCursor);
    connect(this, &DragItem::hoverChanged, this, &MiniatureEffectSlider::updateExpansion);
    connect(this, &DragItem::dragEnded, this, [this] {
        updateExpansion();
        emit changedManually();
    });
    connect(this, &DragItem::dragCancelled, this, [this] {
        updateExpansion();
        if (isVisible())
            changeTo(m_valueBefore);
    });
}

void MiniatureEffectSlider::setValue(int value)
{
    m_value = std::clamp(value, 0, 100);
    update();
}

void MiniatureEffectSlider::setPlace(QPointF point, double angle)
{
    const QPointF along = kBesideButton * TiltShift::outward(TiltShift::Side::Top, angle + 90);
    setPos(point);
    setTransform(QTransform::fromTranslate(along.x(), along.y()));
}

// ---- The look

QRectF MiniatureEffectSlider::boundingRect() const
{
    return m_expanded ? kButton | kGroove.adjusted(-4, 0, 4, 0) | kCounter : kButton;
}

QPainterPath MiniatureEffectSlider::shape() const
{
    QPainterPath path;
    path.addRect(kButton);
    if (m_expanded)
        path.addRect(kGroove.adjusted(-4, -1, 4, 2));
    return path;
}

QRectF MiniatureEffectSlider::handleRect() const
{
    QRectF rect({}, kHandle);
    rect.moveCenter({kFirst + (kLast - kFirst) * m_value / 100, kGroove.center().y()});
    return rect;
}

void MiniatureEffectSlider::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    static const QIcon s_button = iconOf("blur_button_idle");
    static const QIcon s_usedButton = iconOf("blur_button_down");
    static const QIcon s_groove = iconOf("blur_slider");
    static const QIcon s_handle = iconOf("slider_drag_button_idle");
    static const QIcon s_usedHandle = iconOf("slider_drag_button_hover");

    painter->setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    (m_expanded ? s_usedButton : s_button).paint(painter, kButton.adjusted(4, 4, -4, -4).toRect());
    if (!m_expanded)
        return;
    s_groove.paint(painter, kGroove.toRect());
    (isDragged() ? s_usedHandle : s_handle).paint(painter, handleRect().toRect());
    TextBadge::paint(*painter, kCounter, QString::number(m_value));
}

void MiniatureEffectSlider::updateExpansion()
{
    update();
    const bool isUsed = isHovered() || isDragged();
    if (isUsed)
        setFocus(Qt::MouseFocusReason); // for the keys
    if (isUsed == m_expanded)
        return;
    prepareGeometryChange();
    m_expanded = isUsed;
    setZValue(isUsed ? 11 : 10); // over the other one
    auto *const picture = qobject_cast<CBaseGraphicsScene *>(scene());
    if (picture && isUsed)
        emit picture->needFocus();
    else if (picture)
        emit picture->focusNotNeeded();
}

// ---- The mouse

void MiniatureEffectSlider::startDrag(QGraphicsSceneMouseEvent *event)
{
    m_valueBefore = m_value;
    if (kGroove.adjusted(-4, 0, 4, 0).contains(event->pos()) &&
        !handleRect().contains(event->pos()))
        changeToPosition(event->pos().x());
}

void MiniatureEffectSlider::mouseMoveEvent(QGraphicsSceneMouseEvent *event)
{
    DragItem::mouseMoveEvent(event);
    if (isDragged())
        changeToPosition(event->pos().x());
}

void MiniatureEffectSlider::mouseDoubleClickEvent(QGraphicsSceneMouseEvent *event)
{
    if (!handleRect().contains(event->pos()))
        return;
    changeTo(TiltShift::Gradient().blurRadius);
    emit changedManually();
}

void MiniatureEffectSlider::changeToPosition(double x)
{
    changeTo(int(std::lround((x - kFirst) * 100 / (kLast - kFirst))));
}

void MiniatureEffectSlider::changeTo(int value)
{
    const int before = m_value;
    setValue(value);
    if (m_value != before)
        emit valueChanged(m_value);
}

// ---- Keys

void MiniatureEffectSlider::keyPressEvent(QKeyEvent *event)
{
    const int step = event->modifiers() & Qt::AltModifier ? 0 : stepOf(*event);
    if (!m_expanded || step == 0) {
        DragItem::keyPressEvent(event);
        return;
    }
    if (!m_keyChange)
        m_keyChange.emplace();
    changeTo(m_value + step);
}

void MiniatureEffectSlider::keyReleaseEvent(QKeyEvent *)
{
    endKeyChange();
}

void MiniatureEffectSlider::focusOutEvent(QFocusEvent *event)
{
    DragItem::focusOutEvent(event);
    endKeyChange();
}

void MiniatureEffectSlider::endKeyChange()
{
    if (!m_keyChange)
        return;
    m_keyChange.reset();
    emit changedManually();
}
