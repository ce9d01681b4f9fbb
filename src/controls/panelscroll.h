#pragma once

#include <QObject>
#include <QPointF>

class QAbstractScrollArea;

/// Lets the wheel go on scrolling a panel when a control comes under the mouse.
///
/// The control that was clicked last takes the wheel, and would be changed in passing. It has the
/// wheel again once the mouse moves or clicks.
class PanelScroll : public QObject
{
public:
    /// Belongs to the panel.
    explicit PanelScroll(QAbstractScrollArea &panel);

    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    const QWidget &m_viewport;
    QPointF m_mouse; // when the wheel scrolled last
};
