#pragma once

#include "editor/dragitem.h"
#include "editor/linepatterns.h"

#include <QLineF>

#include <optional>

class CRectangleNode;

/// A line of a correction tool. It runs over the whole picture, and is solid between its two
/// points.
///
/// Dragging it moves both points.
class CEdge : public DragItem
{
    Q_OBJECT

public:
    CEdge(CRectangleNode *from, CRectangleNode *to, const QString &name, QGraphicsItem *parent);

    CRectangleNode *from() const { return m_from; }
    CRectangleNode *to() const { return m_to; }
    void setColor(const QColor &color);
    /// The line ends at its borders. The items can't ask the scene for it, as that may ask them in
    /// turn.
    void setPictureRect(const QRectF &rect);
    const QPixmap &loupePattern() const { return m_patterns.solid(false); }

    QRectF boundingRect() const override;
    QPainterPath shape() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

signals:
    /// The user has moved it, and let go.
    void moved(Qt::KeyboardModifiers modifiers);

protected:
    void startDrag(QGraphicsSceneMouseEvent *event) override;

private:
    /// From border to border of the picture; none when both points are at the same place.
    std::optional<QLineF> wholeLine() const;
    void onNodeMoved();
    void onHoverChanged();
    /// Moves the line from where the present drag began.
    void dragBy(QPointF way);

    CRectangleNode *m_from;
    CRectangleNode *m_to;
    CLineIconSet m_patterns;
    QRectF m_pictureRect;
    QLineF m_start; // of the present drag
};
