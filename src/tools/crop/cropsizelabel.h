#pragma once

#include "utils/singleshottimer.h"

#include <QGraphicsObject>

/// Shows the size of the crop for two seconds, below its corner.
class CCropSizeLabel : public QGraphicsObject
{
    Q_OBJECT

public:
    explicit CCropSizeLabel(QGraphicsItem *parent);

    void setCropRect(const QRectF &rect, const QRectF &picture);
    /// Does nothing when the user wants no sizes.
    void showTemporarily();
    /// The user chose another unit.
    void updateSize();

    QRectF boundingRect() const override { return m_box; }
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

private:
    void updatePosition();

    QRectF m_cropRect;
    QRectF m_picture;
    QRectF m_box;
    QString m_text;
    SingleshotTimer m_hideTimer{2000};
};
