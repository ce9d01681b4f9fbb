#include "positioncontroller.h"

#include "basegraphicsview.h"

#include <algorithm>

void CPositionController::addView(CBaseGraphicsView *view, ViewKind kind)
{
    const auto isThis = [view](const View &entry) { return entry.view == view; };
    if (const auto known = std::find_if(m_views.begin(), m_views.end(), isThis);
        known != m_views.end()) {
        known->kind = kind;
        return;
    }
    m_views.append({view, kind});
    QObject::connect(view, &QObject::destroyed, &m_connections,
                     [this, isThis] { m_views.removeIf(isThis); });
}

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
    for (const auto &[view, kind] : m_views) {
        const QPointF offset(m_points->offset.x() * view->width(),
                             m_points->offset.y() * view->height());
        const QPointF position = CViewCoordinatesConverter::getPreviewPositionForPoint(
            *view, offset, view->isBeforeView() ? m_points->before : m_points->after);
        view->changePreviewPosition(position.x(), position.y());
    }
}
