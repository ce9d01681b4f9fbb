#include "floatingwidget.h"

#include <QEvent>
#include <QPainter>
#include <QTimer>

namespace {

constexpr int kDistance = 10;
constexpr int kCornerRadius = 10;
constexpr QColor kGround(0x23, 0x23, 0x23, 168);

} // namespace

FloatingWidget::FloatingWidget(QWidget *anchor) : QWidget(anchor->window()), m_anchor(anchor)
{
    hide();
    anchor->installEventFilter(this);
    anchor->window()->installEventFilter(this);
}

bool FloatingWidget::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::Move || event->type() == QEvent::Resize ||
        event->type() == QEvent::LayoutRequest)
        QTimer::singleShot(0, this, &FloatingWidget::updatePosition); // once all have their place
    return QWidget::eventFilter(watched, event);
}

bool FloatingWidget::event(QEvent *event)
{
    if (event->type() == QEvent::Show || event->type() == QEvent::LayoutRequest)
        updatePosition();
    return QWidget::event(event);
}

void FloatingWidget::updatePosition()
{
    if (!m_anchor || !isVisible())
        return;
    resize(sizeHint());
    const QPoint corner = parentWidget()->mapFromGlobal(m_anchor->mapToGlobal(QPoint(0, 0)));
    move(corner.x(), corner.y() - kDistance - height());
    raise();
}

void FloatingWidget::enterEvent(QEnterEvent *event)
{
    QWidget::enterEvent(event);
    emit hovered(true);
}

void FloatingWidget::leaveEvent(QEvent *event)
{
    QWidget::leaveEvent(event);
    emit hovered(false);
}

void FloatingWidget::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(kGround);
    painter.drawRoundedRect(rect(), kCornerRadius, kCornerRadius);
}
