#include "positioncontroller.h"

#include "viewcoordinatesconverter.h"
#include "viewinterface.h"

void CPositionController::addView(IViewInterface *view)
{
    m_entries.append({view});
}

void CPositionController::removeView(const IViewInterface *view)
{
    m_entries.removeIf([view](const Entry &entry) { return entry.view == view; });
}

void CPositionController::setPoints(const IViewInterface &source, const PicturePoints &points,
                                    double zoomPercent)
{
    if (source.size().isEmpty())
        return;
    for (Entry &entry : m_entries) {
        const IViewInterface &view = *entry.view;
        const QPointF offset(points.offset.x() * view.width() / source.width(),
                             points.offset.y() * view.height() / source.height());
        entry.position = CViewCoordinatesConverter::getPreviewPositionForPoint(
            view, offset, view.isBeforeView() ? points.before : points.after, zoomPercent);
    }
}

void CPositionController::onUpdateViewPosition() const
{
    for (const Entry &entry : m_entries)
        entry.view->changePreviewPosition(entry.position.x(), entry.position.y());
}
