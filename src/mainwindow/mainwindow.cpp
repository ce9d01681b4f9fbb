#include "mainwindow.h"

#include "browserpage.h"
#include "correctionmodules.h"
#include "corrections/correctionmodulehost.h"
#include "editor/beforeafterview.h"
#include "editor/handtool.h"
#include "editor/undocontroller.h"
#include "editor/zoomcontroller.h"
#include "editorpanels.h"
#include "filedrops.h"
#include "kit/aboutdlg.h"
#include "kit/messagebox.h"
#include "kit/websitepages.h"
#include "kit/windowhelpers.h"
#include "onboarding/onboardingdialog.h"
#include "online/checkforupdatemanager.h"
#include "online/fastcameradeliverycontroller.h"
#include "picturecommands.h"
#include "picturefiles.h"
#include "picturepage.h"
#include "picturesaving.h"
#include "preferencesdlg.h"
#include "processing/iprocessengine.h"
#include "saving/backgroundsaver.h"
#include "toolstrip.h"
#include "ui_mainwindow.h"
#include "uilocker.h"
#include "utils/applicationstate.h"
#include "utils/productname.h"
#include "utils/singleshottimer.h"
#include "utils/waiting.h"
#include "windowappearance.h"

#include <QCloseEvent>
#include <QDataStream>
#include <QDesktopServices>
#include <QFileInfo>
#include <QShortcut>
#include <QTimer>

#include <csignal>

using namespace JUV_NAMESPACE;

namespace {

constexpr int kPatienceMs = 500; // before an empty window is better than none

} // namespace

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
    m_saving = new PictureSaving(*this, engine, mode, host);
    m_files = new PictureFiles(*this, *m_ui->stackedWidget, *m_saving, engine, corrections, mode);
    m_commands = new PictureCommands(engine, corrections, this);
    m_locker = new CMainWindowUiLocker(this);
    m_updates = new CCheckForUpdateManager(this);

    CUndoController &undo = CUndoController::instance();
    undo.setProcessEngine(&engine);
    undo.registerObject(this);
    undo.registerObject(&engine);
    undo.registerObject(&corrections);
    connect(&engine, &IProcessEngine::transformOutParamsChanged, &undo,
            &CUndoController::onUpdateLastCommand);

    connectFiles();
    connectActions();
    connectCommands();
    connectHelp();
    if (m_isStandalone) {
        connectBrowser();
        new CFastCameraDeliveryController(m_updates, this);
    } else {
        hideWhatHostsDo();
    }
    addShortcuts();
    updateActions();
    changeCaption();
    qApp->installEventFilter(this);
}

CMainWindow::~CMainWindow()
{
    CUndoController &undo = CUndoController::instance();
    undo.unregisterObject(this);
    undo.unregisterObject(&m_engine);
    undo.unregisterObject(&m_corrections);
    qApp->removeEventFilter(this);
    // Before the form, with which they work until their end.
    for (QObject *part : QObjectList{m_browser, m_commands, m_files, m_toolStrip, m_panels,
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
}

// ---- The parts meet

void CMainWindow::connectFiles()
{
    connect(m_files, &PictureFiles::aboutToReset, this, [this] {
        m_panels->saveDocksSettings();
        m_picture->resetForNewImage();
    });
    connect(m_files, &PictureFiles::pictureOpened, this, [this] {
        showPage(Page::Picture);
        if (isMinimized())
            showNormal();
    });
    connect(m_files, &PictureFiles::pictureShown, this,
            [this] { m_picture->currentMainView()->setFocus(); });
    connect(m_files, &PictureFiles::loadingStarted, this, &CMainWindow::updateActions);
    connect(m_files, &PictureFiles::openingFailed, this, &CMainWindow::returnToPresentPicture);
    connect(m_files, &PictureFiles::captionChanged, this, &CMainWindow::changeCaption);
    connect(m_files, &PictureFiles::pictureChangedChanged, this, &CMainWindow::updateActions);
    connect(m_panels, &EditorPanels::resetAllRequested, m_commands, &PictureCommands::onResetAll);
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

void CMainWindow::connectBrowser()
{
    m_browser =
        new BrowserPage(m_ui->action_Open, m_ui->actionOpen_Folder, m_ui->actionFull_Screen);
    m_ui->stackedWidget->addWidget(m_browser);
    m_ui->stackedWidget->setCurrentWidget(m_browser);
    m_ui->actionRecent_images->setMenu(m_browser->recentFilesMenu());
    m_ui->actionRecent_folders->setMenu(m_browser->recentFoldersMenu());
    m_ui->action_Close->setToolTip(m_browser->returnText());
    m_ui->toolBar->addImageCounter(m_ui->actionSwitchToNextFile);
    connect(m_ui->actionSwitchToPrevFile, &QAction::triggered, m_browser,
            &BrowserPage::openPreviousFile);
    connect(m_ui->actionSwitchToNextFile, &QAction::triggered, m_browser,
            &BrowserPage::openNextFile);
    connect(m_browser, &BrowserPage::requestToOpenFile, m_files,
            &PictureFiles::saveOldAndOpenNewFile);
    connect(m_browser, &BrowserPage::neighboursChanged, this, [this] {
        m_ui->toolBar->setImageCounter(m_browser->counterText());
        updateActions();
    });
    connect(m_browser, &BrowserPage::requestToOpenFolder, this, &CMainWindow::openFolder);
    connect(m_browser, &BrowserPage::fileWasRenamed, m_files, &PictureFiles::onFileRenamed);
    connect(m_files, &PictureFiles::loadingStarted, m_browser, &BrowserPage::setCurrentPicture);
    connect(m_files, &PictureFiles::pictureOpened, m_browser,
            [this](const QString &path, bool addToRecentFiles) {
                m_browser->onPictureOpened(path, addToRecentFiles);
                m_ui->action_Close->setToolTip(m_browser->returnText());
            });
    connect(m_files, &PictureFiles::pictureClosed, this, [this] { showPage(Page::Browser); });
    connect(m_files, &PictureFiles::pictureChangedChanged, m_browser, [this] {
        if (m_files->isPictureChanged())
            m_browser->onPictureChanged();
    });
    for (const QAction *action : {m_ui->actionOpen_Folder, m_ui->actionOpen_Folder_2}) {
        connect(action, &QAction::triggered, this, [this] {
            if (const QString folder = m_browser->askForFolder(); !folder.isEmpty())
                openFolder(folder);
        });
    }

    CBackgroundSaver::instance().setProgressContainerWidget(m_ui->wBackgroundProgressWidget);

    const auto *drops = new FileDrops(this);
    connect(drops, &FileDrops::fileDropped, m_files,
            [this](const QString &path) { m_files->saveOldAndOpenNewFile(path); });
    connect(drops, &FileDrops::folderDropped, this, &CMainWindow::openFolder);
    connect(drops, &FileDrops::refused, m_files, &PictureFiles::showUnsupportedMessage);
}

bool CMainWindow::isBrowserShown() const
{
    return m_ui->stackedWidget->currentWidget() == m_browser;
}

bool CMainWindow::showPage(Page page)
{
    const bool isPicture = page == Page::Picture;
    if (!isPicture && (m_engine.image() || m_files->isLoading()))
        return m_files->closeOpenedFile(); // which comes back here when the user agrees

    // They never stand beside the thumbnails, which would take another size.
    if (!isPicture)
        m_panels->setEditorDocksVisible(false);
    m_ui->toolBar->setVisible(isPicture);
    m_ui->actionGuideVisibility->setVisible(isPicture);
    m_ui->actionClear_Guides->setVisible(isPicture);
    if (isPicture) {
        m_ui->stackedWidget->setCurrentWidget(m_picture);
        m_picture->showPicture();
        m_panels->setEditorDocksVisible(true);
    } else {
        m_ui->stackedWidget->setCurrentWidget(m_browser);
        m_browser->returnFromPicture();
    }
    return true;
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
    connect(m_ui->action_Open, &QAction::triggered, m_files,
            [this] { m_files->saveOldAndOpenNewFile(); });
    connect(m_ui->action_Save, &QAction::triggered, this, [this] {
        if (m_saving->save() && !m_isStandalone)
            close(); // the host goes on with the picture
    });
    connect(m_ui->actionSave_As, &QAction::triggered, m_saving, [this] { m_saving->saveAs(); });
    connect(m_ui->action_Close, &QAction::triggered, this, [this] { showPage(Page::Browser); });
    connect(m_ui->action_Exit, &QAction::triggered, this, &QWidget::close);
    connect(m_ui->action_Preferences, &QAction::triggered, this, &CMainWindow::showPreferences);

    const auto forward = [](const QPushButton *button, QAction *action) {
        connect(button, &QPushButton::clicked, action, &QAction::trigger);
    };
    forward(m_ui->pushButtonHelp, m_ui->actionOnline_User_Guide);
    forward(m_ui->pushButtonPreferences, m_ui->action_Preferences);
    connect(m_ui->cancelButton, &QPushButton::clicked, this, [this] {
        m_files->setSavingUnasked(false); // that isn't what "Cancel" means
        close();
    });
    forward(m_ui->saveButton, m_ui->action_Save);
    m_ui->action_Save->setVisible(useActionSave());
    m_ui->saveButton->setVisible(useActionSave());

    const QUndoStack *history = CUndoController::instance().stack();
    connect(history, &QUndoStack::canUndoChanged, this, &CMainWindow::updateActions);
    connect(history, &QUndoStack::canRedoChanged, this, &CMainWindow::updateActions);
}

void CMainWindow::connectCommands()
{
    CUndoController &undo = CUndoController::instance();
    connect(m_ui->actionUndo, &QAction::triggered, &undo, &CUndoController::undo);
    connect(m_ui->actionRedo, &QAction::triggered, &undo, &CUndoController::redo);
    connect(m_ui->actionCrop, &QAction::triggered, m_commands, &PictureCommands::onCropTool);

    const auto connectOrientation = [this](const QAction *action, ImageOrientation::Action change) {
        connect(action, &QAction::triggered, m_commands,
                [this, change] { m_commands->rotateOrMirror(change, m_picture->isSideBySide()); });
    };
    using Orientation = ImageOrientation::Action;
    connectOrientation(m_ui->actionRotate_Left, Orientation::RotateLeft);
    connectOrientation(m_ui->actionRotate_Right, Orientation::RotateRight);
    connectOrientation(m_ui->actionMirrorH, Orientation::FlipHorizontally);
    connectOrientation(m_ui->actionMirrorV, Orientation::FlipVertically);
}

void CMainWindow::connectHelp()
{
    connect(m_ui->actionCheck_for_updates, &QAction::triggered, m_updates,
            &CCheckForUpdateManager::onForceCheckForUpdate);
    connect(this, &CMainWindow::firstTimeShowed, m_updates, [this] {
        QTimer::singleShot(2000, m_updates, &CCheckForUpdateManager::onCheckForUpdate);
    });
    connect(m_ui->actionCorvane, &QAction::triggered, this, &CMainWindow::onCorvaneOnboarding);
    connect(m_ui->actionAbout, &QAction::triggered, this, [this] { CAboutDlg::showOver(this); });
    const auto connectPage = [this](QAction *action, WebsitePage page) {
        action->setVisible(!websitePageUrl(page).isEmpty());
        connect(action, &QAction::triggered, this,
                [page] { QDesktopServices::openUrl(websitePageUrl(page)); });
    };
    connectPage(m_ui->actionOnline_User_Guide, WebsitePage::UserGuide);
    m_ui->pushButtonHelp->setVisible(m_ui->actionOnline_User_Guide->isVisible());
    connectPage(m_ui->actionGetting_started, WebsitePage::Learning);
    connectPage(m_ui->actionVisit_web_site, WebsitePage::Home);
}

void CMainWindow::addShortcuts()
{
    // Those of the menu work while the menu bar is hidden, too.
    for (const QAction *menu : m_ui->menuBar->actions())
        addActions(menu->menu()->actions());
    addAction(m_ui->actionCrop);

    for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Enter}) {
        connect(new QShortcut(key, this), &QShortcut::activated, this, &CMainWindow::onEnter);
    }
    connect(new QShortcut(Qt::Key_Escape, this), &QShortcut::activated, this,
            &CMainWindow::onEscape);
}

void CMainWindow::onEnter()
{
    if (CHandTool::instance().isOn()) // the user drags the picture with the space bar
        return;
    m_ui->actionGuideEdit->setChecked(false);
    m_corrections.applyCurrentCorrection();
}

void CMainWindow::onEscape()
{
    if (m_files->cancelLoading())
        returnToPresentPicture();
    else if (!m_corrections.cancelCurrentCorrection())
        m_appearance->onExitFullScreenMode();
}

// ---- State

void CMainWindow::updateActions()
{
    // Whoever waits for a picture may turn to another one.
    const bool opening = m_files->isOpening();
    const bool blocked = m_locker->isBlocking() && !opening;
    for (QWidget *widget : QList<QWidget *>{m_ui->stackedWidget, m_ui->menuBar, m_ui->toolBar})
        widget->setEnabled(!blocked);

    const bool loaded = m_engine.isPictureLoaded() && !blocked && !opening;
    const bool free = loaded && !m_corrections.isCorrectionToolActive();
    for (QAction *action : {m_ui->actionFitToZoom, m_ui->actionOneByOneZoom,
                            m_ui->actionShowGridOverlay, m_ui->actionCrop})
        action->setEnabled(loaded);
    for (QAction *action : {m_ui->actionSave_As, m_ui->actionRotate_Left, m_ui->actionRotate_Right,
                            m_ui->actionMirrorH, m_ui->actionMirrorV, m_ui->actionView_Double,
                            m_ui->actionCompareBeforeVsAfter})
        action->setEnabled(free);
    m_ui->action_Save->setEnabled(m_ui->action_Save->isVisible() && free &&
                                  m_files->isPictureChanged());
    m_ui->saveButton->setEnabled(m_ui->action_Save->isEnabled());
    const bool canLeave = m_browser && !isBrowserShown() && (free || opening);
    m_ui->action_Close->setEnabled(loaded || canLeave);
    m_ui->actionSwitchToPrevFile->setEnabled(canLeave && m_browser->hasPreviousFile());
    m_ui->actionSwitchToNextFile->setEnabled(canLeave && m_browser->hasNextFile());
    const QUndoStack *history = CUndoController::instance().stack();
    m_ui->actionUndo->setEnabled(history->canUndo() && !m_files->isLoading());
    m_ui->actionRedo->setEnabled(history->canRedo() && !m_files->isLoading());
    m_panels->setEditingEnabled(loaded);
    CHandTool::instance().setBlocked(!loaded);
}

void CMainWindow::changeCaption()
{
    const QString name = QFileInfo(m_engine.currentFilePath()).fileName();
    setWindowTitle(name.isEmpty() ? kProductName : kProductName + " - " + name);
}

void CMainWindow::showPreferences()
{
    CPreferencesDlg dialog(this, CCheckForUpdateManager::isAutoCheck(),
                           m_appearance->backgroundColor());
    connect(&dialog, &CPreferencesDlg::requestCheckForUpdate, m_updates,
            &CCheckForUpdateManager::onForceCheckForUpdate);
    connect(&dialog, &CPreferencesDlg::autoCheckForUpdateChanged, m_updates,
            &CCheckForUpdateManager::setAutoCheck);
    connect(m_updates, &CCheckForUpdateManager::checkForUpdateRequestCompleted, &dialog,
            &CPreferencesDlg::onCheckForUpdateRequestCompleted);
    connect(&dialog, &CPreferencesDlg::backgroundChanged, m_appearance,
            &WindowAppearance::setBackgroundColor);
    dialog.exec();
    m_picture->reloadSettings();
}

void CMainWindow::open(const QStringList &paths)
{
    const bool isPicture = paths.size() == 1 && !QFileInfo(paths.first()).isDir();
    if (isPicture)
        showPage(Page::Picture); // so that nothing changes when the picture comes
    else
        showPage(Page::Browser);
    show();
    m_saving->offerUnfinishedSaves();
    if (isPicture)
        m_files->openFile(QFileInfo(paths.first()).absoluteFilePath());
    else if (paths.size() > 1)
        warnOfSeveralPictures();
    else if (!paths.isEmpty())
        m_browser->openFolder(paths.first());
    else if (COnboardingDialog::shouldBeShown())
        QMetaObject::invokeMethod(this, &CMainWindow::onCorvaneOnboarding, Qt::QueuedConnection);
}

void CMainWindow::warnOfSeveralPictures()
{
    CMessageBox::warning(this,
                         tr("Sorry but this application doesn't support opening multiply images"));
}

void CMainWindow::returnToPresentPicture()
{
    updateActions();
    if (m_engine.image()) {
        if (m_browser)
            m_browser->setCurrentPicture(m_engine.currentFilePath());
        m_picture->currentMainView()->setFocus();
    } else if (!m_browser) {
        close(); // there is nothing else to do for a host
    } else if (!isBrowserShown()) {
        showPage(Page::Browser);
    }
}

bool CMainWindow::openFile(const QString &path)
{
    bool failed = false;
    const QObject wait;
    connect(m_files, &PictureFiles::openingFailed, &wait, [&] { failed = true; });
    SingleshotTimer patience(kPatienceMs);
    connect(&patience, &QTimer::timeout, this, [this] {
        if (m_files->isLoading())
            showMaximized();
    });
    patience.start();
    showPage(Page::Picture);
    m_files->openFile(path);
    waitNonBlocking([this] { return !m_files->isLoading(); }, false);
    if (m_engine.image() && isHidden())
        showMaximized();
    return !failed;
}

bool CMainWindow::openPhotoshopImage(const CJuvImageWrapperPtr &picture)
{
    if (!m_files->openPicture(picture))
        return false;
    showMaximized();
    return true;
}

void CMainWindow::openFromOutside(const QStringList &paths)
{
    if (QApplication::activeModalWidget()) {
        if (!paths.isEmpty())
            m_files->whenFree([=, this] { openFromOutside(paths); });
        return;
    }
    setWindowState((windowState() & ~Qt::WindowMinimized) | Qt::WindowActive);
    raise();
    activateWindow();
    if (paths.size() > 1)
        warnOfSeveralPictures();
    else if (!paths.isEmpty() && QFileInfo(paths.first()).isDir())
        openFolder(paths.first());
    else if (!paths.isEmpty())
        m_files->saveOldAndOpenNewFile(paths.first());
}

void CMainWindow::setSavingUnasked(bool unasked)
{
    m_files->setSavingUnasked(unasked);
}

bool CMainWindow::isImageSaved() const
{
    return m_saving->isImageSaved();
}

void CMainWindow::addCrashTests()
{
    auto *crash = new QAction(tr("Make Crash"), this);
    crash->setShortcut(QKeySequence("Ctrl+Shift+C"));
    connect(crash, &QAction::triggered, this, [] { std::raise(SIGSEGV); });
    auto *crashSaver = new QAction(tr("Crash image saver"), this);
    connect(crashSaver, &QAction::triggered, this,
            [] { CBackgroundSaver::instance().crashDaemon(); });
    addActions({crash, crashSaver}); // for the shortcut, where hosts leave no menu
    m_ui->menu_Help->insertActions(m_ui->actionAbout, {crash, crashSaver});
    m_ui->menu_Help->insertSeparator(m_ui->actionAbout);
}

void CMainWindow::onCorvaneOnboarding()
{
    COnboardingDialog(this).exec();
}

void CMainWindow::openFolder(const QString &folder)
{
    m_files->whenFree([=, this] {
        if (showPage(Page::Browser))
            m_browser->openFolder(folder);
    });
}

QList<IViewInterface *> CMainWindow::imageViews() const
{
    return m_picture->imageViews();
}

void CMainWindow::setClosingEnabled(bool enabled)
{
    m_closingEnabled = enabled;
    if (enabled && std::exchange(m_closeWhenEnabled, false))
        QMetaObject::invokeMethod(this, &QWidget::close, Qt::QueuedConnection);
}

// ---- Events

void CMainWindow::closeEvent(QCloseEvent *event)
{
    m_closeWhenEnabled = !m_closingEnabled;
    if (!m_closingEnabled || !m_files->prepareToQuit()) {
        event->ignore();
        return;
    }
    m_files->cancelLoading();
    m_panels->saveDocksSettings();
    m_appearance->save();
    event->accept();
}

void CMainWindow::changeEvent(QEvent *event)
{
    QMainWindow::changeEvent(event);
    if (event->type() != QEvent::LanguageChange)
        return;
    m_ui->retranslateUi(this);
    m_appearance->retranslate();
    m_picture->retranslate();
    m_panels->retranslate();
    if (m_browser) {
        m_browser->retranslate();
        m_ui->action_Close->setToolTip(m_browser->returnText());
    }
    changeCaption();
}

void CMainWindow::resizeEvent(QResizeEvent *event)
{
    QMainWindow::resizeEvent(event);
    m_ui->dockWidgetSettings->adjustDockHeight();
}

void CMainWindow::showEvent(QShowEvent *event)
{
    QMainWindow::showEvent(event);
    m_appearance->onShown();
    if (std::exchange(m_firstShow, false))
        emit firstTimeShowed();
}

// While the space bar is held over the picture, the mouse drags it, whatever tool is open. Anywhere
// else the key belongs to the control that has the focus.
bool CMainWindow::eventFilter(QObject *watched, QEvent *event)
{
    const bool isKey = event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease;
    if (!isKey || static_cast<QKeyEvent *>(event)->key() != Qt::Key_Space || !isActiveWindow() ||
        !m_corrections.isCorrectionToolActive())
        return QMainWindow::eventFilter(watched, event);
    const bool isPress = event->type() == QEvent::KeyPress;
    if (isPress && !CHandTool::instance().isOn() && !m_picture->isUnderMouse())
        return false;
    CHandTool::instance().onSpacebarEvent(static_cast<QKeyEvent *>(event), true);
    return CHandTool::instance().isOn();
}

// ---- Undo steps

QByteArray CMainWindow::serializeExclusive()
{
    QByteArray data;
    QDataStream(&data, QIODevice::WriteOnly) << qint32(m_picture->isSideBySide());
    return data;
}

void CMainWindow::deserializeExclusive(const QByteArray &data, bool, const QString &)
{
    QDataStream stream(data);
    qint32 page = 0;
    stream >> page;
    if (stream.status() == QDataStream::Ok)
        m_picture->setSideBySide(page == 1);
}
