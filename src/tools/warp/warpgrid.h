#pragma once

#include "abstractwarpgridoptionswidget.h"
#include "tools/common/picturemap.h"
#include "warplattice.h"

#include <QGraphicsObject>

#include <set>

class CWarpGridPoint;
class MovableSelectionRect;
class RotatableCircle;

/// The warp lattice on the picture, where the user selects points and moves them.
///
/// Its points stay on their places of the picture, wherever other corrections move them.
class CWarpGrid : public QGraphicsObject
{
    Q_OBJECT

public:
    using EditMode = AbstractWarpGridOptionsWidget::EditMode;

    CWarpGrid(const IProcessEngine &engine, QGraphicsItem *parent);

    const Warp::WarpLattice &lattice() const { return m_lattice; }
    /// Keeps how the picture is bent, as far as the lattice can.
    void setSize(Warp::GridSize size);
    void clear();
    void resetPoints();
    void commit();

    EditMode editMode() const { return m_editMode; }
    void setEditMode(EditMode mode);
    const Warp::Options &options() const { return m_options; }
    /// For changes to come. The open change is computed again; false when there is none.
    bool setOptions(const Warp::Options &options);

    /// Of the selected points, with sliders from 0 to 200.
    void applyAnamorphosis(float horizontal, float vertical, float diagonal);
    /// Begins the next change of the same points where the last one ended.
    void startNextChange() { m_startsAnew = true; }
    /// The lines are in pixels of the stored picture, and come back as they lie afterwards. None,
    /// and the lattice unchanged, when they define no perspective.
    std::optional<QList<QLineF>> applyPerspective(const QList<QLineF> &lines);
    Warp::Picture picture() const;

    /// Call it when the corrections have changed.
    void updatePositions();
    /// For frames that float over the picture.
    FloatingWidget::Surroundings surroundings() const;
    /// The lattice shows only while the mouse is over the picture or the controls of the tool.
    void onHovered(bool inside);
    void setColor(const QColor &color);

    QVariantMap serialize() const;
    void deserialize(const QVariantMap &state);

    QRectF boundingRect() const override { return m_bounds; }
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

signals:
    /// Many times in a gesture.
    void pointsMoved();
    /// The user let go of moved points.
    void createUndoCommand(AbstractWarpGridOptionsWidget::EditMode mode);
    void pointsReset();
    void selectionChanged();
    void editModeChanged(AbstractWarpGridOptionsWidget::EditMode mode);
    void errorCalculatingPositions();

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    /// Every other lattice comes this way.
    void setLattice(Warp::WarpLattice lattice);
    void createItems();
    void updateItems();
    void updateLooks();
    void updateGestureItems();
    void updateOpacity();

    void onPointPressed(uint64_t index, Qt::KeyboardModifiers modifiers);
    void selectInRect(const QRectF &rect, bool extend, bool subtract);
    void select(std::set<uint64_t> selection);
    Juv::GridSelection selection() const { return {m_selection.begin(), m_selection.end()}; }

    /// False when it would take points out of reach; then they stay where they are.
    bool apply(const Warp::Change &change);
    void startGesture();
    void moveSelection(uint64_t grabbed, QPointF from, QPointF way);
    void scaleSelection(QPointF scale);
    void rotateSelection(double angle);
    void finishGesture();
    void cancelGesture();

    const IProcessEngine &m_engine;
    const PictureMap m_map;
    Warp::WarpLattice m_lattice;
    EditMode m_editMode = EditMode::ModeMove;
    Warp::Options m_options;

    QList<CWarpGridPoint *> m_points;
    MovableSelectionRect *m_frame;
    RotatableCircle *m_ring;
    std::set<uint64_t> m_selection;
    std::set<uint64_t> m_selectionBefore; // the rubber band
    QColor m_color = Qt::blue;
    QRectF m_bounds;

    bool m_transparent = false;
    bool m_startsAnew = false;
    bool m_gestureChanged = false;
    Warp::WarpLattice m_latticeBefore; // the present gesture
    QPointF m_grabbedAt;
};
