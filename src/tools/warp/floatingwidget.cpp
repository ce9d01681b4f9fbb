#include "floatingwidget.h"

#include <QEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QTimer>

#include <algorithm>
#include <climits>

namespace {

constexpr int kDistance = 10;
constexpr int kClearance = 6; // of points, which are that large
constexpr int kStepAcross = 8;
constexpr int kStepUp = 2; // rows of points often leave just enough room
constexpr int kCornerRadius = 10;
constexpr QColor kGround(0x23, 0x23, 0x23, 224); // texts can be read on a white picture, too

} // namespace

FloatingWidget::FloatingWidget(QWidget *anchor) : QWidget(anchor->window()), m_anchor(anchor)
{
    hide();
    anchor->installEventFilter(this);
    anchor->window()->installEventFilter(this);
}

void FloatingWidget::setSurroundings(std::function<Surroundings()> surroundings)
{
    m_surroundings = std::move(surroundings);
    updatePosition();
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

QPoint FloatingWidget::clearPlace(const QRect &usual, const Surroundings &surroundings)
{
    const auto isClear = [&](QPoint place) {
        const QRect covered =
            QRect(place, usual.size()).adjusted(-kClearance, -kClearance, kClearance, kClearance);
        return std::none_of(surroundings.points.begin(), surroundings.points.end(),
                            [&](QPoint point) { return covered.contains(point); });
    };
    QPoint nearest = usual.topLeft();
    int shortest = INT_MAX;
    for (int y = usual.y(); y >= surroundings.view.top(); y -= kStepUp) {
        for (int x = usual.x(); x + usual.width() <= surroundings.view.right(); x += kStepAcross) {
            const int distance = (QPoint(x, y) - usual.topLeft()).manhattanLength();
            if (distance < shortest && isClear({x, y})) {
                nearest = {x, y};
                shortest = distance;
            }
        }
    }
    return nearest;
}

void FloatingWidget::updatePosition()
{
    if (!m_anchor || !isVisible())
        return;
    resize(sizeHint());
    if (m_isMovedByUser) {
        moveInWindow(pos());
        return;
    }
    const QPoint corner = m_anchor->mapToGlobal(QPoint(0, -kDistance - height()));
    const QPoint place = m_surroundings ? clearPlace({corner, size()}, m_surroundings()) : corner;
    move(parentWidget()->mapFromGlobal(place));
    raise();
}

void FloatingWidget::moveInWindow(QPoint place)
{
    const QSize room = parentWidget()->size() - size();
    move(std::clamp(place.x(), 0, std::max(0, room.width())),
         std::clamp(place.y(), 0, std::max(0, room.height())));
    raise();
}

void FloatingWidget::mousePressEvent(QMouseEvent *event)
{
    m_grip = event->position().toPoint();
}

void FloatingWidget::mouseMoveEvent(QMouseEvent *event)
{
    if (!(event->buttons() & Qt::LeftButton))
        return;
    m_isMovedByUser = true;
    moveInWindow(mapToParent(event->position().toPoint() - m_grip));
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
