#include "loupegraphicsitem.h"

#include "kit/drawing.h"
#include "loupetarget.h"
#include "utils/log.h"
#include "utils/settings.h"

#include <QFont>
#include <QGraphicsTextItem>
#include <QGuiApplication>
#include <QPainter>
#include <QPainterPath>
#include <QScreen>

#include <cmath>

namespace {

constexpr double kDefaultMultiplier = 4.0;
constexpr double kDiameterOn1920 = 130;
constexpr double kHintSizeOn1920 = 76;
constexpr int kMarkerSize = 24;

double onThisScreen(double pixelsOn1920)
{
    int longest = 0;
    for (const QScreen *screen : QGuiApplication::screens())
        longest =
            std::max({longest, screen->virtualSize().width(), screen->virtualSize().height()});
    return longest < 1 ? pixelsOn1920 : std::ceil(longest * pixelsOn1920 / 1920);
}

QGraphicsTextItem *createHintText(const QColor &color)
{
    auto *item = new QGraphicsTextItem;
    QFont font = QGuiApplication::font();
    font.setPointSize(8);
    item->setFont(font);
    item->setTextWidth(200);
    item->setDefaultTextColor(color);
    item->setHtml("<p align=\"center\">" +
                  CLoupeGraphicsItem::tr("Press Shift to slow cursor").toHtmlEscaped() + "</p>");
    return item;
}

} // namespace

LoupeLayerGroup::LoupeLayerGroup()
{
    setHandlesChildEvents(false);
    setFlag(ItemClipsChildrenToShape);
}

void LoupeLayerGroup::setRect(const QRectF &rect)
{
    prepareGeometryChange();
    m_rect = rect;
}

CLoupeGraphicsItem::CLoupeGraphicsItem(QGraphicsItem *source, QGraphicsItem *parent)
    : QGraphicsObject(parent),
      m_marker(":/icons/keystoning/line-point-pressed.svg"),
      m_source(source),
      m_hint(new QGraphicsItemGroup(this)),
      m_multiplier(scaleMultiplier())
{
    setFlags(ItemClipsToShape | ItemIgnoresTransformations | ItemSendsScenePositionChanges);
    setZValue(300);
    createHint();
}

double CLoupeGraphicsItem::diameter()
{
    return onThisScreen(kDiameterOn1920);
}

double CLoupeGraphicsItem::gapRadius()
{
    return (diameter() - onThisScreen(kHintSizeOn1920)) / 2;
}

double CLoupeGraphicsItem::scaleMultiplier()
{
    const double stored =
        JUV_NAMESPACE::CSettings().value("loupeScaleMul", kDefaultMultiplier).toDouble();
    return stored >= 0.25 && stored <= 64 ? stored : kDefaultMultiplier;
}

void CLoupeGraphicsItem::createHint()
{
    QGraphicsTextItem *shadow = createHintText(Qt::black);
    shadow->setPos(1, 1);
    m_hint->addToGroup(shadow);
    m_hint->addToGroup(createHintText(Qt::white));
    m_hint->setPos(-m_hint->boundingRect().width() / 2, diameter() / 2);
}

bool CLoupeGraphicsItem::trackNode(const CLoupeTarget *target)
{
    if (target == m_target)
        return false;
    if (m_target)
        m_target->disconnect(this);
    m_target = target;
    if (m_target) {
        CHECK("CLoupeGraphicsItem::trackNode", m_target->scene() == scene());
        connect(m_target, &CLoupeTarget::positionChanged, this, &CLoupeGraphicsItem::moveToTarget);
        moveToTarget();
    }
    return true;
}

void CLoupeGraphicsItem::moveToTarget()
{
    if (m_target)
        setPos(parentItem()->mapFromScene(m_target->scenePos()));
}

void CLoupeGraphicsItem::setZoomFactor(double zoom)
{
    m_zoom = std::max(zoom, 0.0);
    update();
}

void CLoupeGraphicsItem::setLoupePixmap(const QPixmap &pixmap, QPointF offset)
{
    m_pixmap = pixmap;
    m_offset = offset;
    update();
}

void CLoupeGraphicsItem::setToolTipVisible(bool visible)
{
    m_hint->setVisible(visible);
}

QRectF CLoupeGraphicsItem::boundingRect() const
{
    const double size = diameter();
    return {-size / 2, -size / 2, size, size};
}

QPainterPath CLoupeGraphicsItem::shape() const
{
    QPainterPath circle;
    circle.addEllipse(boundingRect());
    return circle;
}

void CLoupeGraphicsItem::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    painter->save();
    QPainterPath glass;
    glass.addEllipse(boundingRect().adjusted(1, 1, -1, -1));
    painter->setClipPath(glass, Qt::IntersectClip);
    paintPicture(painter);
    painter->restore();
    if (m_target) {
        painter->save();
        m_target->paintLoupeOverlay(painter);
        painter->restore();
    }
    painter->setPen(QPen(QColor(255, 255, 255, 200), 2));
    painter->drawEllipse(boundingRect().adjusted(1, 1, -1, -1));
    const QRect marker(-kMarkerSize / 2, -kMarkerSize / 2, kMarkerSize, kMarkerSize);
    paintIcon(painter, m_marker, marker, Qt::KeepAspectRatio, QIcon::Normal, QIcon::Off);
}

void CLoupeGraphicsItem::paintPicture(QPainter *painter)
{
    const double scale = magnification();
    painter->scale(scale, scale);
    if (m_pixmap.isNull()) {
        const QPointF centre = m_source->mapFromScene(scenePos());
        painter->translate(-centre);
        m_source->paint(painter, nullptr, nullptr);
        return;
    }
    // Single pixels should be seen as what they are.
    painter->setRenderHint(QPainter::SmoothPixmapTransform,
                           scale * painter->device()->devicePixelRatioF() < 1);
    QRectF target(QPointF(), m_pixmap.size());
    target.moveCenter(-m_offset);
    painter->drawPixmap(target, m_pixmap, m_pixmap.rect());
}

QVariant CLoupeGraphicsItem::itemChange(GraphicsItemChange change, const QVariant &value)
{
    if (change == ItemScenePositionHasChanged) {
        clearPixmap();
        emit scenePositionHasChanged(value.toPointF());
    }
    return QGraphicsObject::itemChange(change, value);
}
