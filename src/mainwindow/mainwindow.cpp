#include "mainwindow.h"

#include "browserpage.h"
#include "corrections/basecorrectionmodule.h"
#include "corrections/correctionmodulehost.h"
#include "editor/handtool.h"
#include "editor/undocontroller.h"
#include "editorpanels.h"
#include "kit/aboutdlg.h"
#include "kit/websitepages.h"
#include "kit/windowhelpers.h"
#include "picturecommands.h"
#include "picturefiles.h"
#include "pictureviews.h"
#include "processing/iccprofile.h"
#include "processing/iprocessengine.h"
#include "ui_mainwindow.h"
#include "utils/productname.h"
#include "windowappearance.h"

#include <QCloseEvent>
#include <QDataStream>
#include <QDesktopServices>
#include <QFileInfo>
#include <QShortcut>

using namespace JUV_NAMESPACE;

CMainWindow::CMainWindow(IProcessEngine &engine, CCorrectionModuleHost &corrections,
                         ApplicationMode mode)
    : m_ui(std::make_unique<Ui::MainWindow>()), m_corrections(corrections)
{
    m_ui->setupUi(this);
    m_context.reset(new WindowContext{*this, *m_ui, engine, corrections, mode});
    m_appearance = new WindowAppearance(*m_context);
    m_views = new PictureViews(*m_context, this);
    m_panels = new EditorPanels(*m_context, m_views->ruler());
    m_files = new PictureFiles(*m_context);
    m_commands = new PictureCommands(*m_context);
    m_browser = new BrowserPage(*m_context);

    CUndoController &undo = CUndoController::instance();
    undo.setProcessEngine(&engine);
    undo.registerObject(this);
    undo.registerObject(&engine);
    undo.registerObject(&corrections);
    connect(&engine, &IProcessEngine::transformOutParamsChanged, &undo,
            &CUndoController::onUpdateLastCommand);

    addCorrectionModules();
    connectParts();
    connectActions();
    m_ui->bottomToolBar->addWidget(m_ui->bottomWidget);
    m_ui->bottomToolBar->setVisible(!m_context->isStandalone());
    m_ui->menuBar->setVisible(m_context->isStandalone());
    setAcceptDrops(true);
    m_browser->showImageBrowserPage();
    updateActions();
    changeCaption();
    qApp->installEventFilter(this);
}

CMainWindow::~CMainWindow()
{
    CUndoController &undo = CUndoController::instance();
    undo.unregisterObject(this);
    undo.unregisterObject(&m_context->engine);
    undo.unregisterObject(&m_corrections);
}

void CMainWindow::addCorrectionModules()
{
    m_corrections.setAfterScene(m_views->afterScene());
    m_ui->settingsWidget->addCorrectionModules(&m_corrections);
}

void CMainWindow::connectParts()
{
    connect(m_files, &PictureFiles::aboutToReset, this, [this] {
        if (!m_browser->isShown())
            m_panels->saveDocksSettings();
        m_views->resetForNewImage();
    });
    connect(m_files, &PictureFiles::pictureOpened, this, [this] {
        m_ui->toolBar->show();
        m_views->showPicture();
        m_panels->setEditorDocksVisible(true);
    });
    connect(m_files, &PictureFiles::pictureClosed, this, [this] {
        m_panels->setEditorDocksVisible(false);
        m_browser->showImageBrowserPage();
    });
    connect(m_files, &PictureFiles::captionChanged, this, &CMainWindow::changeCaption);
    connect(m_files, &PictureFiles::pictureChangedChanged, this, &CMainWindow::updateActions);
    connect(m_panels, &EditorPanels::resetAllRequested, m_commands, &PictureCommands::onResetAll);
    connect(m_browser, &BrowserPage::requestToOpenFile, m_files,
            &PictureFiles::saveOldAndOpenNewFile);
    connect(&m_corrections, &ICorrectionModuleHost::correctionOrModuleStateIsChanged, this,
            &CMainWindow::updateActions);
}

void CMainWindow::connectActions()
{
    connect(m_ui->action_Open, &QAction::triggered, m_files,
            [this] { m_files->saveOldAndOpenNewFile(); });
    connect(m_ui->action_Save, &QAction::triggered, m_files, &PictureFiles::saveOpenedFile);
    connect(m_ui->actionSave_As, &QAction::triggered, m_files,
            [this] { m_files->saveOpenedFileAs(); });
    connect(m_ui->action_Close, &QAction::triggered, m_files, &PictureFiles::closeOpenedFile);
    connect(m_ui->action_Exit, &QAction::triggered, this, &QWidget::close);
    connect(m_ui->actionAbout, &QAction::triggered, this,
            [this] { (new CAboutDlg(this))->show(); });

    const auto connectPage = [this](QAction *action, WebsitePage page) {
        action->setVisible(!websitePageUrl(page).isEmpty());
        connect(action, &QAction::triggered, this,
                [page] { QDesktopServices::openUrl(websitePageUrl(page)); });
    };
    connectPage(m_ui->actionOnline_User_Guide, WebsitePage::UserGuide);
    connectPage(m_ui->actionGetting_started, WebsitePage::Learning);
    connectPage(m_ui->actionVisit_web_site, WebsitePage::Home);

    const auto forward = [this](const QPushButton *button, QAction *action) {
        connect(button, &QPushButton::clicked, action, &QAction::trigger);
    };
    forward(m_ui->pushButtonHelp, m_ui->actionOnline_User_Guide);
    forward(m_ui->pushButtonPreferences, m_ui->action_Preferences);
    forward(m_ui->cancelButton, m_ui->action_Exit);
    forward(m_ui->saveButton, m_ui->action_Save);

    // Shortcuts of the menu work while the menu bar is hidden, too.
    for (const QAction *menu : m_ui->menuBar->actions())
        addActions(menu->menu()->actions());
    addAction(m_ui->actionCrop);

    for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Enter}) {
        connect(new QShortcut(key, this), &QShortcut::activated, m_commands,
                &PictureCommands::onApplyCorrectionByEnterKey);
    }
    connect(new QShortcut(Qt::Key_Escape, this), &QShortcut::activated, this, [this] {
        if (!m_corrections.cancelCurrentCorrection())
            m_appearance->onExitFullScreenMode();
    });
}

void CMainWindow::updateActions()
{
    const bool loaded = m_context->engine.isPictureLoaded();
    const bool toolOpen = m_corrections.isCorrectionToolActive();
    const bool savable = loaded && !toolOpen && m_files->isPictureChanged();
    m_ui->action_Save->setEnabled(savable);
    m_ui->saveButton->setEnabled(savable);
    for (QAction *action : {m_ui->actionSave_As, m_ui->actionRotate_Left, m_ui->actionRotate_Right,
                            m_ui->actionMirrorH, m_ui->actionMirrorV, m_ui->actionView_Double,
                            m_ui->actionCompareBeforeVsAfter})
        action->setEnabled(loaded && !toolOpen);
    for (QAction *action : {m_ui->action_Close, m_ui->actionFitToZoom, m_ui->actionOneByOneZoom,
                            m_ui->actionShowGridOverlay, m_ui->actionCrop})
        action->setEnabled(loaded);
    CHandTool::instance().setBlocked(!loaded);

    const QUndoStack *history = CUndoController::instance().stack();
    m_ui->actionUndo->setEnabled(history->canUndo());
    m_ui->actionRedo->setEnabled(history->canRedo());
}

void CMainWindow::changeCaption()
{
    const QString name = QFileInfo(m_context->engine.currentFilePath()).fileName();
    setWindowTitle(name.isEmpty() ? kProductName : kProductName + " - " + name);
}

QList<IViewInterface *> CMainWindow::imageViews() const
{
    return m_views->imageViews();
}

void CMainWindow::setClosingEnabled(bool enabled)
{
    m_closingEnabled = enabled;
    m_ui->action_Exit->setEnabled(enabled);
}

void CMainWindow::closeEvent(QCloseEvent *event)
{
    if (!m_closingEnabled || m_files->saveImageBeforeClosing() == QMessageBox::Cancel) {
        event->ignore();
        return;
    }
    if (!m_browser->isShown())
        m_panels->saveDocksSettings();
    event->accept();
}

void CMainWindow::changeEvent(QEvent *event)
{
    QMainWindow::changeEvent(event);
    if (event->type() != QEvent::LanguageChange)
        return;
    m_ui->retranslateUi(this);
    m_panels->retranslate();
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
    WinSwitchToDarkTheme(*this);
    if (std::exchange(m_firstShow, false))
        emit firstTimeShowed();
}

bool CMainWindow::eventFilter(QObject *watched, QEvent *event)
{
    const bool isKey = event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease;
    if (!isKey || static_cast<QKeyEvent *>(event)->key() != Qt::Key_Space || !isActiveWindow() ||
        m_browser->isShown())
        return QMainWindow::eventFilter(watched, event);
    CHandTool::instance().onSpacebarEvent(static_cast<QKeyEvent *>(event),
                                          m_corrections.isCorrectionToolActive());
    return true;
}

// ---- Undo steps

QByteArray CMainWindow::serializeExclusive()
{
    QByteArray data;
    QDataStream(&data, QIODevice::WriteOnly) << m_ui->stackedWidget->currentIndex();
    return data;
}

void CMainWindow::deserializeExclusive(const QByteArray &data, bool, const QString &)
{
    QDataStream stream(data);
    qint32 page = 0;
    stream >> page;
    if (stream.status() != QDataStream::Ok)
        return;
    if (page == m_ui->stackedWidget->indexOf(m_ui->pageBeforeAfter))
        m_views->onViewDouble();
    else
        m_views->onViewSingle();
}
