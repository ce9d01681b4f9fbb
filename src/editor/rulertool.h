#pragma once

#include "ruleritem.h"

#include <QAction>
#include <QGraphicsRectItem>
#include <QList>

/// Lets the user lay guides over the corrected picture, to judge what is level or plumb.
///
/// It covers the picture, invisibly. While the ruler is on, a click sets a guide.
class CRulerTool : public QObject, public QGraphicsRectItem
{
    Q_OBJECT

public:
    /// The actions belong to the window: they show or hide the guides, clear them, and switch the
    /// ruler on. The tool connects them, and keeps their texts and states.
    CRulerTool(QObject *parent, QAction *showGuidesAction, QAction *clearGuidesAction,
               QAction *rulerAction);

    void setSceneRect(const QRectF &rect);
    /// With two pictures side by side there is no ruler.
    void setSplitView(bool splitView);

    QAction *verticalAction() { return &m_vertical; }
    QAction *horizontalAction() { return &m_horizontal; }
    /// Triggered to leave the ruler.
    QAction *applyAction() { return &m_apply; }
    const QList<CRulerItem *> &guides() const { return m_guides; }
    /// Call it when the language has changed.
    void retranslate();

public slots:
    void clearGuides();
    void repaintGuides();

signals:
    void editModeToggled(bool on);
    void visibilityToggled(bool visible);

protected:
    void mousePressEvent(QGraphicsSceneMouseEvent *event) override;

private:
    void addGuide(QPointF position);
    void removeGuide(CRulerItem *guide);
    void onOrientationToggled(bool on);
    void updateEditMode();
    void showGuides(bool visible);
    void updateActionsState();

    QAction m_vertical;
    QAction m_horizontal;
    QAction m_apply;
    QAction *m_showGuidesAction;
    QAction *m_clearGuidesAction;
    QAction *m_rulerAction;
    QList<CRulerItem *> m_guides; // children of the frame
    bool m_splitView = false;
};
