#pragma once

#include "editor/dragitem.h"
#include "editor/sceneiteminterface.h"

#include <QIcon>

/// A round button on the picture that is dragged: the centre of the sharp band, or what turns a
/// line.
class TiltShiftHandle : public DragItem, public ISceneItemInterface
{
    Q_OBJECT

public:
    /// The size is that of the icon, whose files are named "tilt_button_<kind>_idle" and so on.
    TiltShiftHandle(const QString &name, const QString &kind, int size, QGraphicsItem *parent);

    bool claimsPointInView() const override { return true; }
    QRectF boundingRect() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

signals:
    void doubleClicked();

protected:
    void mouseDoubleClickEvent(QGraphicsSceneMouseEvent *event) override;

private:
    const QIcon m_idle;
    const QIcon m_hovered;
    const int m_size;
};
