#pragma once

#include <QGraphicsItemGroup>
#include <QGraphicsObject>
#include <QIcon>
#include <QPixmap>
#include <QPointer>

class CLoupeTarget;

/// Holds the loupe and cuts it off at the edge of the picture.
class LoupeLayerGroup : public QGraphicsItemGroup
{
public:
    LoupeLayerGroup();
    void setRect(const QRectF &rect);
    QRectF boundingRect() const override { return m_rect; }

private:
    QRectF m_rect;
};

/// A round magnifier over the point that the user moves.
///
/// It magnifies the preview until the engine has delivered a sharp picture of the place.
class CLoupeGraphicsItem : public QGraphicsObject
{
    Q_OBJECT

public:
    /// The source is what it magnifies while there is nothing better.
    CLoupeGraphicsItem(QGraphicsItem *source, QGraphicsItem *parent);

    // In pixels of the view, larger on larger screens.
    static double diameter();
    /// The lines that end in the point leave out a circle around it, so that it can be seen.
    static double gapRadius();
    /// How much more than the view it magnifies, from the settings.
    static double scaleMultiplier();
    /// Pixels of the view for one of the picture.
    double magnification() const { return m_zoom * m_multiplier; }

    /// Follows another point; false when it does already.
    bool trackNode(const CLoupeTarget *target);
    const CLoupeTarget *trackedNode() const { return m_target; }

    void setZoomFactor(double zoom);
    /// The offset is the picture's distance from the wanted place, in its pixels.
    void setLoupePixmap(const QPixmap &pixmap, QPointF offset = {});
    void clearPixmap() { setLoupePixmap({}); }
    void setToolTipVisible(bool visible);

    QRectF boundingRect() const override;
    QPainterPath shape() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

signals:
    void scenePositionHasChanged(QPointF scenePosition);

protected:
    QVariant itemChange(GraphicsItemChange change, const QVariant &value) override;

private:
    void moveToTarget();
    void createHint();
    void paintPicture(QPainter *painter);

    const QIcon m_marker;
    QGraphicsItem *m_source; // belongs to the scene
    QGraphicsItemGroup *m_hint;
    QPointer<const CLoupeTarget> m_target;
    QPixmap m_pixmap;
    QPointF m_offset;
    const double m_multiplier;
    double m_zoom = 1.0;
};
