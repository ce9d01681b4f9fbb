#include "tiltshiftitemgroup.h"

#include "editor/undocontroller.h"
#include "kit/drawing.h"
#include "miniatureeffectslider.h"
#include "tiltshiftangletooltip.h"
#include "tiltshifthandle.h"
#include "tiltshiftlineitem.h"
#include "tiltshiftundocommand.h"
#include "tools/common/picturemap.h"

#include <QPainter>

using namespace TiltShift;

namespace {

constexpr int kFadeMs = 200;

} // namespace

CTiltShiftItemGroup::CTiltShiftItemGroup(QGraphicsItem *parent)
    : QGraphicsObject(parent),
      m_fading(this, "opacity"),
      m_center(new TiltShiftHandle("TiltShiftCenter", "big", 25, this)),
      m_top(createItems(Side::Top)),
      m_bottom(createItems(Side::Bottom))
{
    setObjectName("TiltShiftItems");
    setAcceptedMouseButtons(Qt::NoButton);
    m_fading.setDuration(kFadeMs);
    m_fading.setEasingCurve(QEasingCurve::InOutQuad);
    m_fading.setEndValue(0.0);

    m_center->setZValue(5);
    connectDrag(m_center, "TiltShift correction point moved",
                [](const Params &before, QPointF way) {
                    Params params = before;
                    params.center = nearestIn({0, 0, 1, 1}, before.center + way);
                    return params;
                });
}

CTiltShiftItemGroup::GradientItems CTiltShiftItemGroup::createItems(Side side)
{
    const QString name = side == Side::Top ? "TiltShiftTop" : "TiltShiftBottom";
    const GradientItems items{.start = new CTiltShiftLineItem(name + "Start", m_icons, true, this),
                              .end = new CTiltShiftLineItem(name + "End", m_icons, false, this),
                              .turn = new TiltShiftHandle(name + "Turn", "small", 20, this),
                              .angle = new CTiltShiftAngleToolTip(this),
                              .blur = new MiniatureEffectSlider(name + "Blur", this)};
    items.start->setZValue(1);
    items.end->setZValue(2);
    items.turn->setZValue(4);
    items.blur->setZValue(10);
    items.angle->setZValue(12);
    items.angle->hide();
    connectItems(items, side);
    return items;
}

// ---- What the user does

void CTiltShiftItemGroup::connectItems(const GradientItems &items, Side side)
{
    const auto distanceAfter = [=, this](const Params &before, double distance, QPointF way) {
        const QSizeF size = m_picture.size();
        return distanceOf(before, side, pointAt(before, side, distance, size) + way, size);
    };
    connectDrag(items.start, "TiltShift correction point moved",
                [=](const Params &before, QPointF way) {
                    const double start = before.gradient(side).start;
                    return withStart(before, side, distanceAfter(before, start, way));
                });
    connectDrag(items.end, "TiltShift correction point moved",
                [=](const Params &before, QPointF way) {
                    const double end = before.gradient(side).end;
                    return withEnd(before, side, distanceAfter(before, end, way));
                });
    // The line goes with the button that the mouse holds.
    connectDrag(
        items.turn, "TiltShift angle changed", [=, this](const Params &before, QPointF way) {
            const QSizeF size = m_picture.size();
            const QPointF mouse = pointAt(before, side, before.gradient(side).start, size) + way;
            const Params turned = turnedTowards(before, side, mouse, size);
            return withStart(turned, side, distanceOf(turned, side, mouse, size));
        });
    connect(items.turn, &TiltShiftHandle::doubleClicked, this, [=, this] {
        changeTo(withResetLines(m_params, side));
        recordStep("TiltShift double click reset");
    });
    connect(items.turn, &DragItem::hoverChanged, items.angle,
            [=] { items.angle->setVisible(items.turn->isHovered()); });
    connect(items.blur, &MiniatureEffectSlider::valueChanged, this,
            [=, this](int value) { changeTo(withBlurRadius(m_params, side, value)); });
    connect(items.blur, &MiniatureEffectSlider::changedManually, this,
            [this] { recordStep("TiltShift intensity slider moved"); });
}

void CTiltShiftItemGroup::connectDrag(DragItem *item, const QString &undoText, const Move &move)
{
    connect(item, &DragItem::dragStarted, this, [this] {
        m_before = m_params;
        ++m_drags;
    });
    connect(item, &DragItem::dragged, this, [=, this](QPointF way) {
        const QSizeF size = m_picture.size();
        if (!size.isEmpty())
            changeTo(move(m_before, {way.x() / size.width(), way.y() / size.height()}));
    });
    connect(item, &DragItem::dragEnded, this, [=, this] {
        --m_drags;
        if (m_params != m_before)
            recordStep(undoText);
    });
    connect(item, &DragItem::dragCancelled, this, [this] {
        --m_drags;
        if (isVisible()) // else the tool was closed during the drag, and has dealt with it
            changeTo(m_before);
    });
}

void CTiltShiftItemGroup::changeTo(const Params &params)
{
    if (params == m_params)
        return;
    setParams(params);
    emit paramsChanged(params);
}

void CTiltShiftItemGroup::recordStep(const QString &text)
{
    if (isVisible()) // else the tool was closed during the drag, which is a step of its own
        CUndoController::instance().pushUndoCommand(new TiltShiftUndoCommand(text));
}

void CTiltShiftItemGroup::setHovered(bool hovered)
{
    m_fading.stop();
    if (hovered)
        setOpacity(1);
    else if (m_drags == 0)
        m_fading.start();
}

// ---- What is shown

void CTiltShiftItemGroup::setParams(const Params &params)
{
    m_params = params;
    updatePositions();
}

void CTiltShiftItemGroup::setPicture(const QRectF &rect)
{
    prepareGeometryChange();
    m_picture = rect;
    updatePositions();
}

void CTiltShiftItemGroup::setColor(const QColor &color)
{
    m_icons.setColor(color);
    for (const GradientItems *items : {&m_top, &m_bottom}) {
        items->start->update();
        items->end->update();
    }
    update();
}

void CTiltShiftItemGroup::updatePositions()
{
    m_center->setPos(toScene(m_params.center));
    placeItems(m_top, Side::Top);
    placeItems(m_bottom, Side::Bottom);
    update();
}

void CTiltShiftItemGroup::placeItems(const GradientItems &items, Side side)
{
    const Gradient &values = m_params.gradient(side);
    const QSizeF size = m_picture.size();
    const QPointF start = toScene(pointAt(m_params, side, values.start, size));
    items.start->setPlace(start, values.angle, m_picture);
    items.end->setPlace(toScene(pointAt(m_params, side, values.end, size)), values.angle,
                        m_picture);
    items.turn->setPos(start);
    items.turn->setRotation(values.angle);
    items.angle->setPos(start);
    items.angle->setAngle(values.angle);
    items.blur->setPlace(start, values.angle);
    items.blur->setValue(values.blurRadius);
}

QPointF CTiltShiftItemGroup::toScene(QPointF point) const
{
    return m_picture.topLeft() +
           QPointF(point.x() * m_picture.width(), point.y() * m_picture.height());
}

// Lines that move on their own are tied to the centre.
void CTiltShiftItemGroup::paint(QPainter *painter, const QStyleOptionGraphicsItem *,
                                QWidget *widget)
{
    if (m_params.posSymmetric)
        return;
    const QTransform toDevice = painter->transform();
    for (const GradientItems *items : {&m_top, &m_bottom})
        drawToolLine(toDevice.map(items->turn->pos()), toDevice.map(m_center->pos()),
                     m_icons.dashed(false), false, painter,
                     widget ? QRectF(widget->rect()) : QRectF());
}
