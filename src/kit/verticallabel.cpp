#include "verticallabel.h"

#include <QFontInfo>
#include <QPainter>

CVerticalLabel::CVerticalLabel(QWidget *parent) : QLabel(parent) {}

CVerticalLabel::CVerticalLabel(const QString &text, QWidget *parent) : QLabel(text, parent) {}

void CVerticalLabel::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.rotate(270);
    painter.drawText(m_leftMargin - height(), m_topMargin + QFontInfo(font()).pixelSize(), text());
}
