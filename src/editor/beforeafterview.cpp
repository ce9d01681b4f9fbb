#include "beforeafterview.h"

#include "basegraphicsscene.h"
#include "bridge/sharednames.h"
#include "correctionmodulehostinterface.h"

#include <QMouseEvent>

CBeforeAfterView::CBeforeAfterView(QWidget *parent) : CBaseGraphicsView(parent)
{
    setBeforeView(false);
}

void CBeforeAfterView::setUpSwitching(QGraphicsScene *otherScene, const ICorrectionModuleHost *host)
{
    m_otherScene = otherScene;
    m_host = host;
}

bool CBeforeAfterView::canSwitch() const
{
    const bool toolOpen = m_host && m_host->currentCorrectionID() != CorrectionIds::None;
    return m_otherScene && !m_ownScene && !toolOpen && processEngine() && scene() &&
           scene() != m_otherScene && !scene()->mouseGrabberItem();
}

bool CBeforeAfterView::switchToOtherScene(const QPoint &position)
{
    if (!canSwitch())
        return false;
    setUpdatesEnabled(false);
    m_points = CViewCoordinatesConverter::getPoints(*processEngine(), *this, position);
    m_ownPosition = getPreviewPosition();
    m_fitted = getFitToViewZoom() == getCurrentViewZoom() && !otherVisibleView();
    m_ownScene = scene();
    setBeforeView(true);

    constexpr QPoint kNoLoupe(-1, -1);
    QPoint loupePosition = kNoLoupe;
    attachScene(m_otherScene, &loupePosition);
    if (m_fitted)
        setCurrentViewZoom(getFitToViewZoom());
    emit updateCenters(this, m_points, true);
    refreshVisibleRect();
    keepQuiet();
    emit switchedToOtherScene();
    if (loupePosition != kNoLoupe) {
        emit mouseOnScenePoint(mapToScene(loupePosition), true, false);
        emit mouseEnteredOnView(true);
    }
    setUpdatesEnabled(true);
    return true;
}

bool CBeforeAfterView::switchToThisScene()
{
    if (!m_ownScene)
        return false;
    setBeforeView(false);
    attachScene(m_ownScene);
    if (std::exchange(m_fitted, false))
        setCurrentViewZoom(getFitToViewZoom());
    changePreviewPosition(m_ownPosition.x(), m_ownPosition.y());
    emit updateCenters(this, m_points, false);
    emit fitToViewZoomIsChanged(this);
    m_ownScene = nullptr;
    refreshVisibleRect();
    keepQuiet();
    emit switchedToThisScene();
    return true;
}

void CBeforeAfterView::onVisibleRectChanged()
{
    // One request when the switch is done is enough for the short look.
    if (!m_ownScene)
        CBaseGraphicsView::onVisibleRectChanged();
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
