#include "popupshape.h"

#include <QBitmap>
#include <QPainter>
#include <QPainterPath>
#include <QWidget>

void makeFramelessPopup(QWidget &popup)
{
    constexpr Qt::WindowFlags kShapeless = Qt::FramelessWindowHint | Qt::NoDropShadowWindowHint;
    popup.setAttribute(Qt::WA_TranslucentBackground);
    if ((popup.windowFlags() & kShapeless) != kShapeless)
        popup.setWindowFlags(popup.windowFlags() | kShapeless);
}

void cutPopup(QWidget &popup, const QPainterPath &outline)
{
    QBitmap mask(popup.size());
    mask.clear();
    // The pen keeps the pixels that the outline only touches, so that it stays smooth where it can.
    QPainter painter(&mask);
    painter.setPen(Qt::color1);
    painter.setBrush(Qt::color1);
    painter.drawPath(outline);
    painter.end();
    popup.setMask(mask);
}
