#pragma once

#include <QPointer>
#include <QWidget>

#include <functional>

/// A frame that floats over the picture, just above the tool pane that it belongs to.
///
/// It keeps clear of what the user works on, as far as there is room, and can be dragged elsewhere.
class FloatingWidget : public QWidget
{
    Q_OBJECT

public:
    /// It becomes a child of the anchor's window, and goes where the anchor goes.
    explicit FloatingWidget(QWidget *anchor);

    /// What lies around the frame, in pixels of the screen.
    struct Surroundings
    {
        QRect view;
        QList<QPoint> points; ///< that should stay in reach
    };
    void setSurroundings(std::function<Surroundings()> surroundings);
    /// The nearest place in the view that covers none of the points; the usual one without any.
    static QPoint clearPlace(const QRect &usual, const Surroundings &surroundings);

    /// Call it when the surroundings have changed.
    void updatePosition();

signals:
    void hovered(bool inside);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    bool event(QEvent *event) override;
    void enterEvent(QEnterEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    void moveInWindow(QPoint place);

    QPointer<QWidget> m_anchor;
    std::function<Surroundings()> m_surroundings;
    QPoint m_grip; // where the user holds it
    bool m_isMovedByUser = false;
};
