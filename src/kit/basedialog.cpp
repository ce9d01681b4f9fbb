#include "basedialog.h"

#include "platform/windowmanager.h"
#include "windowhelpers.h"

#include <QBitmap>
#include <QLayout>
#include <QMouseEvent>
#include <QPainter>

#include <utility>

namespace JUV_NAMESPACE {

CBaseDialog::CBaseDialog(QWidget *parent, Qt::WindowFlags flags) : QDialog(parent, flags)
{
    setWindowFlags((windowFlags() | Qt::FramelessWindowHint) &
                   ~(Qt::WindowMinMaxButtonsHint | Qt::WindowContextHelpButtonHint));
    setAttribute(Qt::WA_TranslucentBackground);
}

void CBaseDialog::moveToScreenCenter()
{
    adjustSize();
    moveWindowToParentCenter(this, parentWidget());
}

void CBaseDialog::fixSize(QSize size)
{
    layout()->activate();
    const QSize room = roomOn(*screen()).size();
    size = size.boundedTo(room).expandedTo(layout()->totalMinimumSize());
    // Contents that scroll may get less than they want.
    const int wanted = std::min(layout()->totalHeightForWidth(size.width()), room.height());
    const int least = layout()->totalMinimumHeightForWidth(size.width());
    setFixedSize(size.expandedTo({0, std::max(wanted, least)}));
}

void CBaseDialog::mousePressEvent(QMouseEvent *event)
{
    QDialog::mousePressEvent(event);
    if (event->button() != Qt::LeftButton)
        return;
    if (m_headerHeight != 0 && event->position().y() > m_headerHeight)
        return;
    m_dragging = true;
    m_dragOffset = event->globalPosition().toPoint() - pos();
}

void CBaseDialog::mouseReleaseEvent(QMouseEvent *event)
{
    m_dragging = false;
    QDialog::mouseReleaseEvent(event);
}

void CBaseDialog::mouseMoveEvent(QMouseEvent *event)
{
    if (m_dragging)
        move(event->globalPosition().toPoint() - m_dragOffset);
    QDialog::mouseMoveEvent(event);
}

// Beside round corners, X11 shows black unless it has a compositor. Under Wayland, a mask only lets
// clicks through.
void CBaseDialog::resizeEvent(QResizeEvent *event)
{
    QDialog::resizeEvent(event);
    clearMask(); // it has the old size
    if (m_cornerRadius == 0 || hasX11Compositor())
        return;
    const int radius = m_cornerRadius + 1; // leaves out what the smooth edge covers only in part
    QBitmap panel(size());
    panel.clear();
    QPainter painter(&panel);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Qt::color1);
    painter.drawRoundedRect(rect(), radius, radius);
    painter.end();
    setMask(panel);
}

// Placed before its window is on the screen: the system can confirm a later move too late, and
// lists would open where the dialog no longer is.
void CBaseDialog::setVisible(bool visible)
{
    if (visible && std::exchange(m_firstShow, false))
        moveToScreenCenter();
    QDialog::setVisible(visible);
}

} // namespace JUV_NAMESPACE
