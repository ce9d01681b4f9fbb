#include "cropoverlayrect.h"

#include <QPainter>
#include <QRegion>

#include <algorithm>

CCropOverlayRect::CCropOverlayRect(int backgroundOpacity)
{
    setObjectName("overlayRect");
    setZValue(500);
    setAcceptedMouseButtons(Qt::NoButton);
    setBackgroundOpacity(backgroundOpacity);
}

void CCropOverlayRect::setCropRect(const QRectF &rect, const QRectF &picture)
{
    prepareGeometryChange();
    m_picture = picture;
    m_cropRect = rect;
}

void CCropOverlayRect::setBackgroundOpacity(int value)
{
    m_alpha = 255 - std::clamp(value, 0, 255);
    update();
}

void CCropOverlayRect::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    // In whole pixels of the screen, so that it ends where the crop's frame is drawn.
    const QRect picture = painter->transform().mapRect(m_picture).toRect();
    const QRect crop = painter->transform().mapRect(m_cropRect).toRect();
    painter->save();
    painter->resetTransform();
    for (const QRect &part : QRegion(picture).subtracted(crop))
        painter->fillRect(part, QColor(0, 0, 0, m_alpha));
    painter->restore();
}
