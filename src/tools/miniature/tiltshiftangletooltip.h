#pragma once

#include <QGraphicsObject>

/// Shows the angle of a line, beside the button that turns it.
class CTiltShiftAngleToolTip : public QGraphicsObject
{
    Q_OBJECT

public:
    explicit CTiltShiftAngleToolTip(QGraphicsItem *parent);

    void setAngle(double angle);

    QRectF boundingRect() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

private:
    QString m_text;
};
