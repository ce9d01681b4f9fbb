#pragma once

#include <QObject>

class CCheckForUpdateManager;
class QAction;
class QMenu;
class QWidget;

/// The window's help menu: pages on the web, updates, the welcome, and what program this is.
class HelpMenu : public QObject
{
    Q_OBJECT

public:
    struct Actions
    {
        QAction *userGuide;
        QAction *gettingStarted;
        QAction *website;
        QAction *checkForUpdates;
        QAction *welcome;
        QAction *about;
    };

    HelpMenu(QWidget &window, QMenu &menu, const Actions &actions);

    CCheckForUpdateManager *updates() const { return m_updates; }
    /// Adds menu entries that crash the program, to test what follows.
    void addCrashTests();
    /// As `showWelcome`, once the window has its place on the screen.
    void showWelcomeAtStart();

    bool eventFilter(QObject *watched, QEvent *event) override;

public slots:
    void showWelcome();

private:
    QWidget &m_window;
    QMenu &m_menu;
    const Actions m_actions;
    CCheckForUpdateManager *m_updates;
};
