#pragma once

#include "editor/dragitem.h"

#include <QLineF>

#include <optional>

class CLineIconSet;

/// A line across the whole picture: solid where the blur begins, dashed where it is full.
class CTiltShiftLineItem : public DragItem
{
    Q_OBJECT

public:
    /// The icons belong to the parent.
    CTiltShiftLineItem(const QString &name, const CLineIconSet &icons, bool solid,
                       QGraphicsItem *parent);

    /// Through a point of the scene, at an angle in degrees from the horizontal.
    void setPlace(QPointF point, double angle, const QRectF &picture);

    QRectF boundingRect() const override;
    QPainterPath shape() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

private:
    const CLineIconSet &m_icons;
    const bool m_solid;
    QRectF m_picture;
    std::optional<QLineF> m_line; // none when it misses the picture
};
