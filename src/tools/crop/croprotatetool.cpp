#include "croprotatetool.h"

#include "kit/drawing.h"
#include "processing/iprocessengine.h"

#include <QCursor>
#include <QGraphicsSceneMouseEvent>

#include <cmath>
#include <utility>

namespace {

// The direction of the mouse from the view's centre, in degrees anticlockwise from the right.
double angleOf(const QWidget *viewport, QPoint screenPosition)
{
    if (!viewport)
        return 0;
    const QPointF centre = QRectF(viewport->rect()).center();
    return QLineF(centre, viewport->mapFromGlobal(screenPosition)).angle();
}

} // namespace

// Sharp pictures would only come too late while the picture turns.
struct CCropRotateTool::Turn
{
    Turn(IProcessEngine &engine, double angle) : engine(engine), lastAngle(angle)
    {
        engine.enableAutoHiRes(false);
    }
    ~Turn() { engine.enableAutoHiRes(true); }
    Turn(const Turn &) = delete;
    Turn &operator=(const Turn &) = delete;

    IProcessEngine &engine;
    double lastAngle;
};

CCropRotateTool::CCropRotateTool(IProcessEngine *engine, QGraphicsItem *parent)
    : DragItem(parent), m_engine(engine)
{
    setZValue(500);
    connect(this, &DragItem::dragEnded, this, [this] { finish(false); });
    // A tool that was closed during the drag has dealt with it.
    connect(this, &DragItem::dragCancelled, this, [this] { finish(isVisible()); });
}

CCropRotateTool::~CCropRotateTool() = default;

void CCropRotateTool::setCropRect(const QRectF &rect, QSizeF picture)
{
    prepareGeometryChange();
    const double margin = std::max(picture.width(), picture.height()) / 8;
    m_rect = rect.adjusted(-margin, -margin, margin, margin);
}

void CCropRotateTool::startDrag(QGraphicsSceneMouseEvent *event)
{
    m_turn = std::make_unique<Turn>(*m_engine, angleOf(event->widget(), event->screenPos()));
}

void CCropRotateTool::endDrag()
{
    m_turn.reset();
}

void CCropRotateTool::finish(bool cancelled)
{
    if (!std::exchange(m_hasTurned, false))
        return;
    if (cancelled)
        emit angleIncrementsCancelled();
    else
        emit angleIncrementConfirmed();
    m_engine->processLoResResultImage(true); // the views ask for sharp pictures after it
}

void CCropRotateTool::mouseMoveEvent(QGraphicsSceneMouseEvent *event)
{
    DragItem::mouseMoveEvent(event);
    if (!m_turn)
        return;
    const double angle = angleOf(event->widget(), event->screenPos());
    const double turned = std::remainder(std::exchange(m_turn->lastAngle, angle) - angle, 360.0);
    if (turned == 0)
        return;
    m_hasTurned = true;
    emit angleIncremented(turned);
}

void CCropRotateTool::hoverMoveEvent(QGraphicsSceneHoverEvent *event)
{
    const int eighth = int(std::round(angleOf(event->widget(), event->screenPos()) / 45)) % 8;
    if (std::exchange(m_cursor, eighth) != eighth)
        setCursor(QCursor(toolCursorPixmap(ToolCursorType(Rotation000 + eighth))));
}
