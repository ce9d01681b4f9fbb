#pragma once

#include "editor/linepatterns.h"

#include <QGraphicsObject>
#include <QLineF>

#include <memory>
#include <optional>

class CRectangleNode;

/// A line of a correction tool. It runs over the whole picture, and is solid between its two
/// points.
///
/// Dragging it moves both points.
class CEdge : public QGraphicsObject
{
    Q_OBJECT

public:
    CEdge(CRectangleNode *from, CRectangleNode *to, const QString &name, QGraphicsItem *parent);
    ~CEdge() override;

    CRectangleNode *from() const { return m_from; }
    CRectangleNode *to() const { return m_to; }
    bool isInHand() const { return m_drag != nullptr; }
    void setColor(const QColor &color);
    /// Where the line ends. The scene can't be asked at any time, as it may ask its items.
    void setPictureRect(const QRectF &rect);
    const QPixmap &loupePattern() const { return m_patterns.pixmap(0); }

    QRectF boundingRect() const override;
    QPainterPath shape() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

signals:
    /// The user has moved it, and let go.
    void moved(Qt::KeyboardModifiers modifiers);

protected:
    void mousePressEvent(QGraphicsSceneMouseEvent *event) override;
    void mouseMoveEvent(QGraphicsSceneMouseEvent *event) override;
    void mouseReleaseEvent(QGraphicsSceneMouseEvent *event) override;
    void hoverEnterEvent(QGraphicsSceneHoverEvent *event) override;
    void hoverLeaveEvent(QGraphicsSceneHoverEvent *event) override;
    bool sceneEvent(QEvent *event) override;

private:
    struct Drag;

    /// From border to border of the picture; none when the points are one.
    std::optional<QLineF> wholeLine() const;
    void onNodeMoved();
    void setHighlighted(bool highlighted);
    void cancelDrag();

    CRectangleNode *m_from;
    CRectangleNode *m_to;
    CLineIconSet m_patterns;
    QRectF m_pictureRect;
    std::unique_ptr<Drag> m_drag;
    bool m_highlighted = false;
};
