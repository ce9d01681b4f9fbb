#include "keystoningoverlay.h"

#include "editor/basegraphicsscene.h"
#include "tools/common/edge.h"
#include "tools/common/picturemap.h"
#include "tools/common/rectanglenode.h"

#include <QGraphicsSceneMouseEvent>

#include <algorithm>

KeystoningOverlay::KeystoningOverlay(std::function<Warp::Picture()> picture, QGraphicsItem *parent)
    : QGraphicsObject(parent), m_picture(std::move(picture))
{
    setFlag(ItemHasNoContents);
    setAcceptedMouseButtons(Qt::LeftButton);
    setCursor(Qt::CrossCursor);
    if (auto *scene = qobject_cast<CBaseGraphicsScene *>(this->scene())) {
        m_area = scene->sceneRect();
        connect(scene, &QGraphicsScene::sceneRectChanged, this, [this](const QRectF &area) {
            prepareGeometryChange();
            m_area = area;
            followPicture();
        });
        connect(scene, &CBaseGraphicsScene::sceneMouseReleaseEvent, this,
                &KeystoningOverlay::dropEmptySegment);
    }
}

qsizetype KeystoningOverlay::neededSegments() const
{
    return m_mode == Horizon ? 1 : m_mode == ForceParallel ? 2 : 4;
}

void KeystoningOverlay::setMode(Mode mode)
{
    if (mode == m_mode)
        return;
    m_mode = mode;
    setSegments({});
}

void KeystoningOverlay::setSegments(const QList<QLineF> &segments)
{
    m_stored = segments.first(std::min(segments.size(), neededSegments()));
    removeSegments();
    for (const QLineF &line : m_picture().toCorrectedLines(m_stored))
        m_segments.append(createSegment(line));
}

void KeystoningOverlay::followPicture()
{
    const bool isInHand = std::any_of(m_segments.begin(), m_segments.end(), [](const CEdge *line) {
        return line->from()->isInHand() || line->to()->isInHand();
    });
    const QList<QLineF> lines = m_picture().toCorrectedLines(m_stored);
    if (isInHand || lines.size() != m_segments.size())
        return;
    for (qsizetype i = 0; i < lines.size(); ++i) {
        m_segments[i]->setPictureRect(boundingRect());
        m_segments[i]->from()->setPos(lines[i].p1());
        m_segments[i]->to()->setPos(lines[i].p2());
    }
}

void KeystoningOverlay::setColor(const QColor &color)
{
    m_color = color;
    for (CEdge *line : std::as_const(m_segments))
        line->setColor(color);
}

CEdge *KeystoningOverlay::createSegment(const QLineF &line)
{
    const auto bounds = [this](QPointF point) { return nearestIn(m_area, point); };
    const QString name = QString("warpLine%1").arg(m_segments.size() + 1);
    auto *from = new CRectangleNode(name + "From", bounds, this);
    auto *to = new CRectangleNode(name + "To", bounds, this);
    from->setPos(line.p1());
    to->setPos(line.p2());
    auto *edge = new CEdge(from, to, name, this);
    edge->setColor(m_color);
    edge->setPictureRect(boundingRect());
    // Queued, as the point still holds the mouse, and must not be hidden meanwhile.
    connect(to, &DragItem::dragCancelled, this, &KeystoningOverlay::dropEmptySegment,
            Qt::QueuedConnection);
    connect(from, &CRectangleNode::moved, this, &KeystoningOverlay::onMoved);
    connect(to, &CRectangleNode::moved, this, &KeystoningOverlay::onMoved);
    connect(edge, &CEdge::moved, this, &KeystoningOverlay::onMoved);
    return edge;
}

void KeystoningOverlay::removeSegments()
{
    for (CEdge *line : std::exchange(m_segments, {})) {
        // One of them may still be emitting its signal.
        for (QGraphicsObject *item :
             std::initializer_list<QGraphicsObject *>{line, line->from(), line->to()}) {
            item->hide();
            item->deleteLater();
        }
    }
}

void KeystoningOverlay::mousePressEvent(QGraphicsSceneMouseEvent *event)
{
    if (m_segments.size() >= neededSegments()) {
        if (m_mode != Horizon) {
            event->ignore();
            return;
        }
        removeSegments();
    }
    const QPointF start = nearestIn(m_area, event->scenePos());
    m_segments.append(createSegment({start, start}));
    m_segments.last()->to()->startMouseDrag(event);
}

// The user has only clicked, or was interrupted.
void KeystoningOverlay::dropEmptySegment()
{
    if (!m_segments.isEmpty() && m_segments.last()->from()->pos() == m_segments.last()->to()->pos())
        setSegments(m_stored);
}

void KeystoningOverlay::onMoved()
{
    QList<QLineF> lines;
    for (const CEdge *line : std::as_const(m_segments))
        lines.append({line->from()->pos(), line->to()->pos()});
    m_stored = m_picture().toStoredLines(lines);
    emit segmentsChangedByUser();
}
