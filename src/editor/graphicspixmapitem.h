#pragma once

#include <QGraphicsPixmapItem>

/// Shows a pixmap stretched over an area, whatever its own size.
class CGraphicsPixmapItem : public QGraphicsPixmapItem
{
public:
    explicit CGraphicsPixmapItem(QGraphicsItem *parent = nullptr);

    void show(const QPixmap &pixmap, QSize displaySize);
    void setDisplaySize(QSize displaySize);
    void clear();

    QSize displaySize() const { return m_displaySize; }
    bool isEmpty() const { return pixmap().isNull() || m_displaySize.isEmpty(); }

    QRectF boundingRect() const override;
    QPainterPath shape() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

private:
    QSize m_displaySize;
};
