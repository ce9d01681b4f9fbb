#pragma once

#include "picturemap.h"

#include <QGraphicsObject>

class CEdge;
class CRectangleNode;

/// The points and lines of one tool. They stay on the same places in the picture, wherever
/// corrections move these.
class CCorrectionItems : public QGraphicsObject
{
    Q_OBJECT

public:
    struct Line
    {
        const char *name;
        int from; // by the number of the point
        int to;
    };
    struct Layout
    {
        QList<const char *> points;
        QList<Line> lines;   ///< opposite ones beside each other
        QList<int> tabOrder; ///< of the points
    };

    /// The names of all items begin with the prefix.
    CCorrectionItems(const Layout &layout, const QString &prefix, const IProcessEngine &engine,
                     QGraphicsItem *parent);

    /// On the stored picture, 0 to 1 across, in the order of the layout. Empty when the items have
    /// only been placed in the scene.
    const QList<QPointF> &storedPoints() const { return m_stored; }
    void setStoredPoints(const QList<QPointF> &points);
    /// Call it when the corrections have changed.
    void followPicture();

    QList<QPointF> allPoints() const;
    void setScenePoints(const QList<QPointF> &points);

    const QList<CEdge *> &edges() const { return m_edges; }
    /// Null when it has none.
    CEdge *opposite(const CEdge *edge) const;
    const QList<CRectangleNode *> &nodes() const { return m_nodes; }

    QRectF boundingRect() const override { return {}; }
    void paint(QPainter *, const QStyleOptionGraphicsItem *, QWidget *) override {}

signals:
    /// The user has moved a point or line, and let go.
    void moved(QGraphicsObject *item, Qt::KeyboardModifiers modifiers);

private:
    void onMoved(QGraphicsObject *item, const QList<CRectangleNode *> &nodes,
                 Qt::KeyboardModifiers modifiers);

    const PictureMap m_map;
    QList<CRectangleNode *> m_nodes;
    QList<CEdge *> m_edges;
    QList<QPointF> m_stored;
};
