#pragma once

#include "cropgeometry.h"

#include <QGraphicsObject>

#include <functional>

class CCropPoint;
class CCropRect;
class CCropRotateTool;
class CCropSizeLabel;
class IProcessEngine;

/// The crop on the picture, with all that the user can take hold of: its frame, eight handles, and
/// the margin around it that turns the picture.
///
/// It knows nothing of corrections. When a movement begins, it asks for the rules that apply.
class CCropGraphicsRect : public QGraphicsObject
{
    Q_OBJECT

public:
    using RulesSource = std::function<Crop::Rules()>;

    CCropGraphicsRect(IProcessEngine *engine, RulesSource rules, QGraphicsItem *parent);

    /// In pixels of the scene, which shows the whole picture.
    const QRectF &cropRect() const { return m_rect; }
    void setCropRect(const QRectF &rect, const QRectF &picture);
    void setGridVisible(bool visible);
    /// From now on the arrow keys move the frame.
    void takeKeyboard();

    CCropRotateTool *rotateTool() const { return m_rotateTool; }
    CCropSizeLabel *sizeLabel() const { return m_sizeLabel; }

    QRectF boundingRect() const override { return {}; }
    void paint(QPainter *, const QStyleOptionGraphicsItem *, QWidget *) override {}

signals:
    void editingStarted();
    /// By the user.
    void cropRectChanged(QRectF rect);
    /// It is back where it was. What it showed then has to be restored, too.
    void editingCancelled();
    /// The user made a landscape of a portrait, or the other way round.
    void ratioChanged(double ratio);

private:
    void addHandle(const char *name, Crop::Handle handle);
    void startDrag();
    void startEditing();
    void cancelEditing();
    void resizeTo(Crop::Handle handle, QPointF point);
    void moveTo(QPointF position);
    void changeTo(const QRectF &rect);
    void recordStep(const QString &text);
    void updateHoverState();

    const RulesSource m_rulesSource;
    Crop::Rules m_rules; // of the present movement
    QRectF m_rect;
    QRectF m_picture;
    QRectF m_startRect;
    double m_startRatio = 0;

    CCropRect *m_frame;
    CCropRotateTool *m_rotateTool;
    CCropSizeLabel *m_sizeLabel;
    QList<CCropPoint *> m_points;
};
