#pragma once

#include <QDateTime>
#include <QHash>
#include <QString>

// What the folder tree reads from the disk. Slow on some disks: not for the interface's thread.

struct FolderListing
{
    QHash<QString, QDateTime> folders; ///< when each was created, by name with a slash at the end
    QDateTime modified;                ///< when an entry was last added or removed
    bool isWritable = false;
    bool isRemote = false;
};

/// The sub-folders of a folder, without hidden ones. A folder that can't be read has none.
FolderListing listFolders(const QString &path);

struct VolumeInfo
{
    QString label;
    bool isRemote = false;
};
VolumeInfo volumeInfo(const QString &path);
