#pragma once

#include "dragitem.h"
#include "sceneiteminterface.h"

class QPainter;

/// A point that the user places on the picture with the help of the loupe.
class CLoupeTarget : public DragItem, public ISceneItemInterface
{
    Q_OBJECT

public:
    using DragItem::DragItem;

    bool reportsScenePointOnPress() const override { return true; }
    /// Whether the user is moving it.
    virtual bool isInteracting() const = 0;
    /// Paints the lines that end in the point, under the loupe: between its rim and
    /// `CLoupeGraphicsItem::gapRadius`. The painter's origin is the point, its unit a pixel of the
    /// view.
    virtual void paintLoupeOverlay(QPainter *painter) const { Q_UNUSED(painter) }

signals:
    void positionChanged(QPointF position);
};
