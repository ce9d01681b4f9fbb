#pragma once

#include "sceneiteminterface.h"

#include <QGraphicsObject>

class QPainter;

/// A point that the user places on the picture with the help of the loupe.
class CLoupeTarget : public QGraphicsObject, public ISceneItemInterface
{
    Q_OBJECT

public:
    using QGraphicsObject::QGraphicsObject;

    bool isNode() const override { return true; }
    /// Whether the user isn't moving it, so that it needs no loupe.
    virtual bool isAtRest() const = 0;
    /// Paints the lines that end in the point, between two distances from it in screen pixels.
    virtual void paintLoupeOverlay(QPainter *painter, double innerRadius, double outerRadius) const
    {
        Q_UNUSED(painter)
        Q_UNUSED(innerRadius)
        Q_UNUSED(outerRadius)
    }

signals:
    void positionChanged(QPointF position);
};
