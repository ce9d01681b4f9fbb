#include "correctionitems.h"

#include "corrections/focuscontroller.h"
#include "edge.h"
#include "rectanglenode.h"
#include "utils/log.h"

#include <QGraphicsScene>

#include <algorithm>

CCorrectionItems::CCorrectionItems(const Layout &layout, const QString &prefix,
                                   const IProcessEngine &engine, QGraphicsItem *parent)
    : QGraphicsObject(parent), m_map(engine)
{
    setFlag(ItemHasNoContents);
    const auto onPicture = [this](QPointF point) {
        return m_map.nearestOnPicture(point, scene()->sceneRect());
    };
    for (const char *name : layout.points) {
        auto *node = new CRectangleNode(prefix + name, onPicture, this);
        connect(node, &CRectangleNode::moved, this,
                [=, this](Qt::KeyboardModifiers modifiers) { onMoved(node, {node}, modifiers); });
        m_nodes.append(node);
    }
    for (const auto &[name, from, to] : layout.lines) {
        auto *edge = new CEdge(m_nodes[from], m_nodes[to], prefix + name, this);
        connect(edge, &CEdge::moved, this, [=, this](Qt::KeyboardModifiers modifiers) {
            onMoved(edge, {edge->from(), edge->to()}, modifiers);
        });
        m_edges.append(edge);
    }
    QList<QObject *> tabOrder;
    for (const int index : layout.tabOrder)
        tabOrder.append(m_nodes[index]);
    new FocusController(tabOrder, this);
}

void CCorrectionItems::setStoredPoints(const QList<QPointF> &points)
{
    CHECK("CCorrectionItems::setStoredPoints", points.isEmpty() || points.size() == m_nodes.size());
    m_stored = points;
    followPicture();
}

void CCorrectionItems::followPicture()
{
    const bool isInHand =
        std::any_of(m_nodes.begin(), m_nodes.end(), std::mem_fn(&CRectangleNode::isInHand));
    if (isInHand || m_stored.isEmpty())
        return;
    if (const QList<QPointF> points = m_map.toScene(m_stored); !points.isEmpty())
        setScenePoints(points);
}

void CCorrectionItems::onMoved(QGraphicsObject *item, const QList<CRectangleNode *> &nodes,
                               Qt::KeyboardModifiers modifiers)
{
    // The others stay exactly where they are.
    const QList<QPointF> stored = m_map.toStored(allPoints());
    if (stored.size() != m_nodes.size())
        return;
    if (m_stored.isEmpty())
        m_stored = stored;
    for (CRectangleNode *node : nodes) {
        const qsizetype index = m_nodes.indexOf(node);
        m_stored[index] = stored[index];
    }
    followPicture();
    emit moved(item, modifiers);
}

QList<QPointF> CCorrectionItems::allPoints() const
{
    QList<QPointF> points;
    for (const CRectangleNode *node : m_nodes)
        points.append(node->pos());
    return points;
}

void CCorrectionItems::setScenePoints(const QList<QPointF> &points)
{
    if (!CHECK("CCorrectionItems::setScenePoints", points.size() == m_nodes.size()))
        return;
    for (CEdge *edge : m_edges)
        edge->setPictureRect(scene() ? scene()->sceneRect() : QRectF());
    for (qsizetype i = 0; i < points.size(); ++i)
        m_nodes[i]->setPos(points[i]);
}

CEdge *CCorrectionItems::opposite(const CEdge *edge) const
{
    const qsizetype index = m_edges.indexOf(edge);
    return index < 0 ? nullptr : m_edges.value(index ^ 1);
}
