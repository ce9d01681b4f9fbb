#include "customfilesystemmodel.h"

#include "browser/watching/volumewatcher.h"
#include "platform/silentshares.h"
#include "utils/background.h"
#include "utils/filehelpers.h"
#include "utils/log.h"

#include <QDir>
#include <QSocketNotifier>

#include <algorithm>

using namespace JUV_NAMESPACE;

namespace {

QString withSlash(const QString &path)
{
    return path.endsWith('/') ? path : path + '/';
}

/// Nobody keeps pictures there, and some of these folders change all the time.
bool isOfSystem(const QString &path)
{
    if (path.startsWith("/run/media/"))
        return false;
    static const QStringList s_folders{"/proc/", "/sys/", "/dev/", "/run/"};
    return std::any_of(s_folders.begin(), s_folders.end(),
                       [&](const QString &folder) { return path.startsWith(folder); });
}

} // namespace

CustomFileSystemModel::CustomFileSystemModel(QObject *parent)
    : QAbstractItemModel(parent), m_volumeWatcher(std::make_unique<VolumeWatcher>())
{
    m_root->isListed = true;
    const auto update = [this] { updateVolumes(m_volumeWatcher->volumes()); };
    connect(m_volumeWatcher.get(), &VolumeWatcher::volumeMounted, this, update);
    connect(m_volumeWatcher.get(), &VolumeWatcher::volumeUnmounted, this, update);
    if (const int descriptor = m_watches.inotify().descriptor(); descriptor >= 0) {
        auto *const notifier = new QSocketNotifier(descriptor, QSocketNotifier::Read, this);
        connect(notifier, &QSocketNotifier::activated, this,
                &CustomFileSystemModel::readDiskEvents);
    }
    connect(&m_changePause, &QTimer::timeout, this, &CustomFileSystemModel::listChangedFolders);
    connect(&m_sortTimer, &QTimer::timeout, this, [this] { sort(0, m_sortOrder); });
    update();
}

CustomFileSystemModel::~CustomFileSystemModel() = default;

FolderNode *CustomFileSystemModel::nodeAt(const QModelIndex &index) const
{
    return index.isValid() ? static_cast<Node *>(index.internalPointer()) : m_root.get();
}

QModelIndex CustomFileSystemModel::indexOf(const Node *node) const
{
    return node == m_root.get() ? QModelIndex() : createIndex(node->row(), 0, node);
}

QModelIndex CustomFileSystemModel::index(int row, int column, const QModelIndex &parent) const
{
    return hasIndex(row, column, parent)
               ? createIndex(row, column, nodeAt(parent)->children[row].get())
               : QModelIndex();
}

QModelIndex CustomFileSystemModel::parent(const QModelIndex &index) const
{
    return index.isValid() ? indexOf(nodeAt(index)->parent) : QModelIndex();
}

int CustomFileSystemModel::rowCount(const QModelIndex &parent) const
{
    return int(nodeAt(parent)->children.size());
}

int CustomFileSystemModel::columnCount(const QModelIndex &) const
{
    return 1;
}

bool CustomFileSystemModel::hasChildren(const QModelIndex &parent) const
{
    const Node *const node = nodeAt(parent);
    return !node->isListed || !node->children.empty();
}

QVariant CustomFileSystemModel::data(const QModelIndex &index, int role) const
{
    if (!index.isValid())
        return {};
    const Node *const node = nodeAt(index);
    switch (role) {
    case Qt::DisplayRole:
    case Qt::EditRole:
        return node->displayName();
    case Qt::DecorationRole:
        if (node->parent != m_root.get())
            return m_icons.icon(QFileIconProvider::Folder);
        return m_icons.icon(node->isRemote ? QFileIconProvider::Network : QFileIconProvider::Drive);
    case PathRole:
        return node->path();
    case NameRole:
        return node->name;
    }
    return {};
}

Qt::ItemFlags CustomFileSystemModel::flags(const QModelIndex &index) const
{
    const Qt::ItemFlags flags = QAbstractItemModel::flags(index);
    const bool isFolder = index.isValid() && index.parent().isValid(); // and no volume
    return isFolder && nodeAt(index)->isWritable ? flags | Qt::ItemIsEditable : flags;
}

bool CustomFileSystemModel::setData(const QModelIndex &index, const QVariant &value, int role)
{
    if (role != Qt::EditRole || !flags(index).testFlag(Qt::ItemIsEditable))
        return false;
    Node &node = *nodeAt(index);
    const QString newName = value.toString().trimmed();
    if (!isNameInFolder(newName) || !mayTouch(node.path()) ||
        !renameFile(node.path(), QDir(node.parent->path()).filePath(newName)))
        return false;
    rename(node, newName + '/');
    return true;
}

void CustomFileSystemModel::rename(Node &node, const QString &newName)
{
    const QString oldPath = node.path();
    node.name = newName;
    // The nodes below stay. Listing them again watches their folders under the new path.
    for (const QString &path : unwatch(oldPath))
        list(nodeOf(node.path() + withSlash(path).mid(oldPath.size())));
    emit dataChanged(indexOf(&node), indexOf(&node));
    m_sortTimer.start();
}

void CustomFileSystemModel::sort(int, Qt::SortOrder order)
{
    m_sortOrder = order;
    emit layoutAboutToBeChanged();
    m_root->sortChildren(order);
    const QModelIndexList before = persistentIndexList();
    QModelIndexList after;
    for (const QModelIndex &index : before)
        after << indexOf(nodeAt(index));
    changePersistentIndexList(before, after);
    emit layoutChanged();
}

void CustomFileSystemModel::updateVolumes(const QStringList &paths)
{
    QStringList added;
    for (const QString &path : paths)
        added << withSlash(path);
    for (int row = rowCount() - 1; row >= 0; --row) {
        const QString name = m_root->children[row]->name;
        if (added.removeAll(name) > 0)
            continue;
        remove(*m_root, row);
        changed(QFileInfo(QDir::cleanPath(name)).path());
    }
    insert(*m_root, added);
    for (const QString &name : added) {
        changed(QFileInfo(QDir::cleanPath(name)).path()); // it no longer lists the volume
        askForVolumeInfo(m_root->child(name));
    }
}

void CustomFileSystemModel::askForVolumeInfo(const Node::Ptr &volume)
{
    const std::weak_ptr<Node> asked = volume;
    const auto show = [this, asked](const VolumeInfo &info) {
        const Node::Ptr node = asked.lock();
        if (!node)
            return;
        node->label = info.label;
        node->isRemote = info.isRemote;
        emit dataChanged(indexOf(node.get()), indexOf(node.get()));
    };
    runInBackground(
        this, [path = volume->path()] { return volumeInfo(path); }, show);
}

FolderNode::Ptr CustomFileSystemModel::volumeOf(const QString &path) const
{
    Node::Ptr found;
    for (const Node::Ptr &volume : m_root->children) {
        if (path.startsWith(volume->name) && (!found || volume->name.size() > found->name.size()))
            found = volume;
    }
    return found;
}

FolderNode::Ptr CustomFileSystemModel::nodeOf(const QString &path) const
{
    const QString whole = withSlash(QDir::cleanPath(path));
    Node::Ptr node = volumeOf(whole);
    if (!node)
        return nullptr;
    for (const QString &part : whole.mid(node->name.size()).split('/', Qt::SkipEmptyParts)) {
        node = node->child(part + '/');
        if (!node)
            return nullptr;
    }
    return node;
}

QModelIndex CustomFileSystemModel::findIndex(const QString &path) const
{
    const Node::Ptr node = nodeOf(path);
    return node ? indexOf(node.get()) : QModelIndex();
}

void CustomFileSystemModel::createTree(const QString &path)
{
    const QString whole = withSlash(QDir::cleanPath(path));
    if (!QFileInfo(whole).isDir()) {
        writeLog('E', "CustomFileSystemModel::createTree",
                 "Cannot create tree for not existing path: " + path);
        return;
    }
    Node::Ptr node = volumeOf(whole);
    if (!node)
        return;
    for (const QString &part : whole.mid(node->name.size()).split('/', Qt::SkipEmptyParts)) {
        open(node);
        if (!node->child(part + '/'))
            insert(*node, {part + '/'});
        node = node->child(part + '/');
    }
    listOnce(node);
}

void CustomFileSystemModel::tryToExpandIndex(const QModelIndex &index)
{
    if (index.isValid())
        open(nodeAt(index)->parent->children[index.row()]);
}

void CustomFileSystemModel::open(const Node::Ptr &node)
{
    node->isOpened = true;
    listOnce(node);
    for (const Node::Ptr &child : node->children)
        listOnce(child);
}

void CustomFileSystemModel::listOnce(const Node::Ptr &node)
{
    if (!node->isListed && !node->isBeingListed)
        list(node);
}

void CustomFileSystemModel::list(const Node::Ptr &node)
{
    if (!node)
        return;
    if (node->isBeingListed) {
        node->hasChanged = true;
        return;
    }
    node->isBeingListed = true;
    const QString path = node->path();
    const std::weak_ptr<Node> listed = node;
    const auto take = [this, listed, path](const FolderListing &listing) {
        const Node::Ptr node = listed.lock();
        if (!node)
            return;
        node->isBeingListed = false;
        const bool isMoved = node->path() != path;
        if (!isMoved)
            takeListing(node, listing);
        if (std::exchange(node->hasChanged, false) || isMoved)
            list(node);
    };
    runInBackground(
        this, [path] { return listFolders(path); }, take);
}

void CustomFileSystemModel::takeListing(const Node::Ptr &node, const FolderListing &listing)
{
    takeFolders(*node, listing.folders);
    if (!std::exchange(node->isListed, true))
        m_sortTimer.start(); // also makes views check for sub-folders
    node->isWritable = listing.isWritable;
    if (node->isOpened)
        open(node);
    watch(node, listing);
}

void CustomFileSystemModel::takeFolders(Node &node, QHash<QString, QDateTime> folders)
{
    const QString path = node.path();
    for (const Node::Ptr &volume : m_root->children) {
        if (volume->name.startsWith(path)) // it has a node already
            folders.remove(volume->name.mid(path.size()));
    }
    std::vector<Node::Ptr> gone;
    for (const Node::Ptr &child : node.children) {
        const auto folder = folders.constFind(child->name);
        if (folder != folders.cend()) {
            child->made = *folder;
            folders.erase(folder);
        } else if (m_root->child(child->path()) || !QFileInfo::exists(child->path())) {
            gone.push_back(child); // hidden folders aren't listed, but may be shown all the same
        }
    }
    for (const Node::Ptr &child : gone) {
        const QString newName = child->made.isValid() ? folders.key(child->made) : QString();
        if (newName.isEmpty()) {
            remove(node, child->row());
        } else {
            folders.remove(newName);
            rename(*child, newName);
        }
    }
    insert(node, folders.keys());
    for (const Node::Ptr &child : node.children) {
        if (!child->made.isValid())
            child->made = folders.value(child->name);
    }
    if (!gone.empty())
        sort(0, m_sortOrder); // until then, screen readers find no rows in a view that lost some
}

void CustomFileSystemModel::insert(Node &parent, const QStringList &names)
{
    if (names.isEmpty())
        return;
    const int first = int(parent.children.size());
    beginInsertRows(indexOf(&parent), first, first + int(names.size()) - 1);
    for (const QString &name : names) {
        auto node = std::make_shared<Node>();
        node->name = name;
        node->parent = &parent;
        parent.children.push_back(node);
    }
    endInsertRows();
    m_sortTimer.start();
}

void CustomFileSystemModel::remove(Node &parent, int row)
{
    const Node::Ptr node = parent.children[row];
    unwatch(node->path());
    beginRemoveRows(indexOf(&parent), row, row);
    parent.children.erase(parent.children.begin() + row);
    endRemoveRows();
    m_sortTimer.start();
}

void CustomFileSystemModel::watch(const Node::Ptr &node, const FolderListing &listing)
{
    const QString path = node->path();
    if (listing.isRemote || isOfSystem(path) ||
        !m_watches.watch(QDir::cleanPath(path), Inotify::Interest::Entries))
        return;
    if (QFileInfo(path).lastModified() != listing.modified)
        list(node); // something happened before it was watched
}

QStringList CustomFileSystemModel::unwatch(const QString &path)
{
    return m_watches.forget(QDir::cleanPath(path));
}

void CustomFileSystemModel::readDiskEvents()
{
    for (const Inotify::Event &event : m_watches.inotify().read()) {
        for (const QString &folder : m_watches.pathsOf(event.watch)) {
            const QString entry = joinedPath(folder, event.name);
            if (event.name.isEmpty())
                m_watches.forget(folder); // it is gone, but another may have taken its place
            else if (!nodeOf(entry) && !QFileInfo(entry).isDir())
                continue; // files come and go all the time in some folders
            changed(folder);
        }
    }
}

void CustomFileSystemModel::changed(const QString &path)
{
    m_changedFolders << path;
    if (!m_changePause.isActive()) // changes often come in quick succession
        m_changePause.start();
}

void CustomFileSystemModel::listChangedFolders()
{
    for (const QString &path : std::exchange(m_changedFolders, {}))
        list(nodeOf(path));
}

QModelIndex CustomFileSystemModel::createDirectory(const QString &name, const QModelIndex &parent)
{
    constexpr int kMostNames = 99;
    if (!parent.isValid() || !isNameInFolder(name) || !mayTouch(nodeAt(parent)->path()))
        return {};
    Node &node = *nodeAt(parent);
    const QDir folder(node.path());
    QString freeName = name;
    for (int i = 2; folder.exists(freeName) && i <= kMostNames; ++i)
        freeName = QStringLiteral("%1 (%2)").arg(name).arg(i);
    if (!folder.mkdir(freeName))
        return {};
    insert(node, {freeName + '/'});
    const Node::Ptr created = node.children.back();
    created->isListed = created->isWritable = true;
    list(created); // so that it is watched
    const QModelIndex index = indexOf(created.get());
    emit folderCreated(index, parent);
    return index;
}
