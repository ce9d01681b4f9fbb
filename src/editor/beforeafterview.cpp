#include "beforeafterview.h"

#include "basegraphicsscene.h"
#include "positioncontroller.h"

#include <QMouseEvent>

void CBeforeAfterView::setUpSwitching(QGraphicsScene *otherScene, std::function<bool()> isToolOpen)
{
    m_otherScene = otherScene;
    m_isToolOpen = std::move(isToolOpen);
}

bool CBeforeAfterView::canSwitch() const
{
    const bool toolOpen = m_isToolOpen && m_isToolOpen();
    return m_otherScene && !m_ownScene && !toolOpen && processEngine() && scene() &&
           scene() != m_otherScene && !scene()->mouseGrabberItem();
}

bool CBeforeAfterView::switchToOtherScene(const QPoint &position)
{
    if (!canSwitch())
        return false;
    // Whatever scene is attached, the zoom and the place are brought in line with it.
    CPositionController::instance().setPoints(
        *this, CViewCoordinatesConverter::getPoints(*processEngine(), *this, position));
    m_ownScene = scene();
    constexpr QPoint kNoLoupe(-1, -1);
    QPoint loupePosition = kNoLoupe;
    attachScene(m_otherScene, &loupePosition);
    keepQuiet();
    emit switchedToOtherScene();
    if (loupePosition != kNoLoupe) {
        emit mouseOnScenePoint(mapToScene(loupePosition), true, false);
        emit mouseEnteredOnView(true);
    }
    return true;
}

bool CBeforeAfterView::switchToThisScene()
{
    if (!m_ownScene)
        return false;
    attachScene(std::exchange(m_ownScene, nullptr));
    keepQuiet();
    emit switchedToThisScene();
    return true;
}

void CBeforeAfterView::mousePressEvent(QMouseEvent *event)
{
    CBaseGraphicsView::mousePressEvent(event);
    if (event->button() == Qt::MiddleButton)
        switchToOtherScene(event->pos());
}

void CBeforeAfterView::mouseReleaseEvent(QMouseEvent *event)
{
    CBaseGraphicsView::mouseReleaseEvent(event);
    switchToThisScene();
}

void CBeforeAfterView::mouseDoubleClickEvent(QMouseEvent *event)
{
    if (event->button() == Qt::MiddleButton) {
        switchToThisScene();
        if (switchToOtherScene(event->pos()))
            return;
    }
    CBaseGraphicsView::mouseDoubleClickEvent(event);
}
