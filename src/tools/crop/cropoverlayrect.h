#pragma once

#include <QGraphicsObject>

/// Darkens what the crop leaves out.
class CCropOverlayRect : public QGraphicsObject
{
    Q_OBJECT

public:
    /// From 0 to 255: the higher, the more shows of what is left out.
    explicit CCropOverlayRect(int backgroundOpacity);

    void setCropRect(const QRectF &rect, const QRectF &picture);
    void setBackgroundOpacity(int value);
    int alpha() const { return m_alpha; }

    QRectF boundingRect() const override { return m_picture; }
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

private:
    QRectF m_picture;
    QRectF m_cropRect;
    int m_alpha = 0;
};
