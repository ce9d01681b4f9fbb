#include "basedialog.h"

#include "windowhelpers.h"

#include <QLayout>
#include <QMouseEvent>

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
    size = size.expandedTo(layout()->totalMinimumSize());
    setFixedSize(size.expandedTo({0, layout()->totalHeightForWidth(size.width())}));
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

// Placed before there is a window on the screen: its answer to a later move can come too late, and
// lists would open where it no longer is.
void CBaseDialog::setVisible(bool visible)
{
    if (visible && std::exchange(m_firstShow, false))
        moveToScreenCenter();
    QDialog::setVisible(visible);
}

} // namespace JUV_NAMESPACE
