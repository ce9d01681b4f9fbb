#pragma once

#include <QObject>
#include <QPointF>
#include <QRectF>
#include <QSet>

#include <memory>

class DragGuard;
class QGraphicsRectItem;
class QGraphicsScene;
class QGraphicsSceneMouseEvent;

/// The rubber band that selects items of a scene. Off until a tool needs it.
///
/// It is cancelled like the drag of an item, when no release of the mouse will come.
class SelectableRect : public QObject
{
    Q_OBJECT

public:
    explicit SelectableRect(QGraphicsScene *scene);
    ~SelectableRect() override;

    void setEnabled(bool enabled);
    bool isEnabled() const { return m_enabled; }
    /// Pressing items of these types starts no selection.
    void insertListIntoSet(const QList<int> &itemTypes);
    void reset();

    // For the scene's own handlers; true when the selection took the event.
    bool press(QGraphicsSceneMouseEvent *event);
    bool move(QGraphicsSceneMouseEvent *event);
    bool release(QGraphicsSceneMouseEvent *event);

signals:
    void selectionStarted();
    void selectionChanged(QRectF rect, bool extend, bool subtract);
    /// What was selected before it began is to be selected again.
    void selectionCancelled();

private:
    bool isBlockedAt(const QGraphicsSceneMouseEvent *event) const;
    bool isSelecting() const { return m_guard != nullptr; }
    void end();
    void cancel();
    void select(const QRectF &rect, QGraphicsSceneMouseEvent *event);

    QGraphicsScene *m_scene;
    QGraphicsRectItem *m_item = nullptr; // belongs to the scene; made on first use
    std::unique_ptr<DragGuard> m_guard;  // while the user selects
    QPointF m_start;
    QSet<int> m_blockingTypes;
    bool m_enabled = false;
};
