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
    const QPointF offset(points.offset.x() / view.width(), points.offset.y() / view.height());
    m_place = {offset, points.before, points.after};
}

void CPositionController::onUpdateViewPosition() const
{
    if (!m_place)
        return;
    for (const auto &[view, kind] : m_views) {
        const QPointF offset(m_place->offset.x() * view->width(),
                             m_place->offset.y() * view->height());
        const QPointF position = CViewCoordinatesConverter::getPreviewPositionForPoint(
            *view, offset, view->isBeforeView() ? m_place->before : m_place->after);
        view->changePreviewPosition(position.x(), position.y());
    }
}
