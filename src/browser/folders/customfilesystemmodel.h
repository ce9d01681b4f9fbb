#pragma once

#include "browser/watching/folderwatches.h"
#include "folderlisting.h"
#include "foldernode.h"
#include "utils/singleshottimer.h"

#include <QAbstractItemModel>
#include <QFileIconProvider>
#include <QSet>

class VolumeWatcher;

/// The volumes and their folders, as a tree. It loads as a view expands it, and follows the disk.
///
/// Folders are listed in the background, one level further than the view shows them.
class CustomFileSystemModel : public QAbstractItemModel
{
    Q_OBJECT

public:
    enum DataRole {
        PathRole = Qt::UserRole, ///< ends with a slash
        NameRole,
    };

    explicit CustomFileSystemModel(QObject *parent = nullptr);
    ~CustomFileSystemModel() override;

    QModelIndex index(int row, int column, const QModelIndex &parent = {}) const override;
    QModelIndex parent(const QModelIndex &index) const override;
    int rowCount(const QModelIndex &parent = {}) const override;
    int columnCount(const QModelIndex &parent = {}) const override;
    bool hasChildren(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role = Qt::DisplayRole) const override;
    /// Editing a folder's text renames it on disk.
    bool setData(const QModelIndex &index, const QVariant &value, int role = Qt::EditRole) override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;
    void sort(int column, Qt::SortOrder order = Qt::AscendingOrder) override;

    /// Makes sure that there are nodes down to the folder.
    void createTree(const QString &path);
    /// Invalid when the folder has no node.
    QModelIndex findIndex(const QString &path) const;
    /// Call it when a view expands a folder.
    void tryToExpandIndex(const QModelIndex &index);
    /// Creates a folder of that name, with a number added if it is taken. Invalid when this fails.
    QModelIndex createDirectory(const QString &name, const QModelIndex &parent);

    /// Shows these and no others. The model calls it itself whenever the system mounts something.
    void updateVolumes(const QStringList &paths);

signals:
    void folderCreated(const QModelIndex &index, const QModelIndex &parent);

private:
    using Node = FolderNode;

    Node *nodeAt(const QModelIndex &index) const;
    QModelIndex indexOf(const Node *node) const;
    Node::Ptr volumeOf(const QString &path) const;
    /// The folder's node, or null.
    Node::Ptr nodeOf(const QString &path) const;

    void insert(Node &parent, const QStringList &names);
    void remove(Node &parent, int row);
    /// The folder was renamed on disk.
    void rename(Node &node, const QString &newName);

    void open(const Node::Ptr &node);
    void listOnce(const Node::Ptr &node);
    void list(const Node::Ptr &node);
    void takeListing(const Node::Ptr &node, const FolderListing &listing);
    /// Updates the children to the folders that exist now.
    void takeFolders(Node &node, QHash<QString, QDateTime> folders);
    void askForVolumeInfo(const Node::Ptr &volume);

    void watch(const Node::Ptr &node, const FolderListing &listing);
    /// Stops watching the folder and all below. Returns which were watched.
    QStringList unwatch(const QString &path);
    void readDiskEvents();
    void changed(const QString &path);
    void listChangedFolders();

    const Node::Ptr m_root = std::make_shared<Node>();
    const std::unique_ptr<VolumeWatcher> m_volumeWatcher;
    FolderWatches m_watches;
    QSet<QString> m_changedFolders;
    SingleshotTimer m_changePause{200};
    SingleshotTimer m_sortTimer;
    Qt::SortOrder m_sortOrder = Qt::AscendingOrder;
    const QFileIconProvider m_icons;
};
