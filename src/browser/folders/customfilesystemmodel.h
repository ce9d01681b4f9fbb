#pragma once

#include <QAbstractItemModel>

#include <memory>

/// The volumes and their folders, as a tree that fills while it is opened. It follows the disk.
class CustomFileSystemModel : public QAbstractItemModel
{
    Q_OBJECT

public:
    enum DataRole {
        PathRole = Qt::UserRole, ///< with a slash at the end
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
    bool setData(const QModelIndex &index, const QVariant &value, int role) override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;
    void sort(int column, Qt::SortOrder order = Qt::AscendingOrder) override;

    /// The parent of the volumes, which a view shows as its root.
    QModelIndex rootNodeIndex() const;
    /// Makes sure that there are nodes down to the folder.
    void createTree(const QString &path);
    /// Invalid when the folder has no node.
    QModelIndex findIndex(const QString &path) const;
    /// Lists the sub-folders, and one level more. To be called when a view opens a folder.
    void tryToExpandIndex(const QModelIndex &index);
    /// Makes a folder of that name, or with a number after it. Invalid when this fails.
    QModelIndex createDirectory(const QString &name, const QModelIndex &parent);

signals:
    void folderCreated(const QModelIndex &index, const QModelIndex &parent);

private:
    struct Private;
    const std::unique_ptr<Private> d;
};
