#pragma once

#include <QScrollBar>

/// A flat vertical scroll bar whose round handle lights up under the mouse.
class CustomScrollBar : public QScrollBar
{
    Q_OBJECT

public:
    explicit CustomScrollBar(QWidget *parent);

protected:
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    QRect handleRect() const;
    void updateHoverState();

    bool m_hovered = false;
};
