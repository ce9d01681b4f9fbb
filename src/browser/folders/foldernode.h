#pragma once

#include <QDateTime>
#include <QString>

#include <memory>
#include <vector>

/// One folder of the folder tree. The root has no name, and the volumes as its children.
struct FolderNode
{
    using Ptr = std::shared_ptr<FolderNode>;

    QString name;   ///< ends with a slash; that of a volume is its whole path
    QString label;  ///< of a volume that has one
    QDateTime made; ///< distinguishes a renamed folder from a new one
    FolderNode *parent = nullptr;
    std::vector<Ptr> children;

    bool isRemote = false;   ///< only set for volumes
    bool isOpened = false;   ///< its children are listed, too, as soon as they are known
    bool isListed = false;   ///< the children are those on disk
    bool isWritable = false; ///< known when it is listed
    bool isBeingListed = false;
    bool hasChanged = false; ///< since the listing began

    QString path() const;
    /// What the user reads: a volume's label, else the last part of the path.
    QString displayName() const;
    int row() const;
    /// Null when there is none of that name.
    Ptr child(const QString &childName) const;
    /// Sorts the children of all nodes below, too.
    void sortChildren(Qt::SortOrder order);
};
