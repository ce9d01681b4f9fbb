#include "warpgrid.h"

#include "editor/basegraphicsscene.h"
#include "editor/zoomcontroller.h"
#include "keystoningoverlay.h"
#include "movableselectionrect.h"
#include "processing/iprocessengine.h"
#include "rotatablecircle.h"
#include "selectionhandle.h"
#include "tools/common/arrowkeys.h"
#include "warpgridpoint.h"

#include <QGraphicsView>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QPainter>

#include <algorithm>
#include <cmath>

namespace {

constexpr double kSlightestMove = 0.5; // pixels of the picture
constexpr double kSame = 1e-6;

// Green, yellow and red, the more of a change a point takes.
QColor influenceColor(float weight)
{
    return QColor::fromRgbF(std::min(2 * weight, 1.0f), std::min(2 * (1 - weight), 1.0f), 0);
}

bool isMoved(QPointF from, QPointF to)
{
    return std::abs(to.x() - from.x()) > kSame || std::abs(to.y() - from.y()) > kSame;
}

} // namespace

CWarpGrid::CWarpGrid(const IProcessEngine &engine, QGraphicsItem *parent)
    : QGraphicsObject(parent),
      m_engine(engine),
      m_map(engine),
      m_frame(new MovableSelectionRect(this)),
      m_ring(new RotatableCircle(this))
{
    setFlag(ItemIsFocusable);
    setAcceptedMouseButtons(Qt::NoButton);
    if (auto *scene = qobject_cast<CBaseGraphicsScene *>(this->scene())) {
        scene->selection()->insertListIntoSet({CWarpGridPoint::Type, SelectionHandle::Type,
                                               RotatableCircle::Type, KeystoningOverlay::Type});
        const SelectableRect *band = scene->selection();
        connect(band, &SelectableRect::selectionStarted, this,
                [this] { m_selectionBefore = m_selection; });
        connect(band, &SelectableRect::selectionChanged, this, &CWarpGrid::selectInRect);
        connect(band, &SelectableRect::selectionCancelled, this,
                [this] { select(m_selectionBefore); });
    }

    connect(m_frame, &MovableSelectionRect::moveStarted, this, &CWarpGrid::startGesture);
    connect(m_frame, &MovableSelectionRect::scaleApplied, this, &CWarpGrid::scaleSelection);
    connect(m_frame, &MovableSelectionRect::moveFinished, this, &CWarpGrid::finishGesture);
    connect(m_frame, &MovableSelectionRect::moveCancelled, this, &CWarpGrid::cancelGesture);
    connect(m_ring, &DragItem::dragStarted, this, &CWarpGrid::startGesture);
    connect(m_ring, &RotatableCircle::rotationApplied, this, &CWarpGrid::rotateSelection);
    connect(m_ring, &DragItem::dragEnded, this, &CWarpGrid::finishGesture);
    connect(m_ring, &DragItem::dragCancelled, this, &CWarpGrid::cancelGesture);
    // Queued, as the views take the zoom over at the same signal.
    connect(
        &CZoomController::instance(), &CZoomController::zoomChanged, this,
        [this] {
            m_frame->updateFrame();
            m_ring->updateRing();
        },
        Qt::QueuedConnection);
    updateGestureItems();
}

// ---- The lattice

void CWarpGrid::setSize(Warp::GridSize size)
{
    if (size == m_lattice.size())
        return;
    const QSizeF picture = m_engine.originalImageSize();
    Warp::WarpLattice lattice = m_lattice;
    lattice.setSize(size, picture.isEmpty() ? 1 : picture.width() / picture.height());
    setLattice(std::move(lattice));
}

void CWarpGrid::clear()
{
    setLattice({});
}

void CWarpGrid::setLattice(Warp::WarpLattice lattice)
{
    const bool isSameSize = lattice.size() == m_lattice.size();
    if (!isSameSize)
        select({}); // while the points still are those of the selection
    m_lattice = std::move(lattice);
    if (!isSameSize)
        createItems();
    updatePositions();
}

void CWarpGrid::resetPoints()
{
    m_lattice.reset();
    select({});
    updatePositions();
}

void CWarpGrid::commit()
{
    m_lattice.commit();
}

void CWarpGrid::setEditMode(EditMode mode)
{
    if (mode == m_editMode)
        return;
    commit();
    m_editMode = mode;
    if (AbstractWarpGridOptionsWidget::isPerspective(mode))
        select({});
    updateItems();
    updateOpacity();
    emit editModeChanged(mode);
}

bool CWarpGrid::setOptions(const Warp::Options &options)
{
    m_options = options;
    const bool isChanging = m_lattice.reapply(options, picture());
    updatePositions();
    if (isChanging)
        emit pointsMoved();
    return isChanging;
}

Warp::Picture CWarpGrid::picture() const
{
    const CJuvImageWrapperPtr image = m_engine.image();
    return {m_engine.originalImageSize(), image ? image->effectiveMetadata() : nullptr,
            [this](const QList<QPointF> &points) { return m_map.toScene(points); },
            [this](const QList<QPointF> &points) { return m_map.toStoredPlane(points); }};
}

bool CWarpGrid::apply(const Warp::Change &change)
{
    if (std::exchange(m_startsAnew, false))
        m_lattice.commit();
    if (!m_lattice.apply(change, m_options, picture()))
        return false;
    updatePositions();
    emit pointsMoved();
    return true;
}

void CWarpGrid::applyAnamorphosis(float horizontal, float vertical, float diagonal)
{
    if (m_selection.empty())
        return;
    if (m_engine.currentImageOrientation().isTransposed())
        std::swap(horizontal, vertical);
    if (!apply(Warp::AnamorphosisChange{selection(), horizontal, vertical, diagonal}))
        emit errorCalculatingPositions();
}

std::optional<QList<QLineF>> CWarpGrid::applyPerspective(const QList<QLineF> &lines)
{
    const std::optional<QList<QLineF>> straight = Warp::straightened(lines, picture());
    m_startsAnew = true;
    return straight && apply(Warp::PerspectiveChange{lines}) ? straight : std::nullopt;
}

// ---- Gestures

void CWarpGrid::startGesture()
{
    // A click while sliders bend the points moves nothing, and they go on with their change.
    if (!AbstractWarpGridOptionsWidget::isAnamorphosis(m_editMode))
        m_startsAnew = true;
    m_gestureChanged = false;
    m_latticeBefore = m_lattice;
}

void CWarpGrid::finishGesture()
{
    if (std::exchange(m_gestureChanged, false))
        emit createUndoCommand(m_editMode);
}

void CWarpGrid::cancelGesture()
{
    // A tool that was closed during the drag has dealt with it.
    if (!std::exchange(m_gestureChanged, false) || !isVisible())
        return;
    m_lattice = m_latticeBefore;
    updatePositions();
    emit pointsMoved();
}

void CWarpGrid::moveSelection(uint64_t grabbed, QPointF from, QPointF way)
{
    if (m_selection.count(grabbed) == 0 ||
        (!m_gestureChanged && std::max(std::abs(way.x()), std::abs(way.y())) < kSlightestMove))
        return;
    const QList<QPointF> places = m_map.toStoredPlane({from, from + way});
    if (places.size() != 2) {
        emit errorCalculatingPositions();
        return;
    }
    const QSize size = m_engine.originalImageSize();
    const QPointF moved = places[1] - places[0];
    m_gestureChanged |= apply(
        Warp::FreeChange{.selection = selection(),
                         .translation = {moved.x() * size.width(), moved.y() * size.height()}});
}

void CWarpGrid::scaleSelection(QPointF scale)
{
    if (!m_gestureChanged && scale == QPointF(1, 1))
        return;
    if (m_engine.currentImageOrientation().isTransposed())
        scale = scale.transposed();
    m_gestureChanged |= apply(Warp::FreeChange{.selection = selection(), .scale = scale});
}

void CWarpGrid::rotateSelection(double angle)
{
    const bool isMirrored = m_engine.currentImageOrientation().isMirrored();
    m_gestureChanged |= apply(
        Warp::FreeChange{.selection = selection(), .rotation = float(isMirrored ? -angle : angle)});
}

void CWarpGrid::keyPressEvent(QKeyEvent *event)
{
    const QPointF step = arrowStep(event->key());
    if (step.isNull()) {
        QGraphicsObject::keyPressEvent(event);
        return;
    }
    if (m_selection.empty() || m_editMode != EditMode::ModeMove)
        return;
    const uint64_t first = *m_selection.begin();
    startGesture();
    moveSelection(first, m_points[qsizetype(first)]->pos(),
                  event->modifiers() & Qt::ShiftModifier ? 3 * step : step);
    finishGesture();
}

// ---- Selection

void CWarpGrid::select(std::set<uint64_t> selection)
{
    if (selection == m_selection)
        return;
    m_selection = std::move(selection);
    updateLooks();
    updateGestureItems();
    if (!m_selection.empty())
        setFocus(Qt::OtherFocusReason);
    emit selectionChanged();
}

void CWarpGrid::onPointPressed(uint64_t index, Qt::KeyboardModifiers modifiers)
{
    const bool isSelected = m_selection.count(index) > 0;
    if (modifiers & (Qt::ShiftModifier | Qt::ControlModifier)) {
        std::set<uint64_t> selection = m_selection;
        if (isSelected)
            selection.erase(index);
        else
            selection.insert(index);
        select(std::move(selection));
    } else if (!isSelected) {
        select({index});
    }
    setFocus(Qt::MouseFocusReason);
}

void CWarpGrid::selectInRect(const QRectF &rect, bool extend, bool subtract)
{
    std::set<uint64_t> selection = extend || subtract ? m_selection : std::set<uint64_t>();
    for (qsizetype i = 0; i < m_points.size(); ++i) {
        if (!m_points[i]->isVisible() || !rect.contains(m_points[i]->pos()))
            continue;
        if (subtract)
            selection.erase(uint64_t(i));
        else
            selection.insert(uint64_t(i));
    }
    select(std::move(selection));
}

// ---- Items

void CWarpGrid::createItems()
{
    qDeleteAll(std::exchange(m_points, {}));
    hide(); // until they have their places
    const qsizetype count = m_lattice.points().size();
    for (qsizetype i = 0; i < count; ++i) {
        auto *point = new CWarpGridPoint(this);
        m_points.append(point);
        const auto index = uint64_t(i);
        connect(point, &CWarpGridPoint::pressed, this,
                [this, index](Qt::KeyboardModifiers keys) { onPointPressed(index, keys); });
        connect(point, &DragItem::dragStarted, this, [this, point] {
            startGesture();
            m_grabbedAt = point->pos();
        });
        connect(point, &DragItem::dragged, this, [this, index](QPointF way) {
            if (m_editMode == EditMode::ModeMove)
                moveSelection(index, m_grabbedAt, way);
        });
        connect(point, &DragItem::dragEnded, this, &CWarpGrid::finishGesture);
        connect(point, &DragItem::dragCancelled, this, &CWarpGrid::cancelGesture);
        connect(point, &CWarpGridPoint::doubleClicked, this, [this, index] {
            m_lattice.resetPoint(index, picture());
            if (AbstractWarpGridOptionsWidget::isAnamorphosis(m_editMode))
                commit(); // the sliders begin at 0 again
            updatePositions();
            emit pointsReset();
        });
    }
    updateItems();
}

// Points can be taken in all modes but those that draw lines.
void CWarpGrid::updateItems()
{
    const bool isPerspective = AbstractWarpGridOptionsWidget::isPerspective(m_editMode);
    for (CWarpGridPoint *point : std::as_const(m_points)) {
        point->setVisible(!isPerspective);
        point->setCursor(m_editMode == EditMode::ModeMove ? Qt::SizeAllCursor : Qt::ArrowCursor);
    }
    updateGestureItems();
}

void CWarpGrid::updateGestureItems()
{
    QList<QPointF> places;
    for (const uint64_t index : m_selection)
        places.append(m_points[qsizetype(index)]->pos());
    m_frame->setPoints(places);
    m_ring->setPoints(places);
    m_frame->setVisible(m_editMode == EditMode::ModeScale && !places.isEmpty());
    m_ring->setVisible(m_editMode == EditMode::ModeRotate && !places.isEmpty());
}

void CWarpGrid::updatePositions()
{
    if (m_points.isEmpty())
        return;
    const QList<QPointF> places = m_map.toScene(m_lattice.points());
    if (places.size() != m_points.size()) {
        emit errorCalculatingPositions();
        return;
    }
    for (qsizetype i = 0; i < places.size(); ++i)
        m_points[i]->setPos(places[i]);
    prepareGeometryChange();
    m_bounds = QPolygonF(places).boundingRect();
    show();
    updateLooks();
    updateGestureItems();
    update();
}

void CWarpGrid::updateLooks()
{
    const QList<QPointF> from = m_lattice.inputPoints();
    const QList<QPointF> to = m_lattice.points();
    std::vector<float> influence;
    if (m_options.propagation > 0)
        influence =
            m_lattice.influence(selection(), m_options.propagation, m_engine.originalImageSize());
    for (qsizetype i = 0; i < m_points.size(); ++i)
        m_points[i]->setLook({influence.empty() ? m_color : influenceColor(influence[size_t(i)]),
                              m_selection.count(uint64_t(i)) > 0, isMoved(from[i], to[i])});
    update();
}

FloatingWidget::Surroundings CWarpGrid::surroundings() const
{
    FloatingWidget::Surroundings result;
    for (const QGraphicsView *view : scene()->views()) {
        if (!view->isVisible())
            continue;
        const QWidget *viewport = view->viewport();
        result.view |= QRect(viewport->mapToGlobal(QPoint()), viewport->size());
        for (const CWarpGridPoint *point : m_points) {
            if (point->isVisible())
                result.points.append(viewport->mapToGlobal(view->mapFromScene(point->scenePos())));
        }
    }
    return result;
}

void CWarpGrid::setColor(const QColor &color)
{
    m_color = color;
    updateLooks();
}

void CWarpGrid::onHovered(bool inside)
{
    // What the user is dragging stays, wherever the mouse goes.
    if (!inside && QGuiApplication::mouseButtons() != Qt::NoButton)
        return;
    m_transparent = !inside;
    updateOpacity();
}

void CWarpGrid::updateOpacity()
{
    const bool isPerspective = AbstractWarpGridOptionsWidget::isPerspective(m_editMode);
    setOpacity(m_transparent ? 0 : isPerspective ? 0.35 : 1);
}

void CWarpGrid::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    const QTransform toScreen = painter->worldTransform();
    painter->setWorldMatrixEnabled(false);
    painter->setRenderHint(QPainter::Antialiasing);
    const auto drawLine = [&](qsizetype from, qsizetype to) {
        const QLineF line = toScreen.map(QLineF(m_points[from]->pos(), m_points[to]->pos()));
        const QColor color = m_points[from]->look().fill;
        const QColor nextColor = m_points[to]->look().fill;
        QBrush brush(color);
        if (color != nextColor) {
            QLinearGradient gradient(line.p1(), line.p2());
            gradient.setColorAt(0, color);
            gradient.setColorAt(1, nextColor);
            brush = gradient;
        }
        painter->setPen(QPen(brush, 1));
        painter->drawLine(line);
    };
    const qsizetype perRow = m_lattice.size().points().width;
    for (qsizetype i = 0; i < m_points.size(); ++i) {
        if ((i + 1) % perRow != 0)
            drawLine(i, i + 1);
        if (i + perRow < m_points.size())
            drawLine(i, i + perRow);
    }
    painter->setWorldMatrixEnabled(true);
}

// ---- State

QVariantMap CWarpGrid::serialize() const
{
    return m_lattice.serialize(m_engine.originalImageSize());
}

void CWarpGrid::deserialize(const QVariantMap &state)
{
    Warp::WarpLattice lattice = m_lattice;
    lattice.deserialize(state);
    if (lattice.openChange())
        m_options = lattice.openOptions();
    setLattice(std::move(lattice));
    if (!m_lattice.openChange())
        return;
    // What the sliders go on with
    if (const Juv::GridSelection *open = Warp::selectionOf(*m_lattice.openChange()))
        select({open->begin(), open->end()});
    m_startsAnew = false;
}
