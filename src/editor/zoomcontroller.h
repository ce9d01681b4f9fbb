#pragma once

#include "positioncontroller.h"

#include <QList>
#include <QObject>
#include <QPoint>

class CBaseGraphicsView;
class IProcessEngine;
class IViewInterface;
class QMouseEvent;

/// The steps for zooming in and out, in percent, from the smallest zoom up to 400.
QList<double> zoomSteps(double minimumZoom, double fitZoom, double currentZoom);

/// Keeps one zoom for all views. All zooms are in percent.
///
/// A picture that fits its view stays fitted when the view's size changes. Zooming leaves the point
/// under the mouse where it is.
class CZoomController : public QObject, public Singleton<CZoomController>
{
    Q_OBJECT

public:
    /// The widget's window gets the keyboard shortcuts.
    void initialize(IProcessEngine *engine, QWidget *shortcutParent);
    void registerView(CBaseGraphicsView *view, ViewKind kind);

    double currentZoom() const { return m_zoom; }
    bool isFitted() const { return m_zoom == m_fitZoom; }

public slots:
    /// One pixel of the picture for one of the screen.
    void onZoomDefault();
    void onFit();
    void onZoomPlus() { zoomAtViewCentre(true); }
    void onZoomMinus() { zoomAtViewCentre(false); }

signals:
    void zoomChanged(double zoom, bool isUserInput);

private:
    friend class Singleton<CZoomController>;
    CZoomController() = default;

    void onFitToViewZoomIsChanged(IViewInterface *changed);
    void onMouseDoubleClick(QMouseEvent *event, IViewInterface *view);
    void zoomStep(IViewInterface *view, QPoint mousePoint, bool zoomIn);
    void zoomAtViewCentre(bool zoomIn);
    void zoomAround(IViewInterface *view, QPointF viewPoint, double zoom);
    void zoomAroundCentre(double zoom);
    void setZoom(double zoom);
    void updateViews();
    CBaseGraphicsView *firstVisibleMainView() const;

    IProcessEngine *m_engine = nullptr;
    double m_zoom = 10.0;
    double m_fitZoom = 10.0;
    double m_minimumZoom = 10.0;
    bool m_staysFitted = true; // as the user fitted the picture, not by chance
};
