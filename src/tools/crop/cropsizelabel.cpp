#include "cropsizelabel.h"

#include "editor/viewscale.h"
#include "editor/viewsettings.h"
#include "kit/sizestrings.h"

#include <QFontMetricsF>
#include <QPainter>

namespace {

constexpr double kDistance = 10; // from the crop's corner, in pixels of the screen

QFont labelFont()
{
    QFont font;
    font.setPointSize(8);
    return font;
}

} // namespace

CCropSizeLabel::CCropSizeLabel(QGraphicsItem *parent) : QGraphicsObject(parent)
{
    setObjectName("CropSizeLabel");
    setZValue(600);
    setFlag(ItemIgnoresTransformations);
    setAcceptedMouseButtons(Qt::NoButton);
    hide();
    connect(&m_hideTimer, &QTimer::timeout, this, [this] { hide(); });
}

void CCropSizeLabel::setCropRect(const QRectF &rect, const QRectF &picture)
{
    m_cropRect = rect;
    m_picture = picture;
    updateSize();
}

void CCropSizeLabel::updateSize()
{
    m_text = JUV_NAMESPACE::sizeToString(m_cropRect.toRect().size());
    const double width = QFontMetricsF(labelFont()).horizontalAdvance(m_text) + 10;
    prepareGeometryChange();
    m_box = {0, 0, std::max(width, 70.0), 20};
    updatePosition();
}

void CCropSizeLabel::updatePosition()
{
    // Where it would leave the picture it goes inside the crop.
    const double scale = viewScale(scene());
    const auto placed = [scale](double corner, double length, double end) {
        const bool isInside = corner + (kDistance + length) / scale <= end;
        return corner + (isInside ? kDistance : -kDistance - length) / scale;
    };
    setPos(placed(m_cropRect.right(), m_box.width(), m_picture.right()),
           placed(m_cropRect.bottom(), m_box.height(), m_picture.bottom()));
}

void CCropSizeLabel::showTemporarily()
{
    if (!ViewSettings::isImageSizeShown())
        return;
    updatePosition(); // the zoom may have changed
    show();
    m_hideTimer.start();
}

void CCropSizeLabel::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(Qt::NoPen);
    painter->setBrush(QColor(242, 242, 242, 230));
    painter->drawRoundedRect(m_box, 3, 3);
    painter->setPen(QColor(66, 66, 66));
    painter->setFont(labelFont());
    painter->drawText(m_box, Qt::AlignCenter, m_text);
}
