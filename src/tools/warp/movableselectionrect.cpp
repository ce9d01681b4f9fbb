#include "movableselectionrect.h"

#include "editor/viewscale.h"
#include "selectionhandle.h"

#include <QPolygonF>

#include <algorithm>
#include <numeric>

namespace {

constexpr double kMargin = 20;  // pixels of the screen
constexpr double kSmallest = 2; // pixels of the picture
constexpr double kNearest = 0.1;

// The side's new distance from the middle over its old one.
double factor(double distance, double way)
{
    return distance < kNearest ? 1 : std::clamp((distance + way) / distance, 0.05, 20.0);
}

} // namespace

MovableSelectionRect::MovableSelectionRect(QGraphicsItem *parent) : QGraphicsObject(parent)
{
    setZValue(3);
    for (int y = -1; y <= 1; ++y) {
        for (int x = -1; x <= 1; ++x) {
            if (x == 0 && y == 0)
                continue;
            auto *handle = new SelectionHandle(x, y, this);
            m_handles.append(handle);
            connect(handle, &DragItem::dragStarted, this, [this] {
                m_pressed = {m_frame, m_middle};
                emit moveStarted();
            });
            connect(handle, &DragItem::dragged, this,
                    [this, handle](QPointF way) { emit scaleApplied(scaleAt(way, *handle)); });
            connect(handle, &DragItem::dragEnded, this, &MovableSelectionRect::moveFinished);
            connect(handle, &DragItem::dragCancelled, this, &MovableSelectionRect::moveCancelled);
        }
    }
}

QPointF MovableSelectionRect::scaleAt(QPointF way, const SelectionHandle &handle) const
{
    const auto &[frame, middle] = m_pressed;
    const double x = handle.x() < 0 ? middle.x() - frame.left() : frame.right() - middle.x();
    const double y = handle.y() < 0 ? middle.y() - frame.top() : frame.bottom() - middle.y();
    return {factor(x, handle.x() * way.x()), factor(y, handle.y() * way.y())};
}

void MovableSelectionRect::setPoints(const QList<QPointF> &points)
{
    m_bounds = QPolygonF(points).boundingRect();
    const QPointF sum = std::accumulate(points.begin(), points.end(), QPointF());
    m_middle = points.isEmpty() ? QPointF() : sum / points.size();
    updateFrame();
}

void MovableSelectionRect::updateFrame()
{
    const double margin = kMargin / viewScale(scene());
    m_frame = m_bounds.adjusted(-margin, -margin, margin, margin);
    const bool canScale = m_bounds.width() >= kSmallest && m_bounds.height() >= kSmallest;
    for (SelectionHandle *handle : std::as_const(m_handles)) {
        handle->setFrame(m_frame);
        handle->setVisible(canScale);
    }
}
