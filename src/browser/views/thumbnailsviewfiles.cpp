#include "browser/files/filedatamodel.h"
#include "browser/watching/folderwatches.h"
#include "kit/messagebox.h"
#include "platform/silentshares.h"
#include "thumbnailsview.h"
#include "utils/background.h"
#include "utils/filehelpers.h"

#include <QContextMenuEvent>
#include <QDir>
#include <QGuiApplication>
#include <QMenu>
#include <QTextDocument>

// The commands of the thumbnails view, and how it follows the disk.

using namespace JUV_NAMESPACE;

namespace {

QString pathOf(const QModelIndex &index)
{
    return index.data(CFileDataModel::SourcePathRole).toString();
}

} // namespace

void CThumbnailsView::connectModel()
{
    using Model = CFileDataModel;
    using View = CThumbnailsView;
    connect(m_files, &Model::fileWasRenamed, this, &View::fileWasRenamed);
    connect(m_files, &Model::fileWillBeRemoved, this, &View::fileWillBeRemoved);
    connect(m_files, &Model::fileWasRemoved, this, &View::fileWasRemoved);
    connect(m_files, &Model::scanningWasFinished, this, &View::applyFileList);
    connect(m_files, &Model::scanningWasFinished, this, &View::selectWantedFile);
    // Painting requests the thumbnails that may be loaded, and shows when there is no picture.
    for (const auto signal :
         {&Model::thumbnailProcessingPermissionsHasChanged, &Model::scanningWasFinished})
        connect(m_files, signal, viewport(), qOverload<>(&QWidget::update));
    // Queued, as the file may be deleted while the message shows, but model and editor still use
    // it.
    connect(
        m_files, &Model::renameRefused, this,
        [this](const QString &text) { CMessageBox::warning(this, text); }, Qt::QueuedConnection);
}

void CThumbnailsView::connectWatcher()
{
    using Observer = CFileWatcherObserver;
    using View = CThumbnailsView;
    connect(&m_comparison, &QTimer::timeout, this, &View::compareWithDisk);
    connect(&m_watcher, &Observer::fileChanged, this, &View::compareLater);
    connect(&m_watcher, &Observer::fileRenamed, this, &View::onFileRenamed);
    connect(&m_watcher, &Observer::folderWasRenamed, this, &View::onFolderRenamed);
    connect(&m_watcher, &Observer::folderWasRemoved, this, &View::onFolderRemoved);
    connect(&m_watcher, &Observer::volumeQueryRemove, this, &View::onVolumeQueryRemove);
    connect(&m_watcher, &Observer::volumeQueryRemoveFailed, viewport(),
            qOverload<>(&QWidget::update));
}

// ---- What it shows

void CThumbnailsView::clear()
{
    selectionModel()->clearCurrentIndex(); // gives a picture the name that the user is typing
    m_fileList.reset();
    m_changedFiles.clear();
    m_comparedFiles.reset(); // which may hang on a share
    m_wantedFile.clear();
    m_folder.clear();
    showNotice(false);
    m_watcher.setFolders({});
    m_files->clear();
}

void CThumbnailsView::showFolder(const QString &folder)
{
    clear();
    if (folder.isEmpty())
        return;
    pauseReading(false);
    m_watcher.setFolders({folder});
    m_folder = folder;
    lookForForeignNames();
    m_files->scanner().addSource(std::make_unique<CDirFilesSource>(folder));
}

void CThumbnailsView::lookForForeignNames()
{
    const auto show = [this, folder = m_folder](bool isFound) {
        if (folder == m_folder)
            showNotice(isFound);
    };
    runInBackground(
        this, [folder = m_folder] { return hasPicturesWithForeignNames(folder); }, show);
}

void CThumbnailsView::syncFiles(const QStringList &files)
{
    m_fileList = files;
    if (!m_files->scanner().isScanning())
        applyFileList();
}

void CThumbnailsView::applyFileList()
{
    if (!m_fileList)
        return;
    const QStringList files = *std::exchange(m_fileList, {});
    QFileInfoList outdated;
    for (int row = 0; row < m_files->rowCount(); ++row) {
        if (const QString path = pathOf(m_files->index(row)); !files.contains(path))
            outdated += QFileInfo(path);
    }
    m_files->removeEntriesBySourcePath(outdated);

    QStringList folders;
    QStringList added;
    for (const QString &path : files) {
        const QFileInfo file(path);
        folders += file.absolutePath();
        if (!m_files->hasEntry(file))
            added += path;
    }
    m_watcher.setFolders(folders);
    if (!added.isEmpty())
        m_files->scanner().addSource(std::make_unique<CFilesListSource>(added));
}

void CThumbnailsView::selectFile(const QString &path)
{
    clearSelection();
    m_wantedFile = QFileInfo(path).absoluteFilePath();
    selectWantedFile();
}

void CThumbnailsView::selectWantedFile()
{
    const QString wanted = m_wantedFile;
    if (!m_files->scanner().isScanning())
        m_wantedFile.clear();
    const QModelIndexList selected = selectedIndexes();
    if (wanted.isEmpty() || (!selected.isEmpty() && pathOf(selected.first()) != wanted))
        return; // the user has chosen another one meanwhile
    for (const int role : {CFileDataModel::SourcePathRole, CFileDataModel::BuddyOrSourcePathRole}) {
        const QModelIndexList found = model()->match(model()->index(0, 0), role, wanted, 1,
                                                     Qt::MatchExactly | Qt::MatchCaseSensitive);
        if (found.isEmpty())
            continue;
        setCurrentIndex(found.first());
        scrollTo(found.first());
        return;
    }
}

// ---- Commands

void CThumbnailsView::openFile(const QModelIndex &index)
{
    if (const QString path = pathOf(index); !path.isEmpty())
        emit requestToOpenFile(path);
}

void CThumbnailsView::contextMenuEvent(QContextMenuEvent *event)
{
    const QPersistentModelIndex index = indexAt(event->pos());
    if (!index.isValid())
        return;
    if (const QString path = pathOf(index); !mayTouch(path) || !QFile::exists(path)) {
        openFile(index); // which reports that it is gone
        return;
    }
    QMenu menu(this);
    menu.setObjectName("thumbnailsViewContextMenu");
    menu.addAction(tr("Open"), this, [&] { openFile(index); });
    menu.addAction(tr("Rename"), this, [&] { edit(index); });
    menu.addAction(tr("Delete"), this, [&] { deleteFiles(index); })
        ->setShortcut(QKeySequence::Delete);
    menu.addAction(tr("Display in Explorer"), this, [&] { showInFileManager(index); });
    menu.exec(event->globalPos());
}

void CThumbnailsView::deleteSelection()
{
    const QModelIndexList selected = selectedIndexes();
    if (!selected.isEmpty())
        deleteFiles(selected.first());
}

/// Deletes both files of a stack.
void CThumbnailsView::deleteFiles(const QModelIndex &index)
{
    QStringList files{pathOf(index)};
    if (index.data(CFileDataModel::IsStackedRole).toBool())
        files += index.data(CFileDataModel::BuddyOrSourcePathRole).toString();
    files.removeIf(
        [this](const QString &path) { return path.isEmpty() || m_leaving.contains(path); });
    files.removeDuplicates();
    if (files.isEmpty())
        return;
    QStringList names;
    for (const QString &path : std::as_const(files))
        names += QFileInfo(path).fileName();
    const QString question =
        tr("Do you really want to move \"%1\" to the trash?").arg(names.join(", "));
    // Converted to HTML, as names may look like it.
    if (CMessageBox::yesNoMessage(this, Qt::convertFromPlainText(question, Qt::WhiteSpaceNormal)) !=
        QMessageBox::Yes)
        return;
    // Large files take a while, in which the user may try to delete them again.
    const QSet<QString> leaving(files.cbegin(), files.cend());
    m_leaving += leaving;
    const QScopeGuard forget([&] { m_leaving -= leaving; });
    for (const QString &path : std::as_const(files)) {
        const ErrorCodes result = moveFileToTrash(path);
        if (result != ErrorCodes::NoError) {
            CMessageBox::critical(this, result == ErrorCodes::TrashNotFound
                                            ? tr("Trash not found.")
                                            : tr("File could not be moved to the trash."));
            return;
        }
        m_files->removeEntryBySourcePath(QFileInfo(path));
    }
}

void CThumbnailsView::showInFileManager(const QModelIndex &index)
{
    const QString path = pathOf(index);
    const QScopeGuard restore(&QGuiApplication::restoreOverrideCursor);
    QGuiApplication::setOverrideCursor(Qt::WaitCursor);
    selectFilesInShell(QFileInfo(path).absolutePath(), {path});
}

// ---- Changes on disk

/// Changes are reported late, when more may have happened already, and often several for one file.
/// So they only show where to look.
void CThumbnailsView::compareLater(const QFileInfo &file)
{
    if (!m_folder.isEmpty() && file.fileName().contains(QChar::ReplacementCharacter))
        lookForForeignNames();
    m_changedFiles.insert(file.filePath());
    if (!m_comparison.isActive())
        m_comparison.start();
}

/// In the background, as a share may fall silent at any moment, most of all while a picture is
/// written there. One after the other, so that the newest result counts.
void CThumbnailsView::compareWithDisk()
{
    if (m_comparedFiles)
        return; // the next begins when these are done
    m_comparedFiles = std::make_shared<const QSet<QString>>(std::exchange(m_changedFiles, {}));
    const auto look = [paths = m_comparedFiles] {
        QList<FileOnDisk> found;
        for (const QString &path : *paths) {
            QFileInfo file(path);
            file.stat();
            found.append({file, file.exists()});
        }
        return found;
    };
    const auto take = [this, paths = m_comparedFiles](const QList<FileOnDisk> &found) {
        if (paths != m_comparedFiles)
            return; // the view shows other files now
        m_comparedFiles.reset();
        for (const FileOnDisk &file : found)
            takeFromDisk(file);
        if (!m_changedFiles.isEmpty())
            m_comparison.start();
    };
    runInBackground(this, look, take);
}

void CThumbnailsView::takeFromDisk(const FileOnDisk &found)
{
    const QFileInfo &file = found.file;
    const bool isKnown = m_files->hasEntry(file);
    // Empty ones are skipped, as when the folder is first read.
    const bool isMissing = !found.exists || (file.size() == 0 && m_reactions.testFlag(AddNewFiles));
    if (isMissing) {
        if (m_reactions.testFlag(RemoveMissingFiles))
            m_files->removeEntryBySourcePath(file);
    } else if (isKnown && !m_files->isUpToDate(file)) {
        m_files->addEntry(file);
    } else if (!isKnown && m_reactions.testFlag(AddNewFiles)) {
        m_files->addEntry(file, WaitForCompleteFile);
    }
}

/// Updates the entry, so that the file keeps its thumbnail and stays selected.
void CThumbnailsView::onFileRenamed(const QFileInfo &oldFile, const QFileInfo &newFile)
{
    if (m_reactions.testFlag(FollowRenamedFiles))
        m_files->updateEntryPath(oldFile, newFile);
    compareLater(oldFile);
    compareLater(newFile);
}

QFileInfoList CThumbnailsView::filesIn(const QString &folder) const
{
    QFileInfoList files;
    for (int row = 0; row < m_files->rowCount(); ++row) {
        const QFileInfo file(pathOf(m_files->index(row)));
        if (file.absolutePath() == folder)
            files += file;
    }
    return files;
}

void CThumbnailsView::onFolderRenamed(const QFileInfo &oldFolder, const QFileInfo &newFolder)
{
    const QDir target(newFolder.absoluteFilePath());
    if (!m_folder.isEmpty())
        m_folder = target.path();
    // Changes shortly before were reported under the old path, where the files are no longer found.
    for (const QFileInfo &file : filesIn(oldFolder.absoluteFilePath())) {
        const QFileInfo movedFile(target, file.fileName());
        m_files->updateEntryPath(file, movedFile);
        compareLater(movedFile);
    }
    for (const QFileInfo &file : target.entryInfoList(QDir::Files))
        compareLater(file);
    emit folderWasRenamed(oldFolder, newFolder);
}

void CThumbnailsView::onFolderRemoved(const QFileInfo &folder)
{
    m_files->removeEntriesBySourcePath(filesIn(folder.absoluteFilePath()));
    emit folderWasRemoved(folder);
}

void CThumbnailsView::onVolumeQueryRemove(const QFileInfo &volume)
{
    QFileInfoList files;
    for (int row = 0; row < m_files->rowCount(); ++row) {
        const QString path = pathOf(m_files->index(row));
        if (isSameOrBelow(path, volume.absoluteFilePath()))
            files += QFileInfo(path);
    }
    m_files->clearAndStopThumbnailRequests(files);
}
