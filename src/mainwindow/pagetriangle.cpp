#include "pagetriangle.h"

#include <QPainter>

CTriangleSignWidget::CTriangleSignWidget(QWidget *parent) : QWidget(parent)
{
    setFixedSize(10, 18);
    setAttribute(Qt::WA_TransparentForMouseEvents);
}

void CTriangleSignWidget::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(QColor("#777777"), 1.1));
    painter.setBrush(QColor("#1b1b1b"));
    painter.drawPolygon(
        QPolygonF({{width() + 1.0, 0}, {1, height() / 2.0}, {width() + 1.0, double(height())}}));
}
