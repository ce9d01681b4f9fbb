#include "cropgraphicsrect.h"

#include "corrections/focuscontroller.h"
#include "croppoint.h"
#include "croprect.h"
#include "croprotatetool.h"
#include "cropsizelabel.h"
#include "editor/undocontroller.h"

#include <QCoreApplication>
#include <QGraphicsScene>
#include <QGraphicsView>

#include <algorithm>

CCropGraphicsRect::CCropGraphicsRect(IProcessEngine *engine, RulesSource rules,
                                     QGraphicsItem *parent)
    : QGraphicsObject(parent),
      m_rulesSource(std::move(rules)),
      m_frame(new CCropRect(this)),
      m_rotateTool(new CCropRotateTool(engine, this)),
      m_sizeLabel(new CCropSizeLabel(this))
{
    setFlag(ItemHasNoContents);
    addHandle("CropLeftTop", {-1, -1});
    addHandle("CropMidleTop", {0, -1});
    addHandle("CropRightTop", {1, -1});
    addHandle("CropLeftMidle", {-1, 0});
    addHandle("CropRightMidle", {1, 0});
    addHandle("CropLeftBottom", {-1, 1});
    addHandle("CropMidleBottom", {0, 1});
    addHandle("CropRightBottom", {1, 1});

    new FocusController({m_frame}, this);

    connect(m_frame, &CCropRect::hoverChanged, this, &CCropGraphicsRect::updateHoverState);
    connect(m_frame, &CCropRect::dragStarted, this, &CCropGraphicsRect::startDrag);
    connect(m_frame, &CCropRect::dragged, this,
            [this](QPointF way) { moveTo(m_startRect.topLeft() + way); });
    connect(m_frame, &CCropRect::dragEnded, this,
            [this] { recordStep("Crop rect corner point moved"); });
    connect(m_frame, &CCropRect::dragCancelled, this, &CCropGraphicsRect::cancelEditing);
    connect(m_frame, &CCropRect::nudged, this, [this](QPointF step) {
        startEditing();
        moveTo(m_rect.topLeft() + step);
    });
    connect(m_frame, &CCropRect::nudgeEnded, this,
            [this] { recordStep("Crop rect moved by keyboard"); });
}

void CCropGraphicsRect::addHandle(const char *name, Crop::Handle handle)
{
    auto *point = new CCropPoint(name, handle, this);
    point->setFocusProxy(m_frame); // which the arrow keys move
    m_points.append(point);
    connect(point, &CCropPoint::hoverChanged, this, &CCropGraphicsRect::updateHoverState);
    connect(point, &CCropPoint::dragStarted, this, &CCropGraphicsRect::startDrag);
    connect(point, &CCropPoint::dragged, this,
            [this, handle](QPointF way) { resizeTo(handle, handle.pointOf(m_startRect) + way); });
    connect(point, &CCropPoint::dragEnded, this, [this] { recordStep("Crop rect moved"); });
    connect(point, &CCropPoint::dragCancelled, this, &CCropGraphicsRect::cancelEditing);
}

void CCropGraphicsRect::startDrag()
{
    QEvent press(kItemPressEvent); // a handle is a part of the frame, which has the focus
    QCoreApplication::sendEvent(m_frame, &press);
    startEditing();
}

void CCropGraphicsRect::startEditing()
{
    m_rules = m_rulesSource();
    m_startRect = m_rect;
    m_startRatio = m_rules.ratio;
    emit editingStarted();
}

void CCropGraphicsRect::cancelEditing()
{
    if (!isVisible())
        return; // the tool was closed during the drag, and has dealt with it
    if (m_rules.ratio != m_startRatio)
        emit ratioChanged(m_startRatio);
    changeTo(m_startRect);
    emit editingCancelled();
}

void CCropGraphicsRect::resizeTo(Crop::Handle handle, QPointF point)
{
    if (!Crop::isTurnedBy(m_rect, handle, point, m_rules.ratio)) {
        changeTo(Crop::resized(m_rect, handle, point, m_rules));
        return;
    }
    Crop::Rules turned = m_rules;
    turned.ratio = 1 / m_rules.ratio;
    const QRectF rect = Crop::resized(m_rect, handle, point, turned);
    if (rect == m_rect)
        return; // there is no room for it
    m_rules = turned;
    emit ratioChanged(turned.ratio); // first, as the crop is placed in the present ratio
    changeTo(rect);
}

void CCropGraphicsRect::moveTo(QPointF position)
{
    changeTo(Crop::moved(m_rect, position, m_rules));
}

void CCropGraphicsRect::changeTo(const QRectF &rect)
{
    if (rect == m_rect)
        return;
    setCropRect(rect, m_picture);
    m_sizeLabel->showTemporarily();
    emit cropRectChanged(rect);
}

void CCropGraphicsRect::recordStep(const QString &text)
{
    if (isVisible()) // else the tool was closed during the drag, which is a step of its own
        CUndoController::instance().createUndoCommand(text);
}

void CCropGraphicsRect::setCropRect(const QRectF &rect, const QRectF &picture)
{
    m_rect = rect;
    m_picture = picture;
    m_frame->setCropRect(rect);
    for (CCropPoint *point : std::as_const(m_points))
        point->setCropRect(rect);
    m_rotateTool->setCropRect(rect, picture.size());
    m_sizeLabel->setCropRect(rect, picture);
}

void CCropGraphicsRect::setGridVisible(bool visible)
{
    m_frame->setGridVisible(visible);
}

void CCropGraphicsRect::takeKeyboard()
{
    m_frame->setFocus();
    for (QGraphicsView *view : scene()->views()) {
        if (!view->isVisible())
            continue;
        view->activateWindow(); // the panels may float in another one
        view->setFocus();
    }
}

void CCropGraphicsRect::updateHoverState()
{
    const bool isHovered = m_frame->isHovered() ||
                           std::any_of(m_points.begin(), m_points.end(),
                                       [](const CCropPoint *point) { return point->isHovered(); });
    m_frame->setHighlighted(isHovered);
    for (CCropPoint *point : std::as_const(m_points))
        point->setHighlighted(isHovered);
    if (isHovered)
        m_sizeLabel->showTemporarily();
}
