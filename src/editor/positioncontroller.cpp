#include "positioncontroller.h"

#include "viewinterface.h"

void CPositionController::setPoints(const IViewInterface &view, const PicturePoints &points)
{
    if (view.size().isEmpty())
        return;
    m_points = points;
    m_points->offset = {points.offset.x() / view.width(), points.offset.y() / view.height()};
}

void CPositionController::onUpdateViewPosition() const
{
    if (!m_points)
        return;
    for (IViewInterface *view : m_views) {
        const QPointF offset(m_points->offset.x() * view->width(),
                             m_points->offset.y() * view->height());
        const QPointF position = CViewCoordinatesConverter::getPreviewPositionForPoint(
            *view, offset, view->isBeforeView() ? m_points->before : m_points->after);
        view->changePreviewPosition(position.x(), position.y());
    }
}
