#pragma once

#include "editor/loupetarget.h"

class CBaseGraphicsScene;

/// A ring that the user moves over the picture to look at a place through the loupe.
class LoupeMark : public CLoupeTarget
{
    Q_OBJECT

public:
    LoupeMark(CBaseGraphicsScene *scene, QPointF position);

    bool isInteracting() const override { return m_pressed; }

    QRectF boundingRect() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

protected:
    void mousePressEvent(QGraphicsSceneMouseEvent *event) override;
    void mouseReleaseEvent(QGraphicsSceneMouseEvent *event) override;
    QVariant itemChange(GraphicsItemChange change, const QVariant &value) override;

private:
    CBaseGraphicsScene *m_scene;
    bool m_pressed = false;
};
