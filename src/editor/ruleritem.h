#pragma once

#include "dragitem.h"

#include <QPixmap>

/// The line with which guides are drawn, in the colour that the user chose for this run.
namespace RulerParams {
QColor color();
void setColor(const QColor &color);
const QPixmap &guidePattern(bool focused);
} // namespace RulerParams

/// A guide over the picture: an endless level or plumb line that can be moved.
class CRulerItem : public DragItem
{
    Q_OBJECT

public:
    enum { Type = UserType + 2 };
    enum Orientation { Horizontal = 1, Vertical = 2 };

    CRulerItem(Orientation orientation, QPointF position, QGraphicsItem *parent);

    void setFrameSize(QSizeF size);
    /// Off, it lets the mouse through to what lies below.
    void setInteractive(bool interactive);

    int type() const override { return Type; }
    QRectF boundingRect() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

signals:
    /// The user doesn't want it any more.
    void removeRequested(CRulerItem *guide);

protected:
    bool sceneEvent(QEvent *event) override;
    void startDrag(QGraphicsSceneMouseEvent *event) override;
    void mouseDoubleClickEvent(QGraphicsSceneMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    void moveAcross(double distance);
    double thickness() const;

    const Orientation m_orientation;
    QSizeF m_frameSize;
    QPointF m_start; // of the drag
};
