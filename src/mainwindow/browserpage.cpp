#include "browserpage.h"

#include "bridge/imageformats.h"
#include "browser/files/filedatamodel.h"
#include "browser/files/filedatamodelproxy.h"
#include "browser/thumbnails/qimagediskcache.h"
#include "browser/views/recentitems.h"
#include "browserbar.h"
#include "browserstorage.h"
#include "controls/buttons.h"
#include "filesnavigator.h"
#include "kit/messagebox.h"
#include "kit/nativedialogs.h"
#include "openedfile.h"
#include "pagetriangle.h"
#include "platform/silentshares.h"
#include "ui_browserpage.h"
#include "utils/storagelocation.h"

#include <QDir>
#include <QFileInfo>
#include <QGuiApplication>
#include <QShortcut>
#include <QStandardPaths>

using namespace JUV_NAMESPACE;

namespace {

constexpr int kFullScreenButtonWidth = 39;
constexpr int kFoldersWidth = 240;
constexpr int kThumbnailsWidth = 200; // at least, or they would be all frame

bool isSameFolder(const QString &first, const QString &second)
{
    return pathKeyOf(QFileInfo(first)) == pathKeyOf(QFileInfo(second));
}

// The folder itself or the nearest one above it that exists; empty when there is none.
QString nearestExistingFolder(const QString &path)
{
    QString folder = path.isEmpty() ? QString() : QDir::cleanPath(path);
    while (!folder.isEmpty() && !isFolder(folder)) {
        const QString parent = QFileInfo(folder).path();
        folder = parent == folder ? QString() : parent;
    }
    return folder;
}

QString pictureFolder()
{
    const QStringList candidates{
        CStorageLocation::getSamplePicturesLocation(),
        QStandardPaths::writableLocation(QStandardPaths::PicturesLocation),
        QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation),
    };
    for (const QString &folder : candidates) {
        if (isFolder(folder))
            return folder;
    }
    return QDir::homePath();
}

void setUpPageButton(CHiDpiPaletteToolButton &button, const QString &icon)
{
    const QString name = ":/icons/leftToolBar/" + icon + "_%1.svg";
    setButtonIconSet(button, name.arg("idle"), name.arg("hover"), {}, name.arg("down"));
    button.setIconSize({30, 30});
    button.setTextColor(Qt::white);
    button.setAttribute(Qt::WA_Hover);
}

} // namespace

BrowserPage::BrowserPage(const OpenedFile &picture, QAction *open, QAction *openFolder,
                         QAction *fullScreen)
    : m_ui(std::make_unique<Ui::BrowserPage>()),
      m_picture(picture),
      m_open(open),
      m_openFolder(openFolder),
      m_thumbnailCache(openThumbnailCache()),
      m_recentFiles(new CRecentItems("recent-files", CRecentItems::Files, this)),
      m_recentFolders(new CRecentItems("recent-folders", CRecentItems::Folders, this))
{
    m_ui->setupUi(this);
    m_recentOrder = new CRecentFilesSortModel(m_ui->recentFilesView);
    m_pageTriangle = new CTriangleSignWidget(m_ui->leftToolbar);
    const Ui::BrowserPage &ui = *m_ui;
    auto *order = new CImageBrowserSortModel(ui.imageBrowserView);
    ui.imageBrowserView->setModel(order);
    ui.recentFilesView->setModel(m_recentOrder);
    ui.recentFilesView->setFileEventReactions(
        {CThumbnailsView::RemoveMissingFiles | CThumbnailsView::FollowRenamedFiles});
    ui.imageBrowserPage->setStretchFactor(1, 1); // the folders keep their width
    ui.imageBrowserPage->setSizes({kFoldersWidth, 1000});
    ui.imageBrowserPage->setCollapsible(1, false);
    ui.imageBrowserView->setMinimumWidth(kThumbnailsWidth);
    ui.imageBrowserView->setUsualWidthBeside(kFoldersWidth + ui.imageBrowserPage->handleWidth());
    m_bar = new BrowserBar(ui.imageBrowserPageToolbar, ui.sortButtonLayout, order);
    auto *fullScreenButton = new QToolButton;
    fullScreenButton->setDefaultAction(fullScreen);
    fullScreenButton->setFixedWidth(kFullScreenButtonWidth);
    ui.imageBrowserPageToolbarLayout->addWidget(fullScreenButton);

    connectThumbnails(ui.imageBrowserView);
    connectThumbnails(ui.recentFilesView);
    connectFolderView();
    connectNavigator();
    connectRecentLists();
    createLeftToolbar();
    connectRefreshing();
    retranslate();
}

BrowserPage::~BrowserPage()
{
    for (CThumbnailsView *view : {m_ui->imageBrowserView, m_ui->recentFilesView})
        view->setDiskCache(nullptr);
    delete m_navigator; // before the views, whose models it uses
}

void BrowserPage::connectRecentLists()
{
    connect(m_recentFiles, &CRecentItems::openRecentItem, this,
            &BrowserPage::onUserWantsToOpenFile);
    connect(m_recentFolders, &CRecentItems::openRecentItem, this,
            &BrowserPage::requestToOpenFolder);
}

/// The system doesn't report all changes on a disk.
void BrowserPage::connectRefreshing()
{
    connect(new QShortcut(Qt::Key_F5, this), &QShortcut::activated, this, &BrowserPage::refresh);
    connect(qApp, &QGuiApplication::applicationStateChanged, this,
            [this](Qt::ApplicationState state) {
                if (state == Qt::ApplicationActive)
                    refresh();
            });
    connect(m_ui->dirView->model(), &QAbstractItemModel::rowsInserted, this,
            [this](const QModelIndex &parent) {
                if (parent.isValid())
                    return;
                if (!isShowingFolders()) // some may be on the new disk
                    updateRecentFiles();
                refresh();
            });
}

void BrowserPage::createLeftToolbar()
{
    const Ui::BrowserPage &ui = *m_ui;
    setUpPageButton(*ui.imageBrowserButton, "image_browser");
    setUpPageButton(*ui.recentImagesButton, "recent_files");
    ui.imageBrowserButton->setChecked(true);
    connect(ui.imageBrowserButton, &QToolButton::toggled, this,
            &BrowserPage::switchFileBrowserView);
    connect(ui.openImageButton, &QToolButton::clicked, m_open, &QAction::trigger);
    connect(ui.openFolderButton, &QToolButton::clicked, m_openFolder, &QAction::trigger);
    for (QWidget *watched :
         QList<QWidget *>{ui.imageBrowserButton, ui.recentImagesButton, ui.imageBrowserPageToolbar})
        watched->installEventFilter(this);
    switchFileBrowserView();
}

void BrowserPage::connectFolderView()
{
    const Ui::BrowserPage &ui = *m_ui;
    connect(ui.dirView, &DirTreeView::navigationRequested, this, [this](const QString &folder) {
        if (m_picture.path().isEmpty()) // else only the tree has lost it, maybe for a moment
            setImageBrowserLocalDir(folder);
    });
    connect(ui.dirView, &DirTreeView::volumeWasLost, this, [this](const QString &folder) {
        setImageBrowserLocalDir(folder, SetLocalDirNoRecent);
    });
    connect(ui.localDrivePath, &CFolderPathCtrl::linkActivated, this,
            [this](const QUrl &folder) { openFolder(folder.toLocalFile()); });
    connect(ui.imageBrowserView, &CThumbnailsView::folderWasRenamed, this,
            &BrowserPage::onFolderRenamed);
    connect(ui.imageBrowserView, &CThumbnailsView::folderWasRemoved, this,
            &BrowserPage::onFolderRemoved);
    connect(ui.recentFilesView, &CThumbnailsView::fileWasRemoved, this,
            [this] { m_recentFiles->removeMissingItems(); });
    // Queued, so that the thumbnails have followed a renamed folder by then.
    connect(&m_picture, &OpenedFile::moved, this, &BrowserPage::followPicture,
            Qt::QueuedConnection);
}

void BrowserPage::connectThumbnails(CThumbnailsView *view)
{
    m_bar->addView(view);
    view->setDiskCache(m_thumbnailCache.get());
    connect(view, &CThumbnailsView::requestToOpenFile, this, &BrowserPage::onUserWantsToOpenFile);
    connect(view, &CThumbnailsView::updateSelection, this, &BrowserPage::updateShownPath);
    connect(view, &CThumbnailsView::fileWasRenamed, this, &BrowserPage::onFileRenamed);
}

void BrowserPage::connectNavigator()
{
    m_navigator = new CMainWindowFilesNavigator(*m_ui->imageBrowserView->model(), this);
    connect(m_navigator, &CMainWindowFilesNavigator::neighboursChanged, this,
            &BrowserPage::neighboursChanged);
}

bool BrowserPage::hasPreviousFile() const
{
    return !m_navigator->previousFile().isEmpty();
}

bool BrowserPage::hasNextFile() const
{
    return !m_navigator->nextFile().isEmpty();
}

void BrowserPage::openPreviousFile()
{
    emit requestToOpenFile(m_navigator->previousFile(), false);
}

void BrowserPage::openNextFile()
{
    emit requestToOpenFile(m_navigator->nextFile(), false);
}

QString BrowserPage::counterText() const
{
    return m_navigator->counterText();
}

void BrowserPage::setRecentMenus(QAction *files, QAction *folders)
{
    for (const auto &[action, menu] :
         {std::pair(files, m_recentFiles), std::pair(folders, m_recentFolders)}) {
        action->setMenu(menu);
        menu->rebuildMenu(); // which disables the action while the menu is empty
    }
}

void BrowserPage::updateRecentMenus()
{
    m_recentFiles->removeMissingItems();
    m_recentFolders->removeMissingItems();
}

void BrowserPage::retranslate()
{
    const Ui::BrowserPage &ui = *m_ui;
    m_ui->retranslateUi(this);
    m_bar->retranslate();
    ui.recentFilesView->setEmptyText(tr("You have no image history yet"));
    ui.imageBrowserView->setEmptyText(tr("No image found in current directory"));
    ui.imageBrowserView->setForeignNamesText(
        tr("Some pictures in this folder can't be shown, because their names aren't UTF-8. Please "
           "rename them in the file manager."));
    ui.openImageButton->setToolTip(m_open->toolTip());
    ui.openFolderButton->setToolTip(m_openFolder->toolTip());
}

QString BrowserPage::returnText() const
{
    return isShowingFolders() ? tr("Return to image browser") : tr("Return to recent images");
}

// ---- The two pages

bool BrowserPage::isShowingFolders() const
{
    return m_ui->imageBrowserButton->isChecked();
}

CThumbnailsView *BrowserPage::shownView() const
{
    const Ui::BrowserPage &ui = *m_ui;
    return isShowingFolders() ? ui.imageBrowserView : ui.recentFilesView;
}

void BrowserPage::switchFileBrowserView()
{
    const Ui::BrowserPage &ui = *m_ui;
    const bool folders = isShowingFolders();
    ui.imageBrowserStackedWidget->setCurrentWidget(folders ? ui.imageBrowserPage
                                                           : ui.recentFilesPage);
    ui.openImageButton->setVisible(!folders);
    ui.openFolderButton->setVisible(folders);
    m_bar->setSortingVisible(folders);
    ui.imageBrowserButton->setOpacityFactor(folders ? 1.0 : 0.6);
    ui.recentImagesButton->setOpacityFactor(folders ? 0.6 : 1.0);
    placePageTriangle();
    if (!folders)
        updateRecentFiles();
    updateShownPath();
}

void BrowserPage::placePageTriangle()
{
    const Ui::BrowserPage &ui = *m_ui;
    const QToolButton *button = isShowingFolders() ? ui.imageBrowserButton : ui.recentImagesButton;
    m_pageTriangle->move(ui.leftToolbar->width() - m_pageTriangle->width(),
                         button->y() + button->iconSize().height() - m_pageTriangle->height());
    m_pageTriangle->raise();
}

bool BrowserPage::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::Move)
        placePageTriangle();
    if (event->type() == QEvent::Resize && watched == m_ui->imageBrowserPageToolbar)
        updateShownPath();
    return QWidget::eventFilter(watched, event);
}

void BrowserPage::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    if (!m_firstShown)
        QMetaObject::invokeMethod(this, &BrowserPage::onFirstShown, Qt::QueuedConnection);
}

QString BrowserPage::shownPath() const
{
    const QModelIndexList selected = shownView()->selectionModel()->selectedIndexes();
    if (!selected.isEmpty())
        return selected.first().data(CFileDataModel::SourcePathRole).toString();
    return isShowingFolders() ? m_currentDir : QString();
}

void BrowserPage::updateShownPath()
{
    const Ui::BrowserPage &ui = *m_ui;
    constexpr int kSpacers = 15 + 15 + 25 + kFullScreenButtonWidth;
    const QToolButton *open = isShowingFolders() ? ui.openFolderButton : ui.openImageButton;
    ui.localDrivePath->setPath(shownPath(), ui.imageBrowserPageToolbar->width() - m_bar->width() -
                                                open->sizeHint().width() - kSpacers);
}

void BrowserPage::updateRecentFiles()
{
    syncRecentFilesView(*m_ui->recentFilesView, *m_recentOrder, *m_recentFiles);
}

void BrowserPage::refresh()
{
    if (isVisible())
        shownView()->refresh();
}

// ---- Between browser and picture

void BrowserPage::onFirstShown()
{
    scrollToSelection();
    m_firstShown = true;
    if (!m_currentDir.isEmpty())
        m_ui->dirView->expandToFolder(m_currentDir);
}

void BrowserPage::returnFromPicture()
{
    m_navigator->setCurrentFile({});
    if (m_currentDir.isEmpty())
        setImageBrowserLocalDir({}, SetLocalDirNoRecent);
    else
        m_ui->dirView->expandToFolder(m_currentDir); // the tree may have lost it for a moment
    updateRecentFiles();
    scrollToSelection();
    shownView()->setFocus();
}

void BrowserPage::selectPicture(const QString &path)
{
    setImageBrowserLocalDir(QFileInfo(path).absolutePath());
    // Also drops the earlier selection, or the next key would act on it.
    for (CThumbnailsView *view : {m_ui->imageBrowserView, m_ui->recentFilesView})
        view->selectFile(path);
}

void BrowserPage::scrollToSelection()
{
    for (const QModelIndex &index : shownView()->selectionModel()->selectedIndexes())
        shownView()->scrollTo(index);
}

void BrowserPage::onUserWantsToOpenFile(const QString &path)
{
    if (mayTouch(path) && QFileInfo(path).isReadable()) {
        emit requestToOpenFile(path, true);
        return;
    }
    CMessageBox::warning(window(),
                         tr("The selected image could not be found. Please check that the file was "
                            "not moved and that the disk is connected."));
    updateRecentFiles();
    setImageBrowserLocalDir(m_currentDir);
}

void BrowserPage::onPictureOpened(const QString &path, bool addToRecentFiles)
{
    if (addToRecentFiles)
        m_recentFiles->addItem(path);
    m_navigator->forgetPassedOver();
    m_navigator->setCurrentFile(path);
    setImageBrowserLocalDir(QFileInfo(path).absolutePath());
}

void BrowserPage::onPictureChanged()
{
    if (m_recentFiles->items().value(0) != m_picture.path())
        m_recentFiles->addItem(m_picture.path());
}

void BrowserPage::setCurrentPicture(const QString &path)
{
    if (isSameFolder(QFileInfo(path).absolutePath(), m_currentDir))
        m_navigator->setCurrentFile(path);
}

void BrowserPage::pauseReading(bool isPaused)
{
    for (CThumbnailsView *view : {m_ui->imageBrowserView, m_ui->recentFilesView})
        view->pauseReading(isPaused);
}

void BrowserPage::passOver(const QString &path)
{
    m_navigator->passOver(path);
}

// ---- Folders

QString BrowserPage::defaultImageBrowserDir() const
{
    const QString folder = nearestExistingFolder(
        m_currentDir.isEmpty() ? m_recentFolders->latestItem() : m_currentDir);
    return folder.isEmpty() ? pictureFolder() : folder;
}

void BrowserPage::setImageBrowserLocalDir(const QString &newDir, SetLocalDirFlags flags)
{
    const Ui::BrowserPage &ui = *m_ui;
    if (newDir == m_currentDir && !mayTouch(newDir))
        return; // the pictures of a silent share stay
    const QString folder = isFolder(newDir) ? newDir : defaultImageBrowserDir();
    if (folder.isEmpty()) {
        m_currentDir.clear();
        ui.dirView->selectionModel()->clear();
        ui.imageBrowserView->clear();
        ui.localDrivePath->setMessage(tr("No path defined"));
        return;
    }
    if (!m_currentDir.isEmpty() && isSameFolder(folder, m_currentDir))
        return;
    m_currentDir = QDir::cleanPath(folder);
    if (flags == SetLocalDirAddToRecent)
        m_recentFolders->addItem(m_currentDir);
    ui.dirView->expandToFolder(m_currentDir);
    ui.imageBrowserView->showFolder(m_currentDir);
    updateShownPath();
}

QString BrowserPage::askForFolder() const
{
    const QString title = m_openFolder->text().section("...", 0, 0);
    const QStringList patterns = CeUtils::nameFiltersFromExtensions(
        CeUtils::extensionsForFormats(CeUtils::editableFileFormats()));
    return CNativeDialogs::instance().getFileBrowserDirectory(
        window(), title, defaultImageBrowserDir(), patterns.join(' '));
}

void BrowserPage::openFolder(const QString &folder)
{
    if (!isFolder(folder)) {
        CMessageBox::warning(window(),
                             tr("The selected folder could not be found. Please check that the "
                                "folder was not moved and that the disk is connected."));
        m_recentFolders->removeMissingItems();
        return;
    }
    m_ui->imageBrowserButton->setChecked(true);
    setImageBrowserLocalDir(folder);
}

// ---- What happens on disk

void BrowserPage::onFolderRenamed(const QFileInfo &oldFolder, const QFileInfo &newFolder)
{
    m_recentFolders->renameItem(oldFolder.absoluteFilePath(), newFolder.absoluteFilePath());
    m_currentDir = newFolder.absoluteFilePath(); // the thumbnails have followed it
    m_ui->dirView->expandToFolder(m_currentDir);
    updateShownPath();
}

void BrowserPage::onFolderRemoved(const QFileInfo &folder)
{
    m_recentFolders->removeMissingItems();
    const bool isAway = m_recentFolders->isAway(folder.absoluteFilePath());
    if (isSameFolder(m_currentDir, folder.absoluteFilePath()))
        setImageBrowserLocalDir({}, isAway ? SetLocalDirNoRecent : SetLocalDirAddToRecent);
}

void BrowserPage::onFileRenamed(const QFileInfo &oldFile, const QFileInfo &newFile)
{
    const QString oldPath = oldFile.absoluteFilePath();
    const QString newPath = newFile.absoluteFilePath();
    if (shownPath() == newPath) // with their folder, thousands may be renamed
        updateShownPath();
    renameRecentFile(oldPath, newPath);
    emit fileWasRenamed(oldPath, newPath);
}

void BrowserPage::renameRecentFile(const QString &oldPath, const QString &newPath)
{
    if (m_recentFiles->renameItem(oldPath, newPath))
        m_recentOrder->setRecentFiles(m_recentFiles->items());
}

/// While a picture is open, the browser leaves its folder only when that is removed. The same
/// folder may come back, or another may take its place.
void BrowserPage::followPicture(const QString &formerPath)
{
    const QString path = m_picture.path();
    if (path.isEmpty())
        return;
    renameRecentFile(formerPath, path);
    m_navigator->setCurrentFile(path);
    const QString folder = QFileInfo(path).path();
    if (isFolder(folder)) // else it has gone again; if it stays away, that is reported next
        setImageBrowserLocalDir(folder);
}
