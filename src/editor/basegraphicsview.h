#pragma once

#include "controls/wheelnotches.h"
#include "keyreleasedelay.h"
#include "utils/singleshottimer.h"
#include "viewinterface.h"

#include <QPointer>

class CBaseGraphicsScene;
class CProgressLabel;
class IMainWindowInterface;
class IProcessEngine;

/// The widget that shows one of the two scenes.
///
/// It asks the engine for a sharp picture of what it shows, and reports by signals what the mouse
/// does, for the zoom controller and the hand tool.
class CBaseGraphicsView : public IViewInterface
{
    Q_OBJECT

public:
    explicit CBaseGraphicsView(QWidget *parent = nullptr);
    ~CBaseGraphicsView() override;

    /// The engine and the window that holds the view; both outlive it. Connects the view with the
    /// engine.
    void setUp(IProcessEngine *engine, IMainWindowInterface *owner);
    /// Whether "Before" or "After" stands over the picture.
    void setCaptionVisible(bool visible);

    /// Shows another scene. A loupe of the present one is closed, and its place returned.
    void attachScene(QGraphicsScene *scene, QPoint *loupePosition = nullptr);
    void resetBeforeOpen();

    double getFitToViewZoom() override;
    double getCurrentViewZoom() const override;
    void setCurrentViewZoom(double percent) override;
    bool isViewVisible() const override { return isVisible(); }
    bool isBeforeView() const override;
    IViewInterface *otherVisibleView() const override;
    void changePreviewPosition(double x, double y) override;
    QPointF getPreviewPosition() const override;
    void scrollViewBy(int dx, int dy) override;
    QRectF visibleSceneRect() const override;
    void setViewCursor(const QCursor &cursor, int msec = 0) override;
    bool isControlItemAt(const QPoint &position) const override;
    void setHiResUpdatesHeld(bool held) override;

public slots:
    /// Asks for a sharp picture of the visible region.
    void updateHiResRegion(bool force = false);
    void onProcessingStarted();
    void onProcessingFinished();
    void showGridOverlay(bool show);
    void reloadGridOverlayParams();

signals:
    void fitToViewZoomIsChanged(IViewInterface *view);
    void viewActivityChanged(IViewInterface *view);
    /// The pixels of the view for one of the picture.
    void zoomFactorChanged(double scale);
    void zoomIn(IViewInterface *view, QPoint mousePoint);
    void zoomOut(IViewInterface *view, QPoint mousePoint);
    void moveCentersToPointOfScene(IViewInterface *view, QPointF scenePoint);
    void visibleRectChanged(bool isInitial, QString viewID, QRect rect);
    void geometryChanged(QRect rect);

    void mouseMoveWithButtonsPressedSignal(QMouseEvent *event, IViewInterface *view);
    void mouseMoveSignal(QMouseEvent *event, IViewInterface *view);
    void mousePressSignal(QMouseEvent *event, IViewInterface *view);
    void mouseReleaseSignal(QMouseEvent *event, IViewInterface *view);
    void mouseDoubleClickSignal(QMouseEvent *event, IViewInterface *view);
    void mouseEnteredOnView(bool isBefore);
    void mouseLeavedFromView();
    void mouseOnScenePoint(QPointF point, bool beforeScene, bool isMousePressed);
    void mouseLeaveScene();

protected:
    /// For half a second, work of the engine isn't announced.
    void keepQuiet() { m_quietTimer.start(); }
    IProcessEngine *processEngine() const { return m_engine; }

    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void enterEvent(QEnterEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;

private:
    CBaseGraphicsScene *pictureScene() const;
    void onSceneRectChanged();
    void onVisibleRectChanged();
    void onPreviewChanged();
    void borrowFocus();
    void returnFocus();
    void onScreenChanged();
    void onProcessingOver();
    bool hasKeyReceiver() const;
    void paintGrid(QPainter &painter) const;
    void paintCaption(QPainter &painter) const;

    IProcessEngine *m_engine = nullptr;
    IMainWindowInterface *m_owner = nullptr;
    const QString m_viewId;
    bool m_captionVisible = false;

    double m_fitZoomPercent = 100.0;
    WheelNotches m_wheel;
    KeyReleaseDelay m_keyRelease;
    QPointer<QWidget> m_focusLender; // until the user does something here
    QRect m_visibleRect;
    bool m_hiResHeld = false;
    bool m_hiResPending = false;

    bool m_gridVisible = false;
    bool m_gridSuppressed = false; // until the first picture of a file is there
    int m_gridCellSize = 50;

    bool m_processing = false;
    CProgressLabel *m_progressLabel;
    SingleshotTimer m_quietTimer{500};
    SingleshotTimer m_processingOverTimer{500};
    SingleshotTimer m_cursorTimer;
    QCursor m_nextCursor;
};
