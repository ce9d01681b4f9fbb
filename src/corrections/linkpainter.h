#pragma once

#include <QAbstractButton>

/// An underlined text with an icon, which works as a button.
class LinkPainter : public QAbstractButton
{
    Q_OBJECT

public:
    explicit LinkPainter(QWidget *parent);

    void setIcons(const QIcon &normal, const QIcon &hovered, const QIcon &pressed);

    QSize sizeHint() const override;

protected:
    /// Only the icon and the text react, not the space beside them.
    bool hitButton(const QPoint &position) const override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    QRect textRect() const;
    void setHovered(bool hovered);

    QIcon m_normal;
    QIcon m_hoveredIcon;
    QIcon m_pressed;
    bool m_hovered = false;
};
