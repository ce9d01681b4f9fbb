#include "correctionitems.h"

#include "corrections/focuscontroller.h"
#include "edge.h"
#include "utils/log.h"

CCorrectionItems::CCorrectionItems(const Layout &layout, const QString &prefix,
                                   const CRectangleNode::Bounds &bounds, QGraphicsItem *parent)
    : QGraphicsObject(parent)
{
    setFlag(ItemHasNoContents);
    for (const char *name : layout.points) {
        auto *node = new CRectangleNode(prefix + name, bounds, this);
        connect(node, &CRectangleNode::moved, this,
                [=, this](Qt::KeyboardModifiers modifiers) { emit moved(node, modifiers); });
        m_nodes.append(node);
    }
    for (const Line &line : layout.lines) {
        auto *edge = new CEdge(m_nodes[line.from], m_nodes[line.to], prefix + line.name, this);
        connect(edge, &CEdge::moved, this,
                [=, this](Qt::KeyboardModifiers modifiers) { emit moved(edge, modifiers); });
        m_edges.append(edge);
    }
    QList<QObject *> tabOrder;
    for (const int index : layout.tabOrder)
        tabOrder.append(m_nodes[index]);
    new FocusController(tabOrder, this);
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
    for (qsizetype i = 0; i < points.size(); ++i)
        m_nodes[i]->setPos(points[i]);
}

CEdge *CCorrectionItems::opposite(const CEdge *edge) const
{
    const qsizetype index = m_edges.indexOf(edge);
    return index < 0 ? nullptr : m_edges.value(index ^ 1);
}
