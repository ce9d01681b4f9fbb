#pragma once

#include "editor/loupetarget.h"
#include "utils/singleshottimer.h"

#include <functional>

class CBaseGraphicsScene;
class CEdge;

/// A point of a correction tool, which the user drags over the picture or nudges with the arrow
/// keys.
///
/// It shows the loupe meanwhile. Shift slows it down.
class CRectangleNode : public CLoupeTarget
{
    Q_OBJECT

public:
    /// Takes where the user wants the point, and returns where it may be.
    using Bounds = std::function<QPointF(QPointF scenePosition)>;

    CRectangleNode(const QString &name, Bounds bounds, QGraphicsItem *parent);

    /// The lines that end here.
    void addEdge(CEdge *edge) { m_edges.append(edge); }
    const QList<CEdge *> &edges() const { return m_edges; }
    void setHighlighted(bool highlighted);
    /// While the user drags it or one of its lines, nobody else should move it.
    bool isInHand() const;

    QPointF bounded(QPointF scenePosition) const { return m_bounds(scenePosition); }
    bool isInteracting() const override { return isDragged() || m_holdsLoupe; }

    /// Lets the point follow the mouse from now on, as if the user had pressed it there.
    void startMouseDrag(QGraphicsSceneMouseEvent *event);

    QRectF boundingRect() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;
    void paintLoupeOverlay(QPainter *painter) const override;

signals:
    /// The user has moved it, and let go.
    void moved(Qt::KeyboardModifiers modifiers);

protected:
    QCursor dragCursor() const override { return Qt::BlankCursor; }
    void startDrag(QGraphicsSceneMouseEvent *event) override;
    void endDrag() override { releaseLoupe(); }
    void mousePressEvent(QGraphicsSceneMouseEvent *event) override;
    void mouseMoveEvent(QGraphicsSceneMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    QVariant itemChange(GraphicsItemChange change, const QVariant &value) override;

private:
    struct Hold
    {
        QPointF start;
        QPointF grab; // from the cursor to the point
        QPoint cursor;
        bool isUnderWay = false; // the mouse had moved before it took hold of the point
    };

    CBaseGraphicsScene *pictureScene() const;
    void moveSlowly(const QWidget *viewport);
    void endKeyMove();
    void holdLoupe(bool showHint);
    void startLoupeRelease();
    void releaseLoupe();
    void showToOtherViews();

    const Bounds m_bounds;
    QList<CEdge *> m_edges;
    Hold m_hold; // the present one
    SingleshotTimer m_loupeRelease;
    bool m_highlighted = false;
    bool m_holdsLoupe = false;
    bool m_movedByKeys = false;
};
