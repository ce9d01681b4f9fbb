#pragma once

#include <QByteArray>
#include <QObject>

class IProcessEngine;
class QAction;
class QMainWindow;
class QScreen;
class QWidget;

/// The window's size and place on the screen, and the grey around the pictures.
class WindowAppearance : public QObject
{
    Q_OBJECT

public:
    /// The pictures are on the pages.
    WindowAppearance(QMainWindow &window, QWidget &pages, QAction &fullScreen,
                     IProcessEngine &engine);

    /// Call it each time the window is shown.
    void onShown();
    /// Remembers size and place for the next start.
    void save() const;
    void retranslate();

public slots:
    /// The level of grey around the pictures, 0 to 255.
    void setBackgroundColor(int color, bool saveChanges);
    void onChangeScreenMode();
    void onExitFullScreenMode();

protected:
    bool eventFilter(QObject *window, QEvent *event) override;

private:
    /// Previews are rendered for the colours of the screen that the window is on.
    void onScreenChanged(QScreen *screen);

    QMainWindow &m_window;
    QWidget &m_pages;
    QAction &m_fullScreen;
    IProcessEngine &m_engine;
    const bool m_hasMenuBar;     // not for hosts
    QByteArray m_normalGeometry; // while full screen
    bool m_wasMaximized = false;
};
