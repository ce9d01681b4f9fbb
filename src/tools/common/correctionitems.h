#pragma once

#include "rectanglenode.h"

/// The points and lines of one tool, together in the scene.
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

    /// The prefix begins the names of all items.
    CCorrectionItems(const Layout &layout, const QString &prefix,
                     const CRectangleNode::Bounds &bounds, QGraphicsItem *parent);

    /// In the order of the layout.
    QList<QPointF> allPoints() const;
    void setScenePoints(const QList<QPointF> &points);

    const QList<CEdge *> &edges() const { return m_edges; }
    /// Null when it has none.
    CEdge *opposite(const CEdge *edge) const;

    QRectF boundingRect() const override { return {}; }
    void paint(QPainter *, const QStyleOptionGraphicsItem *, QWidget *) override {}

signals:
    /// The user has moved a point or line, and let go.
    void moved(QGraphicsObject *item, Qt::KeyboardModifiers modifiers);

private:
    QList<CRectangleNode *> m_nodes;
    QList<CEdge *> m_edges;
};
