#include "helpmenu.h"

#include "backgroundsaver/backgroundsaver.h"
#include "kit/aboutdlg.h"
#include "kit/websitepages.h"
#include "onboarding/onboardingdialog.h"
#include "online/checkforupdatemanager.h"

#include <QAction>
#include <QDesktopServices>
#include <QEvent>
#include <QMenu>
#include <QWindow>

#include <csignal>

HelpMenu::HelpMenu(QWidget &window, QMenu &menu, const Actions &actions)
    : QObject(&window),
      m_window(window),
      m_menu(menu),
      m_actions(actions),
      m_updates(new CCheckForUpdateManager(&window))
{
    const auto connectPage = [this](QAction *action, WebsitePage page) {
        action->setVisible(!websitePageUrl(page).isEmpty());
        connect(action, &QAction::triggered, this,
                [page] { QDesktopServices::openUrl(websitePageUrl(page)); });
    };
    connectPage(actions.userGuide, WebsitePage::UserGuide);
    connectPage(actions.gettingStarted, WebsitePage::Learning);
    connectPage(actions.website, WebsitePage::Home);
    connect(actions.checkForUpdates, &QAction::triggered, m_updates,
            &CCheckForUpdateManager::onForceCheckForUpdate);
    connect(actions.welcome, &QAction::triggered, this, &HelpMenu::showWelcome);
    connect(actions.about, &QAction::triggered, this, [this] { CAboutDlg::showOver(&m_window); });
}

void HelpMenu::showWelcome()
{
    if (m_window.isHidden()) // closed meanwhile: the welcome would keep the program from ending
        return;
    COnboardingDialog(&m_window).exec();
}

// Waits until the window manager has placed the window, as the welcome is centred on it.
void HelpMenu::showWelcomeAtStart()
{
    QWindow *window = m_window.windowHandle();
    if (window && !window->isExposed())
        window->installEventFilter(this);
    else
        QMetaObject::invokeMethod(this, &HelpMenu::showWelcome, Qt::QueuedConnection);
}

bool HelpMenu::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::Expose && static_cast<QWindow *>(watched)->isExposed()) {
        watched->removeEventFilter(this);
        QMetaObject::invokeMethod(this, &HelpMenu::showWelcome, Qt::QueuedConnection);
    }
    return QObject::eventFilter(watched, event);
}

void HelpMenu::addCrashTests()
{
    auto *crash = new QAction(tr("Make Crash"), this);
    crash->setShortcut(QKeySequence("Ctrl+Shift+C"));
    connect(crash, &QAction::triggered, this, [] { std::raise(SIGSEGV); });
    auto *crashSaver = new QAction(tr("Crash image saver"), this);
    crashSaver->setShortcut(QKeySequence("Ctrl+Alt+Shift+C"));
    connect(crashSaver, &QAction::triggered, this,
            [] { CBackgroundSaver::instance().crashDaemon(); });
    m_window.addActions({crash, crashSaver}); // for the shortcuts, where hosts leave no menu
    m_menu.insertActions(m_actions.about, {crash, crashSaver});
    m_menu.insertSeparator(m_actions.about);
}
