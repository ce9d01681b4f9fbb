#pragma once

#include "basegraphicsview.h"

class ICorrectionModuleHost;

/// The view of the corrected picture. It shows the picture before while the middle button is held.
class CBeforeAfterView : public CBaseGraphicsView
{
    Q_OBJECT

public:
    explicit CBeforeAfterView(QWidget *parent = nullptr);

    /// The scene to show meanwhile, and the host, as nothing is switched while a tool is open.
    void setUpSwitching(QGraphicsScene *otherScene, const ICorrectionModuleHost *host);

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
    const ICorrectionModuleHost *m_host = nullptr;
};
