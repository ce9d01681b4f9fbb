#include "mainwindow.h"

#include "backgroundsaver/backgroundsaver.h"
#include "browserpage.h"
#include "correctionmodules.h"
#include "corrections/correctionmodulehost.h"
#include "editor/beforeafterview.h"
#include "editor/handtool.h"
#include "editor/undocontroller.h"
#include "editor/zoomcontroller.h"
#include "editorpanels.h"
#include "filedrops.h"
#include "heldkeys.h"
#include "helpmenu.h"
#include "menubarkeys.h"
#include "online/checkforupdatemanager.h"
#include "online/fastcameradeliverycontroller.h"
#include "openedfile.h"
#include "picturecommands.h"
#include "pictureopening.h"
#include "picturepage.h"
#include "picturesaving.h"
#include "processing/iprocessengine.h"
#include "toolstrip.h"
#include "ui_mainwindow.h"
#include "uilocker.h"
#include "utils/applicationstate.h"
#include "windowappearance.h"

#include <QShortcut>
#include <QTimer>
#include <QWindow>

using namespace JUV_NAMESPACE;

CMainWindow::CMainWindow(IProcessEngine &engine, CCorrectionModuleHost &corrections,
                         ApplicationMode mode, PhotoshopDataStructure *host)
    : m_ui(std::make_unique<Ui::MainWindow>()),
      m_engine(engine),
      m_corrections(corrections),
      m_isStandalone(mode == ApplicationMode::Standalone)
{
    m_ui->setupUi(this);
    addPicturePage();
    m_ui->bottomToolBar->addWidget(m_ui->bottomWidget);
    m_ui->bottomToolBar->setVisible(!m_isStandalone);
    m_ui->menuBar->setVisible(m_isStandalone);
    m_appearance =
        new WindowAppearance(*this, *m_ui->stackedWidget, *m_ui->actionFull_Screen, engine);
    addAllCorrectionModules(corrections, *m_picture);
    addPanels();
    m_openedFile = new OpenedFile(engine, !m_isStandalone, this);
    m_saving = new PictureSaving(*this, engine, *m_openedFile, mode, host);
    m_opening =
        new PictureOpening(*this, *m_ui->stackedWidget, *m_saving, engine, corrections, mode);
    m_locker = new CMainWindowUiLocker(this);
    addCommands();

    CUndoController &undo = CUndoController::instance();
    undo.setProcessEngine(&engine);
    undo.registerObject(this);
    undo.registerObject(&engine);
    undo.registerObject(&corrections);
    connect(&engine, &IProcessEngine::transformOutParamsChanged, &undo,
            &CUndoController::onUpdateLastCommand);

    connectFiles();
    connectEngine();
    connectActions();
    if (m_isStandalone) {
        addBrowser();
        connectBrowser();
        connectDrops();
        CBackgroundSaver::instance().setProgressContainerWidget(m_ui->wBackgroundProgressWidget);
        new CFastCameraDeliveryController(m_help->updates(), this);
    } else {
        hideWhatHostsDo();
    }
    addShortcuts();
    updateActions();
    changeCaption();
    qApp->installEventFilter(this);
    new HeldKeys(this); // the last one sees events before all others
}

CMainWindow::~CMainWindow()
{
    CUndoController &undo = CUndoController::instance();
    undo.unregisterObject(this);
    undo.unregisterObject(&m_engine);
    undo.unregisterObject(&m_corrections);
    qApp->removeEventFilter(this);
    // Deleted before the form, which they use until the end.
    for (QObject *part : QObjectList{m_browser, m_commands, m_opening, m_toolStrip, m_panels,
                                     m_picture, m_appearance})
        delete part;
}

void CMainWindow::addPicturePage()
{
    CZoomController::instance().initialize(&m_engine, this);
    CHandTool::instance().initialize(&m_engine);
    QAction *compare = m_ui->actionCompareBeforeVsAfter;
    m_picture = new PicturePage(
        m_engine, m_corrections, this,
        {.fit = m_ui->actionFitToZoom,
         .fullSize = m_ui->actionOneByOneZoom,
         .sideBySide = m_ui->actionView_Double,
         .compare = compare,
         .compareButton = qobject_cast<QToolButton *>(m_ui->toolBar->widgetForAction(compare)),
         .showGrid = m_ui->actionShowGridOverlay,
         .showGuides = m_ui->actionGuideVisibility,
         .clearGuides = m_ui->actionClear_Guides,
         .editGuides = m_ui->actionGuideEdit});
    m_ui->stackedWidget->addWidget(m_picture);
    m_ui->toolBar->addWideButton(m_ui->actionView_Double, m_ui->actionFitToZoom);
}

void CMainWindow::addPanels()
{
    m_ui->settingsWidget->addCorrectionModules(&m_corrections);
    m_ui->dockWidgetSettings->setAvailableHeight([this] {
        const QWidget *bar = m_isStandalone ? static_cast<QWidget *>(m_ui->menuBar)
                                            : static_cast<QWidget *>(m_ui->bottomToolBar);
        return height() - m_ui->toolBar->height() - bar->height();
    });
    m_panels = new EditorPanels({.dock = m_ui->dockWidgetSettings,
                                 .scrollArea = m_ui->scrollArea,
                                 .settings = m_ui->settingsWidget,
                                 .edge = m_ui->settingsWidgetWithButton,
                                 .edgeButton = m_ui->settingsExpandCollapseButton,
                                 .toggle = m_ui->actionHide_Controls},
                                this);
    m_toolStrip = new ToolStrip(*m_ui->correctionToolPane, *m_ui->actionGuideEdit, m_corrections,
                                *m_picture->ruler());
    // The picture gets the keys, to move the guides.
    connect(m_ui->actionGuideEdit, &QAction::toggled, m_picture,
            [this] { m_picture->currentMainView()->setFocus(); });
}

void CMainWindow::addCommands()
{
    m_commands = new PictureCommands(m_engine, m_corrections, *m_picture,
                                     {.undo = m_ui->actionUndo,
                                      .redo = m_ui->actionRedo,
                                      .crop = m_ui->actionCrop,
                                      .rotateLeft = m_ui->actionRotate_Left,
                                      .rotateRight = m_ui->actionRotate_Right,
                                      .mirrorHorizontally = m_ui->actionMirrorH,
                                      .mirrorVertically = m_ui->actionMirrorV},
                                     this);
    connect(m_panels, &EditorPanels::resetAllRequested, m_commands, &PictureCommands::onResetAll);
    m_help = new HelpMenu(*this, *m_ui->menu_Help,
                          {.userGuide = m_ui->actionOnline_User_Guide,
                           .gettingStarted = m_ui->actionGetting_started,
                           .website = m_ui->actionVisit_web_site,
                           .checkForUpdates = m_ui->actionCheck_for_updates,
                           .welcome = m_ui->actionCorvane,
                           .about = m_ui->actionAbout});
    m_ui->pushButtonHelp->setVisible(m_ui->actionOnline_User_Guide->isVisible());
    connect(this, &CMainWindow::firstTimeShowed, m_help, [this] {
        QTimer::singleShot(2000, m_help->updates(), &CCheckForUpdateManager::onCheckForUpdate);
    });
}

// ---- Connecting the parts

void CMainWindow::connectFiles()
{
    connect(m_opening, &PictureOpening::aboutToReset, this, [this] {
        m_panels->saveDocksSettings();
        m_picture->resetForNewImage();
    });
    connect(m_opening, &PictureOpening::pictureOpened, this, [this] {
        showPage(Page::Picture);
        setWindowState(windowState() & ~Qt::WindowMinimized); // it stays maximized
    });
    connect(m_opening, &PictureOpening::pictureShown, this,
            [this] { m_picture->currentMainView()->setFocus(); });
    connect(m_opening, &PictureOpening::loadingStarted, this, &CMainWindow::updateActions);
    connect(m_opening, &PictureOpening::openingFailed, this, &CMainWindow::returnToPresentPicture);
    connect(m_saving, &PictureSaving::pictureNotSaved, this, &CMainWindow::keepPresentPicture);
    connect(m_opening, &PictureOpening::captionChanged, this, &CMainWindow::changeCaption);
    connect(m_openedFile, &OpenedFile::moved, this, &CMainWindow::changeCaption);
    connect(m_opening, &PictureOpening::pictureChangedChanged, this, &CMainWindow::updateActions);
}

void CMainWindow::connectEngine()
{
    connect(&m_corrections, &ICorrectionModuleHost::correctionOrModuleStateIsChanged, this, [this] {
        if (m_corrections.isCorrectionToolActive() && m_picture->isSideBySide())
            m_picture->setSideBySide(false); // tools work on one picture
        updateActions();
    });
    connect(&m_engine, &IProcessEngine::processingStarted, m_locker, [this] { m_locker->block(); });
    connect(&m_engine, &IProcessEngine::processingFinished, m_locker,
            [this] { m_locker->unblock(); });
    connect(m_locker, &CMainWindowUiLocker::blockingChanged, this, [this](bool isBlocking) {
        if (isBlocking)
            m_focusBeforeWait = focusWidget();
        updateActions();
        if (!isBlocking && m_focusBeforeWait)
            m_focusBeforeWait->setFocus();
    });
}

void CMainWindow::addBrowser()
{
    m_browser = new BrowserPage(*m_openedFile, m_ui->action_Open, m_ui->actionOpen_Folder,
                                m_ui->actionFull_Screen);
    m_ui->stackedWidget->addWidget(m_browser);
    m_ui->stackedWidget->setCurrentWidget(m_browser);
    m_browser->setRecentMenus(m_ui->actionRecent_images, m_ui->actionRecent_folders);
    m_ui->action_Close->setToolTip(m_browser->returnText());
    m_ui->toolBar->addImageCounter(m_ui->actionSwitchToNextFile);
}

void CMainWindow::connectBrowser()
{
    connect(m_ui->menu_File, &QMenu::aboutToShow, m_browser, &BrowserPage::updateRecentMenus);
    connect(m_ui->actionSwitchToPrevFile, &QAction::triggered, m_browser,
            &BrowserPage::openPreviousFile);
    connect(m_ui->actionSwitchToNextFile, &QAction::triggered, m_browser,
            &BrowserPage::openNextFile);
    connect(m_browser, &BrowserPage::requestToOpenFile, m_opening,
            &PictureOpening::saveOldAndOpenNewFile);
    connect(m_browser, &BrowserPage::neighboursChanged, this, [this] {
        m_ui->toolBar->setImageCounter(m_browser->counterText());
        updateActions();
    });
    connect(m_browser, &BrowserPage::requestToOpenFolder, this, &CMainWindow::openFolder);
    connect(m_browser, &BrowserPage::fileWasRenamed, m_opening, &PictureOpening::onFileRenamed);
    connect(m_opening, &PictureOpening::loadingStarted, m_browser, &BrowserPage::setCurrentPicture);
    connect(m_opening, &PictureOpening::readingChanged, m_browser, &BrowserPage::pauseReading);
    connect(m_opening, &PictureOpening::pictureRefused, m_browser, &BrowserPage::passOver);
    connect(m_opening, &PictureOpening::pictureOpened, m_browser,
            [this](const QString &path, bool addToRecentFiles) {
                m_browser->onPictureOpened(path, addToRecentFiles);
                m_ui->action_Close->setToolTip(m_browser->returnText());
            });
    connect(m_opening, &PictureOpening::pictureClosed, this, [this](const QString &path) {
        showPage(Page::Browser);
        if (!path.isEmpty())
            m_browser->selectPicture(path);
    });
    connect(m_opening, &PictureOpening::pictureChangedChanged, m_browser, [this] {
        if (m_opening->isPictureChanged())
            m_browser->onPictureChanged();
    });
    for (const QAction *action : {m_ui->actionOpen_Folder, m_ui->actionOpen_Folder_2}) {
        connect(action, &QAction::triggered, this, [this] {
            if (const QString folder = m_browser->askForFolder(); !folder.isEmpty())
                openFolder(folder);
        });
    }
}

void CMainWindow::connectDrops()
{
    const auto *drops = new FileDrops(this);
    connect(drops, &FileDrops::fileDropped, m_opening,
            [this](const QString &path) { m_opening->saveOldAndOpenNewFile(path); });
    connect(drops, &FileDrops::folderDropped, this, &CMainWindow::openFolder);
    connect(drops, &FileDrops::refused, m_opening, &PictureOpening::showRefusal);
}

void CMainWindow::hideWhatHostsDo()
{
    for (QAction *action : {m_ui->action_Open, m_ui->actionOpen_Folder, m_ui->actionOpen_Folder_2,
                            m_ui->actionRecent_images, m_ui->actionRecent_folders,
                            m_ui->actionSave_As, m_ui->action_Close, m_ui->actionSwitchToPrevFile,
                            m_ui->actionSwitchToNextFile, m_ui->actionMirrorH, m_ui->actionMirrorV,
                            m_ui->actionRotate_Left, m_ui->actionRotate_Right})
        action->setVisible(false);
    for (QAction *action : m_ui->toolBar->actions()) {
        if (action->isSeparator())
            action->setVisible(false);
    }
}

void CMainWindow::connectActions()
{
    connect(m_ui->action_Open, &QAction::triggered, m_opening,
            [this] { m_opening->saveOldAndOpenNewFile(); });
    connect(m_ui->action_Save, &QAction::triggered, this, [this] {
        if (m_saving->save() && !m_isStandalone)
            close(); // the host goes on with the picture
    });
    connect(m_ui->actionSave_As, &QAction::triggered, m_saving, &PictureSaving::saveAs);
    connect(m_ui->action_Close, &QAction::triggered, this, [this] { showPage(Page::Browser); });
    connect(m_ui->action_Exit, &QAction::triggered, this, &QWidget::close);
    connect(m_ui->action_Preferences, &QAction::triggered, this, &CMainWindow::showPreferences);

    const auto forward = [](const QPushButton *button, QAction *action) {
        connect(button, &QPushButton::clicked, action, &QAction::trigger);
    };
    forward(m_ui->pushButtonHelp, m_ui->actionOnline_User_Guide);
    forward(m_ui->pushButtonPreferences, m_ui->action_Preferences);
    connect(m_ui->cancelButton, &QPushButton::clicked, this, [this] {
        m_opening->askNextTime(); // "Cancel" doesn't mean to save
        close();
    });
    forward(m_ui->saveButton, m_ui->action_Save);
    m_ui->action_Save->setVisible(useActionSave());
    m_ui->saveButton->setVisible(useActionSave());

    const QUndoStack *history = CUndoController::instance().stack();
    connect(history, &QUndoStack::canUndoChanged, this, &CMainWindow::updateActions);
    connect(history, &QUndoStack::canRedoChanged, this, &CMainWindow::updateActions);
}

void CMainWindow::addShortcuts()
{
    // The shortcuts of the menu work while the menu bar is hidden, too.
    for (const QAction *menu : m_ui->menuBar->actions())
        addActions(menu->menu()->actions());
    addAction(m_ui->actionCrop);
    m_ui->actionRedo->setShortcuts({m_ui->actionRedo->shortcut(), QKeySequence("Ctrl+Shift+Z")});
    new MenuBarKeys(*m_ui->menuBar);

    for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Enter}) {
        connect(new QShortcut(key, this), &QShortcut::activated, this, &CMainWindow::onEnter);
    }
    connect(new QShortcut(Qt::Key_Escape, this), &QShortcut::activated, this,
            &CMainWindow::onEscape);
    // When another window gets the focus, it also gets the release of the space bar.
    connect(qApp, &QGuiApplication::focusWindowChanged, m_picture, [this] {
        if (!hasKeyboard() && isToolOpen() && CHandTool::instance().isOn())
            CHandTool::instance().onFastPreview();
    });
}
