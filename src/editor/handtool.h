#pragma once

#include "keyreleasedelay.h"
#include "utils/singleton.h"

#include <QObject>
#include <QPointF>

class CBaseGraphicsView;
class IProcessEngine;
class IViewInterface;
class QKeyEvent;
class QMouseEvent;

/// Drags the picture inside its views, all of them together.
///
/// While it is on, the tools on the picture don't react. The space bar turns it on for as long as
/// it is held.
class CHandTool : public QObject, public Singleton<CHandTool>
{
    Q_OBJECT

public:
    void initialize(IProcessEngine *engine);
    void setView(CBaseGraphicsView *view);

    bool isOn() const { return m_on; }
    /// While blocked, a press starts no drag.
    void setBlocked(bool blocked) { m_blocked = blocked; }

public slots:
    void onHandTool();
    /// Leaves the tool.
    void onFastPreview();
    void onSpacebarEvent(const QKeyEvent *event, bool insideTool);
    /// Brings a point of the picture that the view shows to the centre of all views.
    void onMoveCentersToPointOfScene(IViewInterface *view, QPointF scenePoint);

private:
    friend class Singleton<CHandTool>;
    CHandTool();

    void onMousePress(QMouseEvent *event, IViewInterface *view);
    void onMouseMove(QMouseEvent *event, IViewInterface *view);
    void onMouseRelease(QMouseEvent *event, IViewInterface *view);
    void setOn(bool on);
    void updateCursor();
    void holdHiRes(bool hold);

    IProcessEngine *m_engine = nullptr;
    QPointF m_anchor; // the point of the picture that stays under the mouse
    KeyReleaseDelay m_spaceRelease;
    bool m_on = false;
    bool m_blocked = true;
    bool m_dragging = false;
};
