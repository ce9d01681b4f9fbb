#pragma once

#include <QGraphicsView>

/// A view of one of the two scenes: the picture as it was, or as it is corrected.
class IViewInterface : public QGraphicsView
{
public:
    using QGraphicsView::QGraphicsView;

    // Zooms are in percent: at 100, a pixel of the picture is one of the screen, whatever scale the
    // desktop gives that.

    /// Never above 100.
    virtual double getFitToViewZoom() = 0;
    virtual double getCurrentViewZoom() const = 0;
    virtual void setCurrentViewZoom(double percent) = 0;

    virtual bool isViewVisible() const = 0;
    virtual bool isBeforeView() const = 0;
    /// The other view that the user sees; null when there is none.
    virtual IViewInterface *otherVisibleView() const = 0;

    /// Where the view is scrolled to, 0 to 1 each way.
    virtual void changePreviewPosition(double x, double y) = 0;
    virtual QPointF getPreviewPosition() const = 0;
    virtual void scrollViewBy(int dx, int dy) = 0;
    /// The centre of the view itself.
    QPointF centre() const { return QPointF(width(), height()) / 2; }
    /// The part of the scene under the viewport.
    virtual QRectF visibleSceneRect() const = 0;

    /// With a time, the previous cursor comes back after it.
    virtual void setViewCursor(const QCursor &cursor, int msec = 0) = 0;
    /// Whether an item that is used like a control lies there, in coordinates of the view.
    virtual bool isControlItemAt(const QPoint &position) const = 0;
    /// While held, scrolling asks for no sharp region; one follows on release.
    virtual void setHiResUpdatesHeld(bool held) = 0;
};
