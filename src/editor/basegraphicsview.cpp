#include "basegraphicsview.h"

#include "basegraphicsscene.h"
#include "controls/clickfocus.h"
#include "kit/drawing.h"
#include "mainwindowinterface.h"
#include "popuplabel.h"
#include "processing/iprocessengine.h"
#include "sceneiteminterface.h"
#include "utils/log.h"
#include "viewsettings.h"

#include <QApplication>
#include <QGraphicsItem>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>
#include <QUuid>
#include <QWindow>

#include <algorithm>

namespace {

constexpr int kFitMargin = 12;
constexpr double kSmallestSharpZoom = 5; // percent
const QColor kGridColor = QColor::fromRgba(0xB4CDCDCD);
const QColor kCaptionColor("#ababab");
const QColor kCaptionBoxColor(30, 30, 30);

double scrollFraction(const QScrollBar *bar)
{
    const int range = bar->maximum() - bar->minimum();
    return range == 0 ? 0.5 : double(bar->value() - bar->minimum()) / range;
}

void scrollTo(QScrollBar *bar, double fraction)
{
    const double inside = std::clamp(fraction, 0.0, 1.0);
    bar->setValue(bar->minimum() + qRound((bar->maximum() - bar->minimum()) * inside));
}

const ISceneItemInterface *toolItem(const QGraphicsItem *item)
{
    return dynamic_cast<const ISceneItemInterface *>(item);
}

} // namespace

CBaseGraphicsView::CBaseGraphicsView(QWidget *parent)
    : IViewInterface(parent),
      m_viewId(QUuid::createUuid().toString()),
      m_keyRelease([this](QKeyEvent *release) { IViewInterface::keyReleaseEvent(release); }),
      m_progressLabel(new CProgressLabel(viewport(), viewport()))
{
    setFrameShape(NoFrame); // the viewport and the widget are one size
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setRenderHint(QPainter::Antialiasing);
    setViewportUpdateMode(FullViewportUpdate); // grid and caption must not scroll along

    for (const QScrollBar *bar : {horizontalScrollBar(), verticalScrollBar()})
        connect(bar, &QScrollBar::valueChanged, this, &CBaseGraphicsView::onVisibleRectChanged);
    connect(&m_processingOverTimer, &QTimer::timeout, this, &CBaseGraphicsView::onProcessingOver);
    connect(&m_cursorTimer, &QTimer::timeout, this,
            [this] { viewport()->setCursor(m_nextCursor); });
    reloadGridOverlayParams();
}

CBaseGraphicsView::~CBaseGraphicsView() = default;

void CBaseGraphicsView::setUp(IProcessEngine *engine, IMainWindowInterface *owner)
{
    m_engine = engine;
    m_owner = owner;
    connect(this, &CBaseGraphicsView::visibleRectChanged, engine,
            &IProcessEngine::processHiResImage);
    connect(engine, &IProcessEngine::processingStarted, this,
            &CBaseGraphicsView::onProcessingStarted);
    connect(engine, &IProcessEngine::processingFinished, this,
            &CBaseGraphicsView::onProcessingFinished);
}

void CBaseGraphicsView::setCaptionVisible(bool visible)
{
    m_captionVisible = visible;
    viewport()->update();
}

void CBaseGraphicsView::attachScene(QGraphicsScene *scene, QPoint *loupePosition)
{
    if (scene == this->scene())
        return;
    if (CBaseGraphicsScene *old = pictureScene()) {
        old->disconnect(this);
        disconnect(old);
        QPointF position;
        if (old->closeLoupe(&position) && loupePosition)
            *loupePosition = mapFromScene(position);
        emit mouseLeavedFromView();
    }
    setScene(scene);
    CBaseGraphicsScene *next = pictureScene();
    if (!next)
        return;
    connect(next, &QGraphicsScene::sceneRectChanged, this, &CBaseGraphicsView::onSceneRectChanged);
    connect(next, &CBaseGraphicsScene::loResUpdated, this, &CBaseGraphicsView::onPreviewChanged);
    connect(next, &CBaseGraphicsScene::needFocus, this, &CBaseGraphicsView::borrowFocus);
    connect(next, &CBaseGraphicsScene::focusNotNeeded, this, &CBaseGraphicsView::returnFocus);
    if (!next->isInitialScene()) {
        connect(this, &CBaseGraphicsView::zoomFactorChanged, next,
                &CBaseGraphicsScene::setLoupeZoomFactor);
        next->setLoupeZoomFactor(transform().m11());
    }
    onSceneRectChanged();
}

CBaseGraphicsScene *CBaseGraphicsView::pictureScene() const
{
    return qobject_cast<CBaseGraphicsScene *>(scene());
}

bool CBaseGraphicsView::isBeforeView() const
{
    const CBaseGraphicsScene *shown = pictureScene();
    return shown && shown->isInitialScene();
}

void CBaseGraphicsView::resetBeforeOpen()
{
    m_hiResHeld = false;
    m_hiResPending = false;
    m_visibleRect = {};
    m_gridSuppressed = true;
}

double CBaseGraphicsView::getFitToViewZoom()
{
    const CBaseGraphicsScene *shown = pictureScene();
    const QSizeF room = size() - QSize(kFitMargin, kFitMargin);
    const QSizeF picture = sceneRect().size();
    if (shown && !shown->isSceneEmpty() && !room.isEmpty() && !picture.isEmpty()) {
        const double fitting =
            std::min(room.width() / picture.width(), room.height() / picture.height()) *
            devicePixelRatioF();
        m_fitZoomPercent = std::min(fitting, 1.0) * 100;
    }
    return m_fitZoomPercent;
}

// Computed each time, so that it is right on every screen that the window is moved to.
double CBaseGraphicsView::getCurrentViewZoom() const
{
    return transform().m11() * devicePixelRatioF() * 100;
}

void CBaseGraphicsView::setCurrentViewZoom(double percent)
{
    if (!CHECK("CBaseGraphicsView::setCurrentViewZoom", percent > 0))
        return;
    const double scale = percent / 100 / devicePixelRatioF();
    setTransform(QTransform::fromScale(scale, scale));
    emit zoomFactorChanged(scale);
    onVisibleRectChanged();
    keepQuiet();
}

IViewInterface *CBaseGraphicsView::otherVisibleView() const
{
    if (!m_owner)
        return nullptr;
    for (IViewInterface *view : m_owner->imageViews()) {
        if (view != this && view->isViewVisible())
            return view;
    }
    return nullptr;
}

QPointF CBaseGraphicsView::getPreviewPosition() const
{
    return {scrollFraction(horizontalScrollBar()), scrollFraction(verticalScrollBar())};
}

void CBaseGraphicsView::changePreviewPosition(double x, double y)
{
    scrollTo(verticalScrollBar(), y);
    scrollTo(horizontalScrollBar(), x);
}

void CBaseGraphicsView::scrollViewBy(int dx, int dy)
{
    horizontalScrollBar()->setValue(horizontalScrollBar()->value() + dx);
    verticalScrollBar()->setValue(verticalScrollBar()->value() + dy);
}

QRectF CBaseGraphicsView::visibleSceneRect() const
{
    return mapToScene(viewport()->rect()).boundingRect();
}

void CBaseGraphicsView::setViewCursor(const QCursor &cursor, int msec)
{
    if (m_cursorTimer.isActive()) {
        m_nextCursor = cursor; // after the one that is shown for its time
        return;
    }
    if (!isVisible())
        return;
    if (msec > 0) {
        m_nextCursor = viewport()->cursor();
        m_cursorTimer.start(msec);
    }
    viewport()->setCursor(cursor);
}

bool CBaseGraphicsView::isControlItemAt(const QPoint &position) const
{
    // It may lie below others: the frame of the guides covers the whole picture.
    return std::ranges::any_of(items(position), [](const QGraphicsItem *item) {
        const ISceneItemInterface *tool = toolItem(item);
        return tool && tool->claimsPointInView();
    });
}

void CBaseGraphicsView::setHiResUpdatesHeld(bool held)
{
    m_hiResHeld = held;
    if (!held && std::exchange(m_hiResPending, false))
        updateHiResRegion();
}

void CBaseGraphicsView::onVisibleRectChanged()
{
    const QRect visible = visibleSceneRect().toAlignedRect() & sceneRect().toAlignedRect();
    if (visible == m_visibleRect)
        return;
    m_visibleRect = visible;
    if (m_hiResHeld)
        m_hiResPending = true;
    else
        updateHiResRegion();
}

void CBaseGraphicsView::updateHiResRegion(bool force)
{
    const CBaseGraphicsScene *shown = pictureScene();
    if (!shown || m_visibleRect.isEmpty())
        return;
    if (!force && (!isVisible() || getCurrentViewZoom() <= kSmallestSharpZoom))
        return;
    if (m_engine)
        m_engine->setDisplayScale(getCurrentViewZoom() / 100);
    emit visibleRectChanged(shown->isInitialScene(), m_viewId, m_visibleRect);
}

void CBaseGraphicsView::onSceneRectChanged()
{
    m_visibleRect = {};
    onVisibleRectChanged();
    emit fitToViewZoomIsChanged(this);
}

void CBaseGraphicsView::onPreviewChanged()
{
    if (m_engine && m_engine->isAutoHiResEnabled())
        updateHiResRegion();
}

void CBaseGraphicsView::borrowFocus()
{
    m_focusLender = nullptr;
    QWidget *const owner = QApplication::focusWidget();
    if (!isVisible() || !isActiveWindow() || hasFocus() || isTyping())
        return;
    m_focusLender = owner;
    setFocus(Qt::MouseFocusReason);
}

void CBaseGraphicsView::returnFocus()
{
    if (m_focusLender && window()->focusWidget() == this)
        m_focusLender->setFocus(Qt::MouseFocusReason);
    m_focusLender = nullptr;
}

void CBaseGraphicsView::onScreenChanged()
{
    emit fitToViewZoomIsChanged(this); // its pixels may be of another size
}

void CBaseGraphicsView::onProcessingStarted()
{
    m_processingOverTimer.stop();
    // While the picture follows the mouse, the label would only cover it.
    if (std::exchange(m_processing, true) || m_quietTimer.isActive() ||
        QGuiApplication::mouseButtons() != Qt::NoButton)
        return;
    m_progressLabel->showProgress();
}

void CBaseGraphicsView::onProcessingFinished()
{
    m_processingOverTimer.start();
    m_gridSuppressed = false;
}

void CBaseGraphicsView::onProcessingOver()
{
    m_processing = false;
    m_progressLabel->hideProgress();
    viewport()->update();
}

void CBaseGraphicsView::showGridOverlay(bool show)
{
    m_gridVisible = show;
    viewport()->update();
}

void CBaseGraphicsView::reloadGridOverlayParams()
{
    m_gridCellSize = ViewSettings::gridCell();
    viewport()->update();
}

void CBaseGraphicsView::paintEvent(QPaintEvent *event)
{
    IViewInterface::paintEvent(event);
    QPainter painter(viewport());
    if (m_gridVisible && !m_gridSuppressed)
        paintGrid(painter);
    if (m_captionVisible)
        paintCaption(painter);
}

void CBaseGraphicsView::paintGrid(QPainter &painter) const
{
    const QRect area = mapFromScene(sceneRect()).boundingRect() & viewport()->rect();
    for (int x = area.left(); x <= area.right(); x += m_gridCellSize)
        painter.fillRect(x, area.top(), 1, area.height(), kGridColor);
    for (int y = area.top(); y <= area.bottom(); y += m_gridCellSize)
        painter.fillRect(area.left(), y, area.width(), 1, kGridColor);
}

void CBaseGraphicsView::paintCaption(QPainter &painter) const
{
    const QRect box(viewport()->width() / 2 - 62, 25, 125, 25);
    QFont captionFont = font();
    captionFont.setPixelSize(14);
    painter.setFont(captionFont);
    painter.fillRect(box, kCaptionBoxColor);
    painter.setPen(kCaptionColor);
    painter.drawText(box, Qt::AlignCenter, isBeforeView() ? tr("Before") : tr("After"));
}

void CBaseGraphicsView::resizeEvent(QResizeEvent *event)
{
    IViewInterface::resizeEvent(event);
    onVisibleRectChanged();
    emit fitToViewZoomIsChanged(this);
    emit geometryChanged(geometry());
}

void CBaseGraphicsView::showEvent(QShowEvent *event)
{
    IViewInterface::showEvent(event);
    connect(window()->windowHandle(), &QWindow::screenChanged, this,
            &CBaseGraphicsView::onScreenChanged, Qt::UniqueConnection);
    emit viewActivityChanged(this);
    updateHiResRegion();
}

void CBaseGraphicsView::enterEvent(QEnterEvent *event)
{
    IViewInterface::enterEvent(event);
    emit mouseEnteredOnView(isBeforeView());
}

void CBaseGraphicsView::leaveEvent(QEvent *event)
{
    IViewInterface::leaveEvent(event);
    emit mouseLeavedFromView();
}

void CBaseGraphicsView::wheelEvent(QWheelEvent *event)
{
    event->accept();
    if (event->angleDelta().isNull() || event->buttons() & (Qt::LeftButton | Qt::RightButton))
        return;
    const int notches = m_wheel.turn(event->angleDelta().y());
    const QPoint position = event->position().toPoint();
    for (int i = 0; i < std::abs(notches); ++i) {
        if (notches > 0)
            emit zoomIn(this, position);
        else
            emit zoomOut(this, position);
    }
}

void CBaseGraphicsView::mousePressEvent(QMouseEvent *event)
{
    m_focusLender = nullptr;
    IViewInterface::mousePressEvent(event);
    emit mousePressSignal(event, this);
    const QGraphicsItem *item = itemAt(event->pos());
    if (const ISceneItemInterface *tool = toolItem(item); tool && tool->reportsScenePointOnPress())
        emit mouseOnScenePoint(item->scenePos(), isBeforeView(), true);
}

void CBaseGraphicsView::mouseMoveEvent(QMouseEvent *event)
{
    const QPointF point = mapToScene(event->pos());
    if (sceneRect().contains(point))
        emit mouseOnScenePoint(point, isBeforeView(), event->buttons() & Qt::LeftButton);
    else
        emit mouseLeaveScene();
    if (event->buttons() != Qt::NoButton)
        emit mouseMoveWithButtonsPressedSignal(event, this);
    emit mouseMoveSignal(event, this);
    IViewInterface::mouseMoveEvent(event);
}

void CBaseGraphicsView::mouseReleaseEvent(QMouseEvent *event)
{
    emit mouseReleaseSignal(event, this);
    IViewInterface::mouseReleaseEvent(event);
}

void CBaseGraphicsView::mouseDoubleClickEvent(QMouseEvent *event)
{
    IViewInterface::mouseDoubleClickEvent(event);
    emit mouseDoubleClickSignal(event, this);
}

bool CBaseGraphicsView::hasKeyReceiver() const
{
    return isInteractive() && scene() && scene()->focusItem();
}

void CBaseGraphicsView::keyPressEvent(QKeyEvent *event)
{
    m_focusLender = nullptr;
    if (hasKeyReceiver())
        IViewInterface::keyPressEvent(event);
    else
        event->ignore();
}

void CBaseGraphicsView::keyReleaseEvent(QKeyEvent *event)
{
    if (hasKeyReceiver())
        m_keyRelease.start(*event);
    else
        event->ignore();
}
