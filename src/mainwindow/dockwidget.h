#pragma once

#include <QDockWidget>
#include <QElapsedTimer>

#include <functional>

class QBoxLayout;

/// The dock of the settings panel. It is as high as its content, if the window leaves the room.
class CDockWidget : public QDockWidget
{
    Q_OBJECT

public:
    explicit CDockWidget(QWidget *parent = nullptr);

    /// Called whenever the dock needs to know the height that the window leaves for it.
    void setAvailableHeight(std::function<int()> availableHeight);
    /// Floats again where it floated when the program ended, if that is still on a screen.
    void loadState();
    void saveState() const;
    /// Whether it was closed a moment ago, as the end of a session closes all windows.
    bool isJustClosed() const;

    /// The row at the right end of the title.
    QBoxLayout *titleRow() const { return m_titleRow; }
    void setPanelWidth(int width);

public slots:
    void onWidgetHeightChanged(int height);
    void adjustDockHeight();

signals:
    void posChanged();

protected:
    bool event(QEvent *event) override;
    void moveEvent(QMoveEvent *event) override;

private:
    QRect reachableArea() const;

    std::function<int()> m_availableHeight;
    QWidget *m_title;
    QBoxLayout *m_titleRow;
    QElapsedTimer m_sinceClosed;
    int m_wantedHeight = 0;
    bool m_moving = false;
};

/// The bar over the panel. It ignores the mouse, as each `QWidget` does, so the dock gets the
/// events and moves. Style sheets can check whether it floats.
class CDockTitle : public QWidget
{
    Q_OBJECT
    Q_PROPERTY(bool floating READ isFloating)

public:
    using QWidget::QWidget;

    bool isFloating() const;
};
