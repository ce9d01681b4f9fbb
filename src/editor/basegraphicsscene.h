#pragma once

#include "sceneinterface.h"
#include "selectablerect.h"

class CGraphicsPixmapItem;
class CLoupeGraphicsItem;
class CLoupeTarget;
class IProcessEngine;
class LoupeLayerGroup;
class QGraphicsItemGroup;
struct CProcessedImagePixmap;

/// Shows the opened picture, before or after the corrections, as the engine delivers it.
///
/// A preview of the whole picture is stretched to its full size; a sharp rendering of the region
/// that the user sees lies over it. The corrected picture can also have a loupe.
class CBaseGraphicsScene : public ISceneInterface
{
    Q_OBJECT

public:
    /// The initial scene shows the picture before the corrections.
    CBaseGraphicsScene(bool initial, IProcessEngine *engine, QObject *parent);
    ~CBaseGraphicsScene() override;

    bool isSceneEmpty() const override;
    bool isInitialScene() const override { return m_initial; }

    void resetForNewImage();

    /// Where the correction tools put their items.
    QGraphicsItemGroup *itemsGroup() const { return m_itemsGroup; }
    SelectableRect *selection() { return &m_selection; }

public slots:
    void changeSceneSize(QSize size);

    /// The loupe follows a point that the user moves.
    void attachLoupe(const CLoupeTarget *target, bool needShowToolTip);
    void detachLoupe(const CLoupeTarget *target);
    /// True when there was one; then its place in the scene is returned, too.
    bool closeLoupe(QPointF *scenePosition = nullptr);
    void allowLoupe(bool allow);
    void setLoupeZoomFactor(double zoom);
    void setToolTipVisible(bool visible);

signals:
    /// An item wants the view to take the keyboard focus.
    void needFocus();
    /// It needs the focus no more. The view gives it back, unless the user has gone on there.
    void focusNotNeeded();
    void hovered(bool inside);
    void loResUpdated();
    void sceneSizeChanged(QSize size);
    void loupeAttached();
    /// How much more than the view the loupe magnifies.
    void loupeZoomFactorChanged(double multiplier);

    // Events that the selection hasn't taken
    void sceneMousePressEvent(QGraphicsSceneMouseEvent *event);
    void sceneMouseReleaseEvent(QGraphicsSceneMouseEvent *event);
    void sceneMouseMoveEventWithButtonsPressed(QGraphicsSceneMouseEvent *event);

protected:
    bool event(QEvent *event) override;
    void mousePressEvent(QGraphicsSceneMouseEvent *event) override;
    void mouseMoveEvent(QGraphicsSceneMouseEvent *event) override;
    void mouseReleaseEvent(QGraphicsSceneMouseEvent *event) override;

private:
    void connectEngine();
    void onLoResImageProcessed(const CProcessedImagePixmap &image);
    void onHiResImageProcessed(const CProcessedImagePixmap &image, QRect rect, bool isWholeArea);
    void onLoupeImageProcessed(const QPixmap &pixmap, QRectF rect);
    void requestLoupeImage();

    const bool m_initial;
    IProcessEngine *m_engine;
    SelectableRect m_selection;
    QSize m_sceneSize;

    // The scene's own items, bottom up
    CGraphicsPixmapItem *m_loRes;
    CGraphicsPixmapItem *m_hiRes;
    QGraphicsItemGroup *m_itemsGroup;
    LoupeLayerGroup *m_loupeLayer;
    CLoupeGraphicsItem *m_loupe = nullptr;

    bool m_loupeAllowed = true;
    double m_loupeZoom = 1.0;
};
