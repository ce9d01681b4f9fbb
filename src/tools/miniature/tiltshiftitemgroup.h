#pragma once

#include "editor/linepatterns.h"
#include "tiltshiftparams.h"

#include <QGraphicsObject>
#include <QPropertyAnimation>

class CTiltShiftAngleToolTip;
class CTiltShiftLineItem;
class DragItem;
class MiniatureEffectSlider;
class TiltShiftHandle;

/// The miniature effect on the picture: its lines, the centre of the sharp band, and what else the
/// user can take hold of.
///
/// It fades out when the mouse leaves the picture, so that this can be judged.
class CTiltShiftItemGroup : public QGraphicsObject
{
    Q_OBJECT

public:
    explicit CTiltShiftItemGroup(QGraphicsItem *parent);

    const TiltShift::Params &params() const { return m_params; }
    void setParams(const TiltShift::Params &params);
    void setColor(const QColor &color);
    void setHovered(bool hovered);
    /// Where the picture lies in the scene.
    void setPicture(const QRectF &rect);
    /// After the zoom has changed.
    void updatePositions();

    QRectF boundingRect() const override { return m_picture; }
    QPainterPath shape() const override { return {}; }
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

signals:
    /// By the user.
    void paramsChanged(const TiltShift::Params &params);

private:
    struct GradientItems
    {
        CTiltShiftLineItem *start;
        CTiltShiftLineItem *end;
        TiltShiftHandle *turn;
        CTiltShiftAngleToolTip *angle;
        MiniatureEffectSlider *blur;
    };

    GradientItems createItems(TiltShift::Side side);
    void connectItems(const GradientItems &items, TiltShift::Side side);
    void placeItems(const GradientItems &items, TiltShift::Side side);

    using Move = std::function<TiltShift::Params(const TiltShift::Params &before, QPointF way)>;
    /// Lets the item change the parameters while it is dragged. The way is a fraction of the
    /// picture.
    void connectDrag(DragItem *item, const QString &undoText, const Move &move);
    void changeTo(const TiltShift::Params &params);
    void recordStep(const QString &text);

    QPointF toScene(QPointF point) const;

    TiltShift::Params m_params;
    TiltShift::Params m_before; // the present movement
    int m_drags = 0;
    QRectF m_picture;
    CLineIconSet m_icons;
    QPropertyAnimation m_fading;
    TiltShiftHandle *m_center;
    const GradientItems m_top;
    const GradientItems m_bottom;
};
