#pragma once

#include <QDateTime>
#include <QHash>
#include <QString>

// What the folder tree asks the disk for. Slow disks take their time: not for the interface's
// thread.

struct FolderListing
{
    QHash<QString, QDateTime> folders; ///< when each was made, by names with a slash at their end
    QDateTime modified;                ///< when something in the folder last came or went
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
