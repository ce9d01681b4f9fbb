#pragma once

#include <QDialog>

namespace JUV_NAMESPACE {

/// A dialog without a system frame: the style sheet draws its panel, and dragging moves it.
///
/// On its first show it takes the size of its contents and centres itself on its parent.
class CBaseDialog : public QDialog
{
    Q_OBJECT

public:
    explicit CBaseDialog(QWidget *parent = nullptr, Qt::WindowFlags flags = {});

    void moveToScreenCenter();
    void setVisible(bool visible) override;

protected:
    /// Only the top `height` pixels drag the dialog; 0 means all of it.
    void setHeaderHeight(int height) { m_headerHeight = height; }
    /// That of the panel in the style sheet; 0 for square corners.
    void setCornerRadius(int radius) { m_cornerRadius = radius; }
    /// Gives the dialog this size, a larger one when its texts need it, or a smaller one when the
    /// screen does.
    void fixSize(QSize size);

    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    bool m_firstShow = true;
    bool m_dragging = false;
    QPoint m_dragOffset;
    int m_headerHeight = 0;
    int m_cornerRadius = 8;
};

} // namespace JUV_NAMESPACE
