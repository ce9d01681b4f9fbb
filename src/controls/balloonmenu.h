#pragma once

#include "balloonshape.h"

#include <QMenu>

/// A menu in a balloon that points at the button it belongs to.
class CBalloonMenu : public QMenu
{
    Q_OBJECT
    Q_PROPERTY(QSize arrowSize READ arrowSize WRITE setArrowSize)
    Q_PROPERTY(Qt::ArrowType arrowType READ arrowType WRITE setArrowType)
    Q_PROPERTY(int borderRadius READ borderRadius WRITE setBorderRadius)
    Q_PROPERTY(QMargins paddings READ paddings WRITE setPaddings)
    Q_PROPERTY(bool hideMenuIfActionTriggered READ hideMenuIfActionTriggered WRITE
                   setHideMenuIfActionTriggered)

public:
    CBalloonMenu();

    /// Where the menu will point when it is shown, in global coordinates.
    void alignToRect(const QRect &target);

    QSize arrowSize() const { return m_shape.arrowSize; }
    void setArrowSize(const QSize &size);
    Qt::ArrowType arrowType() const { return m_shape.arrow; }
    void setArrowType(Qt::ArrowType type);
    int borderRadius() const { return m_shape.borderRadius; }
    void setBorderRadius(int radius);
    /// Between the balloon's edge and the items.
    QMargins paddings() const { return m_paddings; }
    void setPaddings(const QMargins &paddings);

    bool hideMenuIfActionTriggered() const { return m_hideWhenTriggered; }
    void setHideMenuIfActionTriggered(bool hide) { m_hideWhenTriggered = hide; }

    QSize sizeHint() const override;

signals:
    void menuWasShow();
    void menuWasHide();

protected:
    void mouseReleaseEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    void align();
    void updatePaddings();
    void updateShape();

    BalloonShape m_shape;
    QMargins m_paddings{0, 7, 0, 7};
    QRect m_target;
    bool m_hideWhenTriggered = true;
};
