#include "textbadge.h"

#include <QPainter>

QFont TextBadge::font()
{
    return QFont("RobotoRegular", 7);
}

void TextBadge::paint(QPainter &painter, const QRectF &rect, const QString &text)
{
    painter.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing);
    painter.setPen(QColor(0x5a, 0x5a, 0x5a));
    painter.setBrush(QColor(0x22, 0x22, 0x22));
    painter.drawRoundedRect(rect.adjusted(0.5, 0.5, -0.5, -0.5), 3, 3);
    painter.setPen(Qt::white);
    painter.setFont(font());
    painter.drawText(rect, Qt::AlignCenter, text);
}
