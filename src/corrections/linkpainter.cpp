#include "linkpainter.h"

#include "kit/colors.h"

#include <QMouseEvent>
#include <QPainter>

namespace {

constexpr int kIconSize = 21;
constexpr int kGap = 8;

} // namespace

LinkPainter::LinkPainter(QWidget *parent) : QAbstractButton(parent)
{
    setMouseTracking(true);
    setFocusPolicy(Qt::TabFocus);
    setFixedHeight(kIconSize);
    QFont linkFont = font();
    linkFont.setPixelSize(12);
    linkFont.setUnderline(true);
    setFont(linkFont);
}

void LinkPainter::setIcons(const QIcon &normal, const QIcon &hovered, const QIcon &pressed)
{
    m_normal = normal;
    m_hoveredIcon = hovered;
    m_pressed = pressed;
    update();
}

QSize LinkPainter::sizeHint() const
{
    return {textRect().right() + 1, kIconSize};
}

QRect LinkPainter::textRect() const
{
    const int left = m_normal.isNull() ? 0 : kIconSize + kGap;
    return {left, 0, fontMetrics().horizontalAdvance(text()), height()};
}

bool LinkPainter::hitButton(const QPoint &position) const
{
    return textRect().united({0, 0, 1, height()}).contains(position);
}

void LinkPainter::mouseMoveEvent(QMouseEvent *event)
{
    QAbstractButton::mouseMoveEvent(event);
    setHovered(hitButton(event->position().toPoint()));
}

void LinkPainter::leaveEvent(QEvent *event)
{
    QAbstractButton::leaveEvent(event);
    setHovered(false);
}

void LinkPainter::setHovered(bool hovered)
{
    m_hovered = hovered;
    setCursor(hovered ? Qt::PointingHandCursor : Qt::ArrowCursor);
    update();
}

void LinkPainter::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    const QIcon &icon = isDown() ? m_pressed : m_hovered ? m_hoveredIcon : m_normal;
    icon.paint(&painter, {0, 0, kIconSize, kIconSize});
    painter.setPen(hasFocus() ? Colors::Accent : QColor(m_hovered ? "#bbbbbb" : "#ffffff"));
    painter.drawText(textRect(), Qt::AlignLeft | Qt::AlignVCenter, text());
}
