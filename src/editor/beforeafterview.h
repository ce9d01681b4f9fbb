#pragma once

#include "basegraphicsview.h"

#include <functional>

/// The view of the corrected picture. It shows the picture before while the middle button is held.
class CBeforeAfterView : public CBaseGraphicsView
{
    Q_OBJECT

public:
    using CBaseGraphicsView::CBaseGraphicsView;

    /// The scene to show meanwhile. Nothing is switched while a correction tool is open.
    void setUpSwitching(QGraphicsScene *otherScene, std::function<bool()> isToolOpen = {});

    /// The point of the picture under the position stays where it is.
    bool switchToOtherScene(const QPoint &position);
    bool switchToThisScene();

signals:
    void switchedToOtherScene();
    void switchedToThisScene();

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;

private:
    bool canSwitch() const;

    QGraphicsScene *m_otherScene = nullptr;
    QGraphicsScene *m_ownScene = nullptr; // while the other one is shown
    std::function<bool()> m_isToolOpen;
};
