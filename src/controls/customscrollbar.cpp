#include "customscrollbar.h"

#include <QEvent>
#include <QPainter>
#include <QStyleOptionSlider>

namespace {

const QColor kBackground{0x34, 0x34, 0x34};
const QColor kHandle{0x55, 0x55, 0x55};
const QColor kActiveHandle{0x77, 0x77, 0x77};
constexpr int kRightMargin = 1;

} // namespace

CustomScrollBar::CustomScrollBar(QWidget *parent) : QScrollBar(Qt::Vertical, parent)
{
    setAttribute(Qt::WA_Hover);
    setMouseTracking(true);
    // The handle also moves under a mouse that rests.
    connect(this, &QScrollBar::valueChanged, this, &CustomScrollBar::updateHoverState);
    connect(this, &QScrollBar::rangeChanged, this, &CustomScrollBar::updateHoverState);
}

QRect CustomScrollBar::handleRect() const
{
    QStyleOptionSlider option;
    initStyleOption(&option);
    return style()->subControlRect(QStyle::CC_ScrollBar, &option, QStyle::SC_ScrollBarSlider, this);
}

void CustomScrollBar::updateHoverState()
{
    const bool hovered = underMouse() && handleRect().contains(mapFromGlobal(QCursor::pos()));
    if (hovered == m_hovered)
        return;
    m_hovered = hovered;
    update();
}

bool CustomScrollBar::event(QEvent *event)
{
    switch (event->type()) {
    case QEvent::MouseMove:
    case QEvent::HoverEnter:
    case QEvent::HoverLeave:
    case QEvent::WindowActivate:
        updateHoverState();
        break;
    default:
        break;
    }
    return QScrollBar::event(event);
}

void CustomScrollBar::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(rect(), Qt::black);
    painter.fillRect(rect().adjusted(0, 0, -kRightMargin, 0), kBackground);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(isSliderDown() || m_hovered ? kActiveHandle : kHandle);
    const QRectF handle = handleRect().adjusted(0, 0, -kRightMargin, -1);
    painter.drawRoundedRect(handle.translated(0.5, 0.5), 3, 3);
}
