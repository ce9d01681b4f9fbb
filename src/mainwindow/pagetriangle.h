#pragma once

#include <QWidget>

/// A small triangle at the edge of the browser's pages, which marks the button of the shown one.
class CTriangleSignWidget : public QWidget
{
public:
    explicit CTriangleSignWidget(QWidget *parent);

protected:
    void paintEvent(QPaintEvent *event) override;
};
