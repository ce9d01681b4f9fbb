#pragma once

#include "kit/accessibility.h"
#include "wheelnotches.h"

#include <QColor>
#include <QSlider>

class CESlider;

/// The handle and groove of a `CESlider`, and all that the user can do with them.
///
/// The wheel belongs to the slider that was clicked last; over any other it scrolls the panel, so
/// that nobody changes a value in passing.
class CInternalSlider : public QSlider, public JUV_NAMESPACE::AccessProvider
{
    Q_OBJECT

public:
    explicit CInternalSlider(CESlider *owner);

    QAccessibleInterface *createAccess() override;

    /// Where a double click on the handle leads.
    void setDefaultPosition(int position) { m_default = position; }
    void setGrooveColor(const QColor &color);

    QRect handleRect() const;
    /// How far one notch of the wheel moves the handle.
    int delta() const;

    /// Takes the keyboard as a click does: only if the focus policy allows it.
    void focusByClick();
    /// Takes the wheel, as a click does.
    void grabWheel();
    bool hasWheel() const;
    void turnWheel(QWheelEvent *event);

signals:
    /// The user has finished a change.
    void changedManually();

protected:
    bool event(QEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    int xOf(int position) const;
    void dragTo(int x);

    CESlider &m_owner;
    QColor m_grooveColor;
    WheelNotches m_notches;
    int m_default = 0;
    int m_positionAtPress = 0;
    int m_grip = 0; // where the mouse holds the handle, from its left edge
    bool m_handleHovered = false;
};
