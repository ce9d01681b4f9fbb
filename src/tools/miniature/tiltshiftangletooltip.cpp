#include "tiltshiftangletooltip.h"

#include "textbadge.h"
#include "tiltshiftparams.h"

#include <QFontMetricsF>
#include <QPainter>

namespace {

constexpr QPointF kFromButton(17, -13); // to the lower left corner
constexpr QMarginsF kMargins(5, 2, 5, 2);

} // namespace

CTiltShiftAngleToolTip::CTiltShiftAngleToolTip(QGraphicsItem *parent) : QGraphicsObject(parent)
{
    setFlag(ItemIgnoresTransformations);
    setAcceptedMouseButtons(Qt::NoButton);
    setAngle(0);
}

void CTiltShiftAngleToolTip::setAngle(double angle)
{
    const QString text = TiltShift::angleToText(angle);
    if (text == m_text)
        return;
    prepareGeometryChange();
    m_text = text;
    update();
}

QRectF CTiltShiftAngleToolTip::boundingRect() const
{
    const QSizeF text = QFontMetricsF(TextBadge::font()).size(Qt::TextSingleLine, m_text);
    QRectF rect = QRectF({}, text).marginsAdded(kMargins);
    rect.moveBottomLeft(kFromButton);
    return rect;
}

void CTiltShiftAngleToolTip::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    TextBadge::paint(*painter, boundingRect(), m_text);
}
