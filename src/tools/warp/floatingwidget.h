#pragma once

#include <QPointer>
#include <QWidget>

/// A frame that floats over the picture, just above the tool pane that it belongs to.
class FloatingWidget : public QWidget
{
    Q_OBJECT

public:
    /// It becomes a child of the anchor's window, and goes where the anchor goes.
    explicit FloatingWidget(QWidget *anchor);

signals:
    void hovered(bool inside);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    bool event(QEvent *event) override;
    void enterEvent(QEnterEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    void updatePosition();

    QPointer<QWidget> m_anchor;
};
