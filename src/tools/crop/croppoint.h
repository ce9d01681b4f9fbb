#pragma once

#include "cropgeometry.h"
#include "editor/dragitem.h"

/// A handle on a corner or side of the crop. That of a side can be taken anywhere along it.
class CCropPoint : public DragItem
{
    Q_OBJECT

public:
    CCropPoint(const QString &name, Crop::Handle handle, QGraphicsItem *parent);

    Crop::Handle handle() const { return m_handle; }
    /// Goes to its place on the crop.
    void setCropRect(const QRectF &rect);
    void setHighlighted(bool highlighted);

    QRectF boundingRect() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

private:
    const Crop::Handle m_handle;
    QSizeF m_cropSize;
    bool m_highlighted = false;
};
