#include "zoomcontroller.h"

#include "basegraphicsview.h"
#include "handtool.h"
#include "utils/log.h"

#include <QMouseEvent>
#include <QShortcut>

#include <algorithm>

QList<double> zoomSteps(double minimumZoom, double fitZoom, double currentZoom)
{
    struct Range
    {
        int from, to, step;
    };
    static constexpr Range kRanges[] = {{1, 10, 1},    {12, 22, 2},    {25, 25, 1},
                                        {28, 28, 1},   {30, 30, 1},    {35, 60, 5},
                                        {70, 100, 10}, {120, 200, 20}, {250, 400, 50}};
    QList<double> steps{fitZoom, currentZoom};
    for (const Range &range : kRanges) {
        for (int percent = range.from; percent <= range.to; percent += range.step) {
            if (percent >= minimumZoom)
                steps.append(percent);
        }
    }
    std::sort(steps.begin(), steps.end());
    steps.erase(std::unique(steps.begin(), steps.end()), steps.end());
    return steps;
}

void CZoomController::initialize(IProcessEngine *engine, QWidget *shortcutParent)
{
    m_engine = engine;
    const auto addShortcut = [&](const char *keys, auto slot) {
        auto *shortcut = new QShortcut(QKeySequence(keys), shortcutParent);
        connect(shortcut, &QShortcut::activated, this, slot);
    };
    addShortcut("Ctrl+-", &CZoomController::onZoomMinus);
    addShortcut("Ctrl++", &CZoomController::onZoomPlus);
    addShortcut("Ctrl+=", &CZoomController::onZoomPlus);
}

void CZoomController::registerView(CBaseGraphicsView *view, ViewKind kind)
{
    if (!CHECK("CZoomController::registerView", view))
        return;
    CPositionController::instance().addView(view, kind);
    connect(view, &CBaseGraphicsView::fitToViewZoomIsChanged, this,
            &CZoomController::onFitToViewZoomIsChanged);
    connect(view, &CBaseGraphicsView::viewActivityChanged, this,
            &CZoomController::onFitToViewZoomIsChanged);
    connect(view, &CBaseGraphicsView::mouseDoubleClickSignal, this,
            &CZoomController::onMouseDoubleClick);
    connect(view, &CBaseGraphicsView::zoomIn, this,
            [this](IViewInterface *source, QPoint point) { zoomStep(source, point, true); });
    connect(view, &CBaseGraphicsView::zoomOut, this,
            [this](IViewInterface *source, QPoint point) { zoomStep(source, point, false); });
}

void CZoomController::zoomStep(IViewInterface *view, QPoint mousePoint, bool zoomIn)
{
    const QList<double> steps = zoomSteps(m_minimumZoom, m_fitZoom, m_zoom);
    const qsizetype next = steps.indexOf(m_zoom) + (zoomIn ? 1 : -1);
    if (next >= 0 && next < steps.size())
        zoomAround(view, mousePoint, steps[next]);
}

void CZoomController::zoomAround(IViewInterface *view, QPointF viewPoint, double zoom)
{
    if (!m_engine)
        return;
    // First, as the new zoom moves what lies there.
    CPositionController::instance().setPoints(
        *view, CViewCoordinatesConverter::getPoints(*m_engine, *view, viewPoint));
    setZoom(zoom);
}

void CZoomController::zoomAroundCentre(double zoom)
{
    if (CBaseGraphicsView *view = firstVisibleMainView()) {
        zoomAround(view, view->centre(), zoom);
        return;
    }
    setZoom(zoom);
}

void CZoomController::zoomAtViewCentre(bool zoomIn)
{
    if (CBaseGraphicsView *view = firstVisibleMainView())
        zoomStep(view, view->rect().center(), zoomIn);
}

void CZoomController::onZoomDefault()
{
    zoomAroundCentre(100);
}

void CZoomController::onFit()
{
    zoomAroundCentre(m_fitZoom);
}

void CZoomController::setZoom(double zoom)
{
    m_zoom = zoom;
    m_staysFitted = isFitted();
    emit zoomChanged(m_zoom, true);
    updateViews();
}

void CZoomController::updateViews()
{
    for (const auto &[view, kind] : CPositionController::instance().views()) {
        if (!qFuzzyCompare(view->getCurrentViewZoom(), m_zoom))
            view->setCurrentViewZoom(m_zoom);
    }
    CPositionController::instance().onUpdateViewPosition();
}

void CZoomController::onFitToViewZoomIsChanged(IViewInterface *changed)
{
    if (!changed->isViewVisible())
        return;
    const double before = m_zoom;
    m_minimumZoom = 10.0;
    for (const auto &[view, kind] : CPositionController::instance().views()) {
        if (!view->isVisible())
            continue;
        const double fitting = view->getFitToViewZoom();
        if (kind == ViewKind::Main) {
            if (m_staysFitted)
                m_zoom = fitting;
            m_fitZoom = fitting;
        }
        m_minimumZoom = fitting / 10;
    }
    m_zoom = std::max(m_zoom, m_minimumZoom);
    // On a screen with another scale, the same zoom is another size of the picture in its view.
    if (m_zoom != before || !qFuzzyCompare(changed->getCurrentViewZoom(), m_zoom))
        emit zoomChanged(m_zoom, false);
    updateViews();
}

void CZoomController::onMouseDoubleClick(QMouseEvent *event, IViewInterface *view)
{
    if (event->button() != Qt::LeftButton || !CHandTool::instance().isOn() ||
        view->isControlItemAt(event->pos()))
        return;
    const bool enlarge = isFitted();
    const QPixmap cursor(enlarge ? ":/icons/cursors/zoom-in.png" : ":/icons/cursors/zoom-out.png");
    view->setViewCursor(QCursor(cursor), 300);
    zoomAround(view, event->position(), enlarge ? 100 : m_fitZoom);
}

CBaseGraphicsView *CZoomController::firstVisibleMainView() const
{
    for (const auto &[view, kind] : CPositionController::instance().views()) {
        if (kind == ViewKind::Main && view->isVisible())
            return view;
    }
    return nullptr;
}
