#include "browser/files/filedatamodel.h"
#include "browser/thumbnails/thumbnailsmanager.h"
#include "browser/watching/folderwatches.h"
#include "kit/messagebox.h"
#include "thumbnailsview.h"
#include "utils/filehelpers.h"
#include "utils/log.h"

#include <QContextMenuEvent>
#include <QDir>
#include <QGuiApplication>
#include <QMenu>

// The commands of the thumbnails view, and how it follows the disk.

using namespace JUV_NAMESPACE;

static QString pathOf(const QModelIndex &index)
{
    return index.data(CFileDataModel::SourcePathRole).toString();
}

void CThumbnailsView::connectModel()
{
    using Model = CFileDataModel;
    using View = CThumbnailsView;
    connect(m_files, &Model::fileWasRenamed, this, &View::fileWasRenamed);
    connect(m_files, &Model::fileWillBeRemoved, this, &View::fileWillBeRemoved);
    connect(m_files, &Model::fileWasRemoved, this, &View::fileWasRemoved);
    connect(m_files, &Model::scanningWasFinished, this, &View::applyFileList);
    // Painting asks for the thumbnails that may be loaded, and tells when there is no picture.
    for (const auto signal :
         {&Model::thumbnailProcessingPermissionsHasChanged, &Model::scanningWasFinished})
        connect(m_files, signal, viewport(), qOverload<>(&QWidget::update));
    connect(m_files, &Model::renameRefused, this,
            [this](const QString &text) { CMessageBox::warning(this, text); });
}

void CThumbnailsView::connectWatcher()
{
    using Observer = CFileWatcherObserver;
    using View = CThumbnailsView;
    connect(&m_watcher, &Observer::fileAdded, this, &View::onFileAdded);
    connect(&m_watcher, &Observer::fileModified, this, &View::onFileModified);
    connect(&m_watcher, &Observer::fileRemoved, this, &View::onFileRemoved);
    connect(&m_watcher, &Observer::fileRenamed, this, &View::onFileRenamed);
    connect(&m_watcher, &Observer::folderWasRenamed, this, &View::onFolderRenamed);
    connect(&m_watcher, &Observer::folderWasRemoved, this, &View::onFolderRemoved);
    connect(&m_watcher, &Observer::volumeQueryRemove, this, &View::onVolumeQueryRemove);
    connect(&m_watcher, &Observer::volumeQueryRemoveFailed, viewport(),
            qOverload<>(&QWidget::update));
}

// What it shows

void CThumbnailsView::clear()
{
    m_fileList.reset();
    m_watcher.setFolders({});
    m_files->clear();
}

void CThumbnailsView::showFolder(const QString &folder)
{
    clear();
    if (folder.isEmpty())
        return;
    m_watcher.setFolders({folder});
    m_files->scanner().addSource(std::make_unique<CDirFilesSource>(folder));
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

// Commands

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
    if (!QFile::exists(pathOf(index))) {
        openFile(index); // whoever opens it tells that it is gone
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

/// Of a stack, both.
void CThumbnailsView::deleteFiles(const QModelIndex &index)
{
    QStringList files{pathOf(index)};
    if (index.data(CFileDataModel::IsStackedRole).toBool())
        files += index.data(CFileDataModel::BuddyOrSourcePathRole).toString();
    files.removeAll({});
    files.removeDuplicates();
    if (files.isEmpty() ||
        CMessageBox::yesNoMessage(
            this, tr("Do you really want to delete this image from the disk?")) != QMessageBox::Yes)
        return;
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

// What the disk tells

void CThumbnailsView::onFileAdded(const QFileInfo &file)
{
    if (m_reactions.testFlag(AddNewFiles))
        m_files->addEntry(file, WaitForCompleteFile);
}

void CThumbnailsView::onFileModified(const QFileInfo &file)
{
    if (m_reactions.testFlag(AddNewFiles) || m_files->hasEntry(file))
        m_files->addEntry(file);
}

void CThumbnailsView::onFileRemoved(const QFileInfo &file)
{
    if (m_reactions.testFlag(RemoveMissingFiles))
        m_files->removeEntryBySourcePath(file);
}

void CThumbnailsView::onFileRenamed(const QFileInfo &oldFile, const QFileInfo &newFile)
{
    if (!m_reactions.testFlag(FollowRenamedFiles) || !newFile.isFile())
        return;
    const auto result = m_files->updateEntryPath(oldFile, newFile);
    if (result == CFileDataModel::EntryUpdate::Unknown && !m_files->hasEntry(newFile))
        onFileAdded(newFile);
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
    for (const QFileInfo &file : filesIn(oldFolder.absoluteFilePath()))
        m_files->updateEntryPath(file, QFileInfo(target, file.fileName()));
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
