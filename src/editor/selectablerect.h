#pragma once

#include <QObject>
#include <QPointF>
#include <QRectF>
#include <QSet>

class QGraphicsRectItem;
class QGraphicsScene;
class QGraphicsSceneMouseEvent;

/// The rubber band that selects items of a scene. Off until a tool needs it.
class SelectableRect : public QObject
{
    Q_OBJECT

public:
    explicit SelectableRect(QGraphicsScene *scene);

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
    void selectionChanged(QRectF rect, bool extend, bool subtract);

private:
    bool isBlockedAt(const QGraphicsSceneMouseEvent *event) const;
    bool isSelecting() const;
    void select(const QRectF &rect, QGraphicsSceneMouseEvent *event);

    QGraphicsScene *m_scene;
    QGraphicsRectItem *m_item = nullptr; // belongs to the scene; made on first use
    QPointF m_start;
    QSet<int> m_blockingTypes;
    bool m_enabled = false;
};
