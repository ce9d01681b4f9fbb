#include "internalslider.h"

#include "ceslider.h"
#include "kit/colors.h"
#include "shortcutoverridefilter.h"
#include "slideraccess.h"

#include <QCoreApplication>
#include <QHoverEvent>
#include <QPainter>
#include <QPointer>
#include <QStyleOptionSlider>

#include <cmath>

namespace {

const QColor kDisabled{0x6c, 0x6c, 0x6c};
const QColor kGroove{0x44, 0x44, 0x44};
const QColor kZeroMark{0x66, 0x66, 0x66};

QPointer<CInternalSlider> s_wheelOwner;

int verticalTurn(const QWheelEvent &event)
{
    const QPoint turn = event.angleDelta();
    return turn.x() != 0 ? -turn.x() : turn.y();
}

} // namespace

CInternalSlider::CInternalSlider(CESlider *owner)
    : QSlider(Qt::Horizontal, owner), m_owner(*owner), m_grooveColor(kGroove)
{
    setAttribute(Qt::WA_Hover);
    setFocusPolicy(Qt::StrongFocus);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Minimum);
    ShortcutOverrideFilter::installAt(*this, {Qt::Key_Left, Qt::Key_Right});
}

QAccessibleInterface *CInternalSlider::createAccess()
{
    return new SliderAccess(m_owner);
}

void CInternalSlider::setGrooveColor(const QColor &color)
{
    m_grooveColor = color;
    update();
}

QRect CInternalSlider::handleRect() const
{
    QStyleOptionSlider option;
    initStyleOption(&option);
    return style()->subControlRect(QStyle::CC_Slider, &option, QStyle::SC_SliderHandle, this);
}

int CInternalSlider::delta() const
{
    return std::max(1, int(std::lround((double(maximum()) - minimum()) * 0.05)));
}

void CInternalSlider::focusByClick()
{
    if (focusPolicy() & Qt::ClickFocus)
        setFocus(Qt::MouseFocusReason);
}

void CInternalSlider::grabWheel()
{
    s_wheelOwner = this;
}

bool CInternalSlider::hasWheel() const
{
    return s_wheelOwner == this;
}

void CInternalSlider::turnWheel(QWheelEvent *event)
{
    event->accept();
    const int notches = m_notches.turn(verticalTurn(*event));
    const int before = value();
    setValue(before + notches * delta());
    if (value() == before)
        return;
    focusByClick();
    emit changedManually();
}

bool CInternalSlider::event(QEvent *event)
{
    switch (event->type()) {
    case QEvent::HoverEnter:
    case QEvent::HoverMove:
    case QEvent::HoverLeave: {
        const QPoint mouse = static_cast<QHoverEvent *>(event)->position().toPoint();
        m_handleHovered = event->type() != QEvent::HoverLeave && handleRect().contains(mouse);
        update();
        break;
    }
    case QEvent::WindowUnblocked:
        // A message has taken the release. Posted, as what turned out impossible is undone first.
        if (isSliderDown())
            QCoreApplication::postEvent(this, new QMouseEvent(QEvent::MouseButtonRelease, QPointF(),
                                                              QPointF(), Qt::LeftButton, {}, {}));
        break;
    default:
        break;
    }
    return QSlider::event(event);
}

// Not by `QSlider`, which puts the middle of the handle under every press.
void CInternalSlider::mousePressEvent(QMouseEvent *event)
{
    grabWheel();
    if (event->button() != Qt::LeftButton) {
        event->ignore();
        return;
    }
    const QPoint mouse = event->position().toPoint();
    const QRect handle = handleRect();
    const bool holdsHandle = handle.contains(mouse);
    m_positionAtPress = value();
    m_grip = holdsHandle ? mouse.x() - handle.left() : handle.width() / 2;
    setSliderDown(true);
    if (!holdsHandle)
        dragTo(mouse.x());
    update();
}

void CInternalSlider::mouseMoveEvent(QMouseEvent *event)
{
    if (isSliderDown())
        dragTo(event->position().toPoint().x());
}

void CInternalSlider::mouseReleaseEvent(QMouseEvent *event)
{
    if (event->button() != Qt::LeftButton) {
        event->ignore();
        return;
    }
    setSliderDown(false);
    update();
    if (value() == m_positionAtPress)
        return;
    m_positionAtPress = value();
    emit changedManually();
}

void CInternalSlider::mouseDoubleClickEvent(QMouseEvent *event)
{
    if (!handleRect().contains(event->position().toPoint())) {
        mousePressEvent(event);
        return;
    }
    // The release that follows finds another position than the first press, and reports it.
    setValue(m_default);
}

void CInternalSlider::keyPressEvent(QKeyEvent *event)
{
    const int before = value();
    switch (event->key()) {
    case Qt::Key_Up:
    case Qt::Key_Right:
        setValue(before + 1);
        break;
    case Qt::Key_Down:
    case Qt::Key_Left:
        setValue(before - 1);
        break;
    default:
        QSlider::keyPressEvent(event);
        break;
    }
    if (value() != before)
        emit changedManually();
}

void CInternalSlider::wheelEvent(QWheelEvent *event)
{
    if (hasWheel())
        turnWheel(event);
    else
        event->ignore();
}

int CInternalSlider::xOf(int position) const
{
    const int handle = handleRect().width();
    return handle / 2 + QStyle::sliderPositionFromValue(minimum(), maximum(), position,
                                                        width() - handle, invertedAppearance());
}

void CInternalSlider::dragTo(int x)
{
    setSliderPosition(QStyle::sliderValueFromPosition(
        minimum(), maximum(), x - m_grip, width() - handleRect().width(), invertedAppearance()));
}

void CInternalSlider::paintEvent(QPaintEvent *)
{
    constexpr int kThickness = 2;
    constexpr int kMarkHeight = 9;
    const int left = std::min(xOf(minimum()), xOf(maximum()));
    const int right = std::max(xOf(minimum()), xOf(maximum()));
    const QRect handle = handleRect();
    const int y = handle.center().y();

    QPainter painter(this);
    painter.fillRect(left, y, right - left, kThickness, m_grooveColor);
    if (minimum() < 0 && maximum() > 0)
        painter.fillRect(xOf(0), y + 1 - kMarkHeight / 2, 1, kMarkHeight, kZeroMark);
    const int origin = xOf(std::clamp(0, minimum(), maximum()));
    painter.fillRect(origin, y, xOf(value()) - origin, kThickness,
                     isEnabled() ? Colors::Accent : kDisabled);

    QStyleOptionSlider option;
    initStyleOption(&option);
    option.subControls = QStyle::SC_SliderHandle;
    if (isSliderDown())
        option.state |= QStyle::State_Sunken;
    if (isSliderDown() || m_handleHovered)
        option.activeSubControls = QStyle::SC_SliderHandle;
    style()->drawComplexControl(QStyle::CC_Slider, &option, &painter, this);
}
