#include "mainwindow.h"

#include "browserpage.h"
#include "corrections/correctionmodulehost.h"
#include "editor/beforeafterview.h"
#include "editor/handtool.h"
#include "editor/undocontroller.h"
#include "editor/viewsettings.h"
#include "editorpanels.h"
#include "helpmenu.h"
#include "kit/messagebox.h"
#include "onboarding/onboardingdialog.h"
#include "online/checkforupdatemanager.h"
#include "openedfile.h"
#include "pictureopening.h"
#include "picturepage.h"
#include "picturesaving.h"
#include "platform/silentshares.h"
#include "platform/windowmanager.h"
#include "preferencesdlg.h"
#include "processing/iprocessengine.h"
#include "ui_mainwindow.h"
#include "uilocker.h"
#include "utils/productname.h"
#include "utils/singleshottimer.h"
#include "utils/waiting.h"
#include "windowappearance.h"

#include <QCloseEvent>
#include <QFileInfo>
#include <QScopedValueRollback>
#include <QSessionManager>
#include <QTimer>
#include <QWindow>

namespace {

constexpr int kPatienceMs = 500; // before an empty window is better than none

} // namespace

bool CMainWindow::isBrowserShown() const
{
    return m_ui->stackedWidget->currentWidget() == m_browser;
}

bool CMainWindow::showPage(Page page)
{
    const bool isPicture = page == Page::Picture;
    if (!isPicture && (m_engine.image() || m_opening->isLoading()))
        return m_opening->closeOpenedFile(); // which calls this again when the user agrees

    // The panels never show beside the thumbnails, which would change their size.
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

bool CMainWindow::hasKeyboard() const
{
    return isActiveWindow() || m_ui->dockWidgetSettings->isActiveWindow();
}

bool CMainWindow::isToolOpen() const
{
    return m_corrections.isCorrectionToolActive() || m_ui->actionGuideEdit->isChecked();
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
    if (!keepPresentPicture() && !m_corrections.cancelCurrentCorrection())
        m_appearance->onExitFullScreenMode();
}

// ---- State

void CMainWindow::updateActions()
{
    // While a picture loads, the user may open another one.
    const bool opening = m_opening->isOpening();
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
                                  m_opening->isPictureChanged());
    m_ui->saveButton->setEnabled(m_ui->action_Save->isEnabled());
    const bool canLeave = m_browser && !isBrowserShown() && (free || opening);
    m_ui->action_Close->setEnabled(loaded || canLeave);
    m_ui->actionSwitchToPrevFile->setEnabled(canLeave && m_browser->hasPreviousFile());
    m_ui->actionSwitchToNextFile->setEnabled(canLeave && m_browser->hasNextFile());
    const QUndoStack *history = CUndoController::instance().stack();
    m_ui->actionUndo->setEnabled(history->canUndo() && !m_opening->isLoading());
    m_ui->actionRedo->setEnabled(history->canRedo() && !m_opening->isLoading());
    m_panels->setEditingEnabled(loaded);
    CHandTool::instance().setBlocked(!loaded);
}

void CMainWindow::changeCaption()
{
    const QString name = QFileInfo(m_openedFile->path()).fileName();
    setWindowTitle(name.isEmpty() ? kProductName : kProductName + " - " + name);
}

void CMainWindow::showPreferences()
{
    CPreferencesDlg dialog(this, CCheckForUpdateManager::isAutoCheck(), ViewSettings::background());
    connect(&dialog, &CPreferencesDlg::requestCheckForUpdate, m_help->updates(),
            &CCheckForUpdateManager::onForceCheckForUpdate);
    connect(&dialog, &CPreferencesDlg::autoCheckForUpdateChanged, m_help->updates(),
            &CCheckForUpdateManager::setAutoCheck);
    connect(m_help->updates(), &CCheckForUpdateManager::checkForUpdateRequestCompleted, &dialog,
            &CPreferencesDlg::onCheckForUpdateRequestCompleted);
    connect(&dialog, &CPreferencesDlg::backgroundChanged, m_appearance,
            &WindowAppearance::setBackgroundColor);
    dialog.exec();
    m_picture->reloadSettings();
}

void CMainWindow::open(const QStringList &paths)
{
    const bool isPicture = paths.size() == 1 && !isFolder(paths.first());
    // At once, so that nothing moves when the picture is loaded.
    showPage(isPicture ? Page::Picture : Page::Browser);
    show();
    m_saving->offerUnfinishedSaves();
    if (isPicture)
        m_opening->openFile(QFileInfo(paths.first()).absoluteFilePath());
    else if (paths.size() > 1)
        warnOfSeveralPictures();
    else if (!paths.isEmpty())
        m_browser->openFolder(paths.first());
}

void CMainWindow::showOnboardingIfNeeded()
{
    if (!COnboardingDialog::shouldBeShown())
        return;
    if (!m_opening->isOpening())
        return m_help->showWelcomeAtStart();
    auto *const wait = new QObject(this); // until the picture shows, or can't
    const auto welcome = [=, this] {
        wait->deleteLater();
        m_help->showWelcomeAtStart();
    };
    connect(m_opening, &PictureOpening::pictureShown, wait, welcome);
    connect(m_opening, &PictureOpening::openingFailed, wait, welcome);
}

void CMainWindow::warnOfSeveralPictures()
{
    CMessageBox::warning(this,
                         tr("Sorry but this application doesn't support opening multiply images"));
}

bool CMainWindow::keepPresentPicture()
{
    const bool wasLoading = m_opening->cancelLoading();
    if (wasLoading)
        returnToPresentPicture();
    return wasLoading;
}

void CMainWindow::returnToPresentPicture()
{
    updateActions();
    if (m_engine.image()) {
        if (m_browser)
            m_browser->setCurrentPicture(m_openedFile->path());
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
    connect(m_opening, &PictureOpening::openingFailed, &wait, [&] { failed = true; });
    SingleshotTimer patience(kPatienceMs);
    connect(&patience, &QTimer::timeout, this, [this] {
        if (m_opening->isLoading())
            showMaximized();
    });
    patience.start();
    showPage(Page::Picture);
    m_opening->openFile(path);
    waitNonBlocking([this] { return !m_opening->isLoading(); }, false);
    if (m_engine.image() && m_firstShow) // else it is visible already, or was closed meanwhile
        showMaximized();
    return !failed;
}

bool CMainWindow::openPhotoshopImage(const CJuvImageWrapperPtr &picture)
{
    if (!m_opening->openPicture(picture))
        return false;
    showMaximized();
    return true;
}

void CMainWindow::openFromOutside(const QStringList &paths)
{
    setWindowState((windowState() & ~Qt::WindowMinimized) | Qt::WindowActive);
    bringToFront(*windowHandle()); // an open dialog comes with it, and shows why nothing opens
    if (paths.size() > 1)
        m_opening->whenFree([this] { warnOfSeveralPictures(); });
    else if (!paths.isEmpty() && isFolder(paths.first()))
        openFolder(paths.first());
    else if (!paths.isEmpty())
        m_opening->saveOldAndOpenNewFile(paths.first());
}

void CMainWindow::setSavingUnasked(bool unasked)
{
    m_opening->setSavingUnasked(unasked);
}

bool CMainWindow::isImageSaved() const
{
    return m_saving->isImageSaved();
}

void CMainWindow::onSessionEnding(QSessionManager &session)
{
    // The changes of an open tool only count as such once they are applied.
    const bool mayLose = m_opening->isPictureChanged() || m_corrections.isCorrectionToolActive() ||
                         m_saving->hasUnsavedFiles();
    if (!mayLose || !session.allowsInteraction())
        return; // the window is closed later, when nobody can be asked any more
    bringToFront(*windowHandle());
    if (!m_opening->isFree() || !close())
        session.cancel();
}

void CMainWindow::addCrashTests()
{
    m_help->addCrashTests();
}

void CMainWindow::openFolder(const QString &folder)
{
    m_opening->whenFree([=, this] {
        if (showPage(Page::Browser))
            m_browser->openFolder(folder);
    });
}

QList<IViewInterface *> CMainWindow::imageViews() const
{
    return m_picture->imageViews();
}

// ---- Events

void CMainWindow::closeEvent(QCloseEvent *event)
{
    const QScopedValueRollback closing(m_isClosing, true);
    m_panels->onWindowClosing();
    if (!m_opening->prepareToQuit()) {
        event->ignore();
        return;
    }
    m_opening->cancelLoading();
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

bool CMainWindow::focusNextPrevChild(bool next)
{
    const QWidget *focused = focusWidget();
    QWidget *picture = m_picture->currentMainView();
    if (!focused || focused->isVisible() || !picture->isVisible())
        return QMainWindow::focusNextPrevChild(next);
    picture->setFocus();
    return true;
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

bool CMainWindow::eventFilter(QObject *watched, QEvent *event)
{
    // Qt would take a second request to quit as the answer to the question about changes.
    if (m_isClosing && (event->type() == QEvent::Quit ||
                        (event->type() == QEvent::Close && watched == windowHandle()))) {
        event->ignore();
        return true;
    }
    // Qt would find no window to close, but this one would still show once its picture is loaded.
    if (event->type() == QEvent::Quit && m_firstShow)
        return m_opening->cancelLoading();

    // An open list or menu gets all keys, which would otherwise be shortcuts of the window below.
    if (event->type() == QEvent::ShortcutOverride && QApplication::activePopupWidget())
        event->accept();

    // While the space bar is held over the picture, the mouse drags it, whatever tool is open.
    // Anywhere else the key belongs to the control that has the focus.
    const bool isKey = event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease;
    if (!isKey || static_cast<QKeyEvent *>(event)->key() != Qt::Key_Space || !hasKeyboard() ||
        !isToolOpen())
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
    return writeValues(qint32(m_picture->isSideBySide()));
}

void CMainWindow::deserializeExclusive(const QByteArray &data, bool, const QString &)
{
    if (const auto page = readValues<qint32>(data))
        m_picture->setSideBySide(std::get<0>(*page) == 1);
}
