#include "balloonmenu.h"

#include "kit/colors.h"
#include "popupshape.h"
#include "utils/log.h"

#include <QGuiApplication>
#include <QPainter>
#include <QScreen>

#include <algorithm>

namespace {

const QColor kBackground{0x33, 0x33, 0x33};
const QColor kBorder{0x03, 0x03, 0x03};

QRect screensArea()
{
    QRect area;
    for (const QScreen *screen : QGuiApplication::screens())
        area |= screen->availableGeometry();
    return area;
}

} // namespace

CBalloonMenu::CBalloonMenu()
{
    makeFramelessPopup(*this);
    updatePaddings();
}

void CBalloonMenu::alignToRect(const QRect &target)
{
    m_target = target;
    if (isVisible())
        align();
}

void CBalloonMenu::align()
{
    const auto place =
        placeBalloon(size(), m_target, screensArea(), m_shape.arrow, BalloonAlignment::Center);
    if (!CHECK("CBalloonMenu::align", place.has_value()))
        return;
    setArrowType(place->arrow);
    m_shape.arrowPos = place->arrowPos;
    setGeometry(place->geometry);
    updateShape();
}

void CBalloonMenu::setArrowSize(const QSize &size)
{
    if (size.isEmpty() || size == m_shape.arrowSize)
        return;
    m_shape.arrowSize = size;
    updatePaddings();
}

void CBalloonMenu::setArrowType(Qt::ArrowType type)
{
    if (type == Qt::NoArrow || type == m_shape.arrow)
        return;
    m_shape.arrow = type;
    updatePaddings();
}

void CBalloonMenu::setBorderRadius(int radius)
{
    m_shape.borderRadius = std::max(0, radius);
    updatePaddings();
}

void CBalloonMenu::setPaddings(const QMargins &paddings)
{
    m_paddings = paddings;
    updatePaddings();
}

void CBalloonMenu::updatePaddings()
{
    const int depth = m_shape.arrowSize.height();
    const int corner = (m_shape.borderRadius + 1) / 2;
    const int top = std::max(m_paddings.top(), corner) + (m_shape.arrow == Qt::UpArrow ? depth : 0);
    const int left = m_paddings.left() + (m_shape.arrow == Qt::LeftArrow ? depth : 0);
    setStyleSheet(QString("QMenu { padding: %1px %2px %3px %4px; border: none;"
                          " background: transparent; }"
                          "QMenu::item { padding: 5px 28px 5px 18px; }"
                          "QMenu::item:selected { background: transparent; }"
                          "QMenu::indicator { width: 0px; image: none; }")
                      .arg(top)
                      .arg(m_paddings.right())
                      .arg(std::max(m_paddings.bottom(), corner))
                      .arg(left));
    updateGeometry();
    updateShape();
}

// A menu takes its upper padding for the lower one, too, and the left one for the right.
QSize CBalloonMenu::sizeHint() const
{
    const QSize size = QMenu::sizeHint();
    const int depth = m_shape.arrowSize.height();
    switch (m_shape.arrow) {
    case Qt::UpArrow:
        return size - QSize(0, depth);
    case Qt::DownArrow:
        return size + QSize(0, depth);
    case Qt::LeftArrow:
        return size - QSize(depth, 0);
    default:
        return size + QSize(depth, 0);
    }
}

void CBalloonMenu::updateShape()
{
    cutPopup(*this, m_shape.outline(size()));
    update();
}

void CBalloonMenu::resizeEvent(QResizeEvent *event)
{
    QMenu::resizeEvent(event);
    updateShape();
}

void CBalloonMenu::showEvent(QShowEvent *event)
{
    if (!m_target.isNull())
        align();
    QMenu::showEvent(event);
    emit menuWasShow();
}

void CBalloonMenu::hideEvent(QHideEvent *event)
{
    m_target = {};
    QMenu::hideEvent(event);
    emit menuWasHide();
}

void CBalloonMenu::mouseReleaseEvent(QMouseEvent *event)
{
    QAction *action = activeAction();
    if (m_hideWhenTriggered || !action || !action->isEnabled()) {
        QMenu::mouseReleaseEvent(event);
        return;
    }
    // A disabled menu neither triggers the action nor closes.
    setEnabled(false);
    QMenu::mouseReleaseEvent(event);
    setEnabled(true);
    action->trigger();
}

void CBalloonMenu::paintEvent(QPaintEvent *event)
{
    const QPainterPath outline = m_shape.outline(size());
    {
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.fillPath(outline, kBackground);
    }
    QMenu::paintEvent(event);

    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    for (QAction *action : actions()) {
        if (action->isSeparator() || !(action == activeAction() || action->isChecked()))
            continue;
        painter.setPen(Colors::Accent);
        painter.drawRoundedRect(QRectF(actionGeometry(action)).adjusted(6.5, 0.5, -6.5, -0.5), 3,
                                3);
    }
    painter.strokePath(outline, kBorder);
}
