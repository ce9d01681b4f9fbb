#include "handtool.h"

#include "basegraphicsview.h"
#include "positioncontroller.h"
#include "utils/log.h"
#include "zoomcontroller.h"

#include <QKeyEvent>
#include <QMouseEvent>

namespace {

QCursor handCursor()
{
    static const QCursor s_cursor(QPixmap(":/icons/cursors/hand.png"));
    return s_cursor;
}

QCursor grabCursor()
{
    static const QCursor s_cursor(QPixmap(":/icons/cursors/draging.png"));
    return s_cursor;
}

} // namespace

CHandTool::CHandTool() : m_spaceRelease([this](QKeyEvent *) { onFastPreview(); }) {}

void CHandTool::initialize(IProcessEngine *engine)
{
    m_engine = engine;
}

void CHandTool::setView(CBaseGraphicsView *view)
{
    if (!CHECK("CHandTool::setView", view))
        return;
    CPositionController::instance().addView(view);
    connect(view, &CBaseGraphicsView::viewActivityChanged, this, &CHandTool::updateCursor);
    connect(view, &CBaseGraphicsView::mousePressSignal, this, &CHandTool::onMousePress);
    connect(view, &CBaseGraphicsView::mouseMoveWithButtonsPressedSignal, this,
            &CHandTool::onMouseMove);
    connect(view, &CBaseGraphicsView::mouseReleaseSignal, this, &CHandTool::onMouseRelease);
    connect(view, &CBaseGraphicsView::moveCentersToPointOfScene, this,
            &CHandTool::onMoveCentersToPointOfScene);
}

void CHandTool::onHandTool()
{
    setOn(true);
}

void CHandTool::onFastPreview()
{
    if (std::exchange(m_dragging, false))
        holdHiRes(false);
    setOn(false);
}

void CHandTool::setOn(bool on)
{
    m_on = on;
    m_spaceRelease.cancel();
    for (const auto &[view, kind] : CPositionController::instance().views())
        view->setInteractive(!on);
    updateCursor();
}

void CHandTool::updateCursor()
{
    for (const auto &[view, kind] : CPositionController::instance().views())
        view->setViewCursor(m_on ? handCursor() : QCursor(Qt::ArrowCursor));
}

void CHandTool::onSpacebarEvent(const QKeyEvent *event, bool insideTool)
{
    if (event->isAutoRepeat() || !insideTool)
        return;
    m_spaceRelease.cancel();
    const bool pressed = event->type() == QEvent::KeyPress;
    if (pressed && !m_on)
        onHandTool();
    else if (!pressed && m_on)
        m_spaceRelease.start(*event);
}

void CHandTool::onMousePress(QMouseEvent *event, IViewInterface *view)
{
    if (!m_on || m_blocked || !m_engine || !(event->buttons() & Qt::LeftButton))
        return;
    m_dragging = true;
    holdHiRes(true);
    m_anchor = view->viewportTransform().inverted().map(event->position());
    // The whole picture can't be moved about.
    view->setViewCursor(CZoomController::instance().isFitted() ? handCursor() : grabCursor());
}

void CHandTool::onMouseMove(QMouseEvent *event, IViewInterface *view)
{
    if (!m_dragging || !(event->buttons() & Qt::LeftButton))
        return;
    const QPointF offset = event->position() - view->centre();
    const QPointF position =
        CViewCoordinatesConverter::getPreviewPositionForPoint(*view, offset, m_anchor);
    view->changePreviewPosition(position.x(), position.y());
    const QPointF centre = view->viewportTransform().inverted().map(view->centre());
    onMoveCentersToPointOfScene(view, centre);
}

void CHandTool::onMouseRelease(QMouseEvent *, IViewInterface *view)
{
    if (!std::exchange(m_dragging, false))
        return;
    holdHiRes(false);
    view->setViewCursor(handCursor());
}

void CHandTool::onMoveCentersToPointOfScene(IViewInterface *view, QPointF scenePoint)
{
    if (!m_engine)
        return;
    CPositionController &positions = CPositionController::instance();
    positions.setPoints(
        *view, CViewCoordinatesConverter::pointsOfScenePoint(*m_engine, *view, scenePoint));
    positions.onUpdateViewPosition();
}

void CHandTool::holdHiRes(bool hold)
{
    for (const auto &[view, kind] : CPositionController::instance().views())
        view->setHiResUpdatesHeld(hold);
}
