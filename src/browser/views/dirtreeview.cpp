#include "dirtreeview.h"

#include "browser/folders/customfilesystemmodel.h"
#include "controls/shortcutoverridefilter.h"
#include "platform/silentshares.h"
#include "utils/log.h"

#include <QContextMenuEvent>
#include <QDesktopServices>
#include <QDir>
#include <QHeaderView>
#include <QMenu>
#include <QScrollBar>
#include <QUrl>

#include <algorithm>

namespace {

QString pathOf(const QModelIndex &index)
{
    return index.data(CustomFileSystemModel::PathRole).toString();
}

} // namespace

DirTreeView::DirTreeView(QWidget *parent)
    : QTreeView(parent), m_model(new CustomFileSystemModel(this))
{
    connect(this, &QTreeView::expanded, m_model, &CustomFileSystemModel::tryToExpandIndex);
    setModel(m_model);
    connect(m_model, &QAbstractItemModel::rowsInserted, this, &DirTreeView::onFoldersInserted,
            Qt::QueuedConnection);
    connect(verticalScrollBar(), &QScrollBar::actionTriggered, this,
            [this] { m_keepsCurrentVisible = false; });
    setHeaderHidden(true);
    setSelectionBehavior(SelectRows);
    setSelectionMode(SingleSelection);
    setUniformRowHeights(true);
    // Kept from the window's shortcuts, of which the last would delete a picture.
    ShortcutOverrideFilter::installAt(*this, {Qt::Key_Return, Qt::Key_Enter, Qt::Key_Delete});
    setEditTriggers(EditKeyPressed); // a double click opens a folder, and doesn't rename it
    // Names deep in the tree are scrolled to, not cut.
    header()->setStretchLastSection(false);
    header()->setSectionResizeMode(QHeaderView::ResizeToContents);
    setHorizontalScrollMode(ScrollPerPixel);
}

void DirTreeView::currentChanged(const QModelIndex &current, const QModelIndex &previous)
{
    QTreeView::currentChanged(current, previous);
    if (current.isValid() && !m_isLosingRows)
        emit navigationRequested(pathOf(current));
}

/// When the current folder is removed, the one above it becomes current, and not its neighbour.
void DirTreeView::rowsAboutToBeRemoved(const QModelIndex &parent, int start, int end)
{
    QModelIndex gone = currentIndex();
    while (gone.isValid() && gone.parent() != parent)
        gone = gone.parent();
    const bool isLost = gone.isValid() && gone.row() >= start && gone.row() <= end;
    m_isLosingRows = true;
    if (isLost && parent.isValid())
        setCurrentIndex(parent);
    QTreeView::rowsAboutToBeRemoved(parent, start, end);
    m_isLosingRows = false;
    if (!isLost)
        return;
    // Later, as receivers may change the tree, which has to be consistent again by then.
    const auto notify = [this, isVolume = !parent.isValid()] {
        const QString path = pathOf(currentIndex());
        if (isVolume && !path.isEmpty())
            emit volumeWasLost(path);
        else if (!path.isEmpty())
            emit navigationRequested(path);
    };
    QMetaObject::invokeMethod(this, notify, Qt::QueuedConnection);
}

void DirTreeView::onFoldersInserted()
{
    if (m_keepsCurrentVisible)
        scrollTo(currentIndex());
    // A new disk or share gets a branch of its own in the tree, and its folders move there.
    const QString path = pathOf(currentIndex());
    if (!path.isEmpty() && m_model->findIndex(path) != currentIndex())
        expandToFolder(path);
}

void DirTreeView::expandToFolder(const QString &folder)
{
    constexpr char kFunction[] = "DirTreeView::expandToFolder";
    const QString path = QDir::cleanPath(folder);
    if (!CHECK(kFunction, isFolder(path), "File doesn't exist: " + path))
        return;
    m_model->createTree(path);
    const QModelIndex index = m_model->findIndex(path);
    if (!CHECK(kFunction, index.isValid(), "Cannot expand to folder: " + path))
        return;
    m_keepsCurrentVisible = true;
    setCurrentIndex(index);
}

/// Scrolls sideways only when the icon and the first letters are out of sight. Showing the rest of
/// a name would hide the arrows and icons of the folders above.
void DirTreeView::scrollTo(const QModelIndex &index, ScrollHint hint)
{
    QScrollBar &bar = *horizontalScrollBar();
    const int before = bar.value();
    QTreeView::scrollTo(index, hint);
    bar.setValue(before);
    const int start = visualRect(index).left();
    const int left = start - indentation();
    const int right = start + std::min(sizeHintForIndex(index).width(), 4 * indentation());
    bar.setValue(before + std::min(left, std::max(0, right - viewport()->width())));
}

void DirTreeView::contextMenuEvent(QContextMenuEvent *event)
{
    if (!currentIndex().isValid())
        return;
    QMenu menu(this);
    menu.addAction(tr("Open in Explorer WIN"), this, &DirTreeView::openInFileManager);
    menu.addAction(tr("CreateFolderPH"), this, &DirTreeView::createFolder);
    QAction *const rename =
        menu.addAction(tr("RenameFolderPH"), this, [this] { edit(currentIndex()); });
    rename->setEnabled(currentIndex().flags().testFlag(Qt::ItemIsEditable));
    menu.exec(event->globalPos());
}

void DirTreeView::openInFileManager()
{
    QDesktopServices::openUrl(QUrl::fromLocalFile(pathOf(currentIndex())));
}

void DirTreeView::createFolder()
{
    const QModelIndex parent = currentIndex();
    const QModelIndex folder = m_model->createDirectory(tr("New folder"), parent);
    if (!folder.isValid())
        return;
    expand(parent);
    setCurrentIndex(folder);
}
